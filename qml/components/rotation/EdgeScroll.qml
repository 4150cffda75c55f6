import QtQuick
import "../controls/ListScroll.js" as ListScroll

/// Scrolls a list while something is held over its upper or lower edge.
Timer {
    required property ListView list
    required property real heldAt ///< how far below the list's top, -1 while nothing is held over it

    readonly property real edge: Math.min(32, list.height / 4)
    readonly property int direction: heldAt < 0 ? 0 : heldAt < edge ? -1 : heldAt > list.height - edge ? 1 : 0

    interval: 16
    repeat: true
    running: direction !== 0
    onTriggered: ListScroll.scrollTo(list, ListScroll.place(list) + 6 * direction)
}
