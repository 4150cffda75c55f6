import QtQuick
import QtQuick.Controls.Basic

/// The operator's window: everything of the night that is not in a window of its own.
ApplicationWindow {
    id: root

    // Overlays and drawers
    readonly property bool profileLoginVisible: operatorState.startupProfileSelectionRequired
    property bool themeEditorVisible: false
    property bool themeEditorFullscreen: false
    readonly property real themeEditorTargetWidth: themeEditorFullscreen ? width : Math.max(300, Math.min(0.25 * width, 420))
    property bool typographyPreviewVisible: false
    property bool helpDialogVisible: false
    property bool helpSearchVisible: false
    readonly property bool updateReviewVisible: updateReview.visible
    readonly property alias sessionReadyConfirmationVisible: questions.sessionReadyVisible

    // How the window stands
    readonly property bool operatorFullscreen: visibility === Window.FullScreen
    property string assistBarMode: "tonight" ///< "tonight", "hotkeys" or "hidden"
    /// With a title bar above it, the status strip must stay on the screen.
    readonly property int greatestHeight: Math.min(Screen.height, Screen.desktopAvailableHeight) - 40
    property bool quitApproved: false
    property bool windowModeApplied: false
    readonly property bool hotbarWanted: operatorState.functionKeyHotbarVisible
    readonly property bool previewEqualizerVisible: playback.karaoke.separateWindowVisible
    readonly property bool operatorDialogOpen: profileLoginVisible || tools.anyOpen || previewEqualizerVisible || playback.music.open
                                               || questions.open || actionKeyPrompts.open || updateReviewVisible
                                               || singersPanel.dialogOpen || queuePanel.dialogOpen || menus.choosingFolder
    readonly property string selectedSingerName: singersPanel.selectedSingerName
    property var pendingSettingsDialogAction: null
    readonly property string themeBodyFont: KestThemeLibrary.bodyFont
    readonly property string themeTitleFont: KestThemeLibrary.titleFont

    signal quitAccepted()

    // --- This window ---

    function requestQuit() {
        if (tools.profileChooser.open) {
            tools.profileChooser.activateGate()
        } else if (operatorState.quitProtectionEnabled && !quitApproved) {
            comeForward()
            questions.askToQuit()
        } else {
            quitAccepted()
        }
    }
    function bringKestForward() {
        // Whoever comes back to the program by clicking a tool window wants that one.
        if (!windowModeApplied || operatorState.focusedWindow instanceof OperatorDialogWindow)
            return
        // A window that has the keyboard came by itself, and would bury a tool window that is just opening.
        if (operatorState.focusedWindow !== root)
            comeForward()
        if (tools.library.open && !tools.settings.open)
            focusLazyDialog(tools.library)
    }
    /// Keeps the window's size unless it was out of sight.
    function comeForward() {
        if (visibility === Window.Minimized)
            showMaximized()
        else if (!visible)
            show()
        raise()
        requestActivate()
    }
    function applyWindowOpenMode() {
        if (operatorState.operatorWindowOpenMode === "fullscreen")
            showFullScreen()
        else
            showMaximized()
        windowModeApplied = true
    }
    /// Maximized, full screen, the size the program opens with.
    function cycleWindowMode() {
        if (visibility === Window.Maximized) {
            showFullScreen()
        } else if (visibility === Window.FullScreen) {
            showNormal()
            width = Math.min(layout.defaultWidth, Screen.width)
            height = Math.min(layout.defaultHeight, greatestHeight)
        } else {
            showMaximized()
        }
    }
    function cycleAssistBar() {
        assistBarMode = assistBarMode === "tonight" ? "hotkeys" : assistBarMode === "hotkeys" ? "hidden" : "tonight"
    }

    // --- Drawers ---

    function toggleThemeEditor() {
        if (themeEditorVisible)
            return closeThemeEditor()
        drawers.closeVenueSingers()
        themeEditorVisible = true
    }
    function showThemeEditorFullscreen() {
        drawers.closeVenueSingers()
        themeEditorVisible = true
        themeEditorFullscreen = true
    }
    function closeThemeEditor() {
        if (drawers.themeEditor.activeFocus)
            focusWorkspace()
        themeEditorFullscreen = false
        themeEditorVisible = false
    }

    // --- Other windows ---

    function toggleLazyFocusedDialog(dialogLoader, visible, showAction, hideAction, activeOverride) {
        if (visible && (activeOverride ?? dialogLoader.focused))
            return hideAction()
        showAction()
        focusLazyDialog(dialogLoader)
    }
    function focusLazyDialog(loader) {
        loader.bringToFront()
    }
    function showLibraryDialog() {
        if (tools.library.open && tools.library.focused)
            return tools.library.hide()
        tools.library.show()
        Qt.callLater(focusLazyDialog, tools.library)
    }

    /// The action gets the Settings window as soon as that exists; a later one replaces it.
    function queueSettingsDialogAction(action) {
        pendingSettingsDialogAction = action
        Qt.callLater(runPendingSettingsDialogAction)
    }
    function runPendingSettingsDialogAction() {
        const action = pendingSettingsDialogAction
        if (!action || !tools.settings.item)
            return
        pendingSettingsDialogAction = null
        action(tools.settings.item)
    }
    function showSettingsPane(index, selector) {
        operatorState.settingsPaneIndex = index
        operatorState.showSettingsDialog()
        queueSettingsDialogAction(settings => {
            selector?.(settings)
            focusLazyDialog(tools.settings)
        })
    }
    function showSettingsFixTarget(index, selector, searchText) {
        showSettingsPane(index, settings => {
            selector?.(settings)
            settings.applySettingsSearch(searchText ?? "")
        })
    }
    function showMediaSettings() { showSettingsPane(2, settings => settings.showMediaTab()) }
    function showAudioSettings() { showSettingsPane(3, settings => settings.showAudioTab()) }

    // --- Keys, drops and reports ---

    function dispatchHotkey(actionId) {
        if (!profileLoginVisible)
            actions.run(actionId)
    }
    function focusWorkspace() {
        workspace.forceActiveFocus()
    }
    function takeKeyboardBack() {
        requestActivate()
        focusWorkspace()
    }
    function addMediaFolder(folder) {
        operatorState.addMediaFolderSource(String(folder))
    }
    /// The window's parts in a form that can be written down and compared.
    function uiParitySnapshot() {
        return {
            menus: menus.snapshot(),
            platform: Qt.platform.os,
            hotkeys: operatorState.hotkeyRows,
            functionKeys: operatorState.functionKeyHotbarRows,
            passed: true
        }
    }

    visible: true
    width: layout.defaultWidth
    height: layout.defaultHeight
    minimumWidth: Math.min(Screen.width, Screen.desktopAvailableWidth,
                           Math.max(layout.operatorMinWidth, columns.leastWidth + 2 * layout.columnPadding + frame.railWidth + frame.rightInset + 2 * frame.rim))
    minimumHeight: Math.min(layout.operatorMinHeight, greatestHeight)
    title: operatorState.sessionDisplayName ? "Kest - " + operatorState.sessionDisplayName : "Kest"
    color: operatorState.canvasColor

    onClosing: close => {
        close.accepted = false
        requestQuit()
    }
    onHotbarWantedChanged: {
        if (hotbarWanted)
            assistBarMode = "hotkeys"
        else if (assistBarMode === "hotkeys")
            assistBarMode = "tonight"
    }
    Component.onCompleted: {
        height = Math.min(height, greatestHeight) // what Zoom goes back to
        focusWorkspace()
        Qt.callLater(() => {
            applyWindowOpenMode()
            if (profileLoginVisible)
                tools.profileChooser.activateGate()
        })
    }

    Connections {
        target: operatorState
        function onOperatorWindowOpenModeChanged() { root.applyWindowOpenMode() }
        // The singer's entry is still closing then, and would take the focus with it. It may be open for the next name too,
        // or the song is being typed already.
        function onSongSearchRequested() {
            Qt.callLater(() => singersPanel.addEntryVisible || searchOverlay.visible || searchOverlay.openWithText(""))
        }
    }
    Timer {
        id: startupOpenWindowsTimer

        interval: 300
        repeat: true
        running: true
        onTriggered: {
            if (root.profileLoginVisible)
                return
            stop()
            operatorState.openStartupWindows()
            if (operatorState.startupOpenWindowEnabled("equalizer"))
                playback.karaoke.showEqualizerWindow()
        }
    }

    OperatorActions {
        id: actions

        singers: singersPanel
        queue: queuePanel
        utility: utilityPanel
        search: searchOverlay
        playback: playback
        tools: tools
        drawers: drawers
        onToggleRequested: view => root.toggleLazyFocusedDialog(view, view.wanted, view.show, view.hide)
        onLibraryRequested: root.showLibraryDialog()
        onSettingsPaneRequested: (pane, selector) => root.showSettingsPane(pane, selector)
        onSettingsFixRequested: (pane, selector, searchText) => root.showSettingsFixTarget(pane, selector, searchText)
        onAssistBarCycleRequested: root.cycleAssistBar()
        onWindowModeCycleRequested: root.cycleWindowMode()
        onThemeEditorToggleRequested: root.toggleThemeEditor()
        onThemeEditorFullscreenRequested: root.showThemeEditorFullscreen()
        onQuitRequested: root.requestQuit()
    }
    OperatorShortcuts {
        window: root
        actions: actions
        // A tool window may lie forgotten behind this one, and must not take its keys from there.
        active: !root.operatorDialogOpen || operatorState.focusedWindow === root
        searching: searchOverlay.visible
    }

    menuBar: OperatorMenuBar {
        id: menus

        window: root
        actions: actions
        enabled: !root.profileLoginVisible
        onMediaFolderChosen: folder => root.addMediaFolder(folder)
        onNewEventRequested: questions.askForNewEvent()
        onVenueRequested: row => questions.askForVenue(row)
    }

    ThemeFrame {
        id: frame

        readonly property real rim: visible ? 6 : 0

        anchors { fill: parent; margins: 6; leftMargin: 6 + drawers.reserve }
        z: -10
    }
    Column {
        id: top

        anchors { top: parent.top; left: parent.left; right: parent.right }
        anchors { topMargin: frame.rim + frame.verticalInset; rightMargin: frame.rim + frame.rightInset }
        anchors.leftMargin: drawers.reserve + frame.rim + frame.railWidth

        AssistBar {
            width: parent.width
            enabled: !searchOverlay.visible
            mode: root.assistBarMode
            actions: actions
            onTargetRequested: target => {
                root.focusWorkspace()
                actions.goTo(target)
            }
            onCycleRequested: root.cycleAssistBar()
        }
        TransportBar { id: transport; width: parent.width }
    }
    FocusScope {
        id: workspace

        objectName: "operatorWorkspace"
        palette.mid: operatorState.textSecondaryColor // of scroll bars; the style's grey is lost on a light theme
        anchors { top: top.bottom; left: top.left; right: top.right; bottom: unsavedWarning.top; margins: layout.columnPadding }
        focus: true

        // A letter of any alphabet or a digit. The engine of QML knows no \p{L}.
        readonly property var searchCharacter: /^[0-9A-Za-z\u00C0-\uFFFF]$/

        Keys.onPressed: event => {
            if (root.profileLoginVisible)
                return
            if (event.modifiers === Qt.NoModifier && (event.key === Qt.Key_Home || event.key === Qt.Key_End)) {
                event.accepted = true
                singersPanel.selectAbsolute(event.key === Qt.Key_Home ? 0 : singersPanel.singerProjection.length - 1)
                return
            }
            if (event.modifiers & ~(Qt.ShiftModifier | Qt.KeypadModifier) || !searchCharacter.test(event.text))
                return
            event.accepted = true
            searchOverlay.openWithText(event.text)
        }
        Keys.onEscapePressed: if (!root.operatorDialogOpen && !operatorState.settingsDialogVisible) singersPanel.toggleAddEntry()

        OperatorColumns {
            id: columns

            // What a drawer or a large font leaves may be too little: the panels get smaller then, and do not run into each other.
            width: parent.width / scale
            height: parent.height / scale
            scale: Math.max(0.5, Math.min(1, parent.width / neededWidth))
            transformOrigin: Item.TopLeft
            wantedUtilityHeight: utilityPanel.implicitHeight
            leastUtilityHeight: utilityPanel.leastHeight
            roomyUtilityHeight: utilityPanel.roomyHeight
            utilityComesFirst: utilityPanel.selectedPanel === "effects"
            utilityInFront: utilityPanel.resized
            wantedSingersHeight: singersPanel.implicitHeight
            singersHeaderWidth: singersPanel.implicitWidth
            queueHeaderWidth: queuePanel.implicitWidth
            singers: SingersPanel {
                id: singersPanel

                anchors.fill: parent
                timingTooltipsEnabled: !drawers.anyOpen
                onAddSongRequested: searchOverlay.openWithText("")
            }
            queue: QueuePanel {
                id: queuePanel

                anchors.fill: parent
                singerName: singersPanel.selectedSingerName
                singerKey: singersPanel.selectedSingerKey
                onAddSongRequested: searchOverlay.openWithText("")
            }
            utility: CompactUtilityPanel {
                id: utilityPanel

                anchors.fill: parent
            }
            playback: PlaybackColumn {
                id: playback

                anchors.fill: parent
                player: qtPlaybackPlayer
            }
        }
        FileDropArea {
            anchors.fill: parent
            z: -1 // under the Music decks, which take files for themselves
            onUrlDropped: url => root.addMediaFolder(url)
        }
    }
    SingerDismissLayer {
        anchors.fill: parent
        singers: singersPanel
        transport: transport
        onDismissed: root.focusWorkspace()
    }
    UnsavedNightWarning {
        id: unsavedWarning

        anchors { left: top.left; right: top.right; bottom: statusStrip.top }
        onEndShowRequested: questions.askForNewEvent()
    }
    StatusStrip {
        id: statusStrip

        objectName: "bottomStatusStrip"
        anchors { left: top.left; right: top.right; bottom: parent.bottom; bottomMargin: frame.rim + frame.verticalInset }
        singers: singersPanel.singerProjection
    }
    OperatorDrawers {
        id: drawers

        anchors.fill: parent
        themeEditorVisible: root.themeEditorVisible
        themeEditorFullscreen: root.themeEditorFullscreen
        themeEditorTargetWidth: root.themeEditorTargetWidth
        profileLoginVisible: root.profileLoginVisible
        onThemeEditorCloseRequested: root.closeThemeEditor()
        onThemeEditorFullscreenToggleRequested: root.themeEditorFullscreen = !root.themeEditorFullscreen
        onAddSingerRequested: name => singersPanel.addVenueSingerToRotation(name)
        onSingerManagementRequested: actions.run("showRemoteSingerManagement")
        onDismissed: root.focusWorkspace()
    }
    SearchOverlay {
        id: searchOverlay

        anchors.fill: parent
        freeTop: top.y + top.height
        onDismissed: root.focusWorkspace()
    }
    ToastCard {
        anchors { right: parent.right; bottom: unsavedWarning.top; margins: 18 }
        z: 220
    }
    OperatorQuestions {
        id: questions

        // Asked from a tool window, a question would wait unseen behind it.
        onOpenChanged: if (open) root.comeForward()
        onQuitConfirmed: {
            root.quitApproved = true
            root.quitAccepted()
        }
    }
    ActionKeyPrompts {
        id: actionKeyPrompts

        showing: !tools.shortcuts.focused && !tools.settings.focused && !root.profileLoginVisible
    }
    UpdateReviewDialog {
        id: updateReview

        controller: updates
    }

    ToolWindows {
        id: tools

        window: root
    }
    AudienceWindow { id: audience; playbackPlayer: qtPlaybackPlayer }
    KeyboardReturn { operatorWindow: root; audience: audience; asking: questions.open }
    KaraokePlayer { id: qtPlaybackPlayer }
    SoundboardPlayer { id: soundboardPlayer }
}
