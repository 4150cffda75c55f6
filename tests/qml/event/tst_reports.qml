import QtQuick
import QtTest
import KestQtQuick
import "../../../qml/components/reports/audit/AuditTexts.js" as AuditTexts

// The windows that look back on the night.
TestCase {
    id: test

    name: "Reports"
    when: windowShown

    HistoryDialog { id: history }
    StatisticsDialog { id: statistics }
    SessionManagementDialog { id: properties }
    AuditAdminPanel { id: audit }

    function init() {
        operatorState.animationMode = "off"
        operatorState.startNewEvent()
        operatorState.confirmSessionReady()
    }
    function cleanup() {
        audit.exportDialogVisible = false
        operatorState.hideAuditAdmin()
        operatorState.hideHistoryDialog()
        operatorState.hideStatisticsDialog()
        operatorState.hideSessionDialog()
    }
    function activate(window) {
        window.requestActivate()
        tryVerify(() => operatorState.focusedWindow === window)
    }
    /// Ends a show of one singer, and waits until it is listed.
    function archive(singer, songs = 0) {
        night.sing(singer)
        night.remember(singer, songs)
        operatorState.archiveCurrentSessionAndStartFresh()
        operatorState.confirmSessionReady()
        tryVerify(() => operatorState.recoveryArchiveRows[0]?.preview === singer)
    }
    function openAudit(newestSinger) {
        operatorState.unlockAuditAdmin("")
        operatorState.clearAuditSessionFilters()
        tryVerify(() => operatorState.auditSessionRows[1]?.detail.endsWith(newestSinger) ?? false)
        activate(audit)
        tryVerify(() => findChild(audit, "sessionSearchField").activeFocus)
    }

    function test_aNameWithoutSuffixIsAskedAboutBeforeItReplacesAFile() {
        night.remember("Ann", 1)
        operatorState.showHistoryDialog()
        const chooser = findChild(history, "csvExportDialog"), question = findChild(chooser, "replaceFileConfirmation")
        const typed = night.silence("list.csv", 1).slice(0, -4)
        chooser.choose("file://" + typed)
        tryVerify(() => question.opened)
        question.reject()
        compare(operatorState.status, "History visible")
        chooser.choose("file://" + typed)
        question.accept()
        tryCompare(operatorState, "status", "History CSV exported")
        chooser.choose("file://" + typed + " 2")
        compare(operatorState.status, "Exporting history to CSV")
        tryCompare(operatorState, "status", "History CSV exported")
    }

    function test_historyKeepsItsPlaceAndReplaysTheRowClickedTwice() {
        night.sing("Ann")
        night.remember("Ann", 100)
        night.remember("Bob", 1)
        operatorState.showHistoryDialog()
        const list = findChild(history, "historyPolishList")
        tryVerify(() => list.itemAtIndex(0) !== null)
        list.positionViewAtIndex(50, ListView.Beginning)
        const row = list.itemAtIndex(51), place = row.mapToItem(list, 0, 0).y
        night.remember("Cid", 1)
        list.forceLayout()
        compare(list.itemAtIndex(52), row)
        compare(row.mapToItem(list, 0, 0).y, place)

        list.positionViewAtBeginning()
        mouseDoubleClickSequence(list.itemAtIndex(1))
        compare(history.selectedIndex, 1)
        compare(operatorState.currentTitle, "Bob")
        night.clear()
    }

    function test_theChosenRowStaysChosenWhenASongEnds() {
        const ann = night.sing("Ann")
        night.remember("Bob", 2)
        operatorState.showHistoryDialog()
        const list = findChild(history, "historyPolishList")
        tryVerify(() => list.itemAtIndex(1) !== null)
        const row = list.itemAtIndex(1)
        mouseClick(row)
        verify(row.selected)
        night.queue(ann, ["Cid"])
        night.playNext()
        night.finish()
        compare(history.selectedIndex, 2)
        verify(row.selected)
        night.clear()
    }

    function test_statisticsFollowTheNight() {
        operatorState.clearStatisticsSnapshots()
        operatorState.showStatisticsDialog()
        const snapshots = findChild(statistics, "statisticsSnapshotList")
        night.remember("Ann", 3)
        tryVerify(() => snapshots.rows[0]?.plays === 3)
        activate(statistics)
        mouseClick(findChild(statistics, "clearSnapshotsButton"))
        const question = findChild(statistics, "clearSnapshotsConfirmation")
        tryVerify(() => question.opened)
        verify(question.contentItem.text.includes(String(new Date().getFullYear())), question.contentItem.text)
        verify(snapshots.count > 0)
        question.accept()
        tryCompare(snapshots, "count", 0)
    }

    function test_restoreTakesTheNightThatWasAskedAbout() {
        archive("Wanted")
        operatorState.showSessionDialog()
        const list = findChild(properties, "polishArchiveList"), question = findChild(properties, "polishArchiveRestoreConfirmation")
        tryVerify(() => list.itemAtIndex(0)?.row.preview === "Wanted")
        mouseDoubleClickSequence(list.itemAtIndex(0))
        tryVerify(() => question.opened)
        archive("Newer")
        tryCompare(list, "currentIndex", 1)
        question.accept()
        tryVerify(() => operatorState.singers[0]?.includes("Wanted") ?? false)
    }

    function test_theSelectedSessionStaysThroughARescanAndUnderTheExport() {
        archive("Older")
        archive("Chosen", 100)
        openAudit("Chosen")
        const log = findChild(audit, "auditActionList")
        keyClick(Qt.Key_Down)
        tryCompare(log, "count", 101)
        keyClick(Qt.Key_PageDown)
        const place = log.contentY
        verify(place > 0)
        keyClick(Qt.Key_Down)
        tryCompare(log, "count", 1)
        keyClick(Qt.Key_Up)
        tryCompare(log, "contentY", place)

        archive("Latest")
        compare(operatorState.selectedAuditSessionIndex, 2)
        audit.openExportDialog()
        tryVerify(() => findChild(audit, "exportNameField").activeFocus)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Escape)
        verify(audit.visible && audit.exportDialogVisible)
        compare(operatorState.auditActionRows[0].singer, "Chosen")
    }

    function test_sessionReportAsksBeforeItReplacesAFile() {
        archive("Ann", 2)
        openAudit("Ann")
        const present = night.silence("report.csv", 1), question = findChild(audit, "replaceFileConfirmation")
        audit.openExportDialog()
        audit.exportFolderPath = present.slice(0, present.lastIndexOf("/"))
        audit.exportFileName = "report"
        audit.submitExportDialog()
        tryVerify(() => question.opened)
        question.reject()
        verify(audit.exportDialogVisible)
        audit.submitExportDialog()
        question.accept()
        compare(operatorState.status, "Session History exported: report.csv")
        verify(!audit.exportDialogVisible)
    }

    function test_searchStepsThroughItsMatchesAndLockingLeavesNothing() {
        archive("Zed", 2)
        openAudit("Zed")
        for (const letter of "zed")
            keyClick(letter)
        const log = findChild(audit, "auditActionList"), sessions = findChild(audit, "auditSessionList")
        compare(sessions.count, 1)
        tryCompare(log, "count", 3)
        for (const [key, row] of [[Qt.Key_F1, 2], [Qt.Key_F2, 0], [Qt.Key_F2, 1]]) {
            keyClick(key)
            tryVerify(() => log.itemAtIndex(row)?.active ?? false)
        }
        findChild(audit, "auditNewPassword").text = "half typed"
        keyClick(Qt.Key_Escape)
        verify(!operatorState.auditAdminUnlocked)
        compare(sessions.count, 0)
        tryCompare(log, "count", 0)
        compare(findChild(audit, "auditNewPassword").text, "")
    }

    function test_highlightingMarksOnlyTheText_data() {
        return [
            { tag: "its own markup", text: "Rocky span", search: " ROCK  span color", marked: "[Rock]y [span]" },
            { tag: "an entity", text: "R&B <amp>", search: "amp r&b", marked: "[R&amp;B] &lt;[amp]&gt;" },
            { tag: "overlaps", text: "Юля Юлия", search: "юл ля", marked: "[Юля] [Юл]ия" },
            { tag: "accents", text: "Beyonce\u0301 - Señorita (Straße)", search: "BEYONCÉ senor strass", marked: "[Beyonce\u0301] - [Señor]ita ([Straß]e)" },
            { tag: "no pattern", text: "aab a+b", search: "a+b", marked: "aab [a+b]" }
        ]
    }
    function test_highlightingMarksOnlyTheText(data) {
        const ranges = AuditTexts.markedRanges(data.text, AuditTexts.searchTokens(data.search))
        const markup = AuditTexts.highlightedText(data.text, ranges, "red", "black")
        compare(markup.replace(/<span[^>]*>/g, "[").replace(/<\/span>/g, "]"), "[" + data.marked + "]")
    }
}
