pragma ComponentBehavior: Bound
import QtQuick

/// Lies over a deck and takes the files and folders that are dropped on it. Dragged rows pass through.
DropArea {
    id: area

    required property bool deckA

    function acceptDroppedUrls(urls: var) {
        for (const url of urls)
            operatorState.addFillerPathToDeck(url.toString(), deckA)
    }

    z: 20
    keys: ["text/uri-list"]
    onDropped: drop => {
        acceptDroppedUrls(drop.urls)
        drop.accept(Qt.CopyAction) // a file manager deletes what it believes was moved
    }

    Rectangle {
        anchors.fill: parent
        visible: area.containsDrag
        radius: 7
        color: "#224A90E8"
        border { width: 2; color: operatorState.accentColor }
    }
}
