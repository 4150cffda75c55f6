pragma ComponentBehavior: Bound
import QtQuick
import QtMultimedia

/// Decodes a deck's track for the deck's processor, which plays it. It has no audio output: even a silent one opens the
/// default device, and hangs the player when that is unplugged.
MediaPlayer {
    id: player

    required property bool deckA
    required property var pipeline

    property bool reachedEnd: false ///< Every sound of the track is decoded; the processor plays the rest of it.
    property bool holdsNoSound: false
    property bool isSought: false     ///< From there on it may have no more to play.
    property bool wasAudible: false

    // Asked anew each time: new media are announced before the properties that bindings follow.
    function deckStatus(): string { return deckA ? operatorState.fillerDeckAStatus : operatorState.fillerDeckBStatus }
    function deckPath(): string { return deckA ? operatorState.fillerDeckAPath : operatorState.fillerDeckBPath }

    function startStream() {
        pipeline.reset()
        reachedEnd = false
    }
    function loadCurrentSource() {
        startStream()
        holdsNoSound = isSought = false
        const device = deckA ? operatorState.fillerDeckAMediaDevice : operatorState.fillerDeckBMediaDevice
        const url = deckA ? operatorState.fillerDeckAMediaUrl : operatorState.fillerDeckBMediaUrl
        if (uiSmokeMode || !device)
            setSource("") // the property `source` knows nothing of devices
        else
            setSourceDevice(device, url)
        syncWithState()
    }
    function syncWithState() {
        const status = deckStatus()
        const audible = status === "playing" || status === "fadingIn"
        if (audible && !wasAudible && reachedEnd) // or the processor would play the old tail first
            startStream()
        wasAudible = audible
        pipeline.setTransportState(audible || status === "fadingOut" ? "playing" : status)
        if (status === "idle" || deckPath() === "") {
            reachedEnd = false
            if (playbackState !== MediaPlayer.StoppedState)
                stop()
            if (position !== 0)
                position = 0
        } else if (audible && !reachedEnd && playbackState !== MediaPlayer.PlayingState) {
            play()
        } else if (status === "paused" && reachedEnd) { // too close to the end to go on from there
            Qt.callLater(reportEnd)
        } else if (status === "paused" && playbackState === MediaPlayer.PlayingState) {
            pause()
        }
    }
    function seek(milliseconds: real) {
        startStream()
        isSought = true
        position = milliseconds
        report()
        syncWithState()
    }
    function report() { operatorState.updateFillerDeckProgress(deckA, position, duration) }
    function reportEnd() {
        if (reachedEnd && holdsNoSound)
            operatorState.reportFillerError(deckA, "The file holds no sound that can be played")
        else if (reachedEnd)
            operatorState.finishFillerDeck(deckA)
    }

    audioBufferOutput: deckA ? operatorState.fillerDeckAAudioBufferOutput : operatorState.fillerDeckBAudioBufferOutput // qmllint disable missing-type
    playbackRate: pipeline.decodingPace

    onDurationChanged: Qt.callLater(report) // a cued deck shows its length too
    onMediaStatusChanged: {
        if (mediaStatus !== MediaPlayer.EndOfMedia)
            return
        reachedEnd = true
        // Noise with a track's name opens and ends like a track, but none of it decodes.
        holdsNoSound = !isSought && !pipeline.hasReceivedSound()
        if (holdsNoSound)
            Qt.callLater(reportEnd)
        else
            pipeline.finishStream()
    }
    onErrorOccurred: (error, errorString) => {
        if (error !== MediaPlayer.NoError)
            operatorState.reportFillerError(deckA, errorString)
    }
    Component.onCompleted: loadCurrentSource()

    readonly property Connections stateConnections: Connections {
        target: operatorState
        function onFillerMediaSourceChanged(deckA: bool) {
            if (deckA === player.deckA)
                player.loadCurrentSource()
        }
        function onChanged() { player.syncWithState() }
        function onPlaybackControlsChanged() { player.syncWithState() }
    }
    readonly property Connections pipelineConnections: Connections {
        target: player.pipeline
        function onDrained() { player.reportEnd() }
    }
}
