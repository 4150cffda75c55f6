pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import "../library/FolderUrls.js" as FolderUrls

/// Asks for a folder, for files to open or for a file to write. Qt's own chooser, which a desktop without one of its own
/// gets, preselects a subfolder, ignores a typed path and knows no drives. All places are file URLs.
OperatorConfirmationDialog {
    id: chooser

    enum Mode { Folder, OpenFile, OpenFiles, SaveFile }

    property int fileMode: PathChooser.OpenFile
    property list<string> nameFilters: [] ///< each as "Songs (*.mp3 *.mp4)"
    property string currentFolder: ""     ///< where it opens; without one, in the music folder or at home
    property string selectedFile: ""      ///< the answer, and before that the name that a file to write is offered
    property list<string> selectedFiles: []
    readonly property string selectedFolder: selectedFile

    function answer(urls: list<string>) {
        selectedFiles = urls
        selectedFile = urls[0]
        accept()
    }

    width: Math.min(900, (parent?.width ?? 900) - 32)
    height: Math.min(680, (parent?.height ?? 680) - 32)
    padding: 24
    topPadding: 0
    footer: null
    initialFocusItem: browser.item?.pathField ?? null
    onAboutToShow: {
        const offeredIn = fileMode === PathChooser.SaveFile && FolderUrls.parentUrl(selectedFile)
        const folders = [offeredIn, currentFolder].filter(url => url).map(FolderUrls.mediaBrowserDisplayPath)
        currentFolder = FolderUrls.pathToFolderUrl(folders.find(path => operatorState.pathKind(path) === "folder")
                                                   ?? operatorState.chooserPlaces()[0].path)
        browser.active = true
    }
    onClosed: browser.active = false

    contentItem: Loader {
        id: browser

        active: false
        Keys.onShortcutOverride: event => event.accepted = event.key !== Qt.Key_Escape // no other window opens over it
        sourceComponent: PathBrowser {
            folderUrl: chooser.currentFolder
            nameFilters: chooser.nameFilters
            choosesFolder: chooser.fileMode === PathChooser.Folder
            choosesSeveral: chooser.fileMode === PathChooser.OpenFiles
            writes: chooser.fileMode === PathChooser.SaveFile
            offeredName: writes && chooser.selectedFile ? FolderUrls.mediaBrowserDisplayPath(chooser.selectedFile).split("/").pop() : ""
            onFolderRequested: url => chooser.currentFolder = url
            onChosen: urls => chooser.answer(urls)
            onCancelled: chooser.reject()
        }
    }
}
