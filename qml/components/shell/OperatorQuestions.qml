import QtQuick
import QtQuick.Controls.Basic

/// The questions the operator must answer before something is lost. Each remembers what it asks about through the
/// operator state, and goes away when it was answered elsewhere or no longer fits.
Item {
    id: questions

    readonly property bool open: sessionReady.visible || playback.visible || duplicate.visible || activation.visible || quit.visible
                                  || newEvent.visible || venue.visible
    property alias sessionReadyVisible: sessionReady.visible

    signal quitConfirmed()

    function askToQuit() {
        if (!quit.visible)
            quit.open()
    }

    /// An empty event has nothing to lose, unless a saved one that could not be restored waits behind it.
    function askForNewEvent() {
        if (operatorState.singerRows.length > 0 || operatorState.playbackStatus !== "stopped" || operatorState.recoveryProtected)
            newEvent.open()
        else
            operatorState.startNewEvent()
    }

    function askForVenue(row: var) {
        venue.ask(row.name, () => operatorState.loadActiveDJVenue(operatorState.activeDJVenueRows.findIndex(other => other.id === row.id)))
    }

    component Question: OperatorConfirmationDialog {
        property alias text: words.text

        standardButtons: Dialog.Ok | Dialog.Cancel
        contentItem: ThemeText {
            id: words

            color: operatorState.textPrimaryColor
            font.pixelSize: operatorState.applicationFontSize
            wrapMode: Text.Wrap
        }
    }

    Question {
        id: quit

        readonly property bool saves: operatorState.saveSessionOnQuit && !operatorState.recoveryProtected && !operatorState.recoveryWarning

        objectName: "quitConfirmation"
        title: "Quit Kest?"
        acceptText: "Quit"
        text: saves ? "The event is saved and can be continued at the next start."
            : operatorState.recoveryProtected ? "The saved event is protected and stays as it is. Kest will try to archive tonight's singers and songs instead of saving them."
            : operatorState.recoveryWarning ? "Tonight is not saved and may be lost. " + operatorState.recoveryWarning
            : "The event is not saved when Kest closes."
        warning: !saves
        onAccepted: questions.quitConfirmed()
    }
    Question {
        id: newEvent

        objectName: "newEventConfirmation"
        title: "End this show?"
        acceptText: "End Show"
        text: "Kest will save and archive this event, then clear the singers and their songs for the next one."
        warning: true
        onAccepted: operatorState.archiveCurrentSessionAndStartFresh()
    }
    NightQuestion { id: venue; objectName: "venueConfirmation" }
    Question {
        id: playback

        /// When the song ends or another begins, "Stop?" would act on something else than it named.
        readonly property string subject: (operatorState.playbackStatus === "stopped") + "/" + operatorState.primaryPlaybackConfirmationText

        onSubjectChanged: close()
        objectName: "playbackConfirmation"
        title: "Playback"
        text: operatorState.primaryPlaybackConfirmationText
        onAccepted: operatorState.confirmPrimaryPlaybackAction()
        onRejected: operatorState.cancelPrimaryPlaybackAction()
    }
    Question {
        id: duplicate

        objectName: "duplicateConfirmation"
        title: "Duplicate song"
        warning: true
        onAccepted: operatorState.confirmDuplicateQueueAction()
        onRejected: operatorState.cancelDuplicateQueueAction()
        onVisibleChanged: operatorState.keepTypingFromQuestion(visible)
    }
    Question {
        id: activation

        objectName: "activationConfirmation"
        title: "Load another song?"
        warning: true
        onAccepted: operatorState.confirmQueueActivation()
        onRejected: operatorState.cancelQueueActivation()
    }
    OperatorConfirmationDialog {
        id: sessionReady

        title: "Session ready?"
        initialFocusItem: confirmReady
        footer: null
        onVisibleChanged: operatorState.keepTypingFromQuestion(visible)
        contentItem: Column {
            spacing: 28

            ThemeText {
                width: parent.width
                text: "Before adding singers, queuing songs, or starting Background Music, confirm that the room and media are ready."
                color: operatorState.textPrimaryColor
                font.pixelSize: operatorState.applicationFontSize
                wrapMode: Text.Wrap
            }
            DialogAnswerButton {
                id: confirmReady

                objectName: "confirmSessionReadyButton"
                anchors.horizontalCenter: parent.horizontalCenter
                text: "I Confirm"
                prominent: true
                onClicked: {
                    operatorState.confirmSessionReady()
                    sessionReady.close()
                }
            }
        }
    }

    Connections {
        target: operatorState
        function onChanged() {
            if (operatorState.sessionReadyConfirmed)
                sessionReady.close()
            if (!operatorState.duplicateQueueActionPending)
                duplicate.close()
            if (!operatorState.queueActivationPending)
                activation.close()
        }
        function onSessionConfirmationRequested() { sessionReady.open() }
        function onPrimaryPlaybackConfirmationRequested() { playback.open() }
        function onDuplicateQueueConfirmationRequested(message) {
            duplicate.text = message
            duplicate.open()
        }
        function onQueueActivationConfirmationRequested(message) {
            activation.text = message
            activation.open()
        }
    }
}
