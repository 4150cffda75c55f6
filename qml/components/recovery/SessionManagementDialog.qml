pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The running show and the archived ones: rename it, save it, end it, or bring another one back.
OperatorDialogWindow {
    id: sessionWindow

    objectName: "sessionWindow"
    title: "Session Properties"
    height: 620
    minimumHeight: 500
    maximumAutoWidth: higComfortableDialogWidth(340 + 14)
    visible: operatorState.sessionDialogVisible
    childDialogOpen: renameDialog.visible || archiveConfirmation.visible || restoreConfirmation.visible || nativeSessionPicker.visible
    onDismissRequested: operatorState.hideSessionDialog()

    component Sentence: ThemeText {
        color: operatorState.textPrimaryColor
        wrapMode: Text.Wrap
    }

    ColumnLayout {
        anchors { fill: parent; margins: sessionWindow.dialogMargin }
        spacing: 12

        DialogHeader {
            title: sessionWindow.title
            onCloseRequested: operatorState.hideSessionDialog()

            actions: OperatorButton {
                Layout.preferredWidth: Math.max(80, implicitWidth)
                text: "Refresh"
                onClicked: operatorState.refreshRecoveryArchives()
            }
        }
        RowLayout {
            spacing: 14

            SessionSummaryPane {
                Layout.fillHeight: true
                historyCount: sung.rows.length
                onRenameRequested: {
                    sessionNameField.text = operatorState.sessionDisplayName
                    sessionNameField.selectAll()
                    renameDialog.open()
                }
                onEndRequested: archiveConfirmation.open()
                onImportRequested: nativeSessionPicker.open()
            }
            SessionRecordsPane {
                Layout.fillWidth: true
                Layout.fillHeight: true
                active: sessionWindow.visible
                historyRows: sung.rows
                onRestoreRequested: name => {
                    restoreConfirmation.archiveName = name
                    restoreConfirmation.open()
                }
            }
        }
        Sentence {
            Layout.fillWidth: true
            text: operatorState.status
            color: operatorState.textSecondaryColor
            maximumLineCount: 2
            elide: Text.ElideRight
        }
    }
    HistoryRows {
        id: sung

        active: sessionWindow.visible
    }

    OperatorConfirmationDialog {
        id: renameDialog

        objectName: "sessionRenameDialog"
        title: "Rename Session"
        standardButtons: Dialog.Save | Dialog.Cancel
        initialFocusItem: sessionNameField
        onAccepted: operatorState.renameSession(sessionNameField.text)

        contentItem: ColumnLayout {
            spacing: 12

            Sentence { text: "Session name" }
            OperatorTextField {
                id: sessionNameField

                objectName: "sessionNameField"
                Layout.fillWidth: true
                maximumLength: operatorState.sessionNameMaximumLength
                placeholderText: "Use calculated name"
                helpText: "Session name. Leave empty to use the calculated name."
                selectByMouse: true
                onAccepted: renameDialog.accept()
            }
            Sentence {
                Layout.fillWidth: true
                text: "Saved with this show. Leave empty to use the calculated name."
                color: operatorState.textSecondaryColor
            }
        }
    }
    OperatorConfirmationDialog {
        id: archiveConfirmation

        objectName: "sessionEndConfirmation"
        title: "End this show?"
        standardButtons: Dialog.Ok | Dialog.Cancel
        onAccepted: operatorState.archiveCurrentSessionAndStartFresh()

        contentItem: Sentence { text: "Kest will save and archive this show document, then clear the live workspace for the next session." }
    }
    OperatorConfirmationDialog {
        id: restoreConfirmation

        property string archiveName: "" ///< A scan may put a newer night first while the question is open.

        objectName: "polishArchiveRestoreConfirmation"
        title: "Restore selected archive?"
        standardButtons: Dialog.Ok | Dialog.Cancel
        onAccepted: {
            const archiveIndex = operatorState.recoveryArchiveRows.findIndex(row => row.name === archiveName)
            if (archiveIndex >= 0)
                operatorState.restoreRecoveryArchive(archiveIndex)
        }

        contentItem: Sentence { text: "Kest will preserve the current session first, then restore the selected archive." }
    }
    PathChooser {
        id: nativeSessionPicker

        title: "Import legacy session (current session will be archived)"
        nameFilters: ["Kest session (*.json)"]
        onAccepted: operatorState.importLegacySession(selectedFile)
    }
}
