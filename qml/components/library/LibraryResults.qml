pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls.Basic
import "../controls/AccessibleListKeys.js" as AccessibleListKeys
import "SongStatus.js" as SongStatus

/// One page of the library as a table.
ListView {
    id: libraryResults

    required property LibrarySelection selection
    required property color panelColor
    required property bool filled ///< No row is made before the window has been shown.

    readonly property var rows: operatorState.library.rowModel
    readonly property var selectedRows: selection.selectedRows
    readonly property int listingNumber: operatorState.library.listingNumber
    property var songIds: [] ///< of the rows
    property bool providerColumnVisible: false
    property bool preflightColumnVisible: false

    signal menuRequested(int index)

    function chooseColumns() {
        providerColumnVisible = rows.valuesOf("provider").some(code => code.trim() !== "")
        preflightColumnVisible = rows.valuesOf("preflight").some(SongStatus.preflightHasResult)
    }
    /// What is chosen moves with its songs when the page is read again. On another page the same places are chosen.
    function keepSelection() {
        const former = songIds
        songIds = rows.column("id")
        if (operatorState.library.listingNumber !== listingNumber) {
            selection.move(row => row < songIds.length ? row : -1)
            return
        }
        const places = new Map(songIds.map((id, row) => [id, row]))
        const place = row => places.get(former[row]) ?? -1
        const current = place(currentIndex)
        const view = contentY
        selection.move(place)
        currentIndex = current
        contentY = view // which may be elsewhere
    }
    function clearSelection() {
        currentIndex = -1
        selection.clear()
    }
    function pick(index: int, modifiers: int) {
        forceActiveFocus()
        currentIndex = index
        if (modifiers & Qt.ControlModifier && !(modifiers & Qt.ShiftModifier))
            selection.toggleLibraryRow(index)
        else
            selection.selectLibraryRow(index, modifiers & Qt.ShiftModifier)
    }
    /// One row of several chosen ones stands for them all.
    function queueContextResult(index: int) {
        if (selectedRows.length > 1 && selection.selectedRowMap[index])
            operatorState.library.queueResults(selectedRows.slice(), operatorState.selectedSingerIndex)
        else if (index >= 0)
            operatorState.library.queueResult(index, operatorState.selectedSingerIndex)
    }
    function openResultMenu(index: int) {
        if (!selection.isRow(index))
            return
        currentIndex = index
        if (!selection.selectedRowMap[index])
            selection.selectLibraryRow(index, false)
        menuRequested(index)
    }
    function openKeyboardResultMenu() {
        openResultMenu(currentIndex >= 0 ? currentIndex : selectedRows[selectedRows.length - 1] ?? 0)
    }
    function isMenuKey(event: var): bool {
        return event.key === Qt.Key_Menu || event.key === Qt.Key_F10 && (event.modifiers & Qt.ShiftModifier) !== 0
    }
    function handleKey(event: var): bool {
        if (isMenuKey(event)) {
            openKeyboardResultMenu()
        } else if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter) {
            queueContextResult(currentIndex)
        } else if (event.key === Qt.Key_Space) {
            selection.toggleLibraryRow(currentIndex)
        } else if (event.key === Qt.Key_A && event.modifiers & Qt.ControlModifier) {
            selection.selectLibraryPage()
            currentIndex = count > 0 ? 0 : -1
        } else {
            return AccessibleListKeys.handleNavigation(libraryResults, event, {
                select: index => selection.selectLibraryRow(index, false),
                extend: index => selection.selectLibraryRow(index, true)
            })
        }
        return true
    }

    component Heading: ThemeText {
        color: operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.scaled(13)
        font.bold: true
        visible: width > 0
    }

    objectName: "libraryResultsList"
    model: filled ? rows : null
    currentIndex: -1
    clip: true
    reuseItems: true
    cacheBuffer: Math.max(2 * height, 240)
    boundsBehavior: Flickable.StopAtBounds
    highlightMoveDuration: 0
    keyNavigationEnabled: false
    activeFocusOnTab: true
    headerPositioning: ListView.OverlayHeader
    Accessible.name: "Library search results"
    ScrollBar.vertical: ScrollBar {}

    // Shift+F10 is also a key of the statistics window.
    Keys.onShortcutOverride: event => event.accepted = isMenuKey(event)
    Keys.onPressed: event => event.accepted = handleKey(event)
    onListingNumberChanged: {
        currentIndex = Math.min(currentIndex, 0, count - 1)
        positionViewAtBeginning()
    }
    Component.onCompleted: {
        chooseColumns()
        songIds = rows.column("id")
    }

    header: Rectangle {
        z: 2
        width: libraryResults.width
        height: KestThemeLibrary.scaled(32)
        radius: 7
        color: libraryResults.panelColor

        MouseArea { anchors.fill: parent; acceptedButtons: Qt.AllButtons } // rows pass beneath it
        Row {
            x: columns.tableMargin
            anchors.verticalCenter: parent.verticalCenter
            spacing: columns.tableColumnSpacing

            Heading { text: "☐"; width: columns.checkboxColumnWidth }
            Heading { text: "Title"; width: columns.titleColumnWidth }
            Heading { text: "Provider"; width: columns.providerColumnWidth }
            Heading { text: "Format"; width: columns.formatColumnWidth }
            Heading { text: "Preflight"; width: columns.preflightColumnWidth }
            Heading { text: "Actions"; width: columns.actionsColumnWidth }
        }
    }
    delegate: LibraryResultRow {
        id: libraryDelegate

        width: libraryResults.width
        columns: libraryResults.tableColumns
        selected: libraryResults.selection.selectedRowMap[index] === true
        current: libraryResults.activeFocus && libraryResults.currentIndex === index
        opacity: songDrag.dragging && songDrag.dragSongId === entry.id ? 0.64 : 1
        onPicked: modifiers => libraryResults.pick(index, modifiers)
        onQueueRequested: libraryResults.queueContextResult(index)
        onMenuRequested: libraryResults.openResultMenu(index)
        onDragRequested: area => {
            songDrag.dragSongId = entry.id
            songDrag.start(area, entry.title)
        }
    }

    readonly property LibraryColumns tableColumns: LibraryColumns {
        id: columns

        tableWidth: libraryResults.width
        providerColumnVisible: libraryResults.providerColumnVisible
        preflightColumnVisible: libraryResults.preflightColumnVisible
    }

    Connections {
        target: libraryResults.rows
        function onReplaced() {
            libraryResults.chooseColumns()
            libraryResults.keepSelection()
        }
    }
    DesktopDrag {
        id: songDrag

        property int dragSongId: 0

        objectName: "librarySongDrag"
        dragKind: "song"
        mimeType: "kest/song"
    }
}
