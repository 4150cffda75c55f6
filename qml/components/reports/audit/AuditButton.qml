import QtQuick

/// A button that grows with its text.
OperatorButton {
    property int leastWidth: 44
    property int leastHeight: 38

    implicitWidth: Math.max(leastWidth, Math.ceil(implicitContentWidth) + 24)
    implicitHeight: Math.max(leastHeight, implicitContentHeight + 4)
}
