import QtQuick

/// The still picture of a `ThemeFrame`: painted again only when its size or the theme changes.
Canvas {
    required property Item owner
    readonly property color pin: owner.frameColors.geometryPin || "#FFEBE8"
    readonly property color curve: owner.frameColors.geometryCurve || "#FF1238"
    readonly property color fill: owner.frameColors.geometryFill || "#3A0710"
    readonly property color accent: operatorState.accentColor
    /// All else that it is painted with.
    readonly property string look: [pin, curve, fill, accent, KestThemeLibrary.basePreset, owner.railWidth,
                                    owner.metric("elbowRadius", 0), owner.metric("bandHeight", 0)].join()

    onWidthChanged: requestPaint()
    onHeightChanged: requestPaint()
    onLookChanged: requestPaint()
}
