pragma ComponentBehavior: Bound
import QtQuick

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

    PathChooser {
        id: fillerTrackDialog

        title: "Add Music Tracks"
        fileMode: PathChooser.OpenFiles
        nameFilters: ["Audio files (*.mp3 *.m4a *.wav *.flac *.ogg *.opus *.aac *.wma)", "All files (*)"]
        onAccepted: Array.from(selectedFiles).forEach(file => operatorState.addFillerTrack(file.toString()))
    }
    PathChooser {
        id: fillerFolderDialog

        title: "Add Music Folder"
        fileMode: PathChooser.Folder
        onAccepted: operatorState.addFillerFolder(selectedFolder.toString())
    }
}
