import QtQuick

/// Everything the operator can ask for by key, menu or hotbar, by the action's id. An action of a window that is not part
/// of the program is not available, and whatever shows it is disabled.
QtObject {
    id: actions

    required property var window ///< the operator's window
    required property var singers
    required property var queue
    required property var utility
    required property var search

    readonly property var library: operatorState.library

    function available(id) {
        return id in table
    }
    function run(id) {
        if (available(id))
            table[id]()
    }
    /// Whether the Tonight bar can lead there; an action of a missing window leads nowhere.
    function reaches(target) {
        return available(places[target])
    }
    function goTo(target) {
        run(places[target])
    }
    function volumeStep(step) {
        operatorState.musicVolume = Math.max(0, Math.min(1, operatorState.musicVolume + step))
    }

    readonly property var table: ({
        addSinger: () => singers.closeContextMenu() || singers.showAddEntry(),
        togglePlayback: () => operatorState.activatePrimaryPlaybackControl(),
        increasePlaybackVolume: () => volumeStep(0.05),
        decreasePlaybackVolume: () => volumeStep(-0.05),
        resetApplicationFontSize: () => operatorState.applicationFontSize = 20,
        toggleFullscreen: () => window.cycleWindowMode(),
        jogBackward: () => operatorState.jogPlayback(-operatorState.jogSeconds),
        jogForward: () => operatorState.jogPlayback(operatorState.jogSeconds),
        moveSingerUp: () => singers.moveSelected(-1),
        moveSingerDown: () => singers.moveSelected(1),
        moveSongUp: () => queue.moveSelected(-1),
        moveSongDown: () => queue.moveSelected(1),
        selectPreviousSinger: () => singers.selectRelative(-1),
        selectNextSinger: () => singers.selectRelative(1),
        selectPreviousSingerAlt: () => singers.selectRelative(-1),
        selectNextSingerAlt: () => singers.selectRelative(1),
        selectPreviousQueueSong: () => queue.selectRelative(-1),
        selectNextQueueSong: () => queue.selectRelative(1),
        openSearch: () => search.openWithText(""),
        toggleKaraokePanelMode: () => operatorState.toggleKaraokePanelMode(),
        togglePreviewEqualizer: () => window.togglePreviewEqualizer(),
        showQueueTab: () => queue.showTab("queue"),
        showHistoryTab: () => utility.showHistory(),
        toggleFunctionKeyHotbar: () => window.cycleAssistBar(),
        showShortcuts: () => operatorState.shortcutsDialogVisible ? operatorState.hideShortcutsDialog()
                                                                  : operatorState.showShortcutsDialog(),
        toggleAudience: () => operatorState.audienceVisible ? operatorState.hideAudience() : operatorState.showAudience(),
        showAudience: () => operatorState.showAudience(),
        runMediaPreflight: () => operatorState.runMediaPreflight(),
        quit: () => window.requestQuit()
    })

    // What the Tonight bar asks for, and the action that opens it.
    readonly property var places: ({
        "profiles": "showProfilesDialog",
        "library": "showLibraryDialog",
        "media-settings": "showMediaSettings",
        "media-preflight-run": "runMediaPreflight",
        "media-preflight-issues": "showMediaPreflightIssues",
        "audio-settings": "showAudioSettings",
        "audience-show": "showAudience",
        "audience-settings": "showAudienceSettings",
        "audience-ads": "showAdCards",
        "remote-queue": "showRemoteQueue",
        "remote-settings": "showRemoteSettings",
        "recovery-sessions": "showSessionManagement",
        "queue": "showQueueTab",
        "add-singer": "addSinger",
        "search": "openSearch"
    })
}
