import QtQuick
import QtQuick.Layouts
import "../theme/KestCanvasPaths.js" as KestCanvasPaths

/// In small, what the theme does to a deck's frame.
Rectangle {
    id: card

    required property var tokenColors ///< by role

    implicitHeight: 148
    radius: KestThemeLibrary.componentMetric("JukeboxDeckFrame", "radius", 10)
    color: operatorState.canvasColor
    border { color: operatorState.chromeTrimColor; width: operatorState.chromeThickness }
    clip: true

    Rectangle {
        anchors { fill: parent; margins: Math.max(3, operatorState.chromeThickness + 2) }
        radius: Math.max(2, card.radius - 3)
        color: operatorState.raisedColor
        opacity: 0.96
    }
    Rectangle {
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: operatorState.chromeThickness }
        height: Math.max(4, KestThemeLibrary.effect("highlight", "height", 4))
        radius: card.radius
        color: "#FFFFFF"
        opacity: KestThemeLibrary.effect("highlight", "opacity", 0.08)
    }
    Canvas {
        id: geometryPreview

        /// All that it is painted with, while it shows.
        readonly property string colors: !visible ? "" : [operatorState.surfaceColor, operatorState.canvasColor, operatorState.raisedColor,
            card.tokenColors.geometryFill, card.tokenColors.geometryCurve, card.tokenColors.geometryPin].join()

        function paintCard(ctx, area, color) {
            ctx.fillStyle = color
            ctx.strokeStyle = operatorState.canvasColor
            KestCanvasPaths.roundedRectPath(ctx, area.x, area.y, area.width, area.height, 7)
            ctx.fill()
            ctx.stroke()
        }
        function paintDiagram(ctx, pins) {
            ctx.beginPath()
            ctx.moveTo(pins[0].x, pins[0].y)
            for (const pin of [pins[1], pins[4], pins[5]])
                ctx.lineTo(pin.x, pin.y)
            ctx.closePath()
            ctx.fillStyle = card.tokenColors.geometryFill
            ctx.globalAlpha = 0.18
            ctx.fill()
            ctx.strokeStyle = card.tokenColors.geometryCurve
            ctx.globalAlpha = 0.55
            ctx.stroke()

            ctx.beginPath()
            ctx.moveTo(pins[1].x, pins[1].y)
            ctx.bezierCurveTo(pins[2].x, pins[2].y, pins[3].x, pins[3].y, pins[4].x, pins[4].y)
            ctx.globalAlpha = 0.78
            ctx.lineWidth = 5
            ctx.lineCap = ctx.lineJoin = "round"
            ctx.stroke()

            ctx.fillStyle = card.tokenColors.geometryPin
            ctx.globalAlpha = 1
            for (const pin of pins) {
                ctx.beginPath()
                ctx.arc(pin.x, pin.y, 3, 0, 2 * Math.PI)
                ctx.fill()
            }
        }

        anchors { fill: parent; margins: 14 }
        onColorsChanged: if (visible) requestPaint()
        onPaint: {
            const ctx = getContext("2d")
            ctx.reset()
            const left = Qt.rect(10, 10, Math.max(100, 0.42 * width), Math.max(62, height - 20))
            const rightX = Math.max(left.right + 22, 0.62 * width)
            const right = Qt.rect(rightX, 24, Math.max(82, width - rightX - 10), Math.max(38, height - 48))
            const pin = (x, area, share) => Qt.point(x, area.y + share * area.height)
            paintCard(ctx, left, operatorState.surfaceColor)
            paintCard(ctx, right, operatorState.raisedColor)
            paintDiagram(ctx, [pin(left.x, left, 0.16), pin(left.right, left, 0.58), pin(left.right + 36, left, 0.18),
                               pin(right.x - 28, right, 0.42), pin(right.x, right, 0.54), pin(right.right, right, 0.7)])
        }
    }
    ColumnLayout {
        anchors { fill: parent; margins: 18 }
        spacing: 5

        ThemeText {
            text: "Singer Queue"
            color: operatorState.surfaceTextColor(operatorState.surfaceColor)
            font { pixelSize: KestThemeLibrary.labelPixelSize; bold: true }
        }
        ThemeText {
            text: "Pinned LCARS band"
            color: operatorState.surfaceTextColor(operatorState.surfaceColor)
            font.pixelSize: KestThemeLibrary.captionPixelSize
        }
        Rectangle { Layout.preferredWidth: 54; Layout.preferredHeight: 5; radius: 3; color: operatorState.accentColor }
    }
}
