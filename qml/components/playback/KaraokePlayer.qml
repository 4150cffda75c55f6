import QtQuick
import QtMultimedia

/// Decodes the karaoke song for the karaoke processor, which plays it. It follows the operator state and tells it where the
/// song stands.
MediaPlayer {
    id: player

    property real pendingPosition: -1 ///< Asked for before the song could seek.
    property string pendingPath: ""   ///< The song that was meant.
    property bool endReached: false   ///< Every sound of the song is decoded; the processor plays the rest of it.
    property real framesAtLoad: 0     ///< What the processor had played before this song.

    function load() {
        framesAtLoad = operatorState.mainAudioPipeline.renderedFrames
        operatorState.mainAudioPipeline.reset()
        endReached = false
        if (pendingPath !== operatorState.currentPath)
            pendingPosition = -1
        // The property `source` knows nothing of devices: to clear it would leave the last song playing.
        if (uiSmokeMode || !operatorState.currentMediaDevice)
            setSource("")
        else
            setSourceDevice(operatorState.currentMediaDevice, operatorState.currentMediaUrl)
        follow()
    }
    function follow() {
        const status = operatorState.playbackStatus
        operatorState.mainAudioPipeline.setTransportState(status)
        operatorState.setMainAudioRouteVolume(operatorState.effectiveMusicVolume)
        if (operatorState.currentPath === "" || status === "stopped") {
            endReached = false
            if (playbackState !== MediaPlayer.StoppedState)
                stop()
        } else if (endReached) {
            return // from its end the player would begin the song again
        } else if (status === "playing") {
            if (mediaStatus === MediaPlayer.InvalidMedia)
                Qt.callLater(reportInvalid)
            else if (playbackState !== MediaPlayer.PlayingState)
                play()
        } else if (playbackState !== MediaPlayer.PausedState) {
            pause()
        }
    }
    /// Such a player has sent its one error when the song was loaded, and takes Play in silence.
    function reportInvalid() {
        if (mediaStatus === MediaPlayer.InvalidMedia && operatorState.playbackStatus === "playing")
            reportError(errorString)
    }
    function reportError(reason: string) {
        const name = operatorState.currentPath.split("/").pop()
        operatorState.reportPlaybackError(name === "" || reason === "" ? reason : name + ": " + reason)
    }
    function moveTo(milliseconds) {
        pendingPath = operatorState.currentPath
        pendingPosition = milliseconds
        movePending()
    }
    function movePending() {
        // A player that was resumed after a seek says "buffering" for the rest of the song, so that is nothing to wait for.
        const loaded = ![MediaPlayer.NoMedia, MediaPlayer.LoadingMedia, MediaPlayer.InvalidMedia].includes(mediaStatus)
        if (pendingPosition < 0 || !seekable || !loaded)
            return
        const target = duration > 0 ? Math.min(pendingPosition, duration) : pendingPosition
        pendingPosition = -1
        position = target
        operatorState.updatePlaybackProgress(target, duration)
        if (playbackState === MediaPlayer.StoppedState) // it stops at the end, before the room has heard that
            follow()
    }
    function report() {
        if (operatorState.currentPath !== "" && pendingPosition < 0)
            operatorState.updatePlaybackProgress(position, duration)
    }

    objectName: "karaokeMediaPlayer"
    audioBufferOutput: operatorState.mainAudioBufferOutput // qmllint disable missing-type
    playbackRate: operatorState.playbackTempo * operatorState.mainAudioPipeline.decodingPace

    onSeekableChanged: movePending()
    onDurationChanged: report()
    onMediaStatusChanged: {
        movePending()
        if (mediaStatus !== MediaPlayer.EndOfMedia || operatorState.playbackStatus !== "playing")
            return
        endReached = true
        operatorState.mainAudioPipeline.finishStream()
    }
    onErrorOccurred: (error, errorString) => reportError(errorString)
    Component.onCompleted: {
        load()
        if (operatorState.playbackPositionMilliseconds > 0) // of a song that came back before this player was there
            moveTo(operatorState.playbackPositionMilliseconds)
    }

    readonly property Connections stateConnections: Connections {
        target: operatorState
        function onCurrentMediaSourceChanged() { player.load() }
        function onPlaybackControlsChanged() { player.follow() }
        function onChanged() { player.follow() }
        function onRestorePlaybackPositionRequested(positionMilliseconds) { player.moveTo(positionMilliseconds) }
        function onSeekRequested(positionMilliseconds) {
            operatorState.mainAudioPipeline.reset()
            player.endReached = false
            player.moveTo(positionMilliseconds)
            operatorState.mainAudioPipeline.reset() // the old place's decoder may have handed over one more buffer
        }
    }
    readonly property Connections pipelineConnections: Connections {
        target: operatorState.mainAudioPipeline
        function onDrained() {
            if (!player.endReached)
                return
            // Noise with a song's name opens and ends like a song, but none of it decodes.
            const skippedWhole = player.duration > 0 && player.duration <= 1000 * operatorState.karaokeSkipSeconds
            if (skippedWhole || operatorState.mainAudioPipeline.renderedFrames > player.framesAtLoad)
                operatorState.finishCurrentPlayback()
            else
                player.reportError("The file holds no sound that can be played")
        }
    }
    readonly property Timer progress: Timer {
        interval: 33 // of lyrics and fades
        repeat: true
        running: player.playbackState === MediaPlayer.PlayingState
        onTriggered: player.report()
    }
}
