pragma ComponentBehavior: Bound
import QtQuick

/// The windows that the operator's window opens, and how each is shown and hidden.
Item {
    id: tools

    required property var window ///< the operator's window

    readonly property bool anyOpen: children.some(view => view.open)

    readonly property alias settings: settingsDialogLoader
    readonly property alias library: libraryDialog
    readonly property alias mediaPreflight: mediaPreflightDialogLoader
    readonly property alias fileEditor: fileEditorDialogLoader
    readonly property alias soundboard: soundboardDialogLoader
    readonly property alias recording: recordingDialogLoader
    readonly property alias remoteQueue: remoteQueueLoader
    readonly property alias singerManagement: remoteSingerManagementLoader
    readonly property alias profiles: profilesDialogLoader
    readonly property alias venues: djVenuesDialog
    readonly property alias profileChooser: profileLoginPanel
    readonly property alias sessions: sessionManagementDialogLoader
    readonly property alias history: historyDialogLoader
    readonly property alias statistics: statisticsDialogLoader
    readonly property alias sessionHistory: auditAdminPanel
    readonly property alias diagnostics: diagnosticsPanelLoader
    readonly property alias shortcuts: shortcutsDialogLoader
    readonly property alias help: helpDialog
    readonly property alias helpSearch: helpSearchDialog

    /// A window that shows by a flag of the operator's window, and clears it however it is hidden.
    component FlaggedView: LazyView {
        id: view

        required property var owner
        required property string flag

        function follow() {
            if (item)
                item.visible = wanted
        }

        eager: true
        wanted: owner[flag]
        show: () => owner[flag] = true
        hide: () => owner[flag] = false
        onWantedChanged: follow()
        onLoaded: follow()

        readonly property Connections windowConnections: Connections {
            target: view.item
            function onVisibleChanged() { view.owner[view.flag] = view.item.visible }
        }
    }

    LazyView {
        id: settingsDialogLoader

        objectName: "settingsDialogLoader"
        sourceComponent: SettingsDialog { built: settingsDialogLoader.status === Loader.Ready }
        wanted: operatorState.settingsDialogVisible
        show: () => operatorState.showSettingsDialog()
        hide: () => operatorState.hideSettingsDialog()
        onLoaded: tools.window.runPendingSettingsDialogAction()
    }
    Connections {
        target: settingsDialogLoader.item
        function onTypographyPreviewRequested() {
            typographyPreview.show()
            typographyPreview.bringToFront() // it may lie open behind
        }
    }
    FlaggedView {
        id: typographyPreview

        objectName: "typographyPreviewLoader"
        sourceComponent: TypographyPreviewDialog {}
        owner: tools.window
        flag: "typographyPreviewVisible"
    }

    // Songs and sounds
    LazyView {
        id: libraryDialog

        objectName: "libraryDialogLoader"
        sourceComponent: LibraryDialog { operatorWindow: tools.window }
        eager: true
        wanted: operatorState.library.dialogVisible
        show: () => operatorState.library.showDialog()
        hide: () => operatorState.library.hideDialog()
        onOpenChanged: {
            if (!open)
                Qt.callLater(tools.window.takeKeyboardBack)
        }
    }
    LazyView {
        id: mediaPreflightDialogLoader

        objectName: "mediaPreflightDialogLoader"
        sourceComponent: MediaPreflightDialog {}
        wanted: operatorState.library.preflightIssuesVisible
        show: () => operatorState.library.showPreflightIssues()
        hide: () => operatorState.library.hidePreflightIssues()
    }
    LazyView {
        id: fileEditorDialogLoader

        objectName: "fileEditorDialogLoader"
        sourceComponent: FileEditorDialog {}
        wanted: operatorState.fileEditorVisible
        show: () => operatorState.showFileEditor()
        hide: () => operatorState.hideFileEditor()
    }
    LazyView {
        id: soundboardDialogLoader

        objectName: "soundboardDialogLoader"
        wanted: operatorState.soundboardDialogVisible
        show: () => operatorState.showSoundboardDialog()
        hide: () => operatorState.hideSoundboardDialog()
        sourceComponent: SoundboardDialog {}
    }
    LazyView {
        id: recordingDialogLoader

        objectName: "recordingDialogLoader"
        wanted: operatorState.recordingDialogVisible
        show: () => operatorState.showRecordingDialog()
        hide: () => operatorState.hideRecordingDialog()
        sourceComponent: RecordingDialog {}
    }

    // Singers' phones
    LazyView {
        id: remoteQueueLoader

        objectName: "remoteQueueLoader"
        wanted: operatorState.remoteQueueVisible
        show: () => operatorState.showRemoteQueue()
        hide: () => operatorState.hideRemoteQueue()
        sourceComponent: RemoteQueuePanel {}
    }
    LazyView {
        id: remoteSingerManagementLoader

        objectName: "remoteSingerManagementLoader"
        wanted: operatorState.remoteSingerManagementVisible
        show: () => tools.window.selectedSingerName ? operatorState.showRemoteSingerManagementForSinger(tools.window.selectedSingerName)
                                                    : operatorState.showRemoteSingerManagement()
        hide: () => operatorState.hideRemoteSingerManagement()
        sourceComponent: RemoteSingerManagementDialog {}
    }

    // The DJ
    LazyView {
        id: profilesDialogLoader

        objectName: "profilesDialogLoader"
        sourceComponent: DJProfilesDialog {}
        wanted: operatorState.profilesDialogVisible
        show: () => operatorState.showProfilesDialog()
        hide: () => operatorState.hideProfilesDialog()
    }
    LazyView {
        id: djVenuesDialog

        objectName: "djVenuesDialogLoader"
        sourceComponent: DJVenuesDialog {}
        eager: true
        wanted: item?.visible ?? false // it shows and hides itself
        show: () => item.showVenues()
        hide: () => item.close()
    }
    LazyView {
        id: profileLoginPanel

        function activateGate() { item?.activateGate() }

        objectName: "profileLoginPanelLoader"
        sourceComponent: ProfileLoginPanel { objectName: "profileLoginPanel" }
        eager: true
        wanted: tools.window.profileLoginVisible
        onOpenChanged: {
            if (!open)
                Qt.callLater(tools.window.takeKeyboardBack)
        }
        onLoaded: {
            item.ownerWindow = tools.window
            item.visible = Qt.binding(() => wanted)
        }
    }
    Connections {
        target: profileLoginPanel.item
        function onAccepted() {
            operatorState.completeStartupProfileSelection()
            tools.window.focusWorkspace()
        }
    }

    // The night and the nights before
    LazyView {
        id: sessionManagementDialogLoader

        objectName: "sessionManagementDialogLoader"
        sourceComponent: SessionManagementDialog {}
        wanted: operatorState.sessionDialogVisible
        show: () => operatorState.showSessionDialog()
        hide: () => operatorState.hideSessionDialog()
    }
    LazyView {
        id: historyDialogLoader

        objectName: "historyDialogLoader"
        sourceComponent: HistoryDialog {}
        wanted: operatorState.historyDialogVisible
        show: () => operatorState.showHistoryDialog()
        hide: () => operatorState.hideHistoryDialog()
    }
    LazyView {
        id: statisticsDialogLoader

        objectName: "statisticsDialogLoader"
        sourceComponent: StatisticsDialog {}
        wanted: operatorState.statisticsDialogVisible
        show: () => operatorState.showStatisticsDialog()
        hide: () => operatorState.hideStatisticsDialog()
    }
    LazyView {
        id: auditAdminPanel

        objectName: "auditAdminPanelLoader"
        sourceComponent: AuditAdminPanel {}
        eager: true
        wanted: operatorState.auditAdminVisible
        show: () => operatorState.showAuditAdmin()
        hide: () => operatorState.hideAuditAdmin()
    }
    LazyView {
        objectName: "auditAdminGateLoader"
        sourceComponent: AuditAdminGate {}
        wanted: operatorState.auditAdminGateVisible
    }

    // The program itself
    LazyView {
        id: diagnosticsPanelLoader

        objectName: "diagnosticsPanelLoader"
        sourceComponent: DiagnosticsPanel {}
        wanted: operatorState.diagnosticsVisible
        show: () => operatorState.showDiagnostics()
        hide: () => operatorState.hideDiagnostics()
    }
    LazyView {
        objectName: "aboutDialogLoader"
        sourceComponent: AboutDialog {}
        eager: true
        wanted: operatorState.aboutDialogVisible
    }
    LazyView {
        id: shortcutsDialogLoader

        objectName: "shortcutsDialogLoader"
        sourceComponent: ShortcutsDialog {}
        eager: true
        wanted: operatorState.shortcutsDialogVisible
        show: () => operatorState.showShortcutsDialog()
        hide: () => operatorState.hideShortcutsDialog()
    }
    FlaggedView {
        id: helpDialog

        objectName: "helpDialogLoader"
        sourceComponent: HelpDialog {}
        owner: tools.window
        flag: "helpDialogVisible"
    }
    FlaggedView {
        id: helpSearchDialog

        objectName: "helpSearchDialogLoader"
        sourceComponent: HelpSearchDialog {}
        owner: tools.window
        flag: "helpSearchVisible"
        show: () => item.openWithQuery("")
    }
    Connections {
        target: helpSearchDialog.item
        function onResultActivated(chapterIndex, sectionIndex) {
            helpDialog.show()
            helpDialog.item?.showTopic(chapterIndex, sectionIndex)
        }
    }
}
