import QtQuick
import QtQuick.Layouts

/// A framed sample of the typography preview. It grows beyond its least height with its content.
Rectangle {
    default property alias content: column.data
    property alias spacing: column.spacing
    property real margins: 18
    property real leastHeight: 0

    Layout.fillWidth: true
    implicitHeight: Math.max(leastHeight, column.implicitHeight + 2 * margins)
    radius: 8
    color: operatorState.surfaceColor
    border.color: operatorState.borderColor

    ColumnLayout {
        id: column

        anchors { fill: parent; margins: parent.margins }
        spacing: 10
    }
}
