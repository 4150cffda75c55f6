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
    readonly property color rowTextColor: selected || rowHovered ? operatorState.surfaceTextColor(faceColor) : operatorState.textPrimaryColor
    readonly property string queueText: Number(row.queueCount) + " song" + (Number(row.queueCount) === 1 ? "" : "s")
    readonly property bool wantsTimingCard: rowHovered && !rowMouse.pressed

    signal menuRequested()
    signal manageRequested()

    component TimeCell: ThemeText {
        width: singerDelegate.metrics.timeColumnWidth
        height: singerDelegate.height
        rightPadding: 8
        horizontalAlignment: Text.AlignRight
        verticalAlignment: Text.AlignVCenter
        color: singerDelegate.rowTextColor
        font { pixelSize: singerDelegate.metrics.timingFontSize; features: { "tnum": 1 } }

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
                     : !singerDelegate.hasQueuedSongs ? operatorState.statusColors.warning : "transparent"
            }
            Item {
                Layout.preferredWidth: singerDelegate.metrics.singerChitWidth
                Layout.fillHeight: true
                Layout.topMargin: 6
                Layout.bottomMargin: 6

                Rectangle {
                    anchors.fill: parent
                    visible: singerDelegate.row.venueRegular === true
                    radius: 4
                    color: "#197a45"
                    border.color: operatorState.contrastColor("#63d471", operatorState.surfaceColor)
                }
            }
            ThemeText {
                Layout.fillWidth: true
                Layout.fillHeight: true
                text: singerDelegate.row.name
                color: singerDelegate.rowTextColor
                font { bold: true; pixelSize: singerDelegate.metrics.nameFontSize }
                // A name that is too long shrinks a little, and then takes a second line.
                fontSizeMode: Text.Fit
                minimumPixelSize: 0.7 * font.pixelSize
                wrapMode: Text.WordWrap
                maximumLineCount: 2
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
            }
            Rectangle {
                objectName: "singerNextMark" + singerDelegate.index
                Layout.preferredWidth: nextMark.implicitWidth + 12
                Layout.preferredHeight: nextMark.implicitHeight + 4
                visible: singerDelegate.next
                radius: 4
                color: operatorState.playbackGoColor

                ThemeText {
                    id: nextMark

                    anchors.centerIn: parent
                    text: "NEXT"
                    color: operatorState.surfaceTextColor(operatorState.playbackGoColor)
                    font { bold: true; pixelSize: singerDelegate.metrics.headingFontSize }
                }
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
}
