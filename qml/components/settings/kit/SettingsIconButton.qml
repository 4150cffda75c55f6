import QtQuick

OperatorButton {
    implicitWidth: 34
    commandLabelMode: "icon"
    outlined: true
}
