import QtQuick

/// Two corner marks: pointing out to fill the window, pointing in to leave it.
Canvas {
    id: chevron

    property bool exitFullscreen: false
    property color color: "#FFFFFF"
    property real strokeWidth: 2

    implicitWidth: 18
    implicitHeight: 18
    onExitFullscreenChanged: requestPaint()
    onColorChanged: requestPaint()
    onStrokeWidthChanged: requestPaint()
    onWidthChanged: requestPaint()
    onHeightChanged: requestPaint()

    onPaint: {
        const ctx = getContext("2d")
        ctx.reset()
        ctx.strokeStyle = color
        ctx.lineWidth = strokeWidth
        ctx.lineCap = "round"
        ctx.lineJoin = "round"
        const size = Math.min(width, height)
        const tip = size * (exitFullscreen ? 0.42 : 0.14)
        const end = size * (exitFullscreen ? 0.14 : 0.42)
        for (const far of [false, true]) {
            const at = distance => far ? size - distance : distance
            ctx.beginPath()
            ctx.moveTo(at(tip), at(end))
            ctx.lineTo(at(tip), at(tip))
            ctx.lineTo(at(end), at(tip))
            ctx.stroke()
        }
    }
}
