import QtQuick
import QtMultimedia

/// Decodes the karaoke song. Its sound goes to the karaoke processor, which plays it; this follows the operator state and
/// tells it where the song stands.
MediaPlayer {
    id: player

    property real pendingPosition: -1 ///< Asked for before the media could seek.

    function load() {
        operatorState.mainAudioPipeline?.reset()
        pendingPosition = -1
        if (uiSmokeMode || !operatorState.currentPath)
            source = ""
        else if (operatorState.currentMediaDevice)
            setSourceDevice(operatorState.currentMediaDevice, operatorState.currentMediaUrl)
        else
            source = operatorState.currentMediaUrl
        follow()
    }
    function follow() {
        const status = operatorState.playbackStatus
        if (status === "playing" && playbackState !== MediaPlayer.PlayingState)
            play()
        else if (status === "paused" && playbackState !== MediaPlayer.PausedState)
            pause()
        else if (status === "stopped" && playbackState !== MediaPlayer.StoppedState)
            stop()
    }
    function moveTo(milliseconds) {
        operatorState.mainAudioPipeline?.reset()
        pendingPosition = seekable ? -1 : milliseconds
        if (seekable)
            position = milliseconds
    }

    objectName: "karaokeMediaPlayer"
    audioBufferOutput: operatorState.mainAudioBufferOutput
    playbackRate: operatorState.playbackTempo

    onSeekableChanged: {
        if (seekable && pendingPosition >= 0)
            moveTo(pendingPosition)
    }
    onMediaStatusChanged: {
        if (mediaStatus === MediaPlayer.EndOfMedia && operatorState.playbackStatus !== "stopped")
            operatorState.mainAudioPipeline?.finishStream()
    }
    onErrorOccurred: (error, errorString) => operatorState.reportPlaybackError(errorString)

    readonly property Connections stateConnections: Connections {
        target: operatorState
        function onCurrentMediaSourceChanged() { player.load() }
        function onPlaybackControlsChanged() { player.follow() }
        function onSeekRequested(positionMilliseconds) { player.moveTo(positionMilliseconds) }
        function onRestorePlaybackPositionRequested(positionMilliseconds) { player.moveTo(positionMilliseconds) }
    }
    readonly property Connections pipelineConnections: Connections {
        target: operatorState.mainAudioPipeline
        function onDrained() { operatorState.finishCurrentPlayback() }
    }
    readonly property Timer progress: Timer {
        interval: operatorState.currentCdgPath ? 33 : 100
        repeat: true
        running: player.playbackState === MediaPlayer.PlayingState
        onTriggered: operatorState.updatePlaybackProgress(player.position, player.duration)
    }
    property real routeVolume: operatorState.effectiveMusicVolume
    Behavior on routeVolume { NumberAnimation { duration: 100 } }
    onRouteVolumeChanged: operatorState.setMainAudioRouteVolume(routeVolume)

    Component.onCompleted: {
        operatorState.setMainAudioRouteVolume(routeVolume)
        load()
    }
}
