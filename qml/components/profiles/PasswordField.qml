import QtQuick

/// The character typed last stays readable for a moment.
OperatorTextField {
    echoMode: TextInput.Password
    passwordMaskDelay: 600
    selectByMouse: true
}
