import QtQuick
import QtQuick.Layouts

/// The name and the file of the selected button.
RowLayout {
    id: bar

    required property SoundboardEditor editor

    visible: editor.editMode && editor.selectedClip >= 0

    Connections {
        target: bar.editor
        function onButtonNameFocusRequested() {
            bar.editor.editMode = true
            buttonName.forceActiveFocus()
            buttonName.selectAll()
        }
    }
    OperatorTextField {
        id: buttonName

        objectName: "soundboardButtonName"
        Layout.preferredWidth: 200
        text: bar.editor.buttonName
        placeholderText: "Button name"
        helpText: "Edit the selected soundboard button name."
        onTextEdited: bar.editor.buttonName = text
        onAccepted: bar.editor.applyButtonName()
    }
    OperatorButton {
        text: "Apply name"
        helpText: "Save the edited soundboard button name."
        onClicked: bar.editor.applyButtonName()
    }
    ThemeText {
        Layout.fillWidth: true
        text: bar.editor.board.clips.length > 0 ? bar.editor.board.clipPath(bar.editor.selectedClip) : "" // follows the buttons
        color: KestThemeLibrary.fileItemColor
        font.pixelSize: KestThemeLibrary.smallPixelSize
        elide: Text.ElideMiddle
    }
    OperatorButton {
        text: "Replace MP3…"
        helpText: "Choose a different MP3 for this soundboard button."
        onClicked: bar.editor.fileRequested(bar.editor.selectedClip)
    }
    OperatorButton {
        text: "Delete button"
        helpText: "Remove this soundboard button."
        onClicked: bar.editor.deleteSelected()
    }
}
