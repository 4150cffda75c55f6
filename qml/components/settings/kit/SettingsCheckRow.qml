import QtQuick
import QtQuick.Layouts

/// A label with its box behind it.
SettingsRow {
    id: checkRow

    required property bool checked
    required property var commitChecked
    property bool controlEnabled: true

    function focusControl() {
        checkControl.forceActiveFocus(Qt.TabFocusReason)
    }

    labelWidth: 300
    labelWraps: true
    labelDimmed: !controlEnabled

    SettingsCheckBox {
        id: checkControl

        Layout.preferredWidth: 34
        enabled: checkRow.controlEnabled
        helpText: checkRow.label
        stored: checkRow.checked
        onCommitted: checked => checkRow.commitChecked(checked)
    }
}
