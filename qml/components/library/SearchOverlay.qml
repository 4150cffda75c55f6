pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The search for songs, from the first key to the singer's queue.
Item {
    id: overlay

    readonly property var library: operatorState.library
    readonly property alias activeFilterCount: filters.activeCount
    /// A tool window counts as active together with this one, and two shortcuts on Esc would silence each other.
    readonly property bool hasKeyboard: visible && (operatorState.focusedWindow ?? Window.window) === Window.window
    property bool filtersExpanded: false
    property real freeTop: 0 ///< Where the song's commands stay at hand.
    readonly property real panelTop: Math.max(72, freeTop + 8)

    // Rows of the library's search results
    readonly property var results: library.searchResults
    property string resultsText: "" ///< What was searched for; a syllable that is still being composed counts as typed.
    property int currentIndex: -1
    property int selectionAnchor: -1 ///< where a range begins
    property var selectedIndexes: []
    readonly property var selectedIndexMap: makeIndexMap(selectedIndexes)
    property bool rowWasChosen: false ///< by key or click, not only by being the first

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
        publishSearch(text)
    }
    /// The rows and the choice stay when a syllable has only been completed, which a click does.
    function searchNow() {
        if (searchField.displayText !== resultsText)
            publishSearch(searchField.displayText)
    }
    function publishSearch(query) {
        searchDelay.stop()
        resultsText = query
        library.search(query)
        if (results.length > 0)
            moveSelectionTo(0, false)
        else
            clearSelection()
        rowWasChosen = false
    }
    /// An open library window takes a changed filter for itself. It goes on with its own text then.
    function changeFilter(change) {
        searchNow()
        const taken = library.dialogVisible
        change(taken ? library.pageQuery : resultsText)
        if (taken)
            library.search(resultsText)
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
        currentIndex = selectionAnchor = found.currentIndex = -1
        selectedIndexes = []
    }
    function moveSelection(delta, extendSelection) {
        moveSelectionTo(Math.max(0, Math.min(Math.max(0, currentIndex) + delta, results.length - 1)), extendSelection)
    }
    function moveSelectionTo(next, extendSelection) {
        if (results.length === 0)
            return
        rowWasChosen = true
        if (!extendSelection || selectionAnchor < 0)
            selectionAnchor = next
        currentIndex = found.currentIndex = next
        selectedIndexes = AccessibleListKeys.range(selectionAnchor, next)
        found.positionViewAtIndex(next, ListView.Contain)
    }

    // --- Queueing ---

    function queueSelection() {
        searchNow() // the rows may still belong to the text before the last key
        queueSelectedRows()
    }
    function queueSelectedRows() {
        if (selectedIndexes.length === 0 || operatorState.selectedSingerIndex < 0)
            return
        library.queueSearchResults(selectedIndexes, operatorState.selectedSingerIndex)
        closeOverlay()
    }

    onResultsChanged: {
        if (selectedIndexes.some(index => index >= results.length)) // another filter, fewer rows
            clearSelection()
    }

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

        enabled: overlay.hasKeyboard && !found.activeFocus
        onActivated: overlay.moveSelection(delta, extend)
    }
    SearchKey {
        action: "queueSearchSelection"
        autoRepeat: false
        onActivated: {
            // A second Return after a singer's name is no wish for the library's first song.
            if (overlay.rowWasChosen || searchField.text.trim() !== "")
                overlay.queueSelection()
        }
    }
    MoveKey { action: "searchMoveUp"; delta: -1 }
    MoveKey { action: "searchMoveDown"; delta: 1 }
    MoveKey { action: "searchExtendUp"; delta: -1; extend: true }
    MoveKey { action: "searchExtendDown"; delta: 1; extend: true }
    SearchKey { action: "searchClearOrClose"; autoRepeat: false; onActivated: overlay.clearOrClose() }
    SearchKey { action: "searchDeleteCharacter"; onActivated: overlay.deleteCharacter() }

    Timer {
        id: searchDelay

        interval: overlay.library.searchDebounceMilliseconds
        onTriggered: overlay.searchNow()
    }

    // --- The panel ---

    Rectangle {
        anchors { fill: parent; topMargin: overlay.freeTop }
        color: "#B3000000"

        MouseArea {
            anchors.fill: parent
            hoverEnabled: true
            acceptedButtons: Qt.AllButtons
            onClicked: overlay.closeOverlay()
            onWheel: wheel => wheel.accepted = true // nothing behind scrolls
        }
    }
    Rectangle {
        anchors { top: parent.top; topMargin: overlay.panelTop; horizontalCenter: parent.horizontalCenter }
        width: Math.min(overlay.width - 64, 860)
        height: Math.min(overlay.height - overlay.panelTop - 56, 560)
        radius: 8
        color: operatorState.surfaceColor
        border { width: 2; color: operatorState.accentColor }

        MouseArea { anchors.fill: parent; acceptedButtons: Qt.AllButtons }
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
                    onPreeditTextChanged: searchDelay.restart()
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
            SearchFilters {
                id: filters

                Layout.fillWidth: true
                Layout.preferredHeight: implicitHeight
                visible: overlay.filtersExpanded
                onChangeRequested: change => overlay.changeFilter(change)
                onProviderChosen: {
                    overlay.clearSelection()
                    searchField.forceActiveFocus()
                }
            }
            FoundSongs {
                id: found

                Layout.fillWidth: true
                Layout.fillHeight: true
                results: overlay.results
                selected: overlay.selectedIndexMap
                onChosen: (row, extend) => overlay.moveSelectionTo(row, extend)
                onQueueRequested: {
                    // The first click of a double click on "Add Song" opens the search, and the second one lands here.
                    if (overlay.rowWasChosen)
                        overlay.queueSelectedRows()
                }
            }
            RowLayout {
                spacing: 10

                ThemeText {
                    Layout.fillWidth: true
                    text: overlay.selectedIndexes.length + " selected"
                    font.pixelSize: KestThemeLibrary.scaled(12)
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
