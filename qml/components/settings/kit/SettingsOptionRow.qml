import QtQuick

/// A box with its label behind it.
SettingsRow {
    id: optionRow

    required property bool checked
    required property var commitChecked

    labelShown: false

    SettingsCheckBox {
        text: optionRow.label
        foregroundColor: optionRow.labelColor
        stored: optionRow.checked
        onCommitted: checked => optionRow.commitChecked(checked)
    }
}
