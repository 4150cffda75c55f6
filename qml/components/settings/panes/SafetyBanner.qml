import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Says that the program will not ask before it does something that cannot be taken back.
Rectangle {
    id: banner

    signal viewRequested()

    width: parent.width
    height: Math.max(58, content.implicitHeight + 24)
    radius: 6
    color: operatorState.raisedColor

    Accessible.role: Accessible.Grouping
    Accessible.name: "Safety confirmations are off. A song is queued twice, started and stopped without a question."

    RowLayout {
        id: content

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 12 }
        spacing: 12

        Column {
            Layout.fillWidth: true
            spacing: 3

            SettingsText { text: "Safety confirmations off"; font.bold: true }
            SettingsNote {
                text: "A song is queued twice, started and stopped without a question."
                font.pixelSize: KestThemeLibrary.smallPixelSize
            }
        }
        SettingsButton {
            text: "View"
            leastWidth: 86
            Accessible.name: "Show the option"
            ToolTip.text: "Go to the option that switches them on."
            onClicked: banner.viewRequested()
        }
    }
}
