pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/ListScroll.js" as ListScroll

/// A list of Music tracks: how it scrolls, and the picture of a row that is being carried.
ListView {
    id: list

    function carry(carrier: DraggableRow, title: string) {
        ghost.text = title
        ghost.carrier = carrier
    }

    clip: true
    cacheBuffer: Math.max(240, 2 * height)
    boundsBehavior: Flickable.StopAtBounds
    highlightFollowsCurrentItem: false // a selection made in the other editor leaves this one where it is
    ScrollBar.vertical: ScrollBar { policy: ScrollBar.AsNeeded }

    WheelHandler {
        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        onWheel: event => ListScroll.scrollTo(list, ListScroll.place(list) - 42 * event.angleDelta.y / 120)
    }
    DragGhost { id: ghost }
}
