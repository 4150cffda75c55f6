pragma ComponentBehavior: Bound
import QtQuick

/// One Music deck as all its views see it: what the operator state says of it, its player and its level.
QtObject {
    id: deck

    required property bool deckA

    readonly property string letter: deckA ? "A" : "B"
    readonly property string deckName: deckA ? "DECK A" : "DECK B"
    readonly property color color: KestThemeLibrary.themeTextColor(deckA ? operatorState.accentColor : "#00C98B")
    readonly property string trackTitle: deckA ? operatorState.fillerDeckATitle : operatorState.fillerDeckBTitle
    readonly property string path: deckA ? operatorState.fillerDeckAPath : operatorState.fillerDeckBPath
    readonly property string status: deckA ? operatorState.fillerDeckAStatus : operatorState.fillerDeckBStatus
    readonly property bool audible: status === "playing" || status === "fadingIn"
    readonly property bool running: audible || status === "fadingOut"
    readonly property real positionMilliseconds: deckA ? operatorState.fillerDeckAPositionMilliseconds
                                                       : operatorState.fillerDeckBPositionMilliseconds
    readonly property real durationMilliseconds: deckA ? operatorState.fillerDeckADurationMilliseconds
                                                       : operatorState.fillerDeckBDurationMilliseconds
    readonly property real gain: deckA ? operatorState.fillerDeckAGain : operatorState.fillerDeckBGain
    readonly property bool autoFade: deckA ? operatorState.fillerDeckAAutoFadeEnabled : operatorState.fillerDeckBAutoFadeEnabled
    readonly property string autoFadeCommand: autoFade ? "Disable Deck End Fade" : "Enable Deck End Fade"
    readonly property var pipeline: deckA ? operatorState.fillerAudioPipelineA : operatorState.fillerAudioPipelineB

    property bool spectralMeterVisible: false ///< The bands are measured only while somebody can see them.

    readonly property DeckPlayer player: DeckPlayer {
        objectName: deck.deckA ? "fillerMediaPlayerA" : "fillerMediaPlayerB"
        deckA: deck.deckA
        pipeline: deck.pipeline
    }
    readonly property DeckLevel level: DeckLevel {
        deckA: deck.deckA
        status: deck.status
        path: deck.path
        gain: deck.gain
    }

    function togglePlayback() { deckA ? operatorState.playPauseFillerDeckA() : operatorState.playPauseFillerDeckB() }
    function setGain(value: real) {
        if (deckA)
            operatorState.fillerDeckAGain = value
        else
            operatorState.fillerDeckBGain = value
    }

    onSpectralMeterVisibleChanged: pipeline.setSpectralMeterEnabled(spectralMeterVisible)
    Component.onCompleted: pipeline.setSpectralMeterEnabled(spectralMeterVisible)
}
