import QtQuick
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The chosen rows of the library's page, by position and in the order in which they were chosen.
QtObject {
    required property int rowCount
    property var selectedRows: []
    property int selectionAnchor: -1
    readonly property var selectedRowMap: makeRowSelectionMap(selectedRows)

    function isRow(index: int): bool {
        return index >= 0 && index < rowCount
    }
    function selectLibraryRow(index: int, extendSelection: bool) {
        if (!isRow(index))
            return
        if (!extendSelection || !isRow(selectionAnchor))
            selectionAnchor = index
        selectedRows = AccessibleListKeys.range(selectionAnchor, index)
    }
    function toggleLibraryRow(index: int) {
        if (!isRow(index))
            return
        selectionAnchor = index
        selectedRows = selectedRowMap[index] ? selectedRows.filter(row => row !== index) : selectedRows.concat(index)
    }
    function selectLibraryPage() {
        if (rowCount === 0)
            return
        selectionAnchor = 0
        selectedRows = AccessibleListKeys.range(0, rowCount - 1)
    }
    function clear() {
        selectionAnchor = -1
        selectedRows = []
    }
    /// `place` answers where the song of a row stands now, or -1.
    function move(place: var) {
        selectionAnchor = place(selectionAnchor)
        selectedRows = selectedRows.map(place).filter(row => row >= 0)
    }
    function makeRowSelectionMap(rows: var): var {
        const map = {}
        rows.forEach(row => map[row] = true)
        return map
    }
}
