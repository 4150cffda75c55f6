import QtQuick

/// Window frame of the luna look: a coloured border and a title band. Invisible under every other theme.
Item {
    id: chrome

    property real headerHeight: operatorState.interfaceControlHeight + 16
    property real radius: 6
    readonly property var colors: KestThemeLibrary.lunaColors
    readonly property color frameColor: colors.frame || "transparent"

    visible: KestThemeLibrary.luna

    Rectangle {
        anchors.fill: parent
        radius: chrome.radius
        color: "transparent"
        border.width: 3
        border.color: chrome.frameColor
    }
    Rectangle {
        anchors { left: parent.left; right: parent.right; top: parent.top }
        height: Math.min(chrome.height, chrome.headerHeight)
        visible: height > 0
        radius: chrome.radius
        border.width: 1
        border.color: chrome.frameColor
        gradient: Gradient {
            GradientStop { position: 0; color: chrome.colors.titleTop || "transparent" }
            GradientStop { position: 0.16; color: chrome.colors.titleMiddle || "transparent" }
            GradientStop { position: 0.85; color: chrome.colors.titleBottom || "transparent" }
            GradientStop { position: 1; color: chrome.frameColor }
        }
    }
}
