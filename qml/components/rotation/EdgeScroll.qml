import QtQuick
import "../controls/ListScroll.js" as ListScroll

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
    onTriggered: ListScroll.scrollTo(list, ListScroll.place(list) + 6 * direction)
}
