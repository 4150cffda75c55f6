import QtQuick

/// Lies over one screen and shows which number it has.
Window {
    id: monitorNumberWindow

    required property var screenRow
    readonly property size screenSize: Qt.size(Math.max(320, screenRow.width ?? 0), Math.max(240, screenRow.height ?? 0))
    readonly property int digitSize: Math.max(96, 0.34 * Math.min(screenSize.width, screenSize.height))
    // X11 may have no compositor. Transparent is black then, so a plate in the middle has to do.
    readonly property bool seeThrough: Qt.platform.pluginName !== "xcb"

    x: (screenRow.x ?? 0) + (screenSize.width - width) / 2
    y: (screenRow.y ?? 0) + (screenSize.height - height) / 2
    width: seeThrough ? screenSize.width : 1.4 * digitSize
    height: seeThrough ? screenSize.height : 1.4 * digitSize
    // With the focus it would end the very press that shows it.
    flags: Qt.Tool | Qt.FramelessWindowHint | Qt.WindowStaysOnTopHint | Qt.WindowTransparentForInput | Qt.WindowDoesNotAcceptFocus
    color: "transparent"

    Rectangle {
        anchors.fill: parent
        color: monitorNumberWindow.seeThrough ? "#33000000" : "black"
        border { width: 12; color: operatorState.accentColor }

        ThemeText {
            anchors.centerIn: parent
            text: monitorNumberWindow.screenRow.number ?? ""
            color: "#ffffff"
            style: Text.Outline
            styleColor: "#111111"
            font { bold: true; pixelSize: monitorNumberWindow.digitSize }
        }
    }
}
