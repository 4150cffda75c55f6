import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Diagnostics"
    when: windowShown

    property var panel: null

    Component { id: diagnosticsWindow; DiagnosticsPanel {} }

    function init() {
        operatorState.confirmSessionReady()
        operatorState.diagnosticsEnabled = true
        panel = createTemporaryObject(diagnosticsWindow, test)
        operatorState.showDiagnostics()
        verify(waitForRendering(panel.contentItem))
    }
    function cleanup() {
        operatorState.diagnosticsEnabled = false
    }

    function test_theTableKeepsItsPlaceWhileTheShowGoesOn() {
        const list = findChild(panel, "diagnosticsList")
        const singers = list.indexOfKey("Singers")
        list.currentIndex = singers
        list.positionViewAtIndex(singers, ListView.Beginning)
        const line = list.currentItem, place = list.contentY, before = Number(line.row.value)
        verify(place > 0)
        verify(operatorState.addSinger("Under the Bonnet"))
        compare(line.row.value, String(before + 1))
        compare(list.currentItem, line)
        compare(list.contentY, place)
    }

    function test_timingsShowWhatHappenedWhileTheyWereOutOfSight() {
        const list = findChild(panel, "timingsList")
        verify(operatorState.addSinger("Timed"))
        findChild(panel, "diagnosticsTabs").currentIndex = 1
        verify(list.indexOfKey("Refresh.RotationProjection") >= 0)
        findChild(panel, "resetTimingsButton").click()
        compare(list.count, 0)
        panel.close()
        verify(!operatorState.diagnosticsVisible)
    }
}
