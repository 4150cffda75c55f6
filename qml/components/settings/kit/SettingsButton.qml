import QtQuick

OperatorButton {
    property real leastWidth: 72

    implicitWidth: Math.max(leastWidth, Math.ceil(implicitContentWidth) + 28)
    outlined: true
}
