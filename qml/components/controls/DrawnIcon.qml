import QtQuick
import "Icons.js" as Icons

/// One of the program's icons, in the colour and size of the words beside it.
Canvas {
    id: drawing

    required property string name
    property color color: "#FFFFFF"

    implicitWidth: 18
    implicitHeight: implicitWidth
    onNameChanged: requestPaint()
    onColorChanged: requestPaint()
    onWidthChanged: requestPaint()

    onPaint: {
        const ctx = getContext("2d"), icon = Icons.icons[name]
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
