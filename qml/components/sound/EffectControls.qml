pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// One effect: a slider for each of its values, and the pattern that switches it on and off.
ColumnLayout {
    id: controls

    required property string effect
    required property string title
    /// Each with `label`, the operator state's property as `key`, `from`, `to`, and a `unit`; without one, per cent.
    required property var values
    readonly property bool armed: operatorState.armedEffectPattern === effect
    readonly property bool running: operatorState.activeEffectPattern === effect

    spacing: 2

    component Caption: ThemeText {
        color: operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.smallPixelSize
    }
    component Command: OperatorButton {
        Layout.preferredHeight: 28
        font.pixelSize: KestThemeLibrary.smallPixelSize
        focusPolicy: Qt.TabFocus
    }

    RowLayout {
        spacing: 4

        Caption { Layout.fillWidth: true; text: controls.title; color: operatorState.textPrimaryColor; font.bold: true; elide: Text.ElideRight }
        Command {
            objectName: controls.effect + "PatternEnd"
            visible: controls.armed || controls.running
            text: controls.armed ? "Done" : "Clear"
            helpText: controls.armed ? "Repeat what was tapped" : "End the pattern"
            onClicked: controls.armed ? operatorState.finishArmedEffectPattern() : operatorState.clearEffectPattern()
        }
        Command {
            objectName: controls.effect + "Pattern"
            Layout.preferredWidth: 5 * font.pixelSize // it stays under the pointer that taps
            text: controls.armed ? "Tap" : controls.running ? "Looping" : "Pattern"
            helpText: controls.armed ? "Tap where the effect should sound" : "Tap in a rhythm that the effect repeats"
            prominent: controls.armed
            selected: controls.running
            onPressed: controls.armed ? operatorState.tapArmedEffectPattern() : operatorState.armEffectPattern(controls.effect)
        }
    }
    Repeater {
        model: controls.values

        RowLayout {
            id: row

            required property var modelData
            readonly property real value: operatorState[modelData.key]

            spacing: 4

            Caption { Layout.preferredWidth: 3.3 * font.pixelSize; text: row.modelData.label }
            OperatorSlider {
                objectName: row.modelData.key + "Slider"
                Layout.fillWidth: true
                Layout.preferredWidth: 60
                Layout.preferredHeight: 34
                padding: 0
                from: row.modelData.from
                to: row.modelData.to
                stepSize: (to - from) / 100
                value: row.value
                helpText: controls.title + " " + row.modelData.label.toLowerCase()
                onMoved: operatorState[row.modelData.key] = value
            }
            Caption {
                Layout.preferredWidth: 4 * font.pixelSize
                text: row.modelData.unit ? row.value.toFixed(row.modelData.to < 20 ? 1 : 0) + " " + row.modelData.unit
                                         : Math.round(100 * row.value) + "%"
                horizontalAlignment: Text.AlignRight
            }
        }
    }
}
