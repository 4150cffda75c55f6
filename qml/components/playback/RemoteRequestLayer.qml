pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The songs that singers asked for from their phones, newest first.
ColumnLayout {
    id: remoteLayer

    readonly property var requests: visible ? operatorState.remoteQueueRequestRows : []
    readonly property bool showsTimes: width >= 480 ///< A narrow panel needs its room for Add and Deny.
    property bool aiming: false ///< The pointer may be on its way to a button, so the rows stay where they are.

    onRequestsChanged: showRequests()
    onAimingChanged: showRequests()

    function showRequests() {
        const hadRows = keyedRequests.keys.length > 0, before = inSight()
        const rows = aiming && hadRows && requests.length > 0 ? shownRequests() : requests
        if (!keyedRequests.show(rows) || !hadRows)
            return
        remoteRequestList.forceLayout()
        if (before !== inSight())
            settling.restart()
    }
    /// Without newcomers, and with those that had to make room for them.
    function shownRequests(): var {
        const now = {}
        for (const request of requests)
            now[request.id] = request
        return keyedRequests.keys.map(key => now[key] ?? keyedRequests.byKey[key])
    }
    /// The requests from top to bottom, looked up at steps smaller than a row.
    function inSight(): string {
        const found = []
        for (let y = 0; y < remoteRequestList.height; y += 30)
            found.push((remoteRequestList.itemAt(0, remoteRequestList.contentY + y) as RemoteRequestRow)?.request.id)
        return found.join()
    }

    component HeaderText: ThemeText {
        color: operatorState.textSecondaryColor
        font { pixelSize: KestThemeLibrary.scaled(11); bold: true }
        horizontalAlignment: Text.AlignRight
    }

    spacing: 8

    KeyedRows { id: keyedRequests }
    // The rows have moved. A click that was already on its way would answer the wrong singer.
    Timer { id: settling; interval: 800 }
    Timer { id: lyingStill; interval: 5000; onTriggered: remoteLayer.aiming = false }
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
        HoverHandler {
            readonly property point place: point.scenePosition

            onHoveredChanged: if (!hovered) remoteLayer.aiming = false
            onPlaceChanged: { // a row that slips under a pointer lying still makes it leave and return, too
                remoteLayer.aiming = hovered
                lyingStill.restart()
            }
        }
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
