import QtQuick

/// One lamp of the scanner; it lights up as the sweep comes near. Its position is its centre.
Item {
    id: lamp

    required property real distance // from the sweep, as a share of the row
    required property real dotRadius
    required property color pin
    readonly property real core: Math.max(0, 1 - distance / 0.085)
    readonly property real halo: 0.45 * Math.max(0, 1 - distance / 0.18)

    Canvas {
        readonly property color tint: operatorState.accentColor
        readonly property color heart: lamp.pin
        readonly property real fullRadius: 18.25

        x: -width / 2
        y: -height / 2
        width: 2 * fullRadius
        height: width
        scale: (5 + 11 * lamp.core + 5 * lamp.halo) / fullRadius
        opacity: 0.24 + 0.42 * lamp.core
        onTintChanged: requestPaint()
        onHeartChanged: requestPaint()
        onPaint: {
            const ctx = getContext("2d")
            ctx.reset()
            const glow = ctx.createRadialGradient(fullRadius, fullRadius, 0, fullRadius, fullRadius, fullRadius)
            glow.addColorStop(0, heart)
            glow.addColorStop(0.28, tint)
            glow.addColorStop(1, Qt.rgba(tint.r, tint.g, tint.b, 0))
            ctx.fillStyle = glow
            ctx.fillRect(0, 0, width, height)
        }
    }
    Rectangle {
        x: -radius
        y: -radius
        width: 2 * radius
        height: width
        radius: lamp.dotRadius
        color: lamp.core > 0.68 ? lamp.pin : operatorState.accentColor
        opacity: 0.34 + 0.46 * Math.max(lamp.core, lamp.halo)
    }
}
