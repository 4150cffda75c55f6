pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys
import "../controls/ListScroll.js" as ListScroll

/// The singers under their headings: selection, keys and whatever is dropped on them.
Item {
    id: table

    required property SingerRows rows
    required property SingerMetrics metrics
    property SingerRow hoveredRow: null
    property DropArea heldOver: null ///< under what is being dragged
    readonly property bool empty: rows.count === 0
    /// Read from the rows alone: while these are being replaced, `selectedRow` still means an earlier list.
    readonly property string selectedKey: rows.singerRowKey(rows.singerProjection.find(row => row.coreIndex === operatorState.selectedSingerIndex))

    signal addEntryRequested()
    signal venueSingerDropped(string name)
    signal manageRequested(string name)
    signal menuRequested(string key)

    function heightFor(singers: int): real { return headings.height + singers * (metrics.singerRowHeight + singerList.spacing) }
    function takeKeyboard() { singerList.forceActiveFocus() }
    function selectRow(index: int) {
        operatorState.selectedSingerIndex = rows.singerCoreIndex(index)
        singerList.positionViewAtIndex(index, ListView.Contain)
        takeKeyboard()
    }
    function showSelection() {
        singerList.currentIndex = rows.selectedRow
        if (rows.selectedRow >= 0)
            singerList.positionViewAtIndex(rows.selectedRow, ListView.Contain)
    }

    function follow(area: DropArea) {
        if (area.containsDrag)
            heldOver = area
        else if (heldOver === area)
            heldOver = null
    }

    /// A row past the last one is the end of the rotation.
    function dropOnRow(drop: var, rowIndex: int, after: bool) {
        const source = drop.source, core = rows.singerCoreIndex(rowIndex)
        drop.accepted = !!source
        if (source?.dragKind === "singer")
            moveSingerLater(source.rowKey, rows.keyAt(after ? rowIndex + 1 : rowIndex))
        else if (source?.dragKind === "venueSinger")
            venueSingerDropped(source.dragSingerName)
        else if (source?.dragKind === "queue")
            operatorState.moveQueueEntryToSinger(source.dragCoreIndex, core)
        else if (source?.dragKind === "song")
            operatorState.queueSongById(source.dragSongId, core)
    }
    /// Once the drag is over. Both singers are looked up then: the rotation may have moved on.
    function moveSingerLater(moved: string, before: string) {
        Qt.callLater(() => {
            const source = rows.coreIndexOf(moved), target = before === "" ? rows.count : rows.coreIndexOf(before)
            if (source >= 0 && target >= 0)
                operatorState.moveSingerBefore(source, target)
        })
    }

    objectName: "singerTable"
    Component.onCompleted: showSelection()
    onSelectedKeyChanged: Qt.callLater(showSelection)

    Connections {
        target: table.rows
        function onRearranged() { Qt.callLater(table.showSelection) }
    }

    MouseArea {
        // Beneath everything: the headings and the space below the last row are left for it.
        anchors.fill: parent
        onDoubleClicked: table.addEntryRequested()
    }
    DropArea {
        id: emptyVenueSingerDrop

        anchors.fill: parent
        enabled: table.empty
        keys: ["kest/venue-singer"]
        onDropped: drop => table.dropOnRow(drop, 0, false)

        Rectangle {
            anchors.fill: parent
            visible: emptyVenueSingerDrop.containsDrag
            color: "transparent"
            border.color: operatorState.accentColor
        }
    }
    Flickable {
        id: singerScroller

        objectName: "singerScroller"
        anchors.fill: parent
        contentWidth: table.metrics.tableWidth
        contentHeight: height
        flickableDirection: Flickable.HorizontalFlick
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        ScrollBar.horizontal: ScrollBar {
            id: sideways

            policy: singerScroller.contentWidth > singerScroller.width ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff
        }

        Row {
            id: headings

            height: 30

            Repeater {
                model: ["Singer"].concat(table.metrics.timeColumns.map(column => column.title))

                ThemeText {
                    required property int index
                    required property string modelData

                    width: index === 0 ? table.metrics.nameColumnWidth : table.metrics.timeColumnWidth
                    height: headings.height
                    leftPadding: index === 0 ? table.metrics.singerChitAreaWidth + 8 : 4
                    rightPadding: 4
                    text: modelData
                    color: operatorState.textSecondaryColor
                    font { bold: true; pixelSize: table.metrics.timingFontSize }
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 10
                    horizontalAlignment: index === 0 ? Text.AlignLeft : Text.AlignRight
                    verticalAlignment: Text.AlignVCenter
                }
            }
        }
        ListView {
            id: singerList

            objectName: "singerList"
            y: headings.height
            width: table.metrics.tableWidth
            height: singerScroller.height - y - (sideways.policy === ScrollBar.AlwaysOn ? sideways.height : 0)
            visible: !table.empty
            clip: true
            cacheBuffer: Math.max(2 * height, 240)
            spacing: 2
            boundsBehavior: Flickable.StopAtBounds
            activeFocusOnTab: true
            keyNavigationEnabled: false
            highlightFollowsCurrentItem: false
            model: table.rows.keyed.model
            ScrollBar.vertical: ScrollBar {
                parent: table // in sight however far the table is scrolled sideways
                anchors { right: parent.right; top: parent.top; bottom: parent.bottom; topMargin: headings.height }
                visible: !table.empty
            }

            delegate: SingerRow {
                id: singerRow

                rows: table.rows
                metrics: table.metrics
                onWantsTimingCardChanged: {
                    if (wantsTimingCard || table.hoveredRow === singerRow)
                        table.hoveredRow = wantsTimingCard ? singerRow : null
                }
                onMenuRequested: table.menuRequested(rowKey)
                onManageRequested: table.manageRequested(row.name)
                onDropped: (drop, after) => table.dropOnRow(drop, index, after)
                onHeldOverChanged: table.follow(dropArea)
            }
            footer: DropArea {
                id: singerEndDrop

                objectName: "singerEndDrop"
                width: singerList.width
                height: 18
                keys: ["kest/singer", "kest/venue-singer"]
                onDropped: drop => table.dropOnRow(drop, table.rows.count, false)
                onContainsDragChanged: table.follow(singerEndDrop)

                Rectangle {
                    width: parent.width
                    height: 2
                    visible: singerEndDrop.containsDrag
                    color: operatorState.accentColor
                }
            }

            // Elsewhere Shift+F10 opens the statistics.
            Keys.onShortcutOverride: event => event.accepted = event.key === Qt.Key_F10 && event.modifiers === Qt.ShiftModifier
                                                               && table.rows.selectedRow >= 0
            Keys.onPressed: event => {
                if (event.key === Qt.Key_Menu || event.key === Qt.Key_F10 && event.modifiers & Qt.ShiftModifier) {
                    event.accepted = table.rows.selectedRow >= 0
                    table.menuRequested(table.rows.keyAt(table.rows.selectedRow))
                } else {
                    AccessibleListKeys.handleNavigation(singerList, event, { select: table.selectRow })
                }
            }

            WheelHandler {
                onWheel: event => {
                    const delta = event.pixelDelta.y !== 0 ? 1.8 * event.pixelDelta.y : event.angleDelta.y / 120 * 90
                    ListScroll.scrollTo(singerList, ListScroll.place(singerList) - delta)
                }
            }
            MouseArea {
                parent: singerList
                z: -1
                anchors.fill: parent
                onDoubleClicked: table.addEntryRequested()
            }
        }
    }
    EdgeScroll {
        list: singerList
        heldAt: table.heldOver ? table.heldOver.mapToItem(singerList, 0, table.heldOver.drag.y).y : -1
    }
    Column {
        anchors.centerIn: parent
        visible: table.empty

        ThemeText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "+"
            color: operatorState.textSecondaryColor
            font { bold: true; pixelSize: 34 }
        }
        PanelHeaderButton {
            width: Math.max(112, implicitWidth)
            height: operatorState.interfaceControlHeight
            commandText: "Add Singer"
            commandIcon: "+"
            commandLabelMode: operatorState.singerCommandLabelMode
            helpText: "Add a singer to tonight's rotation."
            onClicked: table.addEntryRequested()
        }
    }
}
