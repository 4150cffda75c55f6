import QtQuick
import QtQuick.Layouts

/// A framed column of the ad editor, as high as its content.
Rectangle {
    default property alias content: column.data
    property alias spacing: column.spacing
    property real margins: 18

    Layout.fillWidth: true
    implicitHeight: column.implicitHeight + 2 * margins
    radius: 10
    color: operatorState.raisedColor
    border.color: operatorState.borderColor

    ColumnLayout {
        id: column

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: parent.margins }
        spacing: 10
    }
}
