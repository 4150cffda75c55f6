pragma Singleton

import QtQuick

/// The words that explain the program to its host.
QtObject {
    readonly property var tooltips: ({
        appMasterVolume: "Control the overall Kest output level before it reaches the room.",
        rotationStatus: "See singer count, queued songs, and the rotation duration.",
        previewTab: "Show the current karaoke preview and playback controls.",
        eqTab: "Open the karaoke equalizer and pitch/tempo tools.",
        remoteTab: "Review song requests sent from the audience remote.",
        liveToggleOn: "Remote requests are open for singers.",
        liveToggleOff: "Remote requests are closed for singers.",
        audienceToggleOn: "Hide the audience display window.",
        audienceToggleOff: "Show the audience display window.",
        previewPopout: "Open Preview, EQ, and Remote in a separate window.",
        panelReveal: "Show the Preview, EQ, and Remote panel.",
        panelCollapse: "Hide the Preview, EQ, and Remote panel.",
        fullScreenEnter: "Enter full screen.",
        fullScreenExit: "Leave full screen.",
        playbackSeek: "Drag to move to another place in the song.",
        musicVolume: "Set how loud the karaoke song is.",
        tempoReset: "Double-click to return to the song's own speed.",
        keyReset: "Double-click to return to the song's own key.",
        syncReset: "Double-click to show the lyrics when the song does.",
        tempoDown: "Play the song slower.",
        tempoUp: "Play the song faster.",
        keyDown: "Lower the key by a semitone.",
        keyUp: "Raise the key by a semitone.",
        syncEarlier: "Show the lyrics earlier.",
        syncLater: "Show the lyrics later.",
        eqLock: "Move all bands together.",
        eqSingerDefault: "Save, load, or reset this singer's own equalizer.",
        eqReset: "Set every band back to 0 dB.",
        eqTempo: "Change the speed of the song without changing its key.",
        eqKeyReset: "Return to the song's own key.",
        remoteRequestAdd: "Add the requested song to the singer's queue.",
        remoteRequestDeny: "Turn the request down.",
        queueTab: "Show the selected singer's queued songs.",
        historyTab: "Show what the selected singer has sung.",
        queueAdd: "Find a song for the selected singer.",
        queueOptions: "Sort, clear, or change how the queue plays.",
        queueItemActions: "Play, move, or remove this song.",
        historyActions: "Queue this song again or remove it from the history.",
        singersTab: "Show the singers in tonight's rotation.",
        singerAdd: "Add a singer to the rotation.",
        singerOptions: "Sort, clear, or change the rotation.",
        newSingerName: "Type a name and press Enter to add the singer.",
        musicDeckA: "Play and mix background music on deck A.",
        musicDeckB: "Play and mix background music on deck B.",
        helpOpen: "Open the guide to running a karaoke night."
    })

    function tip(name) {
        return tooltips[name] || ""
    }
    /// For a button that starts and stops the song, where one click may not be enough.
    function startStopTip(command) {
        return operatorState.safetyMode && operatorState.startStopProtection === "doubleClick" ? "Double-click: " + command : command
    }
}
