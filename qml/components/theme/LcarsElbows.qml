import QtQuick

/// Flat bars sweeping around the left side, with a faint light gliding along the top and the bottom.
FrameGlass {
    id: elbows

    readonly property real rail: owner.railWidth
    readonly property real corner: owner.bounded("elbowRadius", 28, 12, 48)
    readonly property real band: owner.bounded("bandHeight", 10, 4, 12)
    readonly property real gap: Number(owner.geometry.gap) || 6
    readonly property real middle: 0.48 * height
    readonly property real sweep: Math.round(owner.scannerSweepPosition * 500) / 500
    readonly property color lowerColor: owner.frameColors.geometryPin || "#CC99CC"
    readonly property color segmentColor: owner.frameColors.geometryFill || "#9999FF"

    onPaint: {
        const ctx = getContext("2d")
        ctx.reset()
        ctx.fillStyle = accent
        elbow(ctx, 0, middle - gap, 1)
        ctx.fillStyle = lowerColor
        elbow(ctx, height, middle + gap, -1)
        for (let i = 1; i <= 3; ++i)
            ctx.clearRect(0, corner + i * (middle - corner) / 4, rail, gap)

        const segment = Math.max(rail + corner + 20, 0.68 * width)
        ctx.clearRect(segment, 0, gap, band)
        ctx.fillStyle = segmentColor
        ctx.fillRect(segment + gap, 0, Math.max(0, width - segment - 24), band)
        ctx.fillRect(width - 12, 0, 12, band)
        ctx.fillRect(width - 12, height - band, 12, band)
        ctx.fillStyle = "#FFCC99"
        ctx.fillRect(0, middle + gap, rail, Math.min(40, 0.08 * height))
    }

    // From the bar along the edge at `edge` round the corner and along the left side to `end`; `inward` is 1 or -1.
    function elbow(ctx, edge, end, inward) {
        const inner = edge + inward * band
        const turn = edge + inward * (corner + band)
        ctx.beginPath()
        ctx.moveTo(width - 18, edge)
        ctx.lineTo(rail + corner, edge)
        ctx.quadraticCurveTo(0, edge, 0, turn)
        ctx.lineTo(0, end)
        ctx.lineTo(rail, end)
        ctx.lineTo(rail, turn)
        ctx.quadraticCurveTo(rail, inner, rail + corner, inner)
        ctx.lineTo(width - 18, inner)
        ctx.closePath()
        ctx.fill()
    }

    GlidingLight { y: 0; position: elbows.sweep; reach: Math.max(70, 0.18 * elbows.width); peak: 0.16 * 0.16 }
    GlidingLight { y: elbows.height - elbows.band; position: 1 - elbows.sweep; reach: Math.max(70, 0.16 * elbows.width); peak: 0.12 * 0.14 }

    component GlidingLight: Item {
        id: bar

        required property real position
        required property real reach
        required property real peak
        readonly property Item glass: parent

        x: glass.rail
        width: Math.max(0, glass.width - glass.rail - 18)
        height: glass.band
        visible: glass.owner.animationSpeed > 0
        clip: true

        Rectangle {
            x: bar.glass.corner + (bar.width - bar.glass.corner - 8) * bar.position - bar.reach
            width: 2 * bar.reach
            height: bar.height
            gradient: Gradient {
                orientation: Gradient.Horizontal
                GradientStop { position: 0; color: "#00FFFFFF" }
                GradientStop { position: 0.5; color: Qt.rgba(1, 1, 1, bar.peak) }
                GradientStop { position: 1; color: "#00FFFFFF" }
            }
        }
    }
}
