import QtQuick
import QtMultimedia

/// Shows the picture of a video song without its sound, in step with the karaoke player. A picture that cannot be shown
/// never stops the song.
MediaPlayer {
    id: follower

    property var followedPlayer
    property bool shown: false
    property bool broken: false ///< The current song's picture cannot be shown.

    function syncTransport() {
        const status = operatorState.playbackStatus
        if (!shown || source == "") {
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
        const target = Math.max(0, operatorState.playbackPositionMilliseconds)
        if (shown && seekable && Math.abs(position - target) > 450)
            position = target
    }

    source: shown ? operatorState.currentMediaUrl : ""
    playbackRate: followedPlayer ? followedPlayer.playbackRate : 1

    onSourceChanged: syncTransport()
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
        function onPlaybackProgressChanged() { follower.syncPosition() }
        function onCurrentMediaSourceChanged() {
            follower.broken = false
            follower.syncTransport()
        }
        function onSeekRequested(positionMilliseconds) {
            if (follower.shown && follower.seekable)
                follower.position = positionMilliseconds
        }
    }
}
