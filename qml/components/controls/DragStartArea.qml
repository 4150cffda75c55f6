import QtQuick

/// A mouse area that tells when a press has become a drag. The drag itself is a `DesktopDrag`.
MouseArea {
    property bool draggable: true
    property point pressedAt
    property bool armed: false

    signal dragRequested()

    preventStealing: draggable
    onPressed: mouse => {
        pressedAt = Qt.point(mouse.x, mouse.y)
        armed = draggable
    }
    onPositionChanged: mouse => {
        if (!armed || Math.hypot(mouse.x - pressedAt.x, mouse.y - pressedAt.y) < Application.styleHints.startDragDistance)
            return
        armed = false
        dragRequested()
    }
}
