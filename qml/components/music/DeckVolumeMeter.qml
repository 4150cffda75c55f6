pragma ComponentBehavior: Bound
import QtQuick

/// A deck's gain over its live level.
VolumeMeter {
    required property MusicDeck deck

    volume: deck.gain
    signalPeak: visible ? deck.pipeline.peakAmplitude : 0
    outputGain: visible ? deck.level.outputVolume : 0
    visualGain: 3
    active: visible && deck.running
    accessibleLabel: deck.deckName + " volume"
    helpText: "Drag to set " + accessibleLabel + "."

    onVolumeMoved: value => deck.setGain(value)
    onVolumeInteractionStarted: deck.level.volumeEditing = true
    onVolumeInteractionFinished: deck.level.volumeEditing = false
}
