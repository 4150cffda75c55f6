pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

SettingsRow {
    id: onOffRow

    required property bool value
    required property var commitValue

    function focusControl() {
        onButton.forceActiveFocus(Qt.TabFocusReason)
    }

    component Choice: SettingsPillButton {
        required property bool means

        Layout.preferredWidth: Math.max(64, implicitWidth)
        checked: onOffRow.value === means
        onClicked: if (!checked) onOffRow.commitValue(means)
    }

    labelWidth: 300

    RowLayout {
        spacing: 6

        Choice { id: onButton; means: true; text: "ON"; helpText: onOffRow.label + " on" }
        Choice { means: false; text: "OFF"; helpText: onOffRow.label + " off" }
    }
}
