pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// One singer of the rotation: status, name and times. It follows its singer wherever the rotation takes them.
HoverRow {
    id: singerDelegate

    required property int index
    required property string rowKey
    required property SingerRows rows
    required property SingerMetrics metrics

    readonly property var row: rows.keyed.byKey[rowKey] ?? ({ name: "", state: "Ready" })
    readonly property string dragKind: "singer"
    readonly property int dragSourceIndex: rows.coreIndexOf(rowKey)
    readonly property bool dragActive: rowMouse.dragActive
    readonly property bool activeCurrent: row.activeCurrent === true
    readonly property bool hasQueuedSongs: Number(row.queueCount) > 0 || activeCurrent
    readonly property bool next: row.badge === "NEXT" ///< whom Start or Next calls
    readonly property int nextMinute: rows.nextMinutes[index] ?? -1
    readonly property bool rowActive: selected || rowHovered
    readonly property color rowFaceColor: faceColor
    readonly property color activeRowTextColor: operatorState.surfaceTextColor(rowFaceColor)
    readonly property color rowTextColor: rowActive ? activeRowTextColor : operatorState.textPrimaryColor
    readonly property string queueText: Number(row.queueCount) + " song" + (Number(row.queueCount) === 1 ? "" : "s")
    readonly property alias dropArea: singerDrop
    readonly property alias heldOver: singerDrop.containsDrag
    readonly property bool wantsTimingCard: rowHovered && !rowMouse.pressed

    signal menuRequested()
    signal manageRequested()
    signal dropped(var drop, bool after)

    component TimeCell: ThemeText {
        width: singerDelegate.metrics.timeColumnWidth
        height: singerDelegate.height
        rightPadding: 4
        horizontalAlignment: Text.AlignRight
        verticalAlignment: Text.AlignVCenter
        color: singerDelegate.rowTextColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: singerDelegate.metrics.timingFontSize }

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 1
            height: singerDelegate.height - 16
            color: operatorState.textSecondaryColor
            opacity: 0.25
        }
    }

    objectName: "singerRow" + index
    rowIndex: index
    selected: dragSourceIndex >= 0 && dragSourceIndex === operatorState.selectedSingerIndex
    current: selected
    dropTarget: singerDrop.containsDrag && !singerDrop.singerOver // a song goes to this singer
    width: metrics.tableWidth
    height: metrics.singerRowHeight
    radius: 6
    opacity: dragActive ? 0.64 : 1

    Accessible.role: Accessible.ListItem
    Accessible.name: row.name + ". Status: " + row.state + ". Queue: " + queueText + (next ? ". Next to sing" : "") + (row.venueRegular === true ? ". Venue regular." : "")

    Component.onCompleted: {
        if (rows.keyed.takeEntering(rowKey))
            playEntrance()
    }

    Rectangle {
        anchors.fill: parent
        radius: singerDelegate.radius
        color: operatorState.accentColor
        opacity: 0.16
        visible: singerDelegate.activeCurrent
    }
    Row {
        RowLayout {
            width: singerDelegate.metrics.nameColumnWidth - 4
            height: singerDelegate.height
            spacing: singerDelegate.metrics.singerChitGap

            Rectangle {
                Layout.preferredWidth: singerDelegate.metrics.singerChitWidth
                Layout.fillHeight: true
                Layout.topMargin: 6
                Layout.bottomMargin: 6
                radius: 4
                color: singerDelegate.row.state === "Away" ? operatorState.statusColors.away
                     : singerDelegate.row.state === "Skipped" ? operatorState.statusColors.skipped
                     : singerDelegate.activeCurrent ? operatorState.accentColor
                     : !singerDelegate.hasQueuedSongs ? operatorState.statusColors.warning
                     : singerDelegate.next ? operatorState.playbackGoColor : "transparent"

                ThemeText {
                    objectName: "singerNextMark" + singerDelegate.index
                    anchors.centerIn: parent
                    width: parent.height - 2
                    visible: singerDelegate.next
                    rotation: -90
                    text: "NEXT"
                    color: operatorState.surfaceTextColor(parent.color)
                    font { bold: true; pixelSize: 12 }
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 8
                    horizontalAlignment: Text.AlignHCenter
                }
            }
            Rectangle {
                Layout.preferredWidth: singerDelegate.metrics.singerChitWidth
                Layout.fillHeight: true
                Layout.topMargin: 6
                Layout.bottomMargin: 6
                visible: singerDelegate.row.venueRegular === true // its room is the name's
                radius: 4
                color: "#197a45"
                border.color: operatorState.contrastColor("#63d471", operatorState.surfaceColor)
            }
            ThemeText {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.maximumHeight: 40 // less than three lines
                text: singerDelegate.row.name
                color: singerDelegate.rowTextColor
                font { bold: true; pixelSize: Math.max(13, operatorState.applicationFontSize) - 1 }
                // A name that is too long shrinks, and takes a second line before it is cut.
                fontSizeMode: Text.Fit
                minimumPixelSize: Math.min(13, font.pixelSize)
                wrapMode: Text.WordWrap
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
            }
        }
        Item { width: 4; height: 1 }
        Repeater {
            model: singerDelegate.metrics.timeColumns

            TimeCell {
                required property var modelData

                text: modelData.text(singerDelegate.row, singerDelegate.nextMinute)
            }
        }
    }

    DraggableRow {
        id: rowMouse

        anchors.fill: parent
        row: singerDelegate
        dragKeys: ["kest/singer"]
        onPressed: mouse => {
            operatorState.selectedSingerIndex = singerDelegate.dragSourceIndex
            if (mouse.button === Qt.RightButton)
                singerDelegate.menuRequested()
        }
        onDoubleClicked: mouse => {
            if (mouse.button === Qt.LeftButton && mouse.x < singerDelegate.metrics.nameColumnWidth)
                singerDelegate.manageRequested()
        }
    }
    DropArea {
        id: singerDrop

        readonly property bool singerOver: containsDrag && drag.source?.dragKind === "singer"
        readonly property real gap: singerDelegate.ListView.view?.spacing ?? 0

        objectName: "singerDrop" + singerDelegate.index
        anchors { fill: parent; topMargin: -gap / 2; bottomMargin: -gap / 2 } // a drop between two rows counts too
        keys: ["kest/singer", "kest/queue", "kest/song", "kest/venue-singer"]
        onDropped: drop => singerDelegate.dropped(drop, drop.y >= height / 2)

        Rectangle {
            objectName: "singerInsertionLine"
            width: parent.width
            height: 2
            color: operatorState.accentColor
            // Above the first row the list would clip it away.
            y: singerDrop.drag.y >= singerDrop.height / 2 ? singerDrop.height - 1 : singerDelegate.index > 0 ? -1 : singerDrop.gap / 2
            visible: singerDrop.singerOver
        }
    }
}
