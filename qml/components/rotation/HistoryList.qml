pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// Songs sung tonight, newest first. One can be queued again for the selected singer, by a double click or by dragging it
/// onto any singer, sung again at once, or shown in its folder.
Item {
    id: historyList

    property string singerKey: "" ///< only this singer's songs; empty for everybody's
    property string noticeWhenEmpty: "No songs sung tonight"
    property string chosenSong: ""

    readonly property bool chosen: songs.byKey[chosenSong] !== undefined
    readonly property bool canQueue: chosen && operatorState.selectedSingerIndex >= 0
    readonly property bool wide: width > 460
    readonly property var rows: sung.rows
    readonly property int rowHeight: wide ? Math.max(34, operatorState.applicationFontSize + 14) : Math.max(46, 2 * operatorState.applicationFontSize + 12)

    function replay() { replayQuestion.replay(operatorState.historyRows[historyIndex()]) }
    function reAdd() { operatorState.reAddHistoryEntry(historyIndex(), operatorState.selectedSingerIndex) }
    function reveal() { operatorState.revealHistoryEntry(historyIndex()) }

    /// Where the chosen song stands now; a song that ended meanwhile has pushed it down.
    function historyIndex() {
        return operatorState.historyRows.findIndex(row => String(row.id) === chosenSong)
    }
    function showRows() {
        songs.show(singerKey === "" ? rows : rows.filter(row => row.singerKey === singerKey))
        view.currentIndex = songs.indexOf(chosenSong)
    }
    function choose(key) {
        chosenSong = key
        view.currentIndex = songs.indexOf(key)
    }

    implicitHeight: Math.max(1, Math.min(3, view.count)) * (rowHeight + view.spacing)
    onRowsChanged: showRows()
    onSingerKeyChanged: showRows()

    TextMetrics {
        id: widestTime

        font { family: KestThemeLibrary.bodyFont; pixelSize: Math.max(13, operatorState.applicationFontSize - 4) }
        text: "00:00 PM"
    }
    HistoryRows { id: sung; active: historyList.visible }
    KeyedRows { id: songs }
    ReplayQuestion { id: replayQuestion }

    ListView {
        id: view

        objectName: "historyList"
        anchors.fill: parent
        clip: true
        spacing: 2
        boundsBehavior: Flickable.StopAtBounds
        activeFocusOnTab: true
        keyNavigationEnabled: false
        highlightFollowsCurrentItem: false
        currentIndex: -1
        model: songs.model
        ScrollBar.vertical: ScrollBar {}

        Keys.onPressed: event => {
            if (AccessibleListKeys.handleNavigation(view, event, { select: at => historyList.choose(songs.keys[at]) }))
                return
            event.accepted = historyList.chosen
            if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
                historyList.reAdd()
            else if (event.key === Qt.Key_Menu)
                menu.popupBelow(currentItem)
            else
                event.accepted = false
        }

        delegate: HoverRow {
            id: songRow

            required property int index
            required property string rowKey

            readonly property var row: songs.byKey[rowKey] ?? ({ title: "", artist: "", singer: "", played: "" })
            readonly property string dragKind: "song"
            readonly property int dragSongId: Number(row.songId ?? 0)
            readonly property color textColor: operatorState.surfaceTextColor(faceColor)
            readonly property string artist: row.artist || "Unknown artist"

            component Cell: ThemeText {
                color: songRow.textColor
                font.pixelSize: widestTime.font.pixelSize
                elide: Text.ElideRight
                verticalAlignment: Text.AlignVCenter
            }

            rowIndex: index
            selected: rowKey === historyList.chosenSong
            width: view.width
            height: historyList.rowHeight
            opacity: mouse.dragActive ? 0.64 : 1
            Accessible.role: Accessible.ListItem
            Accessible.name: row.played + ", " + row.singer + ", " + row.title + ", " + artist

            Component.onCompleted: {
                if (songs.takeEntering(rowKey))
                    playEntrance()
            }

            RowLayout {
                anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
                spacing: 12

                Cell {
                    Layout.preferredWidth: historyList.wide ? Math.max(implicitWidth, widestTime.advanceWidth) : -1
                    text: songRow.row.played
                    opacity: 0.75
                }
                Cell {
                    Layout.preferredWidth: Math.round(0.28 * historyList.width)
                    visible: historyList.wide && historyList.singerKey === ""
                    text: songRow.row.singer
                    font.bold: true
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 0.8 * font.pixelSize
                }
                ColumnLayout {
                    Layout.fillWidth: true
                    spacing: 1

                    Cell {
                        Layout.fillWidth: true
                        text: songRow.row.title + (historyList.wide ? " — " + songRow.artist : "")
                        font.bold: !historyList.wide
                    }
                    Cell {
                        Layout.fillWidth: true
                        visible: !historyList.wide
                        text: historyList.singerKey === "" ? songRow.row.singer : songRow.artist
                        opacity: 0.75
                    }
                }
            }
            DraggableRow {
                id: mouse

                anchors.fill: parent
                row: songRow
                dragKeys: ["kest/song"]
                onPressed: event => {
                    view.forceActiveFocus()
                    historyList.choose(songRow.rowKey)
                    if (event.button === Qt.RightButton)
                        menu.popup()
                }
                onDragActiveChanged: {
                    ghost.text = songRow.row.title
                    ghost.carrier = dragActive ? mouse : null
                }
                onDoubleClicked: event => {
                    if (event.button === Qt.LeftButton)
                        historyList.reAdd()
                }
            }
        }
    }
    ThemeText {
        anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter }
        visible: view.count === 0
        text: historyList.noticeWhenEmpty
        color: operatorState.textSecondaryColor
        font.pixelSize: Math.max(13, operatorState.applicationFontSize - 3)
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
    }
    DragGhost { id: ghost }
    OperatorContextMenu {
        id: menu

        MenuItem { text: "Re-add"; enabled: historyList.canQueue; onTriggered: historyList.reAdd() }
        MenuItem { text: "Replay"; enabled: historyList.canQueue; onTriggered: historyList.replay() }
        MenuItem { text: "Reveal"; enabled: historyList.chosen; onTriggered: historyList.reveal() }
    }
}
