import QtQuick
import "KestCanvasPaths.js" as KestCanvasPaths

/// A chrome-ringed bezel around the whole window.
FrameGlass {
    id: bezel

    readonly property var ringColors: ["#35464D", "#FFFFFF", "#BDCED0", "#F4FFFF", "#6E8188", "#34454D", "#E6F3F4", "#FFFFFF"]

    onPaint: {
        const ctx = getContext("2d")
        ctx.reset()
        const rail = owner.railWidth
        const corner = owner.bounded("elbowRadius", 30, 16, 48)
        const ring = (inset, radius) =>
            KestCanvasPaths.roundedRectPath(ctx, inset, inset, width - 2 * inset, height - 2 * inset, radius)

        const body = ctx.createLinearGradient(0, 0, 0, height)
        body.addColorStop(0, curve)
        body.addColorStop(0.5, accent)
        body.addColorStop(1, curve)
        ctx.fillStyle = body
        ctx.fillRule = Qt.OddEvenFill
        ring(0, corner)
        KestCanvasPaths.addRoundedRect(ctx, rail, rail, width - 2 * rail, height - 2 * rail, Math.max(4, corner - rail))
        ctx.fill()

        const chrome = Math.max(7, 0.65 * rail)
        ctx.lineWidth = chrome / 8 + 0.5
        ringColors.forEach((color, i) => {
            const inset = 2 + i * chrome / 8
            ctx.strokeStyle = color
            ring(inset, Math.max(6, corner - inset))
            ctx.stroke()
        })
        ctx.lineWidth = 2
        ctx.strokeStyle = pin
        ring(rail - 2, Math.max(6, corner - rail))
        ctx.stroke()
    }
}
