import QtQuick
import QtQuick.Controls.Basic

/// The snapshots have no other copy.
OperatorConfirmationDialog {
    objectName: "clearSnapshotsConfirmation"
    title: "Delete all snapshots?"
    acceptText: "Delete"
    danger: true
    standardButtons: Dialog.Ok | Dialog.Cancel
    onAccepted: operatorState.clearStatisticsSnapshots()

    contentItem: ThemeText {
        text: "The snapshots of " + operatorState.statisticsSnapshotMonths + " are deleted for good."
        color: operatorState.textPrimaryColor
        wrapMode: Text.Wrap
    }
}
