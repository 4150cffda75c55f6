import QtQuick

/// The mouse on a list row that can be carried elsewhere in the window. Whoever takes the drop reads `row`.
MouseArea {
    id: rowMouse

    required property Item row
    required property var dragKeys
    property bool draggable: true
    property int dropAction: Qt.MoveAction
    property bool dragActive: false
    property real pressX: 0
    property real pressY: 0
    property real dragX: 0
    property real dragY: 0

    function finishDrag() {
        if (!dragActive)
            return
        carried.Drag.drop()
        carried.Drag.active = false
        dragActive = false
    }

    acceptedButtons: Qt.LeftButton | Qt.RightButton
    cursorShape: dragActive ? Qt.ClosedHandCursor : draggable ? Qt.OpenHandCursor : Qt.ArrowCursor
    preventStealing: true // a quick pull would otherwise scroll the list
    onPressed: mouse => {
        pressX = dragX = mouse.x
        pressY = dragY = mouse.y
    }
    onPositionChanged: mouse => {
        dragX = mouse.x
        dragY = mouse.y
        carried.place = mapToItem(Window.contentItem, mouse.x, mouse.y)
        if (!draggable || dragActive || !(mouse.buttons & Qt.LeftButton) || Math.hypot(mouse.x - pressX, mouse.y - pressY) < 8)
            return
        dragActive = true
        carried.Drag.active = true
    }
    onReleased: finishDrag()
    onCanceled: finishDrag()

    Item {
        id: carried

        property point place
        property real stir: 0

        // A list that scrolls during the drag must not take it along.
        parent: rowMouse.dragActive ? rowMouse.Window.contentItem : rowMouse
        x: place.x + stir
        y: place.y
        width: 1
        height: 1
        Drag.source: rowMouse.row
        Drag.keys: rowMouse.dragKeys
        Drag.supportedActions: rowMouse.dropAction
        Drag.proposedAction: rowMouse.dropAction
    }
    Timer {
        // A resting hand hears of a list that scrolls beneath it only when what it carries moves.
        interval: 50
        repeat: true
        running: rowMouse.dragActive
        onTriggered: carried.stir = 0.01 - carried.stir
    }
}
