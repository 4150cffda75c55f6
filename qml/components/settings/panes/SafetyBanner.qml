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
    Accessible.name: "Safety confirmations are off. Duplicate song and play stop protections are being bypassed."

    RowLayout {
        id: content

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 12 }
        spacing: 12

        Column {
            Layout.fillWidth: true
            spacing: 3

            SettingsText { text: "Safety confirmations off"; font.bold: true }
            SettingsNote {
                text: "Duplicate song and play/stop protections are currently bypassed."
                font.pixelSize: KestThemeLibrary.smallPixelSize
            }
        }
        SettingsButton {
            text: "View"
            leastWidth: 86
            Accessible.name: "View safety confirmations option"
            ToolTip.text: "Move focus to the safety confirmations option."
            onClicked: banner.viewRequested()
        }
    }
}
