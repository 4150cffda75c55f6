.pragma library

const groups = [
    { id: "functionKeys", title: "Function Keys", actions: [
        "selectPreviousSingerAlt", "selectNextSingerAlt", "selectPreviousQueueSong", "selectNextQueueSong",
        "toggleThemeEditor", "showThemeEditorFullscreen", "toggleKaraokePanelMode", "showRemoteSingerManagement",
        "cycleFillerDeckView", "showFillerDialog", "showLibraryDialog", "showHistoryTab", "showHistoryDialog",
        "showStatisticsDialog", "toggleFullscreen", "showSettingsDialog"] },
    { id: "global", title: "Global", actions: [
        "addSinger", "togglePlayback", "openSearch", "toggleSingerDrawer", "toggleFunctionKeyHotbar", "showQueueTab",
        "showMediaSettings", "showAudioSettings", "showRecordingDialog", "resetApplicationFontSize"] },
    { id: "movement", title: "Movement & Playback", actions: [
        "selectPreviousSinger", "selectNextSinger", "moveSingerUp", "moveSingerDown", "moveSongUp", "moveSongDown",
        "jogBackward", "jogForward", "increasePlaybackVolume", "decreasePlaybackVolume"] },
    { id: "search", title: "Search", actions: [
        "queueSearchSelection", "searchMoveUp", "searchMoveDown", "searchExtendUp", "searchExtendDown",
        "searchClearOrClose", "searchDeleteCharacter"] }
]

/// The rows of each group, by the group's id.
function grouped(hotkeyRows) {
    const byAction = new Map(hotkeyRows.map(row => [row.id, row]))
    const rows = {}
    for (const group of groups)
        rows[group.id] = group.actions.map(id => byAction.get(id)).filter(row => row)
    return rows
}

function shortcutSequenceLabel(sequence) {
    return String(sequence ?? "").trim() ? sequence : "Unassigned"
}
