pragma ComponentBehavior: Bound
import QtQuick

/// Lies over a deck and takes the files and folders that are dropped on it. Dragged rows pass through.
FileDropArea {
    id: area

    required property bool deckA

    z: 20
    onUrlDropped: url => operatorState.addFillerPathToDeck(url, deckA)

    Rectangle {
        anchors.fill: parent
        visible: area.containsDrag
        radius: 7
        color: "#224A90E8"
        border { width: 2; color: operatorState.accentColor }
    }
}
