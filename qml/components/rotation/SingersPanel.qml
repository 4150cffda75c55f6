import QtQuick

/// The rotation: who sings, who waits and how long.
OperatorSurface {
    id: panel

    property bool singerMenuOpen: false
    property bool timingTooltipsEnabled: true

    signal addSongRequested()

    function closeSingerMenu() { singerMenuOpen = false }
    function showAddEntry() {}
    function toggleAddEntry() {}
    function selectAbsolute(index) {
        operatorState.selectedSingerIndex = Math.max(0, Math.min(operatorState.singerRows.length - 1, index))
    }
    function selectRelative(step) { selectAbsolute(operatorState.selectedSingerIndex + step) }
    function moveSelected(step) { operatorState.moveSinger(operatorState.selectedSingerIndex, step) }

    objectName: "singersPanel"
    tone: "surface"
}
