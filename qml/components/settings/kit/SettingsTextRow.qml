import QtQuick
import QtQuick.Layouts
import "../SettingsValues.js" as SettingsValues

SettingsRow {
    id: textRow

    required property string currentText
    required property var commitText
    property var nudgeWithKeypad: null ///< (dx, dy), for a text that has a place on the audience's screen

    function handleKeypadNudge(event: KeyEvent) {
        const direction = nudgeWithKeypad && SettingsValues.keypadDirection(event.key, event.modifiers)
        if (!direction)
            return
        textEditor.commit()
        nudgeWithKeypad(10 * direction.x, 10 * direction.y)
        event.accepted = true
    }

    stretches: true

    SettingsField {
        id: textEditor

        Layout.fillWidth: true
        Layout.preferredWidth: 14 * font.pixelSize
        storedText: textRow.currentText
        Accessible.name: textRow.label
        onCommitted: text => textRow.commitText(text)
        Keys.onPressed: event => textRow.handleKeypadNudge(event)
    }
}
