import QtQuick

/// What is being carried, under the pointer and above every panel of the window.
Rectangle {
    id: ghost

    property DraggableRow carrier: null ///< the row's mouse area while it drags
    property string text: ""
    readonly property point pointerAnchor: Qt.point(14, height / 2)

    function follow() {
        const pointer = carrier ? carrier.mapToItem(parent, carrier.dragX, carrier.dragY) : pointerAnchor
        x = pointer.x - pointerAnchor.x
        y = pointer.y - pointerAnchor.y
    }

    parent: Window.contentItem
    z: 90
    visible: carrier !== null
    width: Math.min(360, label.implicitWidth + 44)
    height: label.implicitHeight + 16
    radius: 6
    color: operatorState.selectionColor
    border.color: operatorState.accentColor
    opacity: 0.92
    onCarrierChanged: follow()

    Connections {
        target: ghost.carrier
        function onDragXChanged() { ghost.follow() }
        function onDragYChanged() { ghost.follow() }
    }
    ThemeText {
        id: label

        anchors { fill: parent; leftMargin: 32; rightMargin: 12 }
        text: ghost.text
        color: operatorState.surfaceTextColor(operatorState.selectionColor)
        font { bold: true; pixelSize: Math.max(13, operatorState.applicationFontSize - 4) }
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
}
