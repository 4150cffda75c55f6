pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// What the singers panel asks before it changes a singer. An answer about a singer who has left meanwhile does nothing.
Item {
    id: questions

    required property SingerRows rows

    readonly property bool open: renameDialog.visible || deleteDialog.visible || clearDialog.visible
    property string singer: ""
    property string pendingSingerKey: ""
    readonly property int pendingSingerIndex: rows.coreIndexOf(pendingSingerKey)
    readonly property bool sings: pendingSingerKey === rows.liveKey && operatorState.playbackStatus !== "stopped"
    property string pendingRestoreSingerName: ""
    property int pendingRestoreQueueCount: 0

    function remember(key: string): bool {
        pendingSingerKey = key
        singer = rows.keyed.byKey[key]?.name ?? ""
        return pendingSingerIndex >= 0
    }
    function requestRename(key: string) {
        if (!remember(key))
            return
        renameEntry.text = singer
        renameDialog.open()
    }
    function requestDelete(key: string) {
        if (remember(key))
            deleteDialog.open()
    }
    function requestClear(key: string) {
        if (!remember(key))
            return
        if (rows.keyed.byKey[key].queueCount > 0)
            clearDialog.open()
        else
            operatorState.clearSingerQueue(pendingSingerIndex) // which says that there is nothing to clear
    }
    function askToRestore(name: string, songs: int) {
        pendingRestoreSingerName = name
        pendingRestoreQueueCount = songs
        restoreSingerQueueDialog.open()
    }

    objectName: "singerQuestions"

    component Question: OperatorConfirmationDialog {
        id: question

        anchors.centerIn: undefined
        margins: 12
        onAboutToShow: {
            const centre = questions.mapToItem(parent, questions.width / 2, questions.height / 2)
            x = Math.round(centre.x - width / 2)
            y = Math.round(centre.y - height / 2)
        }
    }
    component Words: ThemeText {
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize
        wrapMode: Text.Wrap
    }

    Question {
        id: renameDialog

        objectName: "renameSingerDialog"
        title: "Rename Singer"
        standardButtons: Dialog.Ok | Dialog.Cancel
        initialFocusItem: renameEntry
        onOpened: Qt.callLater(() => renameEntry.selectAll())
        onAccepted: {
            if (questions.pendingSingerIndex >= 0)
                operatorState.renameSinger(questions.pendingSingerIndex, renameEntry.text)
        }

        contentItem: ColumnLayout {
            spacing: 8

            Words { Layout.fillWidth: true; text: "Enter a new name for " + questions.singer + "." }
            OperatorTextField {
                id: renameEntry

                objectName: "renameSingerEntry"
                Layout.fillWidth: true
                selectByMouse: true
                Accessible.name: "New name"
                onAccepted: renameDialog.accept()
            }
        }
    }
    Question {
        id: deleteDialog

        objectName: "deleteSingerDialog"
        title: "Delete " + questions.singer + "?"
        standardButtons: Dialog.Yes | Dialog.No
        warning: true
        onAccepted: {
            if (questions.pendingSingerIndex >= 0)
                operatorState.deleteSinger(questions.pendingSingerIndex)
        }

        contentItem: Words {
            padding: 12
            text: (questions.sings ? questions.singer + " is on stage, and the song ends at once. " : "")
                  + "This removes the singer and all songs currently queued for them. History keeps the displayed singer name."
            color: operatorState.statusColors.warning
        }
    }
    Question {
        id: clearDialog

        objectName: "clearSingerQueueDialog"
        title: "Clear " + questions.singer + "'s queue?"
        standardButtons: Dialog.Yes | Dialog.No
        onAccepted: {
            if (questions.pendingSingerIndex >= 0)
                operatorState.clearSingerQueue(questions.pendingSingerIndex)
        }

        contentItem: Words { padding: 12; text: "This removes every queued song for this singer." }
    }
    Question {
        id: restoreSingerQueueDialog

        function answer(restore) {
            close()
            operatorState.addSingerWithRestore(questions.pendingRestoreSingerName, restore)
        }

        objectName: "restoreSingerQueueDialog"
        title: ""
        initialFocusItem: startCleanRestoreButton
        footer: null
        onVisibleChanged: operatorState.keepTypingFromQuestion(visible)

        contentItem: ColumnLayout {
            spacing: 18

            Words {
                readonly property int songs: questions.pendingRestoreQueueCount

                Layout.fillWidth: true
                text: questions.pendingRestoreSingerName + " was removed with " + songs + " queued song" + (songs === 1 ? "" : "s")
                      + ". Restore those songs?"
                font { bold: true; pixelSize: operatorState.applicationFontSize + 5 }
                horizontalAlignment: Text.AlignHCenter
            }
            RowLayout {
                Layout.alignment: Qt.AlignHCenter
                spacing: 16

                DialogAnswerButton {
                    id: startCleanRestoreButton

                    Layout.preferredWidth: Math.max(150, implicitWidth)
                    Layout.preferredHeight: 44
                    text: "Start Clean"
                    helpText: "Add this singer without restoring their old queue."
                    prominent: true
                    KeyNavigation.tab: restoreSongsButton
                    KeyNavigation.backtab: restoreSongsButton
                    onClicked: restoreSingerQueueDialog.answer(false)
                }
                DialogAnswerButton {
                    id: restoreSongsButton

                    objectName: "restoreSongsButton"
                    Layout.preferredWidth: Math.max(170, implicitWidth)
                    Layout.preferredHeight: 44
                    text: "Restore Songs"
                    helpText: "Add this singer and restore the songs they had queued before removal."
                    customFaceColor: operatorState.statusColors.ready
                    KeyNavigation.tab: startCleanRestoreButton
                    KeyNavigation.backtab: startCleanRestoreButton
                    onClicked: restoreSingerQueueDialog.answer(true)
                }
            }
        }
    }
}
