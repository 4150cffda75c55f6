import QtQuick
import QtQuick.Controls.Basic

/// Panes side by side, with a gap between them that can be dragged.
SplitView {
    handle: Item {
        id: gap

        implicitWidth: 10

        Rectangle {
            anchors.centerIn: parent
            width: 2
            height: 40
            radius: 1
            color: gap.SplitHandle.hovered || gap.SplitHandle.pressed ? operatorState.accentColor : operatorState.borderColor
        }
    }
}
