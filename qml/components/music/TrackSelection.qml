pragma ComponentBehavior: Bound
import QtQuick
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The selected rows of the playlist, which all its editors share.
QtObject {
    property var selectedTrackRows: []
    property int trackSelectionAnchor: -1

    readonly property var selectedTrackRowSet: new Set(selectedTrackRows)
    readonly property int currentRow: selectedTrackRows.length > 0 ? selectedTrackRows[selectedTrackRows.length - 1] : -1

    function trackRowSelected(index: int): bool { return selectedTrackRowSet.has(index) }
    function selectOnly(index: int) { selectTrackRow(index, Qt.NoModifier) }
    function selectTrackRow(index: int, modifiers: int) {
        if (modifiers & Qt.ShiftModifier && trackSelectionAnchor >= 0) {
            const rows = AccessibleListKeys.range(trackSelectionAnchor, index)
            selectedTrackRows = index < trackSelectionAnchor ? rows.reverse() : rows // the keys go on from the last one
            return
        }
        if (!(modifiers & Qt.ControlModifier))
            selectedTrackRows = [index]
        else if (trackRowSelected(index))
            selectedTrackRows = selectedTrackRows.filter(row => row !== index)
        else
            selectedTrackRows = selectedTrackRows.concat([index])
        trackSelectionAnchor = index
    }
    function selectAllTracks() {
        const count = operatorState.fillerTrackCount
        selectedTrackRows = count > 0 ? AccessibleListKeys.range(0, count - 1) : []
        trackSelectionAnchor = count > 0 ? 0 : -1
    }
    function clearTrackSelection() {
        selectedTrackRows = []
        trackSelectionAnchor = -1
    }
}
