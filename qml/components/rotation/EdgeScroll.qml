import QtQuick

/// Scrolls a list while something is held over its upper or lower edge.
Timer {
    required property ListView list
    required property DropArea dropArea ///< lies on the list

    readonly property real edge: Math.min(32, list.height / 4)
    readonly property int direction: !dropArea.containsDrag ? 0
                                     : dropArea.drag.y < edge ? -1 : dropArea.drag.y > dropArea.height - edge ? 1 : 0

    interval: 16
    repeat: true
    running: direction !== 0
    onTriggered: {
        const room = Math.max(0, list.contentHeight - list.height)
        list.contentY = list.originY + Math.max(0, Math.min(room, list.contentY - list.originY + 6 * direction))
    }
}
