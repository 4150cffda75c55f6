pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys
import "../controls/ListScroll.js" as ListScroll

/// The singers under their headings: selection, keys and whatever is dropped on them. When somebody else is next to sing the
/// list shows them, but it stays where it is while a hand works in it.
Item {
    id: table

    required property SingerRows rows
    required property SingerMetrics metrics
    property SingerRow hoveredRow: null
    readonly property bool empty: rows.count === 0
    property bool questioned: false ///< A menu or a question about a singer is open.

    readonly property string turn: rows.liveKey + rows.nextKey
    readonly property string selectedKey: rows.keyAt(rows.selectedRow)
    property string shownTurn: ""
    property string shownSelection: ""

    signal addEntryRequested()
    signal venueSingerDropped(string name)
    signal manageRequested(string name)
    signal menuRequested(string key)

    function heightFor(singers: int): real { return headings.height + singers * (metrics.singerRowHeight + singerList.spacing) }
    function takeKeyboard() { singerList.forceActiveFocus() }
    function selectRow(index: int) {
        operatorState.selectedSingerIndex = rows.singerCoreIndex(index)
        showSelection()
        takeKeyboard()
    }
    function moveSinger(index: int, step: int) {
        operatorState.moveSinger(index, step)
        Qt.callLater(showSelection)
    }
    function showSelection() {
        hand.restart()
        if (rows.selectedRow >= 0)
            singerList.positionViewAtIndex(rows.selectedRow, ListView.Contain)
    }
    function showTurn() {
        shownTurn = turn
        singerList.positionViewAtBeginning() // the singer on stage leads the list
        if (rows.nextKey !== "")
            singerList.positionViewAtIndex(rows.keyed.indexOf(rows.nextKey), ListView.Contain)
    }
    function follow() {
        singerList.currentIndex = rows.selectedRow
        if (shownTurn !== turn) {
            if (!hand.running)
                showTurn()
        } else if (shownSelection !== selectedKey) {
            showSelection()
        }
        shownSelection = selectedKey
    }

    /// How many rows, and parts of one, lie above that height of the list.
    function rowsAbove(y: real): real {
        return (y + ListScroll.place(singerList)) / (metrics.singerRowHeight + singerList.spacing)
    }
    /// The row before which a singer dropped there goes; past the last one is the end of the rotation. Nobody goes before
    /// the singer on stage.
    function insertionRow(y: real): int {
        return Math.max(rows.liveKey !== "" ? 1 : 0, Math.min(rows.count, Math.round(rowsAbove(y))))
    }
    function takeDrop(drop: var) {
        const source = drop.source, core = rows.singerCoreIndex(Math.floor(rowsAbove(drop.y)))
        drop.accepted = true
        if (source?.dragKind === "singer")
            moveSingerLater(source.rowKey, rows.keyAt(insertionRow(drop.y)))
        else if (source?.dragKind === "venueSinger")
            venueSingerDropped(source.dragSingerName)
        else if (source?.dragKind === "queue" && core >= 0)
            operatorState.moveQueueEntryToSinger(source.dragCoreIndex, core)
        else if (source?.dragKind === "song" && core >= 0)
            operatorState.queueSongById(source.dragSongId, core)
        else
            drop.accepted = false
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
    clip: true
    Component.onCompleted: follow()
    onTurnChanged: Qt.callLater(follow)
    onSelectedKeyChanged: Qt.callLater(follow)

    Connections {
        target: table.rows
        function onRearranged() { Qt.callLater(table.follow) }
    }
    Timer {
        id: hand ///< Runs while a hand works in the list, and a while longer.

        readonly property bool holds: table.questioned || singerList.moving || scrollBar.pressed || singerDrop.containsDrag
        readonly property point place: pointer.point.position

        objectName: "handInSingerList"
        interval: 5000
        onHoldsChanged: restart()
        onPlaceChanged: restart()
        onTriggered: holds ? restart() : table.follow()
    }
    HoverHandler { id: pointer }

    MouseArea {
        // Beneath everything: the headings and the space below the last row are left for it.
        anchors.fill: parent
        onDoubleClicked: table.addEntryRequested()
    }
    Row {
        id: headings

        x: -singerList.contentX
        height: Math.max(24, Math.round(1.3 * table.metrics.headingFontSize))

        Repeater {
            model: ["Singer"].concat(table.metrics.timeColumns.map(column => column.title))

            ThemeText {
                required property int index
                required property string modelData

                width: index === 0 ? table.metrics.nameColumnWidth : table.metrics.timeColumnWidth
                height: headings.height
                leftPadding: index === 0 ? table.metrics.singerChitAreaWidth + 4 : 4
                rightPadding: 8
                text: modelData
                color: operatorState.textSecondaryColor
                font { bold: true; pixelSize: table.metrics.headingFontSize }
                horizontalAlignment: index === 0 ? Text.AlignLeft : Text.AlignRight
                verticalAlignment: Text.AlignVCenter
            }
        }
    }
    ListView {
        id: singerList

        objectName: "singerList"
        anchors { fill: parent; topMargin: headings.height; bottomMargin: sideways.visible ? sideways.height : 0 }
        visible: !table.empty
        clip: true
        contentWidth: table.metrics.tableWidth
        flickableDirection: Flickable.AutoFlickIfNeeded
        cacheBuffer: Math.max(2 * height, 240)
        spacing: 2
        boundsBehavior: Flickable.StopAtBounds
        activeFocusOnTab: true
        keyNavigationEnabled: false
        highlightFollowsCurrentItem: false
        model: table.rows.keyed.model
        ScrollBar.vertical: ScrollBar { id: scrollBar }
        ScrollBar.horizontal: ScrollBar {
            id: sideways

            parent: table // below the rows
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            policy: ScrollBar.AlwaysOn
            visible: !table.empty && singerList.contentWidth > singerList.width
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
            dropTarget: index === singerDrop.songRow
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
                hand.restart()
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
    DropArea {
        id: singerDrop

        readonly property string kind: containsDrag ? drag.source?.dragKind ?? "" : ""
        /// The singer who would get the song.
        readonly property int songRow: kind === "queue" || kind === "song" ? Math.floor(table.rowsAbove(drag.y)) : -1

        anchors.fill: singerList
        keys: ["kest/singer", "kest/queue", "kest/song", "kest/venue-singer"]
        onDropped: drop => table.takeDrop(drop)

        Rectangle {
            readonly property int row: singerDrop.kind === "singer" ? table.insertionRow(singerDrop.drag.y) : 0

            objectName: "singerInsertionLine"
            // Above the first row and below the last one the list would hide it.
            y: Math.max(0, Math.min(parent.height - 2, row * (table.metrics.singerRowHeight + singerList.spacing)
                                                       - ListScroll.place(singerList) - 2))
            width: parent.width
            height: 2
            visible: singerDrop.kind === "singer"
            color: operatorState.accentColor
        }
        Rectangle {
            anchors.fill: parent
            visible: singerDrop.kind === "venueSinger"
            color: "transparent"
            border.color: operatorState.accentColor
        }
    }
    EdgeScroll { list: singerList; dropArea: singerDrop }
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
