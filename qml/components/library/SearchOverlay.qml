pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The search for songs, from the first key to the singer's queue.
Item {
    id: overlay

    readonly property var library: operatorState.library
    readonly property int activeFilterCount: (library.providerFilter !== "") + (library.fieldFilter !== "All")
                                             + (library.wordFilter !== "All Words") + (library.recentFilter !== "Recently Show")
                                             + (library.venueFilter !== "All Venues")
    /// A tool window counts as active together with this one, and two shortcuts on Esc would silence each other.
    readonly property bool hasKeyboard: visible && (operatorState.focusedWindow ?? Window.window) === Window.window
    property bool filtersExpanded: false

    // Rows of the library's search results. Their number is the model, so that a key press changes texts, not items.
    readonly property var results: library.searchResults
    readonly property ListModel rows: ListModel {}
    property int currentIndex: -1
    property int selectionAnchor: -1 ///< where a range begins
    property var selectedIndexes: []
    readonly property var selectedIndexMap: makeIndexMap(selectedIndexes)

    signal dismissed()

    // --- Opening and closing ---

    function openWithText(initialText) {
        filtersExpanded = false
        visible = true
        showText(initialText || "")
        searchField.forceActiveFocus()
        searchField.cursorPosition = searchField.length
    }
    function closeOverlay() {
        visible = false
        showText("")
        clearSelection()
        dismissed()
    }
    function clearOrClose() {
        if (searchField.text)
            showText("")
        else
            closeOverlay()
    }

    // --- Searching ---

    function showText(text) {
        searchField.text = text
        searchNow()
    }
    function searchNow() {
        searchDelay.stop()
        publishSearch(searchField.text)
    }
    function publishSearch(query) {
        library.search(query)
        if (results.length > 0)
            moveSelectionTo(0, false)
        else
            clearSelection()
    }
    /// An open library window takes a changed filter for itself. It goes on with its own text then.
    function changeFilter(change) {
        const taken = library.dialogVisible
        change(taken ? library.pageQuery : searchField.text)
        if (taken)
            library.search(searchField.text)
    }
    function matchRows() {
        if (rows.count > results.length)
            rows.remove(results.length, rows.count - results.length)
        const more = []
        for (let row = rows.count; row < results.length; ++row)
            more.push({ row: row })
        rows.append(more)
        if (selectedIndexes.some(index => index >= rows.count)) // another filter, fewer rows
            clearSelection()
    }
    function deleteCharacter() {
        const at = searchField.cursorPosition
        if (at > 0)
            searchField.remove(at - 1, at)
    }

    // --- Choosing rows ---

    function makeIndexMap(indexes) {
        const map = {}
        indexes.forEach(index => map[index] = true)
        return map
    }
    function clearSelection() {
        currentIndex = selectionAnchor = searchList.currentIndex = -1
        selectedIndexes = []
    }
    function moveSelection(delta, extendSelection) {
        moveSelectionTo(Math.max(0, Math.min(Math.max(0, currentIndex) + delta, rows.count - 1)), extendSelection)
    }
    function moveSelectionTo(next, extendSelection) {
        if (rows.count === 0)
            return
        if (!extendSelection || selectionAnchor < 0)
            selectionAnchor = next
        currentIndex = searchList.currentIndex = next
        selectedIndexes = AccessibleListKeys.range(selectionAnchor, next)
        searchList.positionViewAtIndex(next, ListView.Contain)
    }

    // --- Queueing ---

    function queueSelection() {
        if (searchDelay.running) // the rows still belong to the text before the last key
            searchNow()
        queueSelectedRows()
    }
    function queueSelectedRows() {
        if (selectedIndexes.length === 0 || operatorState.selectedSingerIndex < 0)
            return
        library.queueSearchResults(selectedIndexes, operatorState.selectedSingerIndex)
        closeOverlay()
    }

    onResultsChanged: matchRows()

    objectName: "searchOverlay"
    visible: false
    z: 200

    // --- Keys ---

    component SearchKey: Shortcut {
        required property string action

        enabled: overlay.hasKeyboard
        sequences: {
            operatorState.hotkeyRows // keys may be changed while the program runs
            return operatorState.shortcutSequences([operatorState.hotkeySequence(action)])
        }
    }
    // The list moves by its own keys while it has the focus.
    component MoveKey: SearchKey {
        required property int delta
        property bool extend: false

        enabled: overlay.hasKeyboard && !searchList.activeFocus
        onActivated: overlay.moveSelection(delta, extend)
    }
    SearchKey { action: "queueSearchSelection"; autoRepeat: false; onActivated: overlay.queueSelection() }
    MoveKey { action: "searchMoveUp"; delta: -1 }
    MoveKey { action: "searchMoveDown"; delta: 1 }
    MoveKey { action: "searchExtendUp"; delta: -1; extend: true }
    MoveKey { action: "searchExtendDown"; delta: 1; extend: true }
    SearchKey { action: "searchClearOrClose"; autoRepeat: false; onActivated: overlay.clearOrClose() }
    SearchKey { action: "searchDeleteCharacter"; onActivated: overlay.deleteCharacter() }

    Timer {
        id: searchDelay

        interval: overlay.library.searchDebounceMilliseconds
        onTriggered: overlay.publishSearch(searchField.text)
    }

    // --- The panel ---

    component SearchFilterPill: Button {
        id: pill

        property string label: ""
        property string helpText: "Change search filter: " + label

        signal rotated()

        text: label
        focusPolicy: Qt.TabFocus
        implicitHeight: 30
        leftPadding: 13
        rightPadding: 13
        font { family: KestThemeLibrary.bodyFont; pixelSize: 12 }
        Accessible.name: helpText
        ToolTip.delay: 700
        ToolTip.text: helpText
        ToolTip.visible: hovered
        onClicked: rotated()

        contentItem: ThemeText {
            text: pill.text
            font: pill.font
            color: operatorState.surfaceTextColor(pill.down ? operatorState.selectionColor : operatorState.raisedColor)
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
        }
        background: Rectangle {
            radius: height / 2
            color: pill.down ? operatorState.selectionColor
                 : pill.hovered ? Qt.lighter(operatorState.raisedColor, 1.08) : operatorState.raisedColor
            border.width: pill.activeFocus ? 2 : 1
            border.color: pill.activeFocus || pill.hovered ? operatorState.accentColor : operatorState.borderColor
        }
    }

    Rectangle {
        anchors.fill: parent
        color: "#B3000000"

        MouseArea {
            anchors.fill: parent
            hoverEnabled: true
            onClicked: overlay.closeOverlay()
            onWheel: wheel => wheel.accepted = true // nothing behind scrolls
        }
    }
    Rectangle {
        anchors { top: parent.top; topMargin: 72; horizontalCenter: parent.horizontalCenter }
        width: Math.min(overlay.width - 64, 860)
        height: Math.min(overlay.height - 128, 560)
        radius: 8
        color: operatorState.surfaceColor
        border { width: 2; color: operatorState.accentColor }

        MouseArea { anchors.fill: parent }
        ColumnLayout {
            anchors { fill: parent; margins: 14 }
            spacing: 10

            RowLayout {
                spacing: 10

                OperatorTextField {
                    id: searchField

                    objectName: "quickSongSearchField"
                    Layout.fillWidth: true
                    helpText: "Search songs by title, artist, provider, or filename."
                    placeholderText: "Search " + overlay.library.songCount + " songs"
                    selectByMouse: true
                    onTextChanged: searchDelay.restart()
                }
                OperatorComboBox {
                    id: singerChoice

                    // A new list of singers makes the box forget which one it showed.
                    function showSelectedSinger() {
                        currentIndex = Qt.binding(() => operatorState.selectedSingerIndex)
                    }

                    Layout.preferredWidth: 230
                    helpText: "Choose which singer receives queued search results."
                    model: operatorState.singers
                    onModelChanged: showSelectedSinger()
                    Component.onCompleted: showSelectedSinger()
                    onActivated: index => {
                        operatorState.selectedSingerIndex = index
                        searchField.forceActiveFocus()
                    }
                }
                OperatorButton {
                    objectName: "songSearchFiltersToggle"
                    text: (overlay.filtersExpanded ? "▾ Filters" : "▸ Filters")
                          + (overlay.activeFilterCount > 0 ? " (" + overlay.activeFilterCount + ")" : "")
                    helpText: overlay.filtersExpanded ? "Hide song search filters" : "Show song search filters"
                    focusPolicy: Qt.TabFocus
                    checkable: true
                    checked: overlay.filtersExpanded
                    onClicked: {
                        overlay.filtersExpanded = !overlay.filtersExpanded
                        checked = Qt.binding(() => overlay.filtersExpanded)
                    }
                }
                OperatorButton {
                    Layout.preferredWidth: 34
                    text: "x"
                    helpText: "Close song search."
                    onClicked: overlay.closeOverlay()
                }
            }
            Flow {
                objectName: "songSearchFilters"
                Layout.fillWidth: true
                Layout.preferredHeight: implicitHeight
                spacing: 8
                visible: overlay.filtersExpanded

                OperatorComboBox {
                    objectName: "karaokeProviderFilter"
                    width: 190
                    height: 30
                    Accessible.name: "Karaoke provider filter"
                    textRole: "label"
                    model: overlay.library.providerOptions
                    currentIndex: Math.max(0, model.findIndex(option => option.code === overlay.library.providerFilter))
                    onActivated: index => {
                        overlay.changeFilter(query => overlay.library.setProviderFilter(model[index].code, query))
                        overlay.clearSelection()
                        searchField.forceActiveFocus()
                    }
                }
                SearchFilterPill {
                    objectName: "songSearchFieldFilter"
                    width: 104
                    label: overlay.library.fieldFilter
                    onRotated: overlay.changeFilter(overlay.library.cycleFieldFilter)
                }
                SearchFilterPill {
                    width: 126
                    label: overlay.library.wordFilter
                    onRotated: overlay.changeFilter(overlay.library.cycleWordFilter)
                }
                SearchFilterPill {
                    width: 138
                    label: overlay.library.recentFilter
                    onRotated: overlay.changeFilter(overlay.library.cycleRecentFilter)
                }
                SearchFilterPill {
                    width: 144
                    label: overlay.library.venueFilter
                    onRotated: overlay.changeFilter(overlay.library.cycleVenueFilter)
                }
            }
            ListView {
                id: searchList

                objectName: "searchList"
                Layout.fillWidth: true
                Layout.fillHeight: true
                activeFocusOnTab: true
                clip: true
                cacheBuffer: Math.max(2 * height, 240)
                boundsBehavior: Flickable.StopAtBounds
                highlightMoveDuration: 0
                model: overlay.rows
                ScrollBar.vertical: ScrollBar {}
                Keys.onPressed: event => AccessibleListKeys.handleNavigation(searchList, event, {
                    select: index => overlay.moveSelectionTo(index, false),
                    extend: index => overlay.moveSelectionTo(index, true)
                })

                ThemeText {
                    objectName: "searchHint"
                    anchors.centerIn: parent
                    width: parent.width - 48
                    visible: searchList.count === 0
                    text: overlay.library.songCount > 0 ? "No songs found"
                        : "The library is empty. Choose File > Add Media Folder... or Add Song Files..."
                    color: operatorState.textSecondaryColor
                    font.pixelSize: operatorState.applicationFontSize - 2
                    horizontalAlignment: Text.AlignHCenter
                    wrapMode: Text.Wrap
                }

                delegate: HoverRow {
                    id: searchResultDelegate

                    required property int index

                    width: ListView.view.width
                    height: 38
                    radius: 5
                    rowIndex: index
                    selected: overlay.selectedIndexMap[index] === true
                    current: index === overlay.currentIndex
                    showBorder: selected // the mouse often rests on some other row
                    transparentOddRows: true
                    evenColor: operatorState.raisedColor

                    ThemeText {
                        anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
                        text: overlay.results[searchResultDelegate.index] ?? ""
                        font.pixelSize: operatorState.applicationFontSize - 3
                        color: operatorState.textPrimaryColor
                        verticalAlignment: Text.AlignVCenter
                        elide: Text.ElideRight
                    }
                    MouseArea {
                        anchors.fill: parent
                        onClicked: overlay.moveSelectionTo(searchResultDelegate.index, false)
                        onDoubleClicked: overlay.queueSelectedRows()
                    }
                }
            }
            RowLayout {
                spacing: 10

                ThemeText {
                    Layout.fillWidth: true
                    text: overlay.selectedIndexes.length + " selected"
                    font.pixelSize: 12
                    color: operatorState.textSecondaryColor
                }
                OperatorButton {
                    Layout.preferredWidth: Math.max(132, implicitWidth)
                    text: "Queue Selection"
                    helpText: "Add the selected search result to the chosen singer's queue."
                    enabled: overlay.selectedIndexes.length > 0 && operatorState.selectedSingerIndex >= 0
                    onClicked: overlay.queueSelection()
                }
            }
        }
    }
}
