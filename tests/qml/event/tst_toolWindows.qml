import QtQuick
import QtTest
import KestQtQuick

// How the operator's window hosts windows and drawers.
TestCase {
    id: test

    name: "ToolWindows"
    when: windowShown

    readonly property int patience: 60000 // Settings is made in small steps
    property var window: null

    Component { id: operatorWindow; Main {} }

    function init() {
        failOnWarning(/\.qml/)
        window = createTemporaryObject(operatorWindow, test)
        tryVerify(() => window.windowModeApplied)
        focusOperatorWindow()
    }
    function cleanup() {
        operatorState.hideSettingsDialog()
        operatorState.hideHistoryDialog()
        operatorState.hideStatisticsDialog()
        operatorState.hideLibraryDialog()
        night.clear()
    }

    function focusOperatorWindow() {
        window.takeKeyboardBack()
        tryCompare(operatorState, "focusedWindow", window)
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
        tryVerify(() => loader.item !== null && operatorState.focusedWindow === loader.item, patience)
    }

    function test_aWindowIsLoadedOnceAndToggledByItsKey() {
        const loader = findChild(window, "settingsDialogLoader")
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

    function test_theKeyOfAMusicWindowThatLiesBehindBringsItToTheFront() {
        const music = findChild(window, "fillerPanel")
        for (let time = 0; time < 2; ++time) {
            window.dispatchHotkey("showFillerDialog")
            tryVerify(() => music.dialogActive)
            window.requestActivate()
            tryVerify(() => !music.dialogActive)
        }
        operatorState.hideFillerDialog()
    }

    function test_theFunctionRowIsLearnedToItsEnd() {
        const loader = findChild(window, "settingsDialogLoader")
        window.dispatchHotkey("showSettingsDialog")
        tryFocused(loader)
        operatorState.startActionKeyLearning()
        for (let key = Qt.Key_F1; key <= Qt.Key_F12; ++key)
            keyClick(key)
        compare(operatorState.status, "Function row learned")
        verify(loader.item.visible)
    }

    function test_theSecondKeysAskForTheirWindows() {
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        tryFocused(findChild(window, "statisticsDialogLoader"))
        focusOperatorWindow()
        keyClick(Qt.Key_F12, Qt.ShiftModifier)
        tryFocused(findChild(window, "settingsDialogLoader"))
    }

    function test_shiftF10OpensTheSingersMenuOrElseTheStatistics() {
        operatorState.confirmSessionReady()
        operatorState.autoOpenSongPickerAfterSingerAdd = false
        night.sing("Ann")
        const menu = findChild(window, "singerContextMenu")
        findChild(window, "singerList").forceActiveFocus()
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        verify(menu.visible)
        verify(!operatorState.statisticsDialogVisible)
        menu.close()
        focusOperatorWindow()
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        verify(!menu.visible)
        tryFocused(findChild(window, "statisticsDialogLoader"))
    }

    function test_theLastSettingsActionWaitsForTheWindow() {
        const loader = findChild(window, "settingsDialogLoader")
        window.showMediaSettings()
        window.dispatchHotkey("fixAudioOutput")
        compare(operatorState.settingsPaneIndex, 3)
        tryFocused(loader)
        compare([loader.item.currentSettingsPaneName, loader.item.settingsSearchText], ["Audio", "audio output"])

        findChild(window, "tonightBarContent").targetRequested("remote-settings")
        tryCompare(loader.item, "settingsSearchText", "remote queue")
        compare(operatorState.settingsPaneIndex, 10)
        loader.item.typographyPreviewRequested()
        tryFocused(findChild(window, "typographyPreviewLoader"))
        loader.bringToFront()
        tryFocused(loader)
        loader.item.typographyPreviewRequested()
        tryFocused(findChild(window, "typographyPreviewLoader"))
        window.typographyPreviewVisible = false
    }

    function test_aMenuEntrySaysWhatItWillDo() {
        entry("Show History").trigger()
        tryFocused(findChild(window, "historyDialogLoader"))
        entry("Hide History").trigger()
        verify(!operatorState.historyDialogVisible)
    }

    function test_diagnosticsThatAreOffSayWhereToSwitchThemOn() {
        operatorState.diagnosticsEnabled = false
        entry("Diagnostics").trigger()
        verify(!operatorState.diagnosticsVisible)
        compare(operatorState.status, "Enable diagnostics in Settings before opening diagnostics")
    }

    function test_theToolWindowThatWasClickedStaysInFront() {
        const recording = findChild(window, "recordingDialogLoader")
        recording.show()
        tryFocused(recording)
        window.bringKestForward()
        wait(0) // the focus would move a turn later
        verify(recording.focused)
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
        const help = findChild(window, "helpDialogLoader").item, search = findChild(window, "helpSearchDialogLoader").item
        entry("Search Help").trigger()
        verify(window.helpSearchVisible)
        search.resultActivated(3, 1)
        verify(help.visible)
        compare([help.selectedChapter, help.selectedSection], [3, 1])
        help.close()
        verify(!window.helpDialogVisible)
        window.helpSearchVisible = false
        verify(!search.visible)
    }

    function test_drawersTakeTurnsAndPushTheWorkspace() {
        const editor = findChild(window, "themeEditorDrawerLoader"), singers = findChild(window, "venueSingerDrawerLoader").item
        const workspace = findChild(window, "operatorWorkspace")
        keyClick(Qt.Key_S, Qt.ControlModifier)
        verify(singers.open)
        tryVerify(() => workspace.x >= 320)
        verify(!findChild(window, "singersPanel").timingTooltipsEnabled)
        singers.addSingerRequested(" Ann ")
        compare(night.singers(), ["Ann"])

        keyClick(Qt.Key_F5)
        verify(!singers.open)
        tryCompare(editor, "width", window.themeEditorTargetWidth)
        verify(workspace.x >= editor.width)
        tryVerify(() => editor.item !== null, patience)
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
