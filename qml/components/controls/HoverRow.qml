import QtQuick

/// The background of one row in a list; the list places the row's content inside.
Rectangle {
    id: row

    property int rowIndex: 0
    property bool selected: false
    property bool current: false
    property bool alert: false
    property bool dropTarget: false
    property bool showBorder: selected || current || alert || dropTarget // the pointer alone frames nothing
    property bool transparentOddRows: false
    property color evenColor: operatorState.surfaceColor
    property color oddColor: transparentOddRows ? "transparent" : operatorState.raisedColor
    readonly property color accent: operatorState.accentColor
    readonly property color ink: operatorState.textPrimaryColor
    /// The pointer leaves a breath, the choice a colour: a song goes to the selected singer, not to the one under the pointer.
    property color selectedColor: Qt.tint(operatorState.selectionColor, Qt.rgba(accent.r, accent.g, accent.b, 0.32))
    property color hoverColor: Qt.tint(operatorState.raisedColor, Qt.rgba(ink.r, ink.g, ink.b, 0.06))
    property color alertColor: operatorState.selectionColor
    property color dropColor: operatorState.accentColor
    property color borderIdleColor: operatorState.borderColor
    property color borderActiveColor: operatorState.accentColor
    property color entranceColor: operatorState.accentColor
    // A mouse area on top would take the hover from the buttons in the row; a handler shares it with them.
    readonly property bool rowHovered: rowHover.hovered
    readonly property color idleColor: rowIndex % 2 === 0 ? evenColor : oddColor
    readonly property color faceColor: dropTarget ? dropColor : selected || current ? selectedColor
                                     : alert ? alertColor : rowHovered ? hoverColor : idleColor

    function playEntrance() {
        if (!rowMotion.enabled)
            return
        entranceFill.opacity = 0.22
        entranceBorder.opacity = 0.95
        entranceFlash.restart()
    }

    radius: 5
    color: faceColor
    border.width: showBorder ? (selected ? 2 : 1) : 0
    border.color: selected || current || dropTarget ? borderActiveColor : borderIdleColor

    KestMotion { id: rowMotion }
    Behavior on color {
        enabled: rowMotion.enabled
        ColorAnimation { duration: rowMotion.quickDuration; easing.type: Easing.OutCubic }
    }
    Rectangle {
        id: entranceFill

        anchors.fill: parent
        radius: row.radius
        color: row.entranceColor
        opacity: 0
        visible: opacity > 0
    }
    Rectangle {
        id: entranceBorder

        anchors.fill: parent
        radius: row.radius
        color: "transparent"
        border.width: 2
        border.color: row.entranceColor
        opacity: 0
        visible: opacity > 0
    }
    ParallelAnimation {
        id: entranceFlash

        NumberAnimation { target: entranceFill; property: "opacity"; to: 0; duration: rowMotion.slowDuration; easing.type: Easing.OutCubic }
        NumberAnimation { target: entranceBorder; property: "opacity"; to: 0; duration: rowMotion.slowDuration; easing.type: Easing.OutCubic }
    }
    HoverHandler { id: rowHover }
}
