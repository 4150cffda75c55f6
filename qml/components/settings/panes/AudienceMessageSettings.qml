import QtQuick
import "../SettingsValues.js" as SettingsValues

/// The words, size, place and colours of one message on the audience's screen.
SettingsGrid {
    id: message

    required property int index

    function moveTo(x: real, y: real) {
        operatorState.setAudienceTextFieldPosition(index, SettingsValues.boundedPosition(x), SettingsValues.boundedPosition(y), true)
    }

    objectName: "audienceMessageSettings" + index

    SettingsText {
        width: parent.width
        text: ["Primary message", "Secondary message"][message.index] ?? "Message " + (message.index + 1)
        font.bold: true
    }
    SettingsTextRow {
        label: "Message"
        currentText: operatorState.audienceTextFields[message.index] ?? ""
        commitText: text => operatorState.setAudienceTextField(message.index, text)
        nudgeWithKeypad: (dx, dy) => message.moveTo(position.xValue + dx, position.yValue + dy)
    }
    SettingsSliderRow {
        label: "Font size"
        minimumValue: 12
        maximumValue: 220
        step: 1
        currentValue: operatorState.audienceTextFieldFontSizes[message.index] ?? minimumValue
        valueText: Math.round(currentValue) + " pt"
        valueCharacters: 6
        commitValue: size => operatorState.setAudienceTextFieldFontSize(message.index, size)
    }
    SettingsPositionRow {
        id: position

        label: "Position"
        xValue: operatorState.audienceTextFieldXPositions[message.index] ?? 0
        yValue: operatorState.audienceTextFieldYPositions[message.index] ?? 0
        commitPosition: (x, y) => message.moveTo(x, y)
        resetPosition: () => operatorState.resetAudienceTextFieldPosition(message.index)
    }
    SettingsColorTextRow {
        label: "Text colour"
        currentColor: operatorState.audienceTextColors[message.index] ?? ""
        commitColor: text => operatorState.setAudienceTextFieldColor(message.index, text)
    }
    SettingsColorTextRow {
        label: "Background colour"
        currentColor: operatorState.audienceTextBackgroundColors[message.index] ?? ""
        commitColor: text => operatorState.setAudienceTextFieldBackgroundColor(message.index, text)
    }
    SettingsColorTextRow {
        label: "Outline colour"
        currentColor: operatorState.audienceTextBorderColors[message.index] ?? ""
        commitColor: text => operatorState.setAudienceTextFieldBorderColor(message.index, text)
    }
    Rectangle {
        width: parent.width
        height: 1
        color: operatorState.borderColor
    }
}
