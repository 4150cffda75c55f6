import QtQuick
import QtQuick.Layouts

/// A question that is answered with one line of text.
OperatorConfirmationDialog {
    id: question

    required property string prompt
    required property string answerText ///< on the button that confirms
    property string note: ""
    property bool answerable: true
    property alias field: field

    initialFocusItem: field
    footer: null
    padding: 24
    onOpened: field.selectAll()

    contentItem: ColumnLayout {
        spacing: 14

        ProfileSentence {
            text: question.prompt
            color: operatorState.textPrimaryColor
            font.pixelSize: KestThemeLibrary.scaled(16)
            horizontalAlignment: Text.AlignHCenter
        }
        OperatorTextField {
            id: field

            Layout.preferredWidth: 360
            Layout.alignment: Qt.AlignHCenter
            selectByMouse: true
            passwordMaskDelay: 600
            onAccepted: question.accept()
        }
        ReportLabel {
            Layout.preferredWidth: 360
            Layout.alignment: Qt.AlignHCenter
            visible: question.note !== ""
            text: question.note
            quiet: true
            font.pixelSize: KestThemeLibrary.scaled(12)
        }
        RowLayout {
            Layout.alignment: Qt.AlignHCenter
            spacing: 14

            ProfileButton { text: "Cancel"; onClicked: question.reject() }
            ProfileButton { text: question.answerText; selected: true; enabled: question.answerable; onClicked: question.accept() }
        }
    }
}
