import QtQuick
import QtMultimedia

/// Shows a video from a drive that may stop answering: the player alone would hold the window until the drive is back.
MediaPlayer {
    id: player

    property url file
    property var drive: null ///< What reads the file.

    signal opened() ///< another file, or none

    function open() {
        if (drive)
            drive.retire()
        drive = String(file) === "" ? null : operatorState.openVideo(file)
        if (drive)
            setSourceDevice(drive, file)
        else
            setSource(file)
        opened()
    }

    onFileChanged: open()
    Component.onCompleted: {
        if (!drive && String(file) !== "")
            open()
    }
    Component.onDestruction: {
        if (drive)
            drive.retire()
    }
}
