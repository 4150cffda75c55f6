pragma ComponentBehavior: Bound
import QtQuick

/// Two red bands and a row of lamps whose light sweeps back and forth.
FrameGlass {
    id: bands

    readonly property real rail: owner.railWidth
    readonly property real corner: owner.bounded("elbowRadius", 42, 22, 58)
    readonly property real band: owner.bounded("bandHeight", 9, 5, 14)
    readonly property int lamps: Math.max(5, Math.min(15, Math.round(owner.metric("scannerDots", 9))))
    readonly property real leftX: 0.42 * rail
    readonly property real rightX: width - 0.42 * rail
    readonly property real topY: 0.34 * rail
    readonly property real bottomY: height - 0.34 * rail
    readonly property real topRun: Math.min(0.62 * width, leftX + rail + 1.6 * corner)
    readonly property real bottomRun: Math.min(0.58 * width, leftX + rail + 1.35 * corner)
    readonly property real scannerY: topY + 0.5 * band
    readonly property real scannerStart: Math.max(leftX + rail + 0.45 * corner, 0.08 * width)
    readonly property real scannerEnd: Math.min(rightX - rail - 0.45 * corner, width - 0.08 * width)
    readonly property real scannerSpan: Math.max(1, scannerEnd - scannerStart)
    // Slow light: half a thousand steps each way look smooth and leave most frames untouched.
    readonly property real sweep: Math.round(owner.scannerSweepPosition * 500) / 500

    onPaint: {
        const ctx = getContext("2d")
        ctx.reset()
        ctx.lineCap = "round"
        ctx.lineJoin = "round"
        const glow = ctx.createLinearGradient(0, 0, width, 0)
        glow.addColorStop(0, fill)
        glow.addColorStop(0.34, curve)
        glow.addColorStop(0.5, accent)
        glow.addColorStop(0.66, curve)
        glow.addColorStop(1, fill)
        ctx.strokeStyle = glow
        strokeTop(ctx)
        strokeBottom(ctx)
        fillWedge(ctx)
        drawPins(ctx)
    }

    function strokeTop(ctx) {
        ctx.lineWidth = Math.max(4, band)
        ctx.beginPath()
        ctx.moveTo(leftX, scannerY + 0.25 * corner)
        ctx.quadraticCurveTo(leftX, topY, leftX + corner, topY)
        ctx.lineTo(topRun, topY)
        ctx.bezierCurveTo(topRun + corner, topY, topRun + 0.55 * corner, scannerY + 0.42 * rail,
                          width - rail - corner, scannerY + 0.22 * rail)
        ctx.quadraticCurveTo(rightX - 0.35 * corner, scannerY + 0.16 * rail, rightX - band, topY + 0.35 * corner)
        ctx.stroke()
    }
    function strokeBottom(ctx) {
        ctx.globalAlpha = 0.72
        ctx.lineWidth = Math.max(3, 0.65 * band)
        ctx.beginPath()
        ctx.moveTo(leftX, bottomY - 0.35 * corner)
        ctx.quadraticCurveTo(leftX, bottomY, leftX + corner, bottomY)
        ctx.lineTo(bottomRun, bottomY)
        ctx.bezierCurveTo(bottomRun + 1.1 * corner, bottomY, bottomRun + 1.35 * corner, height - 1.45 * rail,
                          width - 1.3 * rail, height - 1.2 * rail)
        ctx.stroke()
    }
    function fillWedge(ctx) {
        ctx.globalAlpha = 0.2
        ctx.fillStyle = fill
        ctx.beginPath()
        ctx.moveTo(leftX, topY + 0.55 * corner)
        ctx.quadraticCurveTo(leftX, topY, leftX + corner, topY)
        ctx.lineTo(width - rail - corner, scannerY + 0.22 * rail)
        ctx.lineTo(width - rail, scannerY + 0.55 * rail)
        ctx.lineTo(leftX + rail, bottomY - 0.4 * corner)
        ctx.quadraticCurveTo(leftX, bottomY - 0.2 * rail, leftX, bottomY - corner)
        ctx.closePath()
        ctx.fill()
    }
    function drawPins(ctx) {
        ctx.globalAlpha = 1
        ctx.fillStyle = pin
        const pins = [[leftX, scannerY + 0.25 * corner], [leftX + corner, topY], [topRun, topY],
            [width - rail - corner, scannerY + 0.22 * rail], [leftX + corner, bottomY], [bottomRun, bottomY]]
        for (const at of pins) {
            ctx.beginPath()
            ctx.arc(at[0], at[1], 3, 0, 2 * Math.PI)
            ctx.fill()
        }
    }

    Item {
        x: bands.scannerStart
        y: bands.scannerY - height / 2
        width: bands.scannerSpan
        height: Math.max(2, 0.42 * bands.band)
        clip: true

        Rectangle {
            width: 4.8 * Math.max(0.035, Math.min(0.12, 44 / bands.scannerSpan)) * bands.scannerSpan
            height: parent.height
            x: bands.scannerSpan * bands.sweep - width / 2
            opacity: 0.7
            gradient: Gradient {
                orientation: Gradient.Horizontal
                GradientStop { position: 0; color: "#00FF1238" }
                GradientStop { position: 0.33; color: "#29FF5062" }
                GradientStop { position: 0.5; color: "#6BFFEBE8" }
                GradientStop { position: 0.67; color: "#29FF5062" }
                GradientStop { position: 1; color: "#00FF1238" }
            }
        }
    }
    Repeater {
        model: bands.lamps

        ScannerLamp {
            required property int index

            x: bands.scannerStart + bands.scannerSpan * index / (bands.lamps - 1)
            y: bands.scannerY
            distance: Math.abs(index / (bands.lamps - 1) - bands.sweep)
            dotRadius: Math.max(2.2, Math.min(4.8, 0.36 * bands.band))
            pin: bands.pin
        }
    }
}
