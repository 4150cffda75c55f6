import QtQuick
import QtQuick.Layouts
import "../SettingsValues.js" as SettingsValues

/// A drag commits each distinct value once. Unless told otherwise it is a fraction, shown in percent.
SettingsRow {
    id: sliderRow

    required property real currentValue
    required property var commitValue
    property real minimumValue: 0
    property real maximumValue: 1
    property real step: 0 ///< Only its multiples are committed; 0 for any value.
    property string valueText: SettingsValues.percent(currentValue)
    property int valueCharacters: 5 ///< of the longest value text: the slider must not change its length under the hand
    property real lastCommittedValue: normalizeValue(currentValue)

    function normalizeValue(value: real): real {
        return step > 0 ? Math.round(value / step) * step : value
    }
    function valuesEqual(left: real, right: real): bool {
        return Math.abs(left - right) < 0.000001
    }
    function commitSliderValue(rawValue: real) {
        const value = normalizeValue(rawValue)
        if (valuesEqual(value, lastCommittedValue))
            return
        lastCommittedValue = value
        commitValue(value)
    }

    wide: true
    stretches: true
    onCurrentValueChanged: lastCommittedValue = normalizeValue(currentValue)

    OperatorSlider {
        Layout.fillWidth: true
        Layout.preferredHeight: 36
        padding: 0
        from: sliderRow.minimumValue
        to: sliderRow.maximumValue
        stepSize: sliderRow.step || 0.01
        value: sliderRow.currentValue
        contrastSurface: operatorState.raisedColor
        Accessible.name: sliderRow.label
        onMoved: {
            sliderRow.commitSliderValue(value)
            value = Qt.binding(() => sliderRow.currentValue)
        }
    }
    SettingsText {
        Layout.preferredWidth: Math.max(72, Math.ceil(0.61 * font.pixelSize * sliderRow.valueCharacters))
        text: sliderRow.valueText
        secondary: true
        font.family: KestThemeLibrary.monospaceFont
        horizontalAlignment: Text.AlignRight
    }
}
