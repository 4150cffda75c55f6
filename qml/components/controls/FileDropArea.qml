import QtQuick

/// Takes files and folders that are dragged in from the desktop, and leaves them where they are.
DropArea {
    signal urlDropped(string url)

    keys: ["text/uri-list"]
    onDropped: drop => {
        for (const url of drop.urls)
            urlDropped(url.toString())
        if (drop.hasUrls)
            drop.accept(Qt.CopyAction)
    }
}
