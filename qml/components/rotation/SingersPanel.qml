import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// Tonight's rotation: who sings, who waits and how long. Rows stand in display order, the live singer first; the operator
/// state is always told a singer's place in the rotation itself, the core index.
Rectangle {
    id: root

    readonly property string selectedSingerName: selectedSinger.name ?? ""
    readonly property string selectedSingerKey: selectedSinger.singerKey ?? ""

    // Rows, and how to find them
    // While a song plays the rows are announced every second. They are read again only when more than their waits changed.
    property var singerProjection: []
    property int shownRevision: -1
    property real waitForNextWhenRead: 0
    property real waitShift: 0 ///< what the song has taken off every wait since
    readonly property var selectedSinger: singerProjection[singerDisplayIndex(operatorState.selectedSingerIndex)] ?? ({})
    readonly property alias singersByKey: singers.byKey
    property var singerCoreIndexes: []
    property var singerDisplayIndexesByCore: ({})
    property var singerDisplayIndexesByKey: ({})
    property var knownSingerRowKeys: ({})
    property var enteringSingerRowKeys: ({})
    property real clockNow: Date.now()
    property var nextMinutes: [] ///< the minute of each row's next turn, or -1; replaced when one of them changes

    // Adding a singer
    property bool addEntryVisible: false
    property string pendingRestoreSingerName: ""
    property int pendingRestoreQueueCount: 0

    // The singer a menu or a question is about, wherever the rotation has moved them since; -1 once they are gone.
    property string singerContextKey: ""
    property string singerContextName: ""
    readonly property bool singerContextVisible: singerContextKey !== ""
    readonly property int singerContextIndex: singerDisplayIndexesByKey[singerContextKey] ?? -1
    readonly property int singerContextCoreIndex: singerCoreIndex(singerContextIndex)
    property string pendingSingerKey: ""
    property string pendingSingerName: ""
    readonly property int pendingSingerIndex: singerCoreIndex(singerDisplayIndexesByKey[pendingSingerKey] ?? -1)
    readonly property bool dialogOpen: questions.open
    property bool singerManagementAvailable: false

    // Measures
    property bool timingTooltipsEnabled: true
    readonly property int headerControlFontSize: operatorState.interfacePanelControlFontSize
    readonly property int headerControlHeight: operatorState.interfaceControlHeight
    readonly property real headerControlWidthScale: operatorState.interfaceControlWidthScale
    readonly property int timingFontSize: Math.max(12, operatorState.applicationFontSize - 2) - 1
    readonly property real baseTimeColumnWidth: Math.ceil(timeMetrics.advanceWidth) + 8
    readonly property real timeColumnWidth: baseTimeColumnWidth + Math.min(18, 0.025 * tableWidth)
    readonly property real gripColumnWidth: 16
    readonly property real singerChitWidth: gripColumnWidth
    readonly property real singerChitGap: 4
    readonly property real singerChitAreaWidth: 2 * singerChitWidth + singerChitGap
    readonly property int singerRowHeight: Math.max(42, operatorState.applicationFontSize + 20)
    readonly property real leastNameWidth: 174 * Math.max(1, operatorState.applicationFontSize / 15) // a full name in any size
    readonly property real tableWidth: Math.max(leastNameWidth + 4 * baseTimeColumnWidth, singerScroller.width)
    readonly property real nameColumnWidth: tableWidth - 4 * timeColumnWidth
    readonly property color venueRegularBorderColor: operatorState.surfaceColor ? operatorState.themeTextColor("#63d471") : ""

    signal addSongRequested()

    // --- Rows ---

    function rebuildSingerIndexCache() {
        const coreIndexes = [], byCore = {}, byKey = {}
        singerProjection.forEach((row, display) => {
            const core = row.coreIndex === undefined ? display : Number(row.coreIndex)
            coreIndexes.push(core)
            byCore[core] = display
            byKey[singerRowKey(row)] = display
        })
        singerCoreIndexes = coreIndexes
        singerDisplayIndexesByCore = byCore
        singerDisplayIndexesByKey = byKey
    }
    function singerCoreIndex(rowIndex) {
        return Number(singerCoreIndexes[rowIndex] ?? -1)
    }
    function singerDisplayIndex(coreIndex) {
        return Number(singerDisplayIndexesByCore[coreIndex] ?? -1)
    }
    /// The place before which a singer dropped on a row goes.
    function singerInsertionCoreIndex(rowIndex, after) {
        const target = after ? rowIndex + 1 : rowIndex
        return target >= singerProjection.length ? singerProjection.length : singerCoreIndex(target)
    }
    function singerRowKey(row) {
        if (!row)
            return ""
        if (row.id !== undefined)
            return "id:" + row.id
        return row.coreIndex !== undefined ? "core:" + row.coreIndex : "name:" + (row.name ?? "")
    }
    function seedSingerEntranceKeys() {
        knownSingerRowKeys = presentKeys()
    }
    function refreshSingerEntranceKeys() {
        const present = presentKeys(), entering = {}
        for (const key in present) {
            if (knownSingerRowKeys[key] !== true)
                entering[key] = true
        }
        knownSingerRowKeys = present
        enteringSingerRowKeys = entering
    }
    function presentKeys() {
        const present = {}
        singerProjection.map(singerRowKey).filter(key => key !== "").forEach(key => present[key] = true)
        return present
    }
    function readRows() {
        shownRevision = operatorState.singerDetailsRevision
        waitForNextWhenRead = operatorState.waitForNextMilliseconds
        singerProjection = operatorState.singerRows.slice() // the list itself would be read anew with every access
        rebuildSingerIndexCache()
    }
    function followRows() {
        if (shownRevision !== operatorState.singerDetailsRevision) {
            readRows()
            refreshSingerEntranceKeys()
            if (singerContextIndex < 0)
                closeContextMenu()
            if (singers.show(singerProjection))
                restoreSoon()
        }
        waitShift = operatorState.waitForNextMilliseconds - waitForNextWhenRead
        refreshNextTimes()
    }
    function sameRow(known, row) {
        return known.name === row.name && known.state === row.state && known.queueCount === row.queueCount
            && known.venueRegular === row.venueRegular && known.activeCurrent === row.activeCurrent && known.songLength === row.songLength
            && known.lastPerformance === row.lastPerformance && known.enteredRotation === row.enteredRotation
    }

    // --- Times ---

    function nextMinute(row) {
        const wait = Number(row.nextWaitMilliseconds)
        return wait >= 0 ? Math.floor((clockNow + wait + waitShift) / 60000) : -1
    }
    function minuteText(minute) {
        return minute >= 0 ? Qt.formatTime(new Date(60000 * minute), "HH:mm") : "—"
    }
    function nextTime(row) {
        return minuteText(nextMinute(row))
    }
    function refreshNextTimes() {
        clockNow = Date.now()
        const minutes = singerProjection.map(nextMinute), shown = nextMinutes
        if (minutes.some((minute, at) => minute !== shown[at]))
            nextMinutes = minutes
    }
    function hoverClockText(value) {
        const text = String(value || "").trim()
        if (text === "" || text === "—" || text === "-")
            return "—"
        const parts = text.split(":")
        const hours = Number(parts[0]), minutes = Number(parts[1])
        if (parts.length < 2 || !Number.isFinite(hours) || !Number.isFinite(minutes))
            return text
        const time = new Date()
        time.setHours(hours, minutes, 0, 0)
        return Qt.formatTime(time, "h:mm AP")
    }
    function singerHoverRows(row) {
        return [
            { label: "Regular", value: row.venueRegular === true ? "Yes" : "No" },
            { label: "Entered rotation", value: hoverClockText(row.enteredRotation) },
            { label: "Next", value: hoverClockText(nextTime(row)) },
            { label: "Status", value: row.state }
        ]
    }
    function hoverRow(row, hovered) {
        if (hovered)
            timingCard.row = row
        else if (timingCard.row === row)
            timingCard.row = null
    }

    // --- Selection ---

    function selectRelative(delta) {
        const count = singerProjection.length
        if (count <= 0)
            return
        let current = singerDisplayIndex(operatorState.selectedSingerIndex)
        if (current < 0)
            current = delta > 0 ? -1 : 0
        selectRow((current + delta + count) % count)
    }
    function selectAbsolute(index) {
        if (singerProjection.length > 0)
            selectRow(Math.max(0, Math.min(singerProjection.length - 1, index)))
    }
    function selectRow(index) {
        operatorState.selectedSingerIndex = singerCoreIndex(index)
        singerList.positionViewAtIndex(index, ListView.Contain)
        singerList.forceActiveFocus()
    }
    function moveSelected(delta) {
        if (operatorState.selectedSingerIndex < 0)
            return
        operatorState.moveSinger(operatorState.selectedSingerIndex, delta)
        singerList.forceActiveFocus()
    }
    function restoreSoon() {
        if (visible)
            viewportRestore.restart()
    }
    function restoreSelectedSingerViewport() {
        const row = singerDisplayIndex(operatorState.selectedSingerIndex)
        singerList.currentIndex = row
        if (row >= 0)
            singerList.positionViewAtIndex(row, ListView.Contain)
    }
    function manageSinger(name) {
        if (singerManagementAvailable)
            operatorState.showRemoteSingerManagementForSinger(name)
    }

    // --- Adding a singer ---

    function showAddEntry() {
        addEntryVisible = true
        Qt.callLater(focusAddEntry)
    }
    function focusAddEntry() {
        if (!addEntryVisible)
            return
        nameEntry.forceActiveFocus()
        nameEntry.selectAll()
    }
    function hideAddEntry() {
        // The song search may have opened for the new singer and be typed into already.
        const hadFocus = nameEntry.activeFocus
        addEntryVisible = false
        nameEntry.text = ""
        if (hadFocus)
            root.forceActiveFocus()
    }
    function toggleAddEntry() {
        if (addEntryVisible)
            hideAddEntry()
        else
            showAddEntry()
    }
    function submitSinger() {
        const candidate = nameEntry.text.trim()
        const saved = candidate === "" ? 0 : operatorState.restorableSingerQueueCount(candidate)
        if (saved > 0) {
            pendingRestoreSingerName = candidate
            pendingRestoreQueueCount = saved
            hideAddEntry()
            questions.askToRestore()
        } else if (candidate === "" || operatorState.addSinger(candidate)) {
            hideAddEntry()
        } else {
            // The refusal may have opened a question, which keeps the keyboard until it is answered.
            nameEntry.focus = true
            nameEntry.selectAll()
        }
    }
    function addVenueSingerToRotation(name) {
        const singer = String(name ?? "").trim()
        if (singer !== "")
            operatorState.addSinger(singer)
    }
    function addEntryContainsPoint(item, x, y) {
        return addEntryVisible && pointInsideItem(singerEntryHeader, item, x, y)
    }

    // --- Menus and questions ---

    function openSingerContextMenu(rowIndex) {
        const core = singerCoreIndex(rowIndex)
        if (core < 0)
            return
        singerContextName = singerProjection[rowIndex].name
        singerContextKey = singerRowKey(singerProjection[rowIndex])
        operatorState.selectedSingerIndex = core
    }
    function openFocusedSingerContextMenu() {
        const row = singerList.currentIndex >= 0 ? singerList.currentIndex : singerDisplayIndex(operatorState.selectedSingerIndex)
        if (row < 0)
            return false
        openSingerContextMenu(row)
        return true
    }
    function closeContextMenu() {
        if (!singerContextVisible)
            return false
        singerContextKey = ""
        singerContextName = ""
        root.forceActiveFocus()
        return true
    }
    function contextMenuContainsPoint(sourceItem, x, y) {
        return singerContextVisible && pointInsideItem(singerContextMenu, sourceItem, x, y)
    }
    function pointInsideItem(target, sourceItem, x, y) {
        if (!target || !sourceItem)
            return false
        const point = target.mapFromItem(sourceItem, x, y)
        return point.x >= 0 && point.x <= target.width && point.y >= 0 && point.y <= target.height
    }
    function rememberSinger(index) {
        if (singerCoreIndex(index) < 0)
            return false
        pendingSingerKey = singerRowKey(singerProjection[index])
        pendingSingerName = String(singerProjection[index].name)
        return true
    }
    function requestRename(index) {
        if (rememberSinger(index))
            questions.askForName()
    }
    function requestDelete(index) {
        if (rememberSinger(index))
            questions.askToDelete()
    }
    function requestClear(index) {
        if (singerCoreIndex(index) < 0)
            return
        if (!(Number(singerProjection[index].queueCount) > 0))
            operatorState.clearSingerQueue(singerCoreIndex(index))
        else if (rememberSinger(index))
            questions.askToClear()
    }

    // --- Drops ---

    function dropOnRow(drop, rowIndex, after) {
        const source = drop.source
        if (!source)
            return
        drop.accepted = true
        if (source.dragKind === "singer")
            moveSingerLater(source.dragSourceIndex, singerInsertionCoreIndex(rowIndex, after))
        else if (source.dragKind === "queue")
            operatorState.moveQueueEntryToSinger(source.dragCoreIndex, singerCoreIndex(rowIndex))
        else if (source.dragKind === "song")
            operatorState.queueSongById(source.dragSongId, singerCoreIndex(rowIndex))
        else if (source.dragKind === "venueSinger")
            addVenueSingerToRotation(source.dragSingerName)
    }
    function dropAtEnd(drop) {
        const kind = drop.source ? drop.source.dragKind : ""
        drop.accepted = kind === "singer" || kind === "venueSinger"
        if (kind === "singer")
            moveSingerLater(drop.source.dragSourceIndex, singerProjection.length)
        else if (kind === "venueSinger")
            addVenueSingerToRotation(drop.source.dragSingerName)
    }
    /// Once the drag is over. Both singers are looked up again then: the rotation may have moved on.
    function moveSingerLater(from, before) {
        const keyAt = core => singerRowKey(singerProjection[singerDisplayIndex(core)])
        const moved = keyAt(from), next = keyAt(before)
        Qt.callLater(() => {
            const source = singerDisplayIndexesByKey[moved], target = singerDisplayIndexesByKey[next]
            if (source === undefined || next !== "" && target === undefined)
                return
            operatorState.moveSingerBefore(singerCoreIndex(source), next === "" ? singerProjection.length : singerCoreIndex(target))
            restoreSelectedSingerViewport()
        })
    }

    objectName: "singersPanel"
    color: operatorState.surfaceColor
    focus: true

    onVisibleChanged: refreshNextTimes()
    Component.onCompleted: {
        readRows()
        seedSingerEntranceKeys()
        singers.show(singerProjection)
        refreshNextTimes()
        restoreSelectedSingerViewport()
    }

    KeyedRows {
        id: singers

        keyOf: root.singerRowKey
        sameRow: root.sameRow
    }
    TextMetrics {
        id: timeMetrics

        font { family: KestThemeLibrary.monospaceFont; pixelSize: root.timingFontSize }
        text: "00:00:00"
    }
    Timer {
        interval: 1000
        repeat: true
        running: root.visible
        onTriggered: root.refreshNextTimes()
    }
    Timer {
        id: viewportRestore

        interval: 0
        onTriggered: root.restoreSelectedSingerViewport()
    }
    Connections {
        target: operatorState
        function onSingerRowsChanged() { root.followRows() }
        function onSingerSelectionChanged() {
            root.restoreSoon()
            timingCard.row = null // it would cover the songs of the singer just chosen
        }
    }

    LunaPanel { anchors.fill: parent; headerHeight: 0 }
    ThemeMaterial { anchors.fill: parent; drawTrim: false; cacheLayer: true }

    ColumnLayout {
        anchors { fill: parent; margins: layout.columnPadding }
        spacing: layout.grid

        RowLayout {
            objectName: "singersHeader"
            Layout.fillWidth: true
            Layout.preferredHeight: root.headerControlHeight
            Layout.maximumHeight: root.headerControlHeight
            visible: !root.addEntryVisible
            spacing: 0

            component HeaderButton: OperatorButton {
                Layout.preferredHeight: root.headerControlHeight
                Layout.alignment: Qt.AlignBottom
                font.pixelSize: root.headerControlFontSize - 1
            }

            HeaderButton {
                objectName: "singersTab"
                Layout.preferredWidth: Math.round(92 * root.headerControlWidthScale)
                text: "Singers"
                tabStyle: true
                selected: true
                allowTextElide: false
            }
            Item { Layout.fillWidth: true }
            HeaderButton {
                Layout.preferredWidth: Math.round((commandLabelMode === "icon" ? 41 : 74) * root.headerControlWidthScale)
                commandText: "Add"
                commandIcon: "+"
                commandLabelMode: operatorState.singerCommandLabelMode
                borderless: true
                Accessible.name: "Add singer"
                onClicked: root.showAddEntry()
            }
            HeaderButton {
                objectName: "singerRotationMenuButton"
                Layout.preferredWidth: Math.round(34 * root.headerControlWidthScale)
                text: "⚙"
                helpText: "Singer options"
                borderless: true
                onClicked: singerRotationMenu.popup()

                OperatorContextMenu {
                    id: singerRotationMenu

                    component InsertMode: MenuItem {
                        required property string mode
                        required property string name

                        text: (operatorState.singerRotationInsertMode === mode ? "✓ " : "") + name
                        onTriggered: operatorState.singerRotationInsertMode = mode
                    }

                    InsertMode { mode: "half"; name: "50%" }
                    InsertMode { mode: "fair"; name: "Fair" }
                    InsertMode { mode: "alwaysLast"; name: "Last" }
                    MenuSeparator {}
                    MenuItem {
                        readonly property int row: root.singerDisplayIndex(operatorState.selectedSingerIndex)

                        text: "Delete Selected Singer"
                        enabled: row >= 0
                        onTriggered: root.requestDelete(row)
                    }
                }
            }
        }
        RowLayout {
            id: singerEntryHeader

            objectName: "singerEntryHeader"
            Layout.fillWidth: true
            Layout.preferredHeight: root.headerControlHeight
            Layout.maximumHeight: root.headerControlHeight
            visible: root.addEntryVisible
            spacing: 0

            OperatorTextField {
                id: nameEntry

                objectName: "singerNameEntry"
                Layout.fillWidth: true
                Layout.preferredHeight: root.headerControlHeight
                placeholderText: "New singer"
                font.pixelSize: root.headerControlFontSize - 1
                selectByMouse: true
                Accessible.name: "New singer name"
                onAccepted: root.submitSinger()
                Keys.onEscapePressed: root.hideAddEntry()
            }
            OperatorButton {
                objectName: "singerAddSubmitButton"
                Layout.preferredWidth: Math.round(34 * root.headerControlWidthScale)
                Layout.preferredHeight: root.headerControlHeight
                commandText: "Add singer"
                commandIcon: "↵"
                commandLabelMode: "icon"
                font.pixelSize: root.headerControlFontSize - 1
                onClicked: root.submitSinger()
            }
        }
        Item {
            id: tableArea

            readonly property bool empty: root.singerProjection.length === 0

            Layout.fillWidth: true
            Layout.fillHeight: true

            DropArea {
                id: emptyVenueSingerDrop

                anchors.fill: parent
                enabled: tableArea.empty
                keys: ["kest/venue-singer"]
                onDropped: drop => {
                    drop.accepted = drop.source !== null && drop.source.dragKind === "venueSinger"
                    if (drop.accepted)
                        root.addVenueSingerToRotation(drop.source.dragSingerName)
                }

                Rectangle {
                    anchors.fill: parent
                    visible: emptyVenueSingerDrop.containsDrag
                    color: "transparent"
                    border.color: operatorState.accentColor
                }
            }
            Flickable {
                id: singerScroller

                anchors.fill: parent
                contentWidth: root.tableWidth
                contentHeight: height
                flickableDirection: Flickable.HorizontalFlick
                boundsBehavior: Flickable.StopAtBounds
                clip: true
                ScrollBar.horizontal: ScrollBar { policy: size < 1 ? ScrollBar.AlwaysOn : ScrollBar.AlwaysOff } // tells of the columns out of sight

                Row {
                    id: columnHeaders

                    height: 30

                    Repeater {
                        model: ["Singer", "Length", "Next", "Last", "Entered"]

                        ThemeText {
                            required property int index
                            required property string modelData

                            width: index === 0 ? root.nameColumnWidth : root.timeColumnWidth
                            height: 30
                            leftPadding: index === 0 ? root.singerChitAreaWidth + 8 : 4
                            rightPadding: 4
                            text: modelData
                            color: operatorState.textSecondaryColor
                            font { bold: true; pixelSize: root.timingFontSize }
                            horizontalAlignment: index === 0 ? Text.AlignLeft : Text.AlignRight
                            verticalAlignment: Text.AlignVCenter
                        }
                    }
                    TapHandler { onDoubleTapped: root.showAddEntry() }
                }
                ListView {
                    id: singerList

                    objectName: "singerList"
                    y: 30
                    width: root.tableWidth
                    height: singerScroller.height - 30
                    visible: !tableArea.empty
                    clip: true
                    cacheBuffer: Math.max(2 * height, 240)
                    spacing: 2
                    boundsBehavior: Flickable.StopAtBounds
                    activeFocusOnTab: true
                    keyNavigationEnabled: false
                    highlightFollowsCurrentItem: false
                    model: singers.model
                    delegate: SingerRow { panel: root }
                    footer: DropArea {
                        id: singerEndDrop

                        objectName: "singerEndDrop"
                        width: singerList.width
                        height: 18
                        keys: ["kest/singer", "kest/venue-singer"]
                        onDropped: drop => root.dropAtEnd(drop)

                        Rectangle {
                            width: parent.width
                            height: 2
                            visible: singerEndDrop.containsDrag
                            color: operatorState.accentColor
                        }
                    }
                    ScrollBar.vertical: ScrollBar {
                        parent: tableArea
                        anchors { right: parent.right; top: parent.top; bottom: parent.bottom; topMargin: 30 }
                    }

                    Keys.onPressed: event => {
                        if (event.key === Qt.Key_Menu || event.key === Qt.Key_F10 && event.modifiers & Qt.ShiftModifier)
                            event.accepted = root.openFocusedSingerContextMenu()
                        else
                            AccessibleListKeys.handleNavigation(singerList, event, { select: row => operatorState.selectedSingerIndex = root.singerCoreIndex(row) })
                    }

                    WheelHandler {
                        onWheel: event => {
                            const delta = event.pixelDelta.y !== 0 ? 1.8 * event.pixelDelta.y : event.angleDelta.y / 120 * 90
                            const room = Math.max(0, singerList.contentHeight - singerList.height)
                            const top = singerList.originY
                            singerList.contentY = top + Math.max(0, Math.min(room, singerList.contentY - top - delta))
                        }
                    }
                    MouseArea {
                        // Beneath the rows: only the empty space below the last one is left for it.
                        parent: singerList
                        z: -1
                        anchors.fill: parent
                        onDoubleClicked: root.showAddEntry()
                    }
                }
            }
            MouseArea {
                anchors.fill: parent
                enabled: tableArea.empty
                visible: enabled
                onDoubleClicked: root.showAddEntry()
            }
            Column {
                anchors.centerIn: parent
                visible: tableArea.empty

                ThemeText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "+"
                    color: operatorState.textSecondaryColor
                    font { bold: true; pixelSize: 34 }
                }
                OperatorButton {
                    width: Math.max(112, implicitWidth)
                    height: root.headerControlHeight
                    commandText: "Add Singer"
                    commandIcon: "+"
                    commandLabelMode: operatorState.singerCommandLabelMode
                    helpText: "Add a singer to tonight's rotation."
                    font.pixelSize: root.headerControlFontSize - 1
                    onClicked: root.showAddEntry()
                }
            }
        }
    }

    SingerContextMenu {
        id: singerContextMenu

        panel: root
        z: 200
    }
    SingerTimingCard {
        id: timingCard

        panel: root
    }
    SingerQuestions {
        id: questions

        panel: root
    }
}
