pragma ComponentBehavior: Bound
import QtQuick
import "MusicRules.js" as Rules

/// The Music options as the panel and the window both word and change them.
QtObject {
    readonly property string deckViewMode: Rules.deckViewMode(operatorState.showFillerDeckEqualizer,
                                                              operatorState.fillerDeckAEqualizerVisible,
                                                              operatorState.fillerDeckBEqualizerVisible)
    readonly property string deckViewModeLabel: Rules.deckViewModeLabel(deckViewMode)
    readonly property string modeLabel: Rules.modeLabel(operatorState.fillerMode)
    readonly property string modeIcon: Rules.modeIcon(operatorState.fillerMode)
    readonly property bool dual: operatorState.fillerDeckMode === "dual"
    readonly property bool deletes: operatorState.fillerTrackBehavior === "delete"
    readonly property string trackBehaviorLabel: deletes ? "Delete" : "Retain"
    readonly property string orderLabel: operatorState.fillerShuffle ? "Shuffle" : "In Order"
    readonly property string transitionLabel: operatorState.fillerAutoTransitionEnabled ? "On" : "Off"

    function cycleFillerMode() {
        const playing = [operatorState.fillerDeckAStatus, operatorState.fillerDeckBStatus].some(Rules.isRunning)
        operatorState.fillerMode = Rules.nextMode(operatorState.fillerMode, playing)
    }
    function cycleTrackBehavior() { operatorState.fillerTrackBehavior = deletes ? "retain" : "delete" }
    function toggleOrder() { operatorState.fillerShuffle = !operatorState.fillerShuffle }
    function toggleTransition() { operatorState.fillerAutoTransitionEnabled = !operatorState.fillerAutoTransitionEnabled }
}
