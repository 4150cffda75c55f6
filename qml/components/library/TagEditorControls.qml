import QtQuick
import QtQuick.Layouts
import "FilenameFormats.js" as FilenameFormats

/// The tag editor's commands, and how a file's name is to be read.
Rectangle {
    id: pane

    required property bool fileLoaded
    required property bool rowSelected
    required property bool dirty
    property bool showFileDetails: true
    readonly property string formatId: filenameFormat.currentValue ?? "artistTitle"
    readonly property var cleanup: ({ ignoreDoubleSpaces: ignoreDoubleSpacesCheck.checked, ignoreDots: ignoreDotsCheck.checked })

    signal folderRequested()
    signal formatChosen()
    signal readRequested()
    signal saveRequested()

    function focusFirst() {
        chooseFolderButton.forceActiveFocus()
    }

    component Command: OperatorButton {
        Layout.fillWidth: true
        outlined: true
    }
    component Choice: OperatorCheckBox {
        Layout.fillWidth: true
        font.pixelSize: KestThemeLibrary.labelPixelSize
    }

    implicitWidth: Math.max(290, ignoreDoubleSpacesCheck.implicitWidth + 24, 16 * KestThemeLibrary.basePixelSize)
    radius: 6
    color: operatorState.raisedColor
    clip: true

    ColumnLayout {
        anchors { fill: parent; margins: 12 }
        spacing: 10

        DialogHeader {
            title: "MP3 Tag Editor"
            titlePixelSize: KestThemeLibrary.sectionTitlePixelSize
            closeFocusPolicy: Qt.NoFocus // Esc does the same, and the Tab key goes from the last field to the first command
            onCloseRequested: operatorState.hideFileEditor()
        }
        ThemeText {
            objectName: "fileEditorStatus"
            Layout.fillWidth: true
            Layout.minimumHeight: 30 // the buttons stay where they are when it takes two lines
            text: operatorState.fileEditorStatus
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(12)
            wrapMode: Text.Wrap
        }
        Command {
            id: chooseFolderButton

            objectName: "chooseFolderButton"
            text: "Choose Folder"
            onClicked: pane.folderRequested()
        }
        Command {
            id: fileDetailsButton

            text: pane.showFileDetails ? "Hide File Details" : "Show File Details"
            onClicked: pane.showFileDetails = !pane.showFileDetails
        }
        Choice {
            id: ignoreDoubleSpacesCheck

            text: "Ignore double spaces"
            onToggled: pane.formatChosen()
        }
        Choice {
            id: ignoreDotsCheck

            text: "Ignore dots"
            onToggled: pane.formatChosen()
        }
        ThemeText {
            text: "Filename Format"
            color: operatorState.textPrimaryColor
            font.pixelSize: KestThemeLibrary.labelPixelSize
            font.bold: true
        }
        OperatorComboBox {
            id: filenameFormat

            Layout.fillWidth: true
            enabled: pane.fileLoaded
            model: FilenameFormats.filenameFormats
            textRole: "label"
            valueRole: "id"
            Accessible.name: "Filename Format"
            onActivated: pane.formatChosen()
        }
        ThemeText {
            text: pane.dirty ? "Unsaved changes" : ""
            color: KestThemeLibrary.themeTextColor("#ffb86b")
            font.pixelSize: KestThemeLibrary.labelPixelSize
        }
        Command {
            id: readId3Button

            text: "Read ID3"
            enabled: pane.rowSelected
            onClicked: pane.readRequested()
        }
        Command {
            id: saveId3Button

            objectName: "saveId3Button"
            text: "Save ID3"
            prominent: enabled
            enabled: pane.fileLoaded && pane.dirty
            onClicked: pane.saveRequested()
        }
        Item { Layout.fillHeight: true }
    }
}
