import QtQuick
import QtQuick.Controls.Basic as Basic
import QtQuick.Window

// Shown in place of the program while an update awaits its repair. It has an engine of its own, and the settings may
// be what is broken, so it uses nothing of the operator's window or theme.
Window {
    id: gate

    property string repairMessage

    objectName: "updateRepairStartupWindow"
    title: "Kest Karaoke"
    width: 600
    height: 300
    minimumWidth: 600
    minimumHeight: 300
    x: Screen.virtualX + (Screen.width - 600) / 2
    y: Screen.virtualY + (Screen.height - 300) / 2
    color: "#14181f"
    visible: true

    Column {
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 32 }
        spacing: 16

        Text {
            width: parent.width
            text: qsTr("Update repair needs attention")
            color: "#f4f7fb"
            wrapMode: Text.Wrap
            font { pixelSize: 26; weight: Font.DemiBold }
        }
        Text {
            objectName: "updateRepairMessage"
            width: parent.width
            text: gate.repairMessage
            textFormat: Text.PlainText
            color: "#c9d5e5"
            wrapMode: Text.Wrap
            lineHeight: 1.15
            font.pixelSize: 18
        }
    }

    Basic.Button {
        objectName: "updateRepairCloseButton"
        anchors { right: parent.right; bottom: parent.bottom; margins: 32 }
        width: 120
        height: 40
        text: qsTr("Close")
        focus: true
        font.pixelSize: 18
        palette { button: "#2563c9"; mid: "#14181f"; buttonText: "#ffffff"; highlight: "#ffffff" }
        onClicked: gate.close()
        Keys.onReturnPressed: gate.close()
        Keys.onEnterPressed: gate.close()
    }
}
