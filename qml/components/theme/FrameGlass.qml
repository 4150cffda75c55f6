import QtQuick

/// The still picture of a `ThemeFrame`: painted again only when its size or the theme changes.
Canvas {
    id: glass

    required property Item owner
    readonly property color pin: owner.frameColors.geometryPin || "#FFEBE8"
    readonly property color curve: owner.frameColors.geometryCurve || "#FF1238"
    readonly property color fill: owner.frameColors.geometryFill || "#3A0710"

    onWidthChanged: requestPaint()
    onHeightChanged: requestPaint()

    Connections {
        target: operatorState
        function onAppearanceChanged() { glass.requestPaint() }
    }
}
