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
    readonly property bool updateReviewVisible: false
    readonly property alias sessionReadyConfirmationVisible: questions.sessionReadyVisible

    // How the window stands
    readonly property bool operatorFullscreen: visibility === Window.FullScreen
    property string assistBarMode: "tonight" ///< "tonight", "hotkeys" or "hidden"
    property bool quitApproved: false
    property bool windowModeApplied: false
    readonly property bool previewEqualizerVisible: playbackPanel.separateWindowVisible
    readonly property bool operatorDialogOpen: questions.open || actionKeyPrompts.open || profileLoginVisible || about.visible || shortcutsDialog.visible
                                               || playbackPanel.separateWindowVisible || typographyPreviewVisible
                                               || singersPanel.dialogOpen || queuePanel.dialogOpen || menus.choosingFolder
    readonly property string themeBodyFont: KestThemeLibrary.bodyFont
    readonly property string themeTitleFont: KestThemeLibrary.titleFont

    signal quitAccepted()

    function requestQuit() {
        if (operatorState.quitProtectionEnabled && !quitApproved) {
            comeForward()
            questions.askToQuit()
            return
        }
        quitAccepted()
    }
    function bringKestForward() {
        if (windowModeApplied)
            comeForward()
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
            width = layout.defaultWidth
            height = layout.defaultHeight
        } else {
            showMaximized()
        }
    }
    function cycleAssistBar() {
        assistBarMode = assistBarMode === "tonight" ? "hotkeys" : assistBarMode === "hotkeys" ? "hidden" : "tonight"
    }
    function togglePreviewEqualizer() {
        playbackPanel.toggleSeparateWindow()
    }

    function dispatchHotkey(actionId) {
        if (!profileLoginVisible)
            actions.run(actionId)
    }
    function focusWorkspace() {
        workspace.forceActiveFocus()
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
    minimumWidth: Math.max(layout.operatorMinWidth, columns.leastWidth + 2 * layout.columnPadding + frame.railWidth + frame.rightInset + 2 * frame.rim)
    minimumHeight: layout.operatorMinHeight
    title: operatorState.sessionDisplayName ? "Kest - " + operatorState.sessionDisplayName : "Kest"
    color: operatorState.canvasColor
    font.pixelSize: operatorState.applicationFontSize

    onClosing: close => {
        close.accepted = false
        requestQuit()
    }
    Component.onCompleted: {
        Qt.callLater(applyWindowOpenMode)
        focusWorkspace()
    }

    Connections {
        target: operatorState
        function onOperatorWindowOpenModeChanged() { root.applyWindowOpenMode() }
        // The singer's entry is still closing then, and would take the focus with it.
        function onSongSearchRequested() { Qt.callLater(searchOverlay.openWithText, "") }
    }
    readonly property bool hotbarWanted: operatorState.functionKeyHotbarVisible
    onHotbarWantedChanged: if (hotbarWanted) assistBarMode = "hotkeys"

    OperatorActions {
        id: actions

        window: root
        singers: singersPanel
        queue: queuePanel
        utility: utilityPanel
        search: searchOverlay
    }
    OperatorShortcuts {
        actions: actions
        active: !root.operatorDialogOpen && !searchOverlay.visible
    }

    menuBar: OperatorMenuBar {
        id: menus

        window: root
        actions: actions
        enabled: !root.profileLoginVisible
        onMediaFolderChosen: folder => root.addMediaFolder(folder)
        onNewEventRequested: questions.askForNewEvent()
    }

    ThemeFrame {
        id: frame

        readonly property real rim: visible ? 6 : 0

        anchors { fill: parent; margins: 6 }
        z: -10
    }
    Column {
        id: top

        anchors { top: parent.top; left: parent.left; right: parent.right }
        anchors { topMargin: frame.rim + frame.verticalInset; leftMargin: frame.rim + frame.railWidth; rightMargin: frame.rim + frame.rightInset }

        Item {
            id: tonightBar

            readonly property bool active: root.assistBarMode === "tonight"

            objectName: "tonightBar"
            width: parent.width
            height: active && (!operatorState.sessionReadyConfirmed || operatorState.upcomingAudienceAdSlots.length > 0) ? 42 : 0
            visible: height > 0
            clip: true

            Behavior on height { NumberAnimation { duration: 260; easing.type: Easing.OutCubic } }

            TonightBar {
                anchors { left: parent.left; right: parent.right; top: parent.top }
                height: 42
                displayActive: tonightBar.active && tonightBar.height > 1
                reaches: actions.reaches
                onTargetRequested: target => {
                    root.focusWorkspace()
                    actions.goTo(target)
                }
                onCycleRequested: root.cycleAssistBar()
            }
        }
        Item {
            width: parent.width
            height: 42
            visible: root.assistBarMode === "hotkeys"

            HotkeyBar {
                anchors { fill: parent; margins: 4 }
                actions: actions
            }
        }
        TransportBar {
            width: parent.width
            player: karaokePlayer
        }
    }
    FocusScope {
        id: workspace

        objectName: "operatorWorkspace"
        anchors { top: top.bottom; left: top.left; right: top.right; bottom: statusStrip.top; margins: layout.columnPadding }
        focus: true

        // A letter of any alphabet or a digit. The engine of QML knows no \p{L}.
        readonly property var searchCharacter: /^[0-9A-Za-z\u00C0-\uFFFF]$/

        Keys.onPressed: event => {
            if (event.modifiers === Qt.NoModifier && (event.key === Qt.Key_Home || event.key === Qt.Key_End)) {
                event.accepted = true
                singersPanel.selectAbsolute(event.key === Qt.Key_Home ? 0 : operatorState.singerRows.length - 1)
                return
            }
            if (event.modifiers & ~(Qt.ShiftModifier | Qt.KeypadModifier) || !searchCharacter.test(event.text))
                return
            event.accepted = true
            searchOverlay.openWithText(event.text)
        }
        Keys.onEscapePressed: if (!operatorState.settingsDialogVisible) singersPanel.toggleAddEntry()

        OperatorColumns {
            id: columns

            anchors.fill: parent
            singers: SingersPanel {
                id: singersPanel

                anchors.fill: parent
                timingTooltipsEnabled: !root.operatorDialogOpen
                singerManagementAvailable: actions.available("showRemoteSingerManagement")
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
            playback: PlaybackPanel {
                id: playbackPanel

                width: parent.width
                height: revealed ? parent.height : collapsedHeight
                playbackPlayer: karaokePlayer
                remoteAvailable: actions.available("showRemoteQueue")
            }
        }
        DropArea {
            anchors.fill: parent
            keys: ["text/uri-list"]
            onDropped: drop => drop.urls.forEach(root.addMediaFolder)
        }
    }
    SingerDismissLayer {
        anchors.fill: parent
        singers: singersPanel
        onDismissed: root.focusWorkspace()
    }
    StatusStrip {
        id: statusStrip

        objectName: "bottomStatusStrip"
        anchors { left: top.left; right: top.right; bottom: parent.bottom; bottomMargin: frame.rim + frame.verticalInset }
    }
    SearchOverlay {
        id: searchOverlay

        anchors.fill: parent
        z: 50
        onDismissed: root.focusWorkspace()
    }
    ToastCard {
        anchors { right: parent.right; bottom: statusStrip.top; margins: 18 }
        z: 100
    }
    OperatorQuestions {
        id: questions

        onQuitConfirmed: {
            root.quitApproved = true
            root.quitAccepted()
        }
    }

    AboutDialog { id: about }
    ActionKeyPrompts {
        id: actionKeyPrompts

        showing: !shortcutsDialog.visible && !root.profileLoginVisible
    }
    ShortcutsDialog { id: shortcutsDialog }
    AudienceWindow { playbackPlayer: karaokePlayer }
    KaraokePlayer { id: karaokePlayer }
}
