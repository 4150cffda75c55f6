import QtQuick
import QtQuick.Layouts

SettingsRow {
    id: colorTextRow

    required property string currentColor
    required property var commitColor

    Rectangle {
        implicitWidth: 32
        implicitHeight: 28
        radius: 4
        color: colorTextRow.currentColor || "transparent"
        border.color: "#697586"
    }
    SettingsField {
        Layout.preferredWidth: Math.max(118, 5.6 * font.pixelSize + 16)
        storedText: colorTextRow.currentColor
        Accessible.name: colorTextRow.label
        onCommitted: text => colorTextRow.commitColor(text)
    }
}
