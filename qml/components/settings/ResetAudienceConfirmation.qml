import QtQuick
import QtQuick.Layouts

OperatorConfirmationDialog {
    id: confirmation

    component Words: ThemeText {
        Layout.fillWidth: true
        Layout.maximumWidth: 520
        Layout.alignment: Qt.AlignHCenter
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.WordWrap
    }
    component Answer: DialogAnswerButton {
        Layout.preferredWidth: 112
        Layout.preferredHeight: 42
    }

    objectName: "resetAudienceConfirmation"
    danger: true
    footer: null
    initialFocusItem: no
    onAccepted: operatorState.resetAudienceSettings()

    contentItem: ColumnLayout {
        spacing: 34

        Words {
            topPadding: 10
            bottomPadding: 6
            text: "Do you really want to reset the Audience Window settings?"
            color: KestThemeLibrary.themeTextColor("#ff9a9a")
            font { bold: true; pixelSize: KestThemeLibrary.titlePixelSize }
        }
        Words {
            visible: operatorState.scheduledAudienceAds.length > 0
            text: "Your ad cards are deleted too."
            color: operatorState.textPrimaryColor
        }
        RowLayout {
            Layout.alignment: Qt.AlignHCenter
            spacing: 20

            Answer { id: no; text: "No"; prominent: true; onClicked: confirmation.reject() }
            Answer { text: "Yes"; onClicked: confirmation.accept() }
        }
    }
}
