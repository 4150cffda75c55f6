import QtQuick
import QtQuick.Controls.Basic

TabButton {
    id: tab

    Accessible.name: "Show " + text + " admin tab"
    ToolTip.delay: 700
    ToolTip.text: Accessible.name
    ToolTip.visible: hovered

    contentItem: ReportLabel {
        text: tab.text
        font.pixelSize: tab.font.pixelSize
        font.underline: tab.visualFocus
        horizontalAlignment: Text.AlignHCenter
    }
    background: Rectangle {
        implicitHeight: 40
        color: tab.checked ? operatorState.selectionColor : operatorState.surfaceColor

        Rectangle {
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: 2
            visible: tab.checked
            color: operatorState.chromeTrimColor
        }
    }
}
