import QtQuick
import QtQuick.Layouts

/// Plays the soundboard's clips, and edits its buttons and sets.
OperatorDialogWindow {
    id: board

    readonly property SoundboardEditor editor: SoundboardEditor {
        onFileRequested: index => {
            picker.targetIndex = index
            picker.open()
        }
    }

    objectName: "soundboardWindow"
    title: "Kest Soundboard"
    height: 660
    minimumHeight: 500
    visible: operatorState.soundboard.dialogVisible
    childDialogOpen: picker.visible || editor.inlineEditIndex >= 0
    onDismissRequested: operatorState.soundboard.hideDialog()

    component Line: ThemeText {
        Layout.fillWidth: true
        color: operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.labelPixelSize
    }

    ColumnLayout {
        anchors { fill: parent; margins: board.dialogMargin }
        spacing: 10

        DialogHeader {
            title: "Soundboard"
            onCloseRequested: board.dismissRequested()
            actions: [
                OperatorButton {
                    text: "Add button…"
                    helpText: "Add a new soundboard button."
                    onClicked: board.editor.fileRequested(-1)
                },
                OperatorCheckBox {
                    text: "Edit buttons"
                    helpText: "Turn soundboard button editing on or off."
                    foregroundColor: KestThemeLibrary.luna ? "#FFFFFF" : operatorState.textPrimaryColor
                    checked: board.editor.editMode
                    onToggled: board.editor.editMode = checked
                },
                OperatorButton {
                    text: "Stop"
                    helpText: "Stop the currently playing soundboard clip."
                    enabled: operatorState.soundboard.activeClip !== ""
                    onClicked: operatorState.soundboard.stop()
                }
            ]
        }
        Line {
            text: board.editor.editMode ? "Select a button to edit. Drag buttons to reorder. Right-click for more actions."
                                        : "Click to play. Drag to reorder. Double-click a name to edit, or right-click for actions."
            wrapMode: Text.WordWrap
        }
        RowLayout {
            spacing: 14

            SoundboardSetsPanel { editor: board.editor; Layout.preferredWidth: 240; Layout.fillHeight: true }
            SoundboardGrid { editor: board.editor; Layout.fillWidth: true; Layout.fillHeight: true }
        }
        SoundboardEditBar { editor: board.editor }
        Line { text: operatorState.status; elide: Text.ElideRight }
    }
    PathChooser {
        id: picker

        property int targetIndex: -1

        title: targetIndex < 0 ? "Add sound button" : "Replace MP3"
        fileMode: PathChooser.OpenFile
        nameFilters: ["MP3 audio (*.mp3)"]
        onAccepted: board.editor.useFile(targetIndex, selectedFile)
    }
}
