import QtQuick
import "../library/FolderUrls.js" as FolderUrls

/// What a folder holds, for a list view: `model` has an `entry` with `name`, `isFolder` and `size` for each row.
QtObject {
    id: entries

    required property string folderUrl
    property list<string> patterns: ["*"] ///< of the files to list; without any, only folders
    property bool foldersFirst: false

    readonly property var model: operatorState.newFolderListing(entries)
    readonly property bool empty: model.count === 0 && !model.loading
    readonly property string asked: [folderUrl, patterns, foldersFirst].join("\n")

    function list() {
        model.show(FolderUrls.mediaBrowserDisplayPath(folderUrl), patterns, foldersFirst)
    }

    onAskedChanged: list()
}
