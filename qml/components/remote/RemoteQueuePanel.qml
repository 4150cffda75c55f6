pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/ListScroll.js" as ListScroll

/// The state of the phones' service and everything they have asked for tonight, answered or not.
OperatorDialogWindow {
    id: remoteWindow

    readonly property int shownRevision: visible ? operatorState.remoteQueueRequestRowsRevision : -1

    function reload() {
        const place = ListScroll.place(requestList), rows = Array.from(operatorState.remoteQueueRequestRows)
        const known = Array.from(requestList.model ?? [], request => request.id)
        if (known.length > 0 && rows.some(request => !known.includes(request.id)))
            settling.restart()
        requestList.model = rows
        requestList.forceLayout()
        ListScroll.scrollTo(requestList, place)
    }
    /// New requests push the others down, so the menu looks its request up when an entry is chosen.
    function indexOfMenuRequest(): int {
        return operatorState.remoteQueueRequestRows.findIndex(request => request.id === actionMenu.requestId)
    }
    function clear() {
        if (operatorState.remoteQueueRequestRows.some(request => request.state === "pending"))
            clearConfirmation.open()
        else
            operatorState.clearRemoteQueueRequests()
    }

    objectName: "remotePolishWindow"
    title: "Kest Remote Queue"
    visible: operatorState.remoteQueueVisible
    minimumHeight: 320
    maximumAutoWidth: higComfortableDialogWidth(0)
    maximumAutoHeight: 620
    childDialogOpen: actionMenu.visible || clearConfirmation.visible

    onShownRevisionChanged: if (shownRevision >= 0) reload()
    onDismissRequested: {
        if (!childDialogOpen)
            operatorState.hideRemoteQueue()
        actionMenu.close()
        clearConfirmation.close()
    }
    Component.onCompleted: reload()

    // A new request has pushed the others down. A click that was already on its way would open another singer's menu.
    Timer { id: settling; interval: 800 }
    ColumnLayout {
        anchors { fill: parent; margins: remoteWindow.dialogMargin }
        spacing: 12

        DialogHeader {
            title: "Remote Queue"
            onCloseRequested: operatorState.hideRemoteQueue()
        }
        ThemeText {
            objectName: "remoteQueueStatus"
            Layout.fillWidth: true
            text: operatorState.remoteQueueStatus
            color: operatorState.remoteQueueReachesPhones ? KestThemeLibrary.themeTextColor("#63d471")
                 : operatorState.remoteQueueEnabled ? KestThemeLibrary.themeTextColor(operatorState.statusColors.warning)
                                                    : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.labelPixelSize
            wrapMode: Text.Wrap
        }
        Rectangle {
            Layout.fillWidth: true
            Layout.fillHeight: true
            radius: 7
            color: operatorState.surfaceColor

            ListView {
                id: requestList

                objectName: "remotePolishList"
                anchors { fill: parent; margins: 8 }
                clip: true
                spacing: 4
                boundsBehavior: Flickable.StopAtBounds
                ScrollBar.vertical: ScrollBar {}
                delegate: RemoteQueueRow {
                    id: requestRow

                    required property var modelData

                    width: ListView.view.width
                    request: modelData
                    enabled: !settling.running
                    onMenuRequested: button => actionMenu.openFor(requestRow, button)
                }
            }
            ThemeText {
                anchors.centerIn: parent
                visible: requestList.count === 0
                text: "No remote requests"
                color: operatorState.textSecondaryColor
            }
        }
        RowLayout {
            Layout.minimumHeight: layout.remoteFooterMinimumHeight
            spacing: 10

            OperatorButton {
                objectName: "remoteQueueClear"
                text: "Clear"
                enabled: requestList.count > 0 || operatorState.remoteQueueRequests.length > 0
                onClicked: remoteWindow.clear()
            }
            Item { Layout.fillWidth: true }
            OperatorButton {
                text: "Manage Singers"
                onClicked: operatorState.showRemoteSingerManagement()
            }
        }
    }
    OperatorContextMenu {
        id: actionMenu

        property string requestId: ""
        property bool failed: false
        property int openedAt: 0

        function openFor(row: RemoteQueueRow, button: Item) {
            requestId = row.request.id
            failed = row.failed
            openedAt = row.index
            popup(remoteWindow.contentItem, button.mapToItem(remoteWindow.contentItem, button.width - implicitWidth, button.height))
        }

        margins: 8

        MenuItem {
            objectName: "remoteRequestRetry" + actionMenu.openedAt
            text: "Retry"
            visible: actionMenu.failed
            enabled: actionMenu.failed
            height: actionMenu.failed ? implicitHeight : 0
            onTriggered: operatorState.retryRemoteQueueRequest(remoteWindow.indexOfMenuRequest())
        }
        MenuItem {
            objectName: "remoteRequestDismiss" + actionMenu.openedAt
            text: "Dismiss"
            onTriggered: operatorState.removeRemoteQueueRequest(remoteWindow.indexOfMenuRequest())
        }
    }
    OperatorConfirmationDialog {
        id: clearConfirmation

        objectName: "remoteQueueClearConfirmation"
        title: "Clear Requests?"
        standardButtons: Dialog.Yes | Dialog.No
        contentItem: ThemeText {
            text: "Singers are still waiting for an answer. Their requests are removed too."
            color: operatorState.textPrimaryColor
            wrapMode: Text.Wrap
        }
        onAccepted: operatorState.clearRemoteQueueRequests()
    }
}
