pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The selected singer's songs: those that wait, and those sung tonight.
Rectangle {
    id: root

    property string singerName: "" ///< the selected singer
    property string singerKey: ""
    property string tab: "queue"

    readonly property var rows: operatorState.selectedSingerQueueRows.slice()
    readonly property alias songsByKey: keyedSongs.byKey
    property var selectedSongs: ({}) ///< row key -> true
    property string anchorSong: ""   ///< where a selection with Shift begins
    property string shownSinger: ""
    property string menuSong: ""
    readonly property bool dialogOpen: clearDialog.visible || songFiles.visible
    readonly property int queueRowHeight: Math.max(46, 2 * operatorState.applicationFontSize + 12)
    readonly property real controlWidthScale: operatorState.interfaceControlWidthScale

    signal addSongRequested()

    function showTab(name) {
        tab = name
        if (name === "queue")
            queueList.forceActiveFocus()
    }

    // --- Songs from files ---

    function chooseSongFiles() {
        songFiles.singerKey = singerKey
        songFiles.title = "Add Songs for " + singerName
        songFiles.open()
    }
    /// For the singer who was selected when the choice began; a song may have ended since.
    function addSongFiles(files, key) {
        const singer = operatorState.singerRows.find(row => row.singerKey === key)
        if (singer)
            operatorState.addSongsToSinger(files.map(String), singer.coreIndex)
    }

    // --- Rows and their selection ---

    function showRows() {
        const owner = rows.length > 0 ? rows[0].singerKey : ""
        const sameSinger = owner === shownSinger || shownSinger === "" && owner === singerKey // their first song
        shownSinger = owner
        keyedSongs.show(rows, sameSinger)
        const kept = {}
        for (const key in selectedSongs) {
            if (sameSinger && keyedSongs.byKey[key])
                kept[key] = true
        }
        selectedSongs = kept
        if (!keyedSongs.byKey[anchorSong])
            anchorSong = ""
        queueList.currentIndex = keyedSongs.indexOf(anchorSong)
    }
    function selectSong(key) {
        selectedSongs = { [key]: true }
        anchorSong = key
        queueList.currentIndex = keyedSongs.indexOf(key)
    }
    function extendTo(index) {
        const chosen = {}
        AccessibleListKeys.range(Math.max(0, keyedSongs.indexOf(anchorSong)), index).forEach(at => chosen[keyedSongs.keys[at]] = true)
        selectedSongs = chosen
    }
    function pressSong(key, event) {
        queueList.forceActiveFocus()
        if (event.button === Qt.RightButton)
            return openSongMenu(key)
        if (event.modifiers & Qt.ShiftModifier)
            return extendTo(keyedSongs.indexOf(key))
        if (event.modifiers & Qt.ControlModifier) {
            const chosen = Object.assign({}, selectedSongs)
            if (chosen[key])
                delete chosen[key]
            else
                chosen[key] = true
            anchorSong = key
            selectedSongs = chosen
        } else if (!selectedSongs[key]) {
            selectSong(key)
        }
    }
    function selectRelative(step) {
        if (keyedSongs.keys.length === 0)
            return
        tab = "queue"
        const at = keyedSongs.indexOf(anchorSong)
        const target = at < 0 ? (step > 0 ? 0 : keyedSongs.keys.length - 1) : (at + step + keyedSongs.keys.length) % keyedSongs.keys.length
        selectSong(keyedSongs.keys[target])
        queueList.positionViewAtIndex(target, ListView.Contain)
        queueList.forceActiveFocus()
    }

    // --- Edits. Each finds the song's place when it runs; the loaded song answers for its entry in the queue. ---

    function queueIndexOf(key) {
        const row = operatorState.queueRows.find(entry => String(entry.id) === key)
        return row ? row.queueIndex : -1
    }
    function chosenIds() {
        return rows.filter(row => selectedSongs[String(row.id)]).map(row => row.playing && row.actionQueueId > 0 ? row.actionQueueId : row.id)
    }
    function moveSelected(step) {
        if (chosenIds().length > 0)
            operatorState.moveQueueEntries(chosenIds(), step)
    }
    function loadSong(key) {
        if (queueIndexOf(key) >= 0)
            operatorState.activateQueueEntry(queueIndexOf(key))
    }
    function playSong(key) {
        if (queueIndexOf(key) >= 0)
            operatorState.playQueueEntryNow(queueIndexOf(key))
    }
    function removeSelected() {
        if (chosenIds().length > 0)
            operatorState.removeQueueEntries(chosenIds())
    }
    function openSongMenu(key, row) {
        if (!keyedSongs.byKey[key])
            return
        if (!selectedSongs[key])
            selectSong(key)
        menuSong = key
        songMenu.popupBelow(row)
    }

    // --- Carrying songs ---

    function carrySong(mouse, key) {
        ghost.text = mouse && selectedSongs[key] && Object.keys(selectedSongs).length > 1
                   ? Object.keys(selectedSongs).length + " songs" : keyedSongs.byKey[key]?.title ?? ""
        ghost.carrier = mouse
    }
    /// The row before which a drop at that height goes. Nothing goes before the loaded song.
    function insertionRow(y) {
        const row = Math.round((y + queueList.contentY - queueList.originY) / (queueRowHeight + queueList.spacing))
        return Math.max(rows.length > 0 && rows[0].playing ? 1 : 0, Math.min(rows.length, row))
    }
    function dropOnQueue(drop) {
        const source = drop.source
        const target = insertionRow(drop.y)
        drop.accepted = source !== null && (source.dragKind === "queue" || source.dragKind === "song")
        if (!drop.accepted)
            return
        if (source.dragKind === "queue")
            dropSongs(selectedSongs[source.rowKey] ? chosenIds() : [Number(source.rowKey)], target)
        else if (target < rows.length)
            operatorState.queueSongBefore(source.dragSongId, rows[target].queueIndex)
        else
            operatorState.queueSongById(source.dragSongId, operatorState.selectedSingerIndex)
    }
    function dropSongs(ids, target) {
        const moved = id => ids.indexOf(id) >= 0
        const order = rows.filter(row => !row.playing).map(row => row.id)
        const next = rows.slice(target).find(row => !moved(row.id))
        const staying = order.filter(id => !moved(id))
        const at = next ? staying.indexOf(next.id) : staying.length
        const wanted = staying.slice(0, at).concat(order.filter(moved), staying.slice(at))
        if (wanted.join() !== order.join())
            operatorState.moveQueueEntriesBefore(ids, next ? next.queueIndex : operatorState.queueRows.length)
    }

    objectName: "queuePanel"
    radius: KestThemeLibrary.panelRadius(0)
    color: operatorState.surfaceColor
    onRowsChanged: showRows()
    Component.onCompleted: showRows()

    KeyedRows { id: keyedSongs }

    LunaPanel { anchors.fill: parent; headerHeight: 0; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial {
        objectName: "queueMaterial"
        anchors.fill: parent
        cornerRadius: KestThemeLibrary.panelRadius(6)
        materialLayer: "base"
        motionResponse: "responsive"
        drawTrim: false
        cacheLayer: true
    }

    component HeaderButton: PanelHeaderButton { font.pixelSize: operatorState.interfaceCompactControlFontSize }
    component TabButton: HeaderButton {
        required property string name

        Layout.fillWidth: true
        Layout.minimumWidth: 48
        Layout.maximumWidth: Math.round(92 * root.controlWidthScale)
        tabStyle: true
        selected: root.tab === name
        onClicked: root.showTab(name)
    }
    component Notice: ThemeText {
        horizontalAlignment: Text.AlignHCenter
        color: operatorState.textSecondaryColor
        font.pixelSize: Math.max(13, operatorState.applicationFontSize - 3)
        wrapMode: Text.Wrap
    }

    implicitWidth: 2 * layout.columnPadding + header.implicitWidth

    ColumnLayout {
        anchors { fill: parent; margins: layout.columnPadding }
        spacing: layout.grid

        RowLayout {
            id: header

            Layout.fillWidth: true
            spacing: layout.grid

            TabButton { objectName: "queueTab"; name: "queue"; text: "Queue"; helpText: "The songs that wait for the selected singer" }
            TabButton { objectName: "historyTab"; name: "history"; text: "Sung"; helpText: "What the selected singer sang tonight" }
            Item { Layout.fillWidth: true }
            HeaderButton {
                objectName: "queueAdd"
                baseWidth: 41
                text: "+"
                helpText: "Add a song for the selected singer"
                borderless: true
                onClicked: root.addSongRequested()
            }
            HeaderButton {
                objectName: "queueModeMenuButton"
                baseWidth: 34
                text: "⚙"
                helpText: "Queue options"
                borderless: true
                onClicked: queueModeMenu.popup()

                OperatorContextMenu {
                    id: queueModeMenu

                    component Mode: MenuItem {
                        required property bool removes
                        required property string name

                        text: (operatorState.queueRemovesLoadedSongs === removes ? "✓ " : "") + name
                        onTriggered: operatorState.queueRemovesLoadedSongs = removes
                    }

                    MenuItem { text: "Add Song Files..."; enabled: root.singerName !== ""; onTriggered: root.chooseSongFiles() }
                    MenuSeparator {}
                    Mode { removes: true; name: "Take Loaded Songs Off the Queue" }
                    Mode { removes: false; name: "Keep Loaded Songs in the Queue" }
                    MenuSeparator {}
                    MenuItem {
                        text: "Clear All Queues..."
                        enabled: operatorState.queue.length > 0
                        onTriggered: clearDialog.open()
                    }
                }
            }
        }
        ThemeText {
            Layout.fillWidth: true
            text: root.singerName
            visible: text !== ""
            color: operatorState.textPrimaryColor
            font { bold: true; pixelSize: Math.max(13, operatorState.applicationFontSize - 2) }
            elide: Text.ElideRight
        }
        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            ListView {
                id: queueList

                objectName: "queueList"
                anchors.fill: parent
                visible: root.tab === "queue"
                clip: true
                spacing: 2
                cacheBuffer: Math.max(2 * height, 240)
                boundsBehavior: Flickable.StopAtBounds
                activeFocusOnTab: true
                keyNavigationEnabled: false
                highlightFollowsCurrentItem: false
                currentIndex: -1
                model: keyedSongs.model
                delegate: QueueRow {
                    songs: keyedSongs
                    height: root.queueRowHeight
                    selected: root.selectedSongs[rowKey] === true
                    onPressed: mouse => root.pressSong(rowKey, mouse)
                    onSelectRequested: root.selectSong(rowKey)
                    onLoadRequested: root.loadSong(rowKey)
                    onCarried: carrier => root.carrySong(carrier, rowKey)
                }
                ScrollBar.vertical: ScrollBar {}

                Keys.onPressed: event => {
                    const key = keyedSongs.keys[currentIndex] ?? ""
                    event.accepted = true
                    if (AccessibleListKeys.handleNavigation(queueList, event, { select: at => root.selectSong(keyedSongs.keys[at]), extend: root.extendTo }))
                        return
                    if (event.key === Qt.Key_Menu)
                        root.openSongMenu(key, currentItem)
                    else if (event.key === Qt.Key_Delete)
                        root.removeSelected()
                    else if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
                        root.loadSong(key)
                    else
                        event.accepted = false
                }
            }
            DropArea {
                id: queueDrop

                anchors.fill: parent
                enabled: queueList.visible && operatorState.selectedSingerIndex >= 0
                keys: ["kest/queue", "kest/song"]
                onDropped: drop => root.dropOnQueue(drop)

                Rectangle {
                    readonly property int row: queueDrop.containsDrag ? root.insertionRow(queueDrop.drag.y) : 0

                    y: row * (root.queueRowHeight + queueList.spacing) - queueList.contentY + queueList.originY - (row > 0 ? 2 : 0)
                    width: parent.width
                    height: 2
                    visible: queueDrop.containsDrag
                    color: operatorState.accentColor
                }
            }
            HistoryList {
                anchors.fill: parent
                visible: root.tab === "history"
                singerKey: root.singerKey
                noticeWhenEmpty: root.singerName === "" ? "No songs sung tonight" : root.singerName + " has not sung tonight"
            }
            ColumnLayout {
                anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter }
                visible: root.tab === "queue" && root.rows.length === 0
                spacing: 14

                Notice {
                    Layout.fillWidth: true
                    text: root.singerName === "" ? "Select a singer to see their songs" : "No songs queued for " + root.singerName
                }
                HeaderButton {
                    Layout.alignment: Qt.AlignHCenter
                    baseWidth: commandLabelMode === "icon" ? 41 : 0
                    visible: root.singerName !== ""
                    commandText: "Add Song"
                    commandIcon: "+"
                    commandLabelMode: operatorState.singerCommandLabelMode
                    onClicked: root.addSongRequested()
                }
                HeaderButton {
                    Layout.alignment: Qt.AlignHCenter
                    visible: root.singerName !== ""
                    text: "From Files..."
                    helpText: "Queue songs that are not in the library"
                    onClicked: root.chooseSongFiles()
                }
            }
        }
    }

    DragGhost { id: ghost; objectName: "queueDragGhost" }

    OperatorContextMenu {
        id: songMenu

        readonly property bool waiting: root.menuSong !== "" && root.songsByKey[root.menuSong]?.playing === false

        component Command: MenuItem { enabled: songMenu.waiting }

        Command { text: "Play Now"; onTriggered: root.playSong(root.menuSong) }
        Command { text: "Load"; onTriggered: root.loadSong(root.menuSong) }
        MenuSeparator {}
        Command { text: "Up"; onTriggered: root.moveSelected(-1) }
        Command { text: "Down"; onTriggered: root.moveSelected(1) }
        Command { text: "To Top"; onTriggered: operatorState.moveQueueEntriesToTop(root.chosenIds()) }
        Command { text: "To Bottom"; onTriggered: operatorState.moveQueueEntriesToBottom(root.chosenIds()) }
        MenuSeparator {}
        MenuItem { text: "Reveal"; onTriggered: operatorState.revealQueueEntries(root.chosenIds()) }
        MenuItem { text: "Remove"; onTriggered: root.removeSelected() }
    }
    PathChooser {
        id: songFiles

        property string singerKey: ""
        readonly property string songPatterns: "*.mp3 *.mp4 *.m4v *.mkv *.mov *.webm" ///< A song finds its lyrics file itself.

        fileMode: PathChooser.OpenFiles
        nameFilters: ["Songs (" + songPatterns + ")", "All files (*)"]
        onAccepted: root.addSongFiles(Array.from(selectedFiles), singerKey)
    }
    OperatorConfirmationDialog {
        id: clearDialog

        title: "Clear all queues?"
        standardButtons: Dialog.Ok | Dialog.Cancel
        acceptText: "Clear Queues"
        warning: true
        onAccepted: operatorState.clearQueue()

        contentItem: Notice {
            text: "This removes every queued song of every singer."
            color: operatorState.statusColors.warning
            font.pixelSize: operatorState.applicationFontSize
        }
    }
}
