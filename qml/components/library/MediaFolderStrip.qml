import QtQuick
import QtQuick.Layouts

/// The first media folder, the way to another, and the check of all files.
Rectangle {
    id: strip

    readonly property bool choosing: libraryFolderDialog.visible
    readonly property bool hasIssues: operatorState.library.preflightIssueCount > 0

    function focusField() {
        mediaFolderField.forceActiveFocus()
    }

    implicitHeight: 62
    radius: 8

    RowLayout {
        anchors { fill: parent; margins: 10 }
        spacing: 10

        ThemeText {
            Layout.minimumWidth: 112
            text: "Media Folder"
            color: operatorState.textPrimaryColor
            font.bold: true
        }
        ThemeText {
            Layout.preferredWidth: 18
            text: "▣"
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(16)
            horizontalAlignment: Text.AlignHCenter
        }
        OperatorTextField {
            id: mediaFolderField

            Layout.fillWidth: true
            Layout.preferredHeight: 40
            text: operatorState.library.mediaFolder
            placeholderText: "Choose a karaoke media folder"
            readOnly: true
            color: KestThemeLibrary.fileItemColor
            font.family: KestThemeLibrary.monospaceFont
            background: Item {}
            Accessible.name: "Media folder"
        }
        OperatorButton {
            Layout.minimumWidth: 116
            text: "Choose Folder"
            Accessible.name: "Choose media folder"
            onClicked: libraryFolderDialog.open()
        }
        LibraryCommandButton {
            objectName: "libraryPreflightButton"
            leastWidth: 96
            commandText: strip.hasIssues ? "Issues" : "Preflight"
            commandIcon: strip.hasIssues ? "!" : "✓"
            helpText: strip.hasIssues ? "Show media preflight issues" : "Run media preflight"
            enabled: strip.hasIssues || !operatorState.library.indexing && !operatorState.library.preflightInProgress
                     && operatorState.library.songCount > 0
            onClicked: strip.hasIssues ? operatorState.library.showPreflightIssues() : operatorState.library.runPreflight()
        }
    }
    PathChooser {
        id: libraryFolderDialog

        title: "Choose Media Folder"
        fileMode: PathChooser.Folder
        onAccepted: operatorState.library.addMediaFolderSource(String(selectedFolder))
    }
}
