import QtQuick
import QtQuick.Layouts

/// Tonight's rotation: who sings, who waits and how long.
Rectangle {
    id: root

    property bool timingTooltipsEnabled: true

    readonly property alias singerProjection: rows.singerProjection
    readonly property var selectedSinger: singerProjection[rows.selectedRow] ?? ({})
    readonly property string selectedSingerName: selectedSinger.name ?? ""
    readonly property string selectedSingerKey: selectedSinger.singerKey ?? ""
    readonly property alias addEntryVisible: header.addEntryVisible
    readonly property alias singerContextVisible: menu.open
    readonly property bool dialogOpen: questions.open

    signal addSongRequested()

    function selectRelative(delta: int) {
        if (rows.count > 0)
            table.selectRow(((rows.selectedRow < 0 ? (delta > 0 ? -1 : 0) : rows.selectedRow) + delta + rows.count) % rows.count)
    }
    function selectAbsolute(index: int) {
        if (rows.count > 0)
            table.selectRow(Math.max(0, Math.min(rows.count - 1, index)))
    }
    function moveSelected(delta: int) {
        if (operatorState.selectedSingerIndex < 0)
            return
        operatorState.moveSinger(operatorState.selectedSingerIndex, delta)
        table.takeKeyboard()
    }
    function manageSinger(name: string) {
        operatorState.showRemoteSingerManagementForSinger(name)
    }
    function addVenueSingerToRotation(name: string) {
        if (name.trim() !== "")
            operatorState.addSinger(name.trim())
    }

    function showAddEntry() { header.showAddEntry() }
    function hideAddEntry() { header.hideAddEntry() }
    function toggleAddEntry() { addEntryVisible ? hideAddEntry() : showAddEntry() }
    function addEntryContainsPoint(item: Item, x: real, y: real): bool {
        return addEntryVisible && header.contains(header.mapFromItem(item, x, y))
    }

    /// False when no singer is selected.
    function openFocusedSingerContextMenu(): bool {
        if (rows.selectedRow >= 0)
            menu.openFor(rows.keyAt(rows.selectedRow))
        return rows.selectedRow >= 0
    }
    /// False when it was not open.
    function closeContextMenu(): bool { return menu.close() }
    function contextMenuContainsPoint(item: Item, x: real, y: real): bool {
        return singerContextVisible && menu.contains(menu.mapFromItem(item, x, y))
    }

    objectName: "singersPanel"
    // Room for the ten singers that a DJ wants in sight, and for when each of them sings.
    implicitWidth: 2 * layout.columnPadding + Math.max(header.implicitWidth, metrics.leastWidthToNext)
    implicitHeight: 2 * layout.columnPadding + header.implicitHeight + layout.grid + table.heightFor(10)
    radius: KestThemeLibrary.panelRadius(0)
    color: operatorState.surfaceColor
    focus: true

    SingerRows { id: rows; ticking: root.visible }
    SingerMetrics { id: metrics; availableWidth: table.width }

    LunaPanel { anchors.fill: parent; headerHeight: 0; radius: KestThemeLibrary.panelRadius(6) }
    ThemeMaterial { anchors.fill: parent; cornerRadius: KestThemeLibrary.panelRadius(6); drawTrim: false; cacheLayer: true }

    ColumnLayout {
        anchors { fill: parent; margins: layout.columnPadding }
        spacing: layout.grid

        SingersHeader {
            id: header

            Layout.fillWidth: true
            onKeyboardReleased: root.forceActiveFocus()
            onRestoreQuestionRequested: (name, songs) => questions.askToRestore(name, songs)
            onDeleteSelectedRequested: questions.requestDelete(rows.keyAt(rows.selectedRow))
        }
        SingerTable {
            id: table

            Layout.fillWidth: true
            Layout.fillHeight: true
            rows: rows
            metrics: metrics
            onAddEntryRequested: root.showAddEntry()
            onVenueSingerDropped: name => root.addVenueSingerToRotation(name)
            onManageRequested: name => root.manageSinger(name)
            onMenuRequested: key => menu.openFor(key)
        }
    }

    SingerContextMenu {
        id: menu

        anchors.centerIn: parent
        width: Math.min(330, Math.max(240, root.width - 24))
        z: 200
        rows: rows
        onClosed: root.forceActiveFocus()
        onManageRequested: name => root.manageSinger(name)
        onAddSongRequested: root.addSongRequested()
        onRenameRequested: key => questions.requestRename(key)
        onClearRequested: key => questions.requestClear(key)
        onDeleteRequested: key => questions.requestDelete(key)
    }
    SingerTimingCard {
        row: root.timingTooltipsEnabled && !menu.open ? table.hoveredRow : null
        fontSize: metrics.timingFontSize
    }
    SingerQuestions {
        id: questions

        anchors.fill: parent
        rows: rows
    }
}
