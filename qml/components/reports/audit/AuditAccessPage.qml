pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Sets and clears the owner's password.
Item {
    id: page

    required property AuditLook look
    readonly property bool passwordSet: operatorState.auditAdminPasswordSet

    function takeKeyboard() {
        newPassword.forceActiveFocus()
    }
    function resetFields() {
        newPassword.text = confirmPassword.text = clearPassword.text = ""
    }
    function setPassword() {
        operatorState.setAuditAdminPassword(newPassword.text, confirmPassword.text)
    }

    component PasswordField: AuditField {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        look: page.look
        echoMode: TextInput.Password
        passwordMaskDelay: 600
    }

    Rectangle {
        width: parent.width
        height: Math.max(224, column.implicitHeight + 28)
        radius: 7
        color: operatorState.surfaceColor

        ColumnLayout {
            id: column

            anchors { fill: parent; margins: 14 }
            spacing: 9

            ReportLabel { text: "Owner password"; font { pixelSize: page.look.adminHeadingFontSize; bold: true } }
            RowLayout {
                spacing: 8

                PasswordField {
                    id: newPassword

                    objectName: "auditNewPassword"
                    helpText: "New owner password"
                    placeholderText: "New password"
                }
                PasswordField {
                    id: confirmPassword

                    helpText: "Confirm new owner password"
                    placeholderText: "Confirm password"
                    onAccepted: page.setPassword()
                }
                AuditButton {
                    leastWidth: 86
                    text: "Set"
                    font.pixelSize: page.look.adminControlFontSize
                    Accessible.name: "Set owner password"
                    onClicked: page.setPassword()
                }
            }
            RowLayout {
                spacing: 8

                PasswordField {
                    id: clearPassword

                    enabled: page.passwordSet
                    helpText: page.passwordSet ? "Current owner password" : "Owner password"
                    placeholderText: page.passwordSet ? "Current password" : "No password set"
                }
                AuditButton {
                    leastWidth: 92
                    text: "Clear"
                    font.pixelSize: page.look.adminControlFontSize
                    Accessible.name: "Clear owner password"
                    onClicked: operatorState.clearAuditAdminPassword(clearPassword.text)
                }
            }
        }
    }
}
