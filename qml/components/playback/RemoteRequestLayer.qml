pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The songs that singers asked for from their phones, newest first.
ColumnLayout {
    id: remoteLayer

    readonly property var requests: visible ? operatorState.remoteQueueRequestRows : []
    readonly property bool showsTimes: width >= 480 ///< A narrow panel needs its room for Add and Deny.
    property string aimedAt: "" ///< The request under the pointer before the rows moved.

    onRequestsChanged: {
        aimedAt = requestUnderPointer()
        if (keyedRequests.show(requests))
            Qt.callLater(settle)
    }
    function settle() {
        remoteRequestList.forceLayout()
        if (aimedAt !== requestUnderPointer())
            settling.restart()
    }
    function requestUnderPointer(): string {
        const row = remoteRequestList.itemAt(0, remoteRequestList.contentY + pointer.point.position.y) as RemoteRequestRow
        return pointer.hovered ? row?.request.id ?? "" : ""
    }

    component HeaderText: ThemeText {
        color: operatorState.textSecondaryColor
        font { pixelSize: KestThemeLibrary.scaled(11); bold: true }
        horizontalAlignment: Text.AlignRight
    }

    spacing: 8

    KeyedRows { id: keyedRequests }
    // Another request has come under the pointer. A click that was already on its way would answer the wrong singer.
    Timer { id: settling; interval: 800 }
    Rectangle {
        Layout.fillWidth: true
        Layout.preferredHeight: KestThemeLibrary.scaled(34)
        radius: 7
        color: operatorState.raisedColor

        RowLayout {
            anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
            spacing: 12

            Item { Layout.preferredWidth: KestThemeLibrary.scaled(40) }
            HeaderText {
                Layout.fillWidth: true
                text: "Request"
                font.pixelSize: KestThemeLibrary.scaled(12)
                horizontalAlignment: Text.AlignLeft
                elide: Text.ElideRight
            }
            HeaderText { Layout.preferredWidth: KestThemeLibrary.scaled(70); visible: remoteLayer.showsTimes; text: "Duration" }
            HeaderText { Layout.preferredWidth: KestThemeLibrary.scaled(92); visible: remoteLayer.showsTimes; text: "Time" }
            HeaderText { Layout.preferredWidth: KestThemeLibrary.scaled(82); text: "Actions" }
        }
    }
    ListView {
        id: remoteRequestList

        Layout.fillWidth: true
        Layout.fillHeight: true
        clip: true
        spacing: 4
        model: keyedRequests.model
        ScrollBar.vertical: ScrollBar {}
        HoverHandler { id: pointer }
        delegate: RemoteRequestRow {
            required property string rowKey

            width: ListView.view.width
            rowIndex: index
            request: keyedRequests.byKey[rowKey] ?? {}
            showsTimes: remoteLayer.showsTimes
            answerable: !settling.running
            singerWidth: Math.max(92, 0.18 * remoteLayer.width)
        }

        ThemeText {
            anchors.centerIn: parent
            visible: remoteRequestList.count === 0
            text: "No remote requests"
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(13)
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
