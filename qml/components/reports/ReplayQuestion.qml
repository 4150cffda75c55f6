import QtQuick
import QtQuick.Controls.Basic

/// Sings a song of the history again, for the selected singer. While somebody sings it asks first.
OperatorConfirmationDialog {
    id: question

    property int entryId: 0
    property int singerId: 0
    property string performance: ""
    readonly property string onStage: operatorState.playbackStatus === "stopped" ? "" : operatorState.currentSinger + " - " + operatorState.currentTitle

    function replay(row: var) {
        const singer = operatorState.singerRows.find(row => row.coreIndex === operatorState.selectedSingerIndex)
        if (!row || !singer)
            return
        entryId = row.id
        singerId = singer.id
        performance = singer.name + " - " + row.title
        if (onStage === "")
            accepted()
        else
            open()
    }

    objectName: "replayConfirmation"
    title: "Load another song?"
    warning: true
    standardButtons: Dialog.Ok | Dialog.Cancel
    onOnStageChanged: close()
    onAccepted: operatorState.replayHistoryEntry(operatorState.historyRows.findIndex(row => row.id === entryId),
                                                 operatorState.singerRows.find(row => row.id === singerId)?.coreIndex ?? -1)

    contentItem: ThemeText {
        text: question.performance + " comes on stage. The current performance will return to the front of the queue and will not be marked completed."
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize
        wrapMode: Text.Wrap
    }
}
