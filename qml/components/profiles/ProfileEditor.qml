import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Name and passwords of the highlighted profile, and what can be done with it.
ColumnLayout {
    id: editor

    required property var profile ///< its row, or null
    readonly property bool defaultSelected: profile?.isDefault ?? true
    readonly property string currentPassword: currentPasswordField.text

    signal saveRequested(string name, string newPassword)
    signal loadRequested()
    signal exportRequested()
    signal deleteRequested()

    function syncDrafts() {
        nameField.text = profile?.name ?? ""
        newPasswordField.clear()
        currentPasswordField.clear()
    }

    spacing: 12

    ReportLabel { Layout.fillWidth: true; text: editor.profile?.name ?? "Profile"; font { pixelSize: KestThemeLibrary.scaled(18); bold: true } }
    ProfileSentence {
        visible: editor.defaultSelected
        text: "Default keeps system settings stable."
        color: operatorState.themeTextColor("#d29922")
    }
    ProfileSentence {
        visible: editor.profile?.isShut ?? false
        text: operatorState.profileSecurityStatus
        color: operatorState.themeTextColor("#d29922")
    }
    OperatorTextField {
        id: nameField

        Layout.fillWidth: true
        enabled: !editor.defaultSelected
        placeholderText: "Profile name"
        maximumLength: 80
        selectByMouse: true
    }
    PasswordField {
        id: newPasswordField

        Layout.fillWidth: true
        enabled: !operatorState.profileSecurityLocked
        placeholderText: editor.defaultSelected ? "Optional password for new profile" : "New password, blank for none"
    }
    PasswordField {
        id: currentPasswordField

        Layout.fillWidth: true
        enabled: !editor.defaultSelected
        placeholderText: "Current password to save or delete"
    }
    RowLayout {
        ProfileButton {
            usualWidth: editor.defaultSelected ? 166 : 160
            text: editor.defaultSelected ? "Create from Current" : "Save Current Settings"
            selected: true
            onClicked: editor.saveRequested(nameField.text, newPasswordField.text)
            ignoresSecondClick: true
        }
        ProfileButton {
            usualWidth: 112
            visible: !editor.profile?.isSelected
            text: "Load Profile"
            onClicked: editor.loadRequested()
        }
        Item { Layout.fillWidth: true }
        ProfileButton {
            usualWidth: 76
            text: "More"
            Accessible.name: "More profile actions"
            Accessible.description: "Export or delete the selected profile"
            onClicked: profileActionsMenu.popup()

            OperatorContextMenu {
                id: profileActionsMenu

                MenuItem { text: "Export Profile..."; enabled: !editor.defaultSelected; onTriggered: editor.exportRequested() }
                MenuItem { text: "Delete Profile..."; enabled: !editor.defaultSelected; onTriggered: editor.deleteRequested() }
            }
        }
    }
}
