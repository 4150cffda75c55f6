import QtQuick
import QtTest
import KestQtQuick

// How the operator's window hosts windows and drawers, tried with stand-ins for them.
TestCase {
    id: test

    name: "ToolWindows"
    when: windowShown

    property var window: null
    property var calls: []

    component StandIn: Window { width: 200; height: 100 }

    Component { id: operatorWindow; Main {} }
    Component {
        id: settingsWindow

        StandIn {
            signal typographyPreviewRequested()

            function showMediaTab() { test.calls.push("media") }
            function showAudioTab() { test.calls.push("audio") }
            function applySettingsSearch(text) { test.calls.push(text) }

            objectName: "settingsWindow"
            visible: operatorState.settingsDialogVisible
        }
    }
    Component { id: historyWindow; StandIn { visible: operatorState.historyDialogVisible } }
    Component {
        id: helpWindow

        StandIn {
            signal resultActivated(int chapterIndex, int sectionIndex)

            function openWithQuery(query) { show() }
            function showTopic(chapter, section) { test.calls.push(chapter + "." + section) }
        }
    }
    Component {
        id: themeEditor

        Item {
            property bool fullscreen

            signal closeRequested()
            signal fullscreenRequested()
        }
    }
    Component {
        id: singerDrawer

        Item {
            property bool open
            property real leadingOffset

            signal addSingerRequested(string name)
            signal manageRequested()
            signal closeRequested()

            x: leadingOffset
            width: open ? 320 : 0
        }
    }

    function init() {
        failOnWarning(/\.qml/)
        calls = []
        window = createTemporaryObject(operatorWindow, test)
        tryVerify(() => window.windowModeApplied)
        focusOperatorWindow()
    }
    function cleanup() {
        operatorState.hideSettingsDialog()
        operatorState.hideHistoryDialog()
        operatorState.hideLibraryDialog()
        night.clear()
    }

    function focusOperatorWindow() {
        window.takeKeyboardBack()
        tryCompare(operatorState, "focusedWindow", window)
    }
    function arrive(loaderName, document) {
        const loader = findChild(window, loaderName)
        loader.sourceComponent = document
        return loader
    }
    function entry(text) {
        for (let m = 0; m < window.menuBar.count; ++m) {
            const menu = window.menuBar.menuAt(m)
            for (let i = 0; i < menu.count; ++i) {
                if (menu.actionAt(i)?.text === text)
                    return menu.actionAt(i)
            }
        }
        return null
    }
    function tryFocused(loader) {
        tryVerify(() => loader.item !== null && operatorState.focusedWindow === loader.item)
    }

    function test_aWindowIsLoadedOnceAndToggledByItsKey() {
        const loader = arrive("settingsDialogLoader", settingsWindow)
        verify(entry("Settings").enabled)
        verify(!loader.active)

        window.dispatchHotkey("showSettingsDialog")
        verify(loader.pendingFocus)
        tryFocused(loader)
        verify(!loader.pendingFocus)
        const settings = findChild(window, "settingsWindow")
        compare(settings, loader.item)

        keyClick(Qt.Key_F6) // other keys stand down in it
        verify(!operatorState.equalizerVisible)
        focusOperatorWindow()
        keyClick(Qt.Key_F6) // but not while it lies behind
        verify(operatorState.equalizerVisible)
        operatorState.showLyrics()
        keyClick(Qt.Key_F12) // behind: to the front
        tryFocused(loader)
        keyClick(Qt.Key_F12) // in front: away
        verify(!settings.visible)
        verify(!window.operatorDialogOpen)
        compare(loader.item, settings)
    }

    function test_theSecondKeysAskForTheirWindows() {
        arrive("statisticsDialogLoader", historyWindow).show = () => calls.push("statistics")
        arrive("settingsDialogLoader", settingsWindow).show = () => calls.push("settings")
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        keyClick(Qt.Key_F12, Qt.ShiftModifier)
        compare(calls, ["statistics", "settings"])
    }

    function test_shiftF10OpensTheSingersMenuOrElseTheStatistics() {
        findChild(window, "statisticsDialogLoader").show = () => calls.push("statistics")
        operatorState.confirmSessionReady()
        operatorState.autoOpenSongPickerAfterSingerAdd = false
        night.sing("Ann")
        const menu = findChild(window, "singerContextMenu")
        findChild(window, "singerList").forceActiveFocus()
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        verify(menu.visible)
        compare(calls, [])
        menu.close()
        focusOperatorWindow()
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        verify(!menu.visible)
        compare(calls, ["statistics"])
    }

    function test_theLastSettingsActionWaitsForTheWindow() {
        const loader = arrive("settingsDialogLoader", settingsWindow)
        window.showMediaSettings()
        window.dispatchHotkey("fixAudioOutput")
        compare(operatorState.settingsPaneIndex, 3)
        tryFocused(loader)
        compare(calls, ["audio", "audio output"])

        calls = []
        findChild(window, "tonightBarContent").targetRequested("remote-settings")
        tryVerify(() => calls.join() === "remote queue")
        compare(operatorState.settingsPaneIndex, 10)
        loader.item.typographyPreviewRequested()
        verify(window.typographyPreviewVisible)
    }

    function test_aMenuEntrySaysWhatItWillDo() {
        arrive("historyDialogLoader", historyWindow)
        entry("Show History").trigger()
        verify(operatorState.historyDialogVisible)
        entry("Hide History").trigger()
        verify(!operatorState.historyDialogVisible)
    }

    function test_theLibraryComesForwardAndHandsTheKeyboardBack() {
        const loader = findChild(window, "libraryDialogLoader")
        keyClick(Qt.Key_F8, Qt.ShiftModifier)
        tryFocused(loader)
        focusOperatorWindow()
        window.bringKestForward()
        tryFocused(loader)
        window.showLibraryDialog()
        verify(!loader.item.visible)
        tryCompare(findChild(window, "operatorWorkspace"), "activeFocus", true)
    }

    function test_helpFollowsItsFlagBothWays() {
        const help = arrive("helpDialogLoader", helpWindow).item, search = arrive("helpSearchDialogLoader", helpWindow).item
        entry("Search Help").trigger()
        verify(window.helpSearchVisible)
        search.resultActivated(3, 1)
        verify(help.visible)
        compare(calls, ["3.1"])
        help.close()
        verify(!window.helpDialogVisible)
        window.helpSearchVisible = false
        verify(!search.visible)
    }

    function test_drawersTakeTurnsAndPushTheWorkspace() {
        const editor = arrive("themeEditorDrawerLoader", themeEditor), singers = arrive("venueSingerDrawerLoader", singerDrawer).item
        const workspace = findChild(window, "operatorWorkspace")
        keyClick(Qt.Key_S, Qt.ControlModifier)
        verify(singers.open && workspace.x >= 320)
        verify(!findChild(window, "singersPanel").timingTooltipsEnabled)
        singers.addSingerRequested(" Ann ")
        compare(night.singers(), ["Ann"])

        keyClick(Qt.Key_F5)
        verify(!singers.open)
        tryCompare(editor, "width", window.themeEditorTargetWidth)
        verify(workspace.x >= editor.width)
        tryVerify(() => editor.item !== null)
        editor.item.fullscreenRequested()
        tryCompare(editor, "width", window.width)
        verify(editor.item.fullscreen)

        window.dispatchHotkey("toggleSingerDrawer")
        verify(singers.open && !window.themeEditorVisible && !window.themeEditorFullscreen)
    }

    function test_musicSharesTheColumn() {
        const song = findChild(window, "playbackPanel"), whole = song.parent.height
        const music = findChild(window, "fillerPanelLoader")
        operatorState.fillerPanelCollapsed = false
        verify(music.height > 100 && song.height > music.height)
        verify(music.y >= song.height)
        compare(music.y + music.height, whole)
        operatorState.fillerPanelCollapsed = true
        compare(music.height, song.collapsedHeight)
        compare(music.y + music.height, whole)
    }
}
