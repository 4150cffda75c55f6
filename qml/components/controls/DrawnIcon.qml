import QtQuick
import "Icons.js" as Icons

/// The shape of a button's icon, in the colour and size of the words beside it.
Canvas {
    id: drawing

    required property string sign ///< One of those in `Icons.js`.
    property color color: "#FFFFFF"

    implicitWidth: 18
    implicitHeight: implicitWidth
    onSignChanged: requestPaint()
    onColorChanged: requestPaint()
    onWidthChanged: requestPaint()

    onPaint: {
        const ctx = getContext("2d"), icon = Icons.icons[sign]
        ctx.reset()
        if (!icon)
            return
        ctx.scale(width / 24, width / 24)
        ctx.lineWidth = 2.2
        ctx.lineCap = "round"
        ctx.lineJoin = "round"
        ctx.strokeStyle = color
        ctx.fillStyle = color
        ctx.path = icon.fill ?? icon.lines
        icon.fill ? ctx.fill() : ctx.stroke()
    }
}
