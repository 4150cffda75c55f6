pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys
import "../controls/ListScroll.js" as ListScroll

/// The selected singer's songs in a list: chosen, loaded, carried about, and with their menu.
Item {
    id: queue

    required property QueueSongs songs

    readonly property int rowHeight: Math.max(46, 2 * operatorState.applicationFontSize + 12)
    readonly property int rowStep: rowHeight + queueList.spacing

    function takeKeyboard() { queueList.forceActiveFocus() }
    function selectRelative(step: int) {
        const row = songs.chooseRelative(step)
        if (row < 0)
            return
        queueList.positionViewAtIndex(row, ListView.Contain)
        takeKeyboard()
    }

    function pressSong(key: string, event: var) {
        takeKeyboard()
        if (event.button === Qt.RightButton)
            openSongMenu(key)
        else if (event.modifiers & Qt.ShiftModifier)
            songs.extendTo(songs.keyed.indexOf(key))
        else if (event.modifiers & Qt.ControlModifier)
            songs.toggle(key)
        else if (!songs.chosen[key])
            songs.choose(key)
    }
    function openSongMenu(key: string, row: var) {
        if (!songs.keyed.byKey[key])
            return
        if (!songs.chosen[key])
            songs.choose(key)
        songMenu.song = key
        songMenu.popupBelow(row)
    }
    function carrySong(carrier: DraggableRow, key: string) {
        const together = carrier && songs.chosen[key] ? Object.keys(songs.chosen).length : 1
        ghost.text = together > 1 ? together + " songs" : songs.keyed.byKey[key]?.title ?? ""
        ghost.carrier = carrier
    }
    /// The row before which a drop at that height goes. Nothing goes before the loaded song.
    function insertionRow(y: real): int {
        const row = Math.round((y + ListScroll.place(queueList)) / rowStep)
        return Math.max(songs.rows[0]?.playing ? 1 : 0, Math.min(songs.rows.length, row))
    }
    function takeDrop(drop: var) {
        const kind = drop.source?.dragKind
        drop.accepted = kind === "queue" || kind === "song"
        if (kind === "queue")
            songs.dropRow(drop.source.rowKey, insertionRow(drop.y))
        else if (kind === "song")
            songs.dropSong(drop.source.dragSongId, insertionRow(drop.y))
    }

    ListView {
        id: queueList

        objectName: "queueList"
        anchors.fill: parent
        clip: true
        spacing: 2
        cacheBuffer: Math.max(2 * height, 240)
        boundsBehavior: Flickable.StopAtBounds
        activeFocusOnTab: true
        keyNavigationEnabled: false
        highlightFollowsCurrentItem: false
        currentIndex: -1
        model: queue.songs.keyed.model
        delegate: QueueRow {
            songs: queue.songs.keyed
            height: queue.rowHeight
            selected: queue.songs.chosen[rowKey] === true
            onPressed: mouse => queue.pressSong(rowKey, mouse)
            onSelectRequested: queue.songs.choose(rowKey)
            onLoadRequested: queue.songs.load(rowKey)
            onCarried: carrier => queue.carrySong(carrier, rowKey)
        }
        ScrollBar.vertical: ScrollBar {}

        Keys.onPressed: event => {
            const key = queue.songs.keyAt(currentIndex)
            event.accepted = true
            if (AccessibleListKeys.handleNavigation(queueList, event, { select: at => queue.songs.choose(queue.songs.keyAt(at)),
                                                                        extend: queue.songs.extendTo }))
                return
            if (event.key === Qt.Key_Menu)
                queue.openSongMenu(key, currentItem)
            else if (event.key === Qt.Key_Delete)
                queue.songs.removeChosen()
            else if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
                queue.songs.load(key)
            else
                event.accepted = false
        }
        Connections {
            target: queue.songs
            function onAnchored(row) { queueList.currentIndex = row }
        }
    }
    DropArea {
        id: queueDrop

        anchors.fill: parent
        enabled: queue.visible && operatorState.selectedSingerIndex >= 0
        keys: ["kest/queue", "kest/song"]
        onDropped: drop => queue.takeDrop(drop)

        Rectangle {
            readonly property int row: queueDrop.containsDrag ? queue.insertionRow(queueDrop.drag.y) : 0

            y: row * queue.rowStep - ListScroll.place(queueList) - (row > 0 ? 2 : 0)
            width: parent.width
            height: 2
            visible: queueDrop.containsDrag
            color: operatorState.accentColor
        }
    }

    EdgeScroll { list: queueList; heldAt: queueDrop.containsDrag ? queueDrop.drag.y : -1 }
    DragGhost { id: ghost; objectName: "queueDragGhost" }

    OperatorContextMenu {
        id: songMenu

        property string song: ""
        readonly property bool waiting: queue.songs.isWaiting(song)

        component Command: MenuItem { enabled: songMenu.waiting }

        Command { text: "Play Now"; onTriggered: queue.songs.play(songMenu.song) }
        Command { text: "Load"; onTriggered: queue.songs.load(songMenu.song) }
        MenuSeparator {}
        Command { text: "Up"; onTriggered: queue.songs.moveChosen(-1) }
        Command { text: "Down"; onTriggered: queue.songs.moveChosen(1) }
        Command { text: "To Top"; onTriggered: operatorState.moveQueueEntriesToTop(queue.songs.chosenIds()) }
        Command { text: "To Bottom"; onTriggered: operatorState.moveQueueEntriesToBottom(queue.songs.chosenIds()) }
        MenuSeparator {}
        MenuItem { text: "Show File"; onTriggered: operatorState.revealQueueEntries(queue.songs.chosenIds()) }
        MenuItem { text: "Remove"; onTriggered: queue.songs.removeChosen() }
    }
}
