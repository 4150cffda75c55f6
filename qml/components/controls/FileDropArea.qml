import QtQuick

/// Takes files and folders that are dragged in from the desktop, and leaves them where they are: a file manager deletes
/// what it believes was moved, and goes by what it was told before the drop.
DropArea {
    signal urlDropped(string url)

    keys: ["text/uri-list"]
    onEntered: drag => drag.action = Qt.CopyAction
    onPositionChanged: drag => drag.action = Qt.CopyAction
    onDropped: drop => {
        for (const url of drop.urls)
            urlDropped(url.toString())
        if (drop.hasUrls)
            drop.accept(Qt.CopyAction)
    }
}
