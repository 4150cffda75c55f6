pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Echo, reverb and chorus, their patterns, and the tempo that they follow.
ColumnLayout {
    id: panel

    readonly property string patternText: operatorState.armedEffectPattern ? `Tap the ${operatorState.armedEffectPattern} pattern`
                                        : operatorState.activeEffectPattern ? `Looping ${operatorState.activeEffectPattern}` : ""
    readonly property string beatText: operatorState.effectsBeatBpm > 0 ? `${Math.round(operatorState.effectsBeatBpm)} BPM (${operatorState.effectsBeatSource})`
                                     : operatorState.effectsTapOverrideActive ? "Keep tapping" : "No beat"

    objectName: "effectsPanel"
    spacing: 4

    component Command: OperatorButton {
        Layout.preferredHeight: 28
        font.pixelSize: KestThemeLibrary.smallPixelSize
        focusPolicy: Qt.TabFocus
    }
    component Effect: EffectControls {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.alignment: Qt.AlignTop
    }

    RowLayout {
        spacing: 4

        Command {
            objectName: "effectsTapTempo"
            text: "Tap tempo"
            helpText: "Tap the beat; echo and chorus follow it"
            selected: operatorState.effectsTapOverrideActive
            onPressed: operatorState.tapEffectsTempo()
        }
        Command {
            objectName: "effectsAutoTempo"
            text: "Auto"
            helpText: "Follow the beat of the Music decks again"
            enabled: operatorState.effectsTapOverrideActive
            onClicked: operatorState.resetEffectsTapTempo()
        }
        ThemeText {
            objectName: "effectsState"
            Layout.fillWidth: true
            Layout.leftMargin: 4
            text: panel.patternText ? panel.patternText + " · " + panel.beatText : panel.beatText
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.smallPixelSize
            elide: Text.ElideRight
        }
        Command { objectName: "effectsReset"; text: "Reset"; helpText: "Switch all effects off"; onClicked: operatorState.resetEffects() }
    }
    Flickable {
        id: view

        readonly property bool scrolls: contentHeight > height

        Layout.fillWidth: true
        Layout.fillHeight: true
        implicitHeight: contentHeight
        contentHeight: effects.implicitHeight
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        ScrollBar.vertical: ScrollBar { policy: view.scrolls ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff }

        GridLayout {
            id: effects

            width: view.width - 14 // beside the scroll bar
            columns: Math.max(1, Math.floor(width / (13 * KestThemeLibrary.smallPixelSize)))
            columnSpacing: 12
            rowSpacing: layout.grid

            Effect {
                effect: "echo"
                title: "Echo"
                values: [{ label: "Mix", key: "echoMix", from: 0, to: 0.28 },
                         { label: "Delay", key: "echoDelayMilliseconds", from: 40, to: 2000, unit: "ms" },
                         { label: "Decay", key: "echoFeedback", from: 0, to: 0.55 }]
            }
            Effect {
                effect: "reverb"
                title: "Reverb"
                values: [{ label: "Mix", key: "reverbMix", from: 0, to: 0.22 },
                         { label: "Room", key: "reverbRoomSize", from: 0, to: 0.75 }]
            }
            Effect {
                effect: "chorus"
                title: "Chorus"
                values: [{ label: "Mix", key: "chorusMix", from: 0, to: 0.2 },
                         { label: "Rate", key: "chorusRateHz", from: 0.05, to: 3, unit: "Hz" },
                         { label: "Depth", key: "chorusDepthMilliseconds", from: 0, to: 12, unit: "ms" }]
            }
        }
    }
}
