import QtQuick.Controls.Basic

/// Stands before what puts a venue's last night in the place of the running event. An empty event needs no question.
OperatorConfirmationDialog {
    id: question

    property string venueName: ""
    property var proceed: () => {}

    function ask(venue: string, action: var) {
        if (operatorState.singerRows.length === 0 && operatorState.historyRows.length === 0 && !operatorState.recoveryProtected) {
            action()
            return
        }
        venueName = venue
        proceed = action
        open()
    }

    title: "End this show?"
    acceptText: "End Show"
    standardButtons: Dialog.Ok | Dialog.Cancel
    warning: true
    onAccepted: proceed()

    contentItem: ProfileSentence {
        text: "Kest will save and archive this event, then open " + question.venueName + " with the singers and songs of the last night there. Tonight stays in File > Sessions."
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize
    }
}
