import QtQuick
import QtQuick.Layouts

HoverRow {
    id: audioOutputRow

    required property var output
    readonly property bool connected: output.connected ?? false

    signal chosen()

    height: Math.max(56, names.height + 10)
    radius: 6
    transparentOddRows: true
    selected: output.selected ?? false
    Accessible.role: Accessible.ListItem
    Accessible.name: output.title + ". " + output.detail

    MouseArea {
        anchors.fill: parent
        onClicked: audioOutputRow.chosen()
    }
    RowLayout {
        anchors { fill: parent; leftMargin: 12; rightMargin: 10 }
        spacing: 10

        Rectangle {
            implicitWidth: 10
            implicitHeight: 10
            radius: 5
            // The chosen output is the one that matters most when it is gone.
            color: audioOutputRow.selected && audioOutputRow.connected ? operatorState.accentColor
                 : KestThemeLibrary.themeTextColor(audioOutputRow.connected ? "#18A957" : "#D33F3F")
        }
        Column {
            id: names

            Layout.fillWidth: true

            SettingsText {
                width: parent.width
                text: (audioOutputRow.output.title ?? "") + (audioOutputRow.selected ? "  Selected" : "")
                font.bold: audioOutputRow.selected
                wrapMode: Text.Wrap
            }
            SettingsText {
                width: parent.width
                text: audioOutputRow.output.detail ?? ""
                secondary: true
                font.pixelSize: KestThemeLibrary.captionPixelSize
                wrapMode: Text.Wrap
            }
        }
        SettingsText {
            Layout.preferredWidth: Math.max(76, implicitWidth)
            text: !audioOutputRow.connected ? "Offline" : audioOutputRow.output.default ? "Default" : "Ready"
            color: audioOutputRow.connected ? operatorState.textSecondaryColor : KestThemeLibrary.themeTextColor("#ffb86b")
            font.pixelSize: KestThemeLibrary.captionPixelSize
            horizontalAlignment: Text.AlignRight
        }
    }
}
