import QtQuick
import QtQuick.Controls.Basic

/// Asks before an export takes the place of another file.
OperatorConfirmationDialog {
    id: question

    property string replacedName: ""

    objectName: "replaceFileConfirmation"
    title: "Replace file?"
    warning: true
    standardButtons: Dialog.Yes | Dialog.No

    contentItem: ThemeText {
        text: "“" + question.replacedName + "” already exists. Do you want to replace it?"
        color: operatorState.textPrimaryColor
        wrapMode: Text.Wrap
    }
}
