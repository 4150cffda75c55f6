import QtQuick
import QtMultimedia

/// Shows the picture of a video song without its sound, in step with what the room hears. A picture that cannot be shown
/// never stops the song.
VideoPlayer {
    id: follower

    property bool shown: false
    property bool broken: false ///< The current song's picture cannot be shown.
    property bool reopening: false
    property real pace: 1       ///< Above 1 while the picture catches up with the sound.

    /// Of a file whose drive went away the player sees no more, even when the drive is back.
    function reopen() {
        reopening = true
        broken = false
        reopening = false
    }
    function syncTransport() {
        const status = operatorState.playbackStatus
        if (!shown || file == "") {
            if (playbackState !== MediaPlayer.StoppedState)
                stop()
            return
        }
        syncPosition()
        if (status === "playing" && playbackState !== MediaPlayer.PlayingState && mediaStatus !== MediaPlayer.EndOfMedia)
            play()
        else if (status === "paused" && playbackState !== MediaPlayer.PausedState)
            pause()
        else if (status === "stopped" && playbackState !== MediaPlayer.StoppedState)
            stop()
    }
    function syncPosition() {
        const untilSeen = 20 // a frame is painted a little after it is due
        const heard = operatorState.mainAudioPipeline.heardPosition(operatorState.playbackPositionMilliseconds)
        const behind = Math.max(0, heard) + untilSeen * operatorState.playbackTempo - position
        if (shown && seekable && Math.abs(behind) > 450)
            position = Math.max(0, heard)
        pace = Math.abs(behind) < 15 ? 1 : 1 + Math.max(-0.2, Math.min(0.2, behind / 500))
    }

    file: shown && !reopening ? operatorState.currentMediaUrl : ""
    playbackRate: operatorState.playbackTempo * pace

    onOpened: syncTransport()
    onPositionChanged: syncPosition()
    onMediaStatusChanged: {
        if (mediaStatus === MediaPlayer.LoadedMedia || mediaStatus === MediaPlayer.BufferedMedia)
            syncTransport()
    }
    onErrorOccurred: (error, errorString) => {
        console.warn("The video picture cannot be shown:", errorString)
        broken = true
    }

    readonly property Connections operatorConnections: Connections {
        target: operatorState
        function onChanged() { follower.syncTransport() }
        function onPlaybackControlsChanged() { follower.syncTransport() }
        function onCurrentMediaSourceChanged() {
            follower.reopen()
            follower.syncTransport()
        }
        function onSeekRequested(positionMilliseconds) {
            if (follower.broken)
                follower.reopen()
            if (follower.shown && follower.seekable)
                follower.position = positionMilliseconds
        }
    }
}
