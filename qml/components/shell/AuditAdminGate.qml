import QtQuick
import QtQuick.Layouts

/// Asks for the owner's password before the Session History opens.
Window {
    id: gate

    readonly property bool passwordSet: operatorState.auditAdminPasswordSet

    function submit() {
        if (operatorState.unlockAuditAdmin(adminGatePassword.text))
            adminGatePassword.text = ""
    }
    function takeKeyboard() {
        raise()
        requestActivate()
        adminGatePassword.forceActiveFocus()
    }

    objectName: "auditAdminGate"
    title: "Admin Password"
    width: KestThemeLibrary.scaled(420)
    height: KestThemeLibrary.scaled(passwordSet ? 186 : 206)
    minimumWidth: 360
    minimumHeight: 170
    flags: Qt.Dialog
    modality: Qt.ApplicationModal
    color: operatorState.canvasColor
    visible: operatorState.auditAdminGateVisible

    onVisibleChanged: {
        adminGatePassword.text = ""
        if (visible)
            Qt.callLater(takeKeyboard)
    }
    onClosing: close => {
        close.accepted = false
        operatorState.hideAuditAdmin()
    }

    Shortcut {
        sequence: "Esc"
        context: Qt.ApplicationShortcut
        enabled: gate.visible
        onActivated: operatorState.hideAuditAdmin()
    }
    ColumnLayout {
        anchors { fill: parent; margins: 18 }
        spacing: 12

        ThemeText {
            text: "Admin password"
            color: operatorState.textPrimaryColor
            font { pixelSize: KestThemeLibrary.scaled(22); bold: true }
        }
        ThemeText {
            Layout.fillWidth: true
            text: gate.passwordSet ? "Enter the owner password to open Session History."
                                   : "No owner password is set. Press Go to open Session History."
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(15)
            wrapMode: Text.WordWrap
            maximumLineCount: 2
        }
        OperatorTextField {
            id: adminGatePassword

            objectName: "adminGatePassword"
            Layout.fillWidth: true
            helpText: "Admin password"
            placeholderText: gate.passwordSet ? "Password" : "Optional"
            echoMode: TextInput.Password
            passwordMaskDelay: 600
            onAccepted: gate.submit()
        }
        RowLayout {
            Layout.alignment: Qt.AlignRight
            spacing: 12

            OperatorButton {
                Layout.preferredWidth: 96
                text: "Cancel"
                Accessible.name: "Cancel admin password"
                onClicked: operatorState.hideAuditAdmin()
            }
            OperatorButton {
                Layout.preferredWidth: 84
                text: "Go"
                prominent: true
                Accessible.name: "Open Session History"
                onClicked: gate.submit()
            }
        }
    }
}
