pragma ComponentBehavior: Bound
import QtQuick
import "KestCanvasPaths.js" as KestCanvasPaths
import "ThemePatterns.js" as ThemePatterns

/// What a `ThemeMaterial` shows: the still picture of its finish, the texture over it and the moving light on top.
Item {
    id: finish

    required property Item owner
    readonly property alias texture: textureFinish

    function repaint() { still.requestPaint() }

    Canvas {
        id: still

        anchors.fill: parent
        visible: finish.owner.shine > 0 || finish.owner.trimAlpha > 0 || finish.owner.bevelAlpha > 0 || finish.owner.wear > 0
        onWidthChanged: requestPaint()
        onHeightChanged: requestPaint()
        onVisibleChanged: if (visible) requestPaint()

        onPaint: {
            const ctx = getContext("2d")
            ctx.reset()
            if (width <= 0 || height <= 0)
                return
            paintSheen(ctx)
            paintEdges(ctx)
            if (finish.owner.wear > 0)
                paintWear(ctx)
            ThemePatterns.trim(ctx, width, height, finish.owner.cornerRadius, finish.owner.rail, finish.owner.headerHeight)
        }

        function outline(ctx, inset) {
            KestCanvasPaths.roundedRectPath(ctx, inset, inset, Math.max(0, width - 2 * inset), Math.max(0, height - 2 * inset),
                                            finish.owner.cornerRadius - inset)
        }
        function paintSheen(ctx) {
            const sheen = ctx.createLinearGradient(0, 0, 0, Math.max(1, height))
            sheen.addColorStop(0, finish.owner.pressed ? "#000000" : "#FFFFFF")
            sheen.addColorStop(0.4 + 0.2 * finish.owner.roughness, "#808080")
            sheen.addColorStop(1, finish.owner.pressed ? "#FFFFFF" : "#000000")
            ctx.globalAlpha = finish.owner.shine
            ctx.fillStyle = sheen
            ctx.fillRect(0, 0, width, height)
        }
        function paintEdges(ctx) {
            if (finish.owner.trimAlpha > 0) {
                ctx.globalAlpha = finish.owner.trimAlpha
                ctx.strokeStyle = finish.owner.trim
                ctx.lineWidth = finish.owner.thickness
                outline(ctx, finish.owner.thickness / 2)
                ctx.stroke()
            }
            ctx.globalAlpha = finish.owner.bevelAlpha
            ctx.strokeStyle = finish.owner.pressed ? "#000000" : "#FFFFFF"
            ctx.lineWidth = Math.max(1, Math.min(finish.owner.thickness, finish.owner.bevel))
            outline(ctx, finish.owner.thickness + 1)
            ctx.stroke()
            ctx.globalAlpha = finish.owner.shine * finish.owner.highlight
            ctx.fillStyle = "#FFFFFF"
            ctx.fillRect(2, 2, width - 4, finish.owner.highlightHeight)
        }
        function paintWear(ctx) {
            ctx.globalAlpha = Math.min(0.7, finish.owner.wear)
            for (let x = 7; x < width; x += 19) {
                ctx.fillStyle = x % 3 !== 0 ? "#FFFFFF" : "#000000"
                ctx.fillRect(x, 1 + x % 5, 3 + x % 7, 1)
                ctx.fillRect(width - x, height - 3 - x % 3, 4, 1)
            }
        }
    }

    ThemeTexture {
        id: textureFinish

        anchors.fill: parent
        cornerRadius: finish.owner.cornerRadius
        rail: finish.owner.rail
        headerHeight: finish.owner.headerHeight
        strengthMultiplier: finish.owner.layerLift
        contrastMultiplier: finish.owner.materialLayer === "active" ? 1.18 : finish.owner.materialLayer === "raised" ? 1.05 : 0.9
    }

    Loader {
        anchors.fill: parent
        active: finish.owner.liveAmplitude > 0
        sourceComponent: ThemeSweep { owner: finish.owner }
    }
}
