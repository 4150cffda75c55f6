import QtQuick
import "EqualizerCurves.js" as Curves

/// The column of one equalizer band: its live level from the bottom, the line of 0 dB, and a handle at its gain.
Rectangle {
    id: plot

    required property real hue
    required property real gain
    required property real level
    required property color centerLineColor
    required property color handleColor

    readonly property real shownLevel: Curves.clamped(level, 0, 1)

    radius: 4
    clip: true
    color: Qt.tint(operatorState.sunkenSurfaceColor, Qt.hsla(hue, 0.78, 0.48, 0.21))

    Rectangle {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        height: Math.max(1, plot.height * plot.shownLevel)
        color: plot.level > 0.82 ? "#ff5f4a" : plot.level > 0.62 ? "#ffd84d" : Qt.hsla(plot.hue, 0.96, 0.6 + 0.1 * plot.shownLevel, 1)
        opacity: 0.78
    }
    Rectangle {
        y: plot.height / 2 - 1
        width: plot.width
        height: 2
        color: plot.centerLineColor
    }
    Rectangle {
        x: 1
        y: Curves.markY(plot.gain, plot.height, height)
        width: Math.max(1, plot.width - 2)
        height: 3
        radius: 1
        color: plot.handleColor
    }
}
