import QtQuick

/// Everything the operator can ask for by key, menu or hotbar, by the action's id. Whatever shows an action that is not
/// available at the moment is disabled.
QtObject {
    id: actions

    required property SingersPanel singers
    required property QueuePanel queue
    required property CompactUtilityPanel utility
    required property SearchOverlay search
    required property PlaybackColumn playback
    required property ToolWindows tools
    required property OperatorDrawers drawers

    // What only the operator's window can do.
    signal toggleRequested(LazyView view)
    signal libraryRequested()
    signal settingsPaneRequested(int pane, var selector)
    signal settingsFixRequested(int pane, var selector, string searchText)
    signal assistBarCycleRequested()
    signal windowModeCycleRequested()
    signal themeEditorToggleRequested()
    signal themeEditorFullscreenRequested()
    signal quitRequested()

    function available(id) {
        const action = table[id]
        return action !== undefined && (action.when?.() ?? true)
    }
    function run(id) {
        if (available(id))
            table[id].run()
    }
    /// The place that an action leads to, if any.
    function viewOf(id) {
        return table[id]?.view ?? null
    }
    /// Whether the Tonight bar can lead there.
    function reaches(target) {
        return available(places[target])
    }
    function goTo(target) {
        run(places[target])
    }

    function does(run, when) {
        return { run: run, when: when }
    }
    function leadsTo(view, run, when) {
        return { view: view, run: run, when: when }
    }
    /// Opens a window or brings it to the front; from within that window, closes it.
    function toggles(view) {
        return leadsTo(view, () => toggleRequested(view))
    }
    function opens(view, when) {
        return leadsTo(view, () => {
            view.show()
            view.bringToFront()
        }, when)
    }
    function fixes(pane, selector, searchText) {
        return leadsTo(tools.settings, () => settingsFixRequested(pane, selector, searchText))
    }
    function volumeStep(step) {
        operatorState.musicVolume = Math.max(0, Math.min(1, operatorState.musicVolume + step))
    }
    function toggleMusicWindow() {
        if (playback.music.item.dialogActive)
            playback.music.hide()
        else
            playback.music.show()
    }

    readonly property var table: ({
        // Singers and their songs
        addSinger: does(() => {
            if (search.visible)
                search.closeOverlay()
            singers.closeContextMenu() || singers.showAddEntry()
        }),
        moveSingerUp: does(() => singers.moveSelected(-1)),
        moveSingerDown: does(() => singers.moveSelected(1)),
        selectPreviousSinger: does(() => singers.selectRelative(-1)),
        selectNextSinger: does(() => singers.selectRelative(1)),
        selectPreviousSingerAlt: does(() => singers.selectRelative(-1)),
        selectNextSingerAlt: does(() => singers.selectRelative(1)),
        moveSongUp: does(() => queue.moveSelected(-1)),
        moveSongDown: does(() => queue.moveSelected(1)),
        selectPreviousQueueSong: does(() => queue.selectRelative(-1)),
        selectNextQueueSong: does(() => queue.selectRelative(1)),
        openSearch: does(() => search.openWithText("")),
        addSongFiles: does(() => queue.chooseSongFiles(), () => operatorState.selectedSingerIndex >= 0),
        undo: does(() => operatorState.undo(), () => operatorState.undoCount > 0),
        redo: does(() => operatorState.redo(), () => operatorState.redoCount > 0),

        // The song
        togglePlayback: does(() => operatorState.activatePrimaryPlaybackControl()),
        increasePlaybackVolume: does(() => volumeStep(0.05)),
        decreasePlaybackVolume: does(() => volumeStep(-0.05)),
        jogBackward: does(() => operatorState.jogPlayback(-operatorState.jogSeconds)),
        jogForward: does(() => operatorState.jogPlayback(operatorState.jogSeconds)),
        toggleKaraokePanelMode: does(() => operatorState.toggleKaraokePanelMode()),
        togglePreviewEqualizer: does(() => playback.karaoke.toggleSeparateWindow()),

        // The operator's window
        showQueueTab: does(() => queue.showTab("queue")),
        showHistoryTab: does(() => utility.showHistory()),
        toggleFunctionKeyHotbar: does(() => assistBarCycleRequested()),
        toggleFullscreen: does(() => windowModeCycleRequested()),
        resetApplicationFontSize: does(() => operatorState.applicationFontSize = 20),
        toggleThemeEditor: leadsTo(drawers.themeEditor, () => themeEditorToggleRequested()),
        showThemeEditorFullscreen: leadsTo(drawers.themeEditor, () => themeEditorFullscreenRequested()),
        toggleSingerDrawer: leadsTo(drawers.venueSingers, () => drawers.toggleVenueSingers()),
        cycleFillerDeckView: leadsTo(playback.music, () => operatorState.cycleFillerDeckView()),
        quit: does(() => quitRequested()),

        // The room
        toggleAudience: does(() => operatorState.audienceVisible ? operatorState.hideAudience() : operatorState.showAudience()),
        showAudience: does(() => operatorState.showAudience()),
        toggleAudienceFullscreen: does(() => operatorState.toggleAudienceFullscreen()),

        // Other windows
        showLibraryDialog: leadsTo(tools.library, () => libraryRequested()),
        runMediaPreflight: does(() => operatorState.runMediaPreflight()),
        showMediaPreflightIssues: opens(tools.mediaPreflight),
        showFileEditor: toggles(tools.fileEditor),
        showFillerDialog: leadsTo(playback.music, () => toggleMusicWindow()),
        showSoundboardDialog: toggles(tools.soundboard),
        showRecordingDialog: toggles(tools.recording),
        showRemoteQueue: toggles(tools.remoteQueue),
        showRemoteSingerManagement: toggles(tools.singerManagement),
        showProfilesDialog: toggles(tools.profiles),
        showVenuesDialog: opens(tools.venues, () => operatorState.selectedDJProfileId !== "default"),
        showSessionManagement: toggles(tools.sessions),
        showHistoryDialog: toggles(tools.history),
        showStatisticsDialog: toggles(tools.statistics),
        toggleSessionHistory: leadsTo(tools.sessionHistory, () => tools.sessionHistory.wanted ? tools.sessionHistory.hide() : tools.sessionHistory.show()),
        showDiagnostics: toggles(tools.diagnostics),
        showShortcuts: toggles(tools.shortcuts),
        showHelpDialog: toggles(tools.help),
        searchHelp: opens(tools.helpSearch),

        // Settings
        showSettingsDialog: toggles(tools.settings),
        showMediaSettings: leadsTo(tools.settings, () => settingsPaneRequested(2, settings => settings.showMediaTab())),
        showAudioSettings: leadsTo(tools.settings, () => settingsPaneRequested(3, settings => settings.showAudioTab())),
        fixMediaSources: fixes(2, settings => settings.showMediaTab(), "media sources"),
        fixAudioOutput: fixes(3, settings => settings.showAudioTab(), "audio output"),
        fixAudienceWindow: fixes(7, settings => settings.showAudienceTab(), "audience window"),
        fixRemoteQueue: fixes(10, null, "remote queue"),
        fixAdCards: fixes(13, settings => settings.showAdsTab(), "ad cards")
    })

    // What the Tonight bar asks for, and the action that opens it.
    readonly property var places: ({
        "profiles": "showProfilesDialog",
        "library": "showLibraryDialog",
        "media-settings": "fixMediaSources",
        "media-preflight-run": "runMediaPreflight",
        "media-preflight-issues": "showMediaPreflightIssues",
        "audio-settings": "fixAudioOutput",
        "audience-show": "showAudience",
        "audience-settings": "fixAudienceWindow",
        "audience-ads": "fixAdCards",
        "remote-queue": "showRemoteQueue",
        "remote-settings": "fixRemoteQueue",
        "recovery-sessions": "showSessionManagement",
        "queue": "showQueueTab",
        "add-singer": "addSinger",
        "search": "openSearch"
    })
}
