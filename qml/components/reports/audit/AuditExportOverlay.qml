pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../../library/FolderUrls.js" as FolderUrls
import "AuditTexts.js" as AuditTexts

/// Asks for the name, format and folder of a session's report.
Rectangle {
    id: overlay

    required property AuditLook look
    required property string fileName
    required property string folderPath
    required property string format
    readonly property var exportFormats: [
        { label: "CSV", value: "csv" }, { label: "Text", value: "text" }, { label: "JSON", value: "json" },
        { label: "GCF", value: "gcf" }, { label: "Auto", value: "auto" }, { label: "PDF", value: "pdf" }
    ]

    signal fileNameEdited(string name)
    signal folderEdited(string path)
    signal formatChosen(string value)
    signal submitRequested()
    signal closeRequested()

    color: look.translucentColor(operatorState.canvasColor, 0.76)
    onVisibleChanged: {
        if (visible)
            Qt.callLater(() => exportNameField.forceActiveFocus())
    }

    component Caption: ReportLabel {
        Layout.topMargin: 8
        quiet: true
        font { pixelSize: overlay.look.adminTinyFontSize; bold: true }
    }
    component CardButton: AuditButton { font.pixelSize: overlay.look.adminSmallFontSize }

    MouseArea { anchors.fill: parent; acceptedButtons: Qt.AllButtons }
    Rectangle {
        anchors.centerIn: parent
        width: Math.min(overlay.look.widened(620), overlay.width - 48)
        height: Math.max(418, column.implicitHeight + 36)
        radius: 8
        color: operatorState.surfaceColor
        border.color: operatorState.borderColor

        ColumnLayout {
            id: column

            anchors { fill: parent; margins: 18 }
            spacing: 6

            RowLayout {
                spacing: 10

                ReportLabel { Layout.fillWidth: true; text: "Export Session Report"; font { pixelSize: overlay.look.adminHeaderFontSize; bold: true } }
                CardButton { leastWidth: 86; text: "Close"; helpText: "Close export dialog"; onClicked: overlay.closeRequested() }
            }
            Caption { text: "Name" }
            AuditField {
                id: exportNameField

                objectName: "exportNameField"
                Layout.fillWidth: true
                look: overlay.look
                text: overlay.fileName
                helpText: "Export file name"
                placeholderText: "File name"
                onTextEdited: overlay.fileNameEdited(text)
                onAccepted: overlay.submitRequested()
            }
            Caption { text: "Format" }
            RowLayout {
                spacing: 8
                uniformCellSizes: true

                Repeater {
                    model: overlay.exportFormats

                    CardButton {
                        required property var modelData

                        objectName: "auditExportFormat_" + modelData.value
                        Layout.fillWidth: true
                        text: modelData.label
                        helpText: modelData.value === "auto" ? "Choose the smaller JSON or GCF report" : "Export as " + modelData.label
                        selected: overlay.format === modelData.value
                        onClicked: overlay.formatChosen(modelData.value)
                    }
                }
            }
            Caption { text: "Folder" }
            RowLayout {
                spacing: 8

                AuditField {
                    Layout.fillWidth: true
                    look: overlay.look
                    text: overlay.folderPath
                    helpText: "Export folder"
                    placeholderText: "Folder"
                    onTextEdited: overlay.folderEdited(text)
                }
                CardButton {
                    leastWidth: 104
                    leastHeight: 42
                    text: "Browse"
                    helpText: "Choose export folder"
                    onClicked: {
                        exportFolderPicker.currentFolder = FolderUrls.pathToFolderUrl(overlay.folderPath || operatorState.auditExportDefaultFolder())
                        exportFolderPicker.open()
                    }
                }
            }
            Item { Layout.fillHeight: true; implicitHeight: 8 }
            RowLayout {
                spacing: 8

                ThemeText {
                    Layout.fillWidth: true
                    text: AuditTexts.exportPreview(overlay.fileName, overlay.format)
                    color: operatorState.textSecondaryColor
                    font.pixelSize: overlay.look.adminTinyFontSize
                    elide: Text.ElideMiddle
                }
                CardButton { leastWidth: 96; leastHeight: 40; text: "Cancel"; onClicked: overlay.closeRequested() }
                CardButton {
                    leastWidth: 110
                    leastHeight: 40
                    text: "Export"
                    prominent: true
                    enabled: overlay.fileName.trim() !== "" && overlay.folderPath.trim() !== ""
                    onClicked: overlay.submitRequested()
                }
            }
        }
    }
    PathChooser {
        id: exportFolderPicker

        title: "Choose export folder"
        fileMode: PathChooser.Folder
        onAccepted: overlay.folderEdited(FolderUrls.mediaBrowserDisplayPath(selectedFolder))
    }
}
