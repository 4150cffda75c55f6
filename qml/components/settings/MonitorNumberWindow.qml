import QtQuick

/// Lies over one screen and shows which number it has.
Window {
    id: monitorNumberWindow

    required property var screenRow

    x: screenRow.x ?? 0
    y: screenRow.y ?? 0
    width: Math.max(320, screenRow.width ?? 0)
    height: Math.max(240, screenRow.height ?? 0)
    // With the focus it would end the very press that shows it.
    flags: Qt.Tool | Qt.FramelessWindowHint | Qt.WindowStaysOnTopHint | Qt.WindowTransparentForInput | Qt.WindowDoesNotAcceptFocus
    color: "transparent"

    Rectangle {
        anchors.fill: parent
        color: "#33000000"
        border { width: 12; color: operatorState.accentColor }

        ThemeText {
            anchors.centerIn: parent
            text: monitorNumberWindow.screenRow.number ?? ""
            color: "#ffffff"
            style: Text.Outline
            styleColor: "#111111"
            font { bold: true; pixelSize: Math.max(96, 0.34 * Math.min(monitorNumberWindow.width, monitorNumberWindow.height)) }
        }
    }
}
