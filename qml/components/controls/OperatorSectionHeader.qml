import QtQuick

/// The heading line between two sections of a long form.
Item {
    id: sectionHeader

    property alias text: sectionTitle.text

    function faded(color, alpha) { return Qt.rgba(color.r, color.g, color.b, alpha) }

    implicitHeight: Math.max(24, sectionTitle.implicitHeight)

    Rectangle {
        readonly property color trim: operatorState.chromeTrimColor

        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        anchors { leftMargin: 2; topMargin: 5; bottomMargin: 5 }
        width: 3
        radius: 2
        color: sectionHeader.faded(trim, 0.72)
    }
    Rectangle {
        readonly property color line: operatorState.borderColor

        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 12 }
        height: 1
        color: sectionHeader.faded(line, 0.42)
    }
    ThemeText {
        id: sectionTitle

        anchors { fill: parent; leftMargin: 16; rightMargin: 8 }
        color: operatorState.textPrimaryColor
        font.pixelSize: KestThemeLibrary.sectionTitlePixelSize
        font.bold: false
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
}
