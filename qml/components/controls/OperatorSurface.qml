import QtQuick

/// The themed rectangle that small controls and panels draw on.
Rectangle {
    id: surface

    property string tone: "raised"
    property bool selected: false
    property bool active: false
    property bool pressed: false
    property bool drawMaterial: true
    property bool drawTrim: selected || active
    property bool bottomIndicator: false
    property bool focusRing: false
    property string materialLayer: selected || active ? "active"
                                 : tone === "raised" || focusRing || bottomIndicator ? "raised" : "base"
    property string motionResponse: selected || active ? "live" : "responsive"
    property real cornerRadius: 7
    property real indicatorMargin: 10
    property real indicatorHeight: 3
    property color baseColor: tone === "sunken" ? operatorState.sunkenSurfaceColor
                            : tone === "selection" ? operatorState.selectionColor
                            : tone === "canvas" ? operatorState.canvasColor : operatorState.raisedColor

    radius: cornerRadius
    color: selected ? operatorState.selectionColor : active ? Qt.lighter(baseColor, 1.08) : baseColor
    border.color: selected || focusRing || active ? operatorState.accentColor : operatorState.borderColor
    border.width: selected || focusRing ? 2 : 1

    ThemeMaterial {
        anchors.fill: parent
        materialLayer: surface.materialLayer
        motionResponse: surface.motionResponse
        cornerRadius: surface.radius
        rail: Math.max(3, thickness)
        pressed: surface.pressed
        drawTrim: surface.drawMaterial && surface.drawTrim
    }
    Rectangle {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        anchors { leftMargin: surface.indicatorMargin; rightMargin: surface.indicatorMargin; bottomMargin: 3 }
        height: surface.bottomIndicator ? surface.indicatorHeight : 0
        radius: height / 2
        visible: surface.bottomIndicator
        color: operatorState.chromeTrimColor
    }
    Rectangle {
        anchors { fill: parent; margins: -3 }
        radius: surface.radius + 3
        visible: surface.focusRing
        color: "transparent"
        border.width: 2
        border.color: KestThemeLibrary.focusColor
    }
}
