pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Dialogs

/// The choosers that add to the playlist. They open over the window that holds this item.
Item {
    readonly property bool open: fillerTrackDialog.visible || fillerFolderDialog.visible

    function chooseTracks() {
        fillerTrackDialog.currentFolder = operatorState.fillerPickerFolder
        fillerTrackDialog.open()
    }
    function chooseFolder() {
        fillerFolderDialog.currentFolder = operatorState.fillerPickerFolder
        fillerFolderDialog.open()
    }

    FileDialog {
        id: fillerTrackDialog

        title: "Add Music Tracks"
        fileMode: FileDialog.OpenFiles
        nameFilters: ["Audio files (*.mp3 *.m4a *.wav *.flac *.ogg *.opus *.aac *.wma)", "All files (*)"]
        onAccepted: Array.from(selectedFiles).forEach(file => operatorState.addFillerTrack(file.toString()))
    }
    FolderDialog {
        id: fillerFolderDialog

        title: "Add Music Folder"
        onAccepted: operatorState.addFillerFolder(selectedFolder.toString())
    }
}
