import QtQuick
import "../../music/MusicRules.js" as MusicRules
import "../SettingsValues.js" as SettingsValues

SettingsPane {
    id: pane

    readonly property bool equalizerOnA: operatorState.fillerDeckAEqualizerVisible
    readonly property bool equalizerOnB: operatorState.fillerDeckBEqualizerVisible

    function showDeckView(view: string) {
        operatorState.fillerDeckMode = "dual"
        operatorState.showFillerDeckEqualizer = view !== "A+B"
        operatorState.fillerDeckAEqualizerVisible = view === "A+EQ"
        operatorState.fillerDeckBEqualizerVisible = view === "EQ+B"
    }

    component SecondsRow: SettingsSliderRow {
        maximumValue: 12
        step: 0.5
        valueText: currentValue.toFixed(1) + "s"
    }

    gridName: "musicSettingsGrid"

    SettingsSectionHeader { text: "Background Music"; gapAbove: 0 }
    SettingsChoiceRow {
        label: "Deck view"
        options: ["A+B", "A+EQ", "EQ+B"]
        currentId: MusicRules.deckViewModeLabel(MusicRules.deckViewMode(operatorState.showFillerDeckEqualizer, pane.equalizerOnA, pane.equalizerOnB))
        commitId: id => pane.showDeckView(id)
    }
    SettingsChoiceRow {
        label: "Playback mode"
        options: ["off", "manual", "between", "continuous"]
        currentId: MusicRules.shownMode(operatorState.fillerMode)
        commitId: id => operatorState.fillerMode = id
    }
    SettingsOptionRow {
        label: "Shuffle background music"
        checked: operatorState.fillerShuffle
        commitChecked: on => operatorState.fillerShuffle = on
    }
    SettingsOptionRow {
        label: "Show deck equalizer"
        checked: operatorState.showFillerDeckEqualizer
        commitChecked: on => MusicRules.showDeckEqualizer(operatorState, on)
    }
    SettingsSliderRow {
        label: "Background music volume"
        currentValue: operatorState.fillerVolume
        commitValue: value => operatorState.fillerVolume = value
    }
    SettingsSliderRow {
        label: "Deck crossfader"
        minimumValue: -1
        valueText: SettingsValues.percent((currentValue + 1) / 2)
        currentValue: operatorState.fillerCrossfader
        commitValue: value => operatorState.fillerCrossfader = value
    }
    SettingsSliderRow {
        label: "Deck A gain"
        currentValue: operatorState.fillerDeckAGain
        commitValue: value => operatorState.fillerDeckAGain = value
    }
    SettingsSliderRow {
        label: "Deck B gain"
        currentValue: operatorState.fillerDeckBGain
        commitValue: value => operatorState.fillerDeckBGain = value
    }
    SecondsRow {
        label: "Deck fade in"
        currentValue: operatorState.fillerFadeInSeconds
        commitValue: value => operatorState.fillerFadeInSeconds = value
    }
    SecondsRow {
        label: "Deck fade out"
        currentValue: operatorState.fillerFadeOutSeconds
        commitValue: value => operatorState.fillerFadeOutSeconds = value
    }
    SecondsRow {
        label: "Auto transition time"
        currentValue: operatorState.fillerAutoTransitionSeconds
        commitValue: value => operatorState.fillerAutoTransitionSeconds = value
    }
    SettingsChoiceRow {
        label: "Crossfade curve"
        options: ["equalPower", "linear"]
        currentId: operatorState.fillerCrossfaderCurve
        commitId: id => operatorState.fillerCrossfaderCurve = id
    }
    SettingsButtons {
        SettingsButton { text: "Open Background Music"; leastWidth: 190; onClicked: operatorState.showFillerDialog() }
        SettingsButton { text: "Stop Music Decks"; leastWidth: 130; onClicked: operatorState.stopFillerDecks() }
    }
}
