import QtQuick

/// The selected singer's songs, and the songs sung tonight.
OperatorSurface {
    id: panel

    signal addSongRequested()

    function selectRelative(step) {}
    function moveSelected(step) {}
    function showTab(tab) {}

    objectName: "queuePanel"
    tone: "surface"
}
