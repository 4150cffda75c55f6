import QtQuick
import QtMultimedia

/// Plays the clip that the soundboard has loaded, beside the song and past its effects.
MediaPlayer {
    id: player

    readonly property var board: operatorState.soundboard
    readonly property string outputId: operatorState.audioOutputDeviceId
    property string loadedUrl: ""

    function follow() {
        const url = uiSmokeMode ? "" : String(board.mediaUrl)
        if (url === loadedUrl)
            return
        loadedUrl = url !== "" && board.mediaDevice && board.routeToOutput(audioOutput, outputId) ? url : ""
        if (loadedUrl === "") {
            stop()
            setSource("") // the property `source` knows nothing of devices
            return
        }
        setSourceDevice(board.mediaDevice, url)
        play()
    }

    objectName: "soundboardMediaPlayer"
    audioOutput: AudioOutput { volume: operatorState.appVolume }

    onOutputIdChanged: {
        if (loadedUrl !== "")
            board.routeToOutput(audioOutput, outputId)
    }
    onMediaStatusChanged: {
        if (mediaStatus === MediaPlayer.EndOfMedia)
            board.finishClip()
    }
    onErrorOccurred: (error, errorString) =>
        board.reportError(errorString === "" || board.activeClip === "" ? errorString : board.activeClip + ": " + errorString)

    readonly property Connections boardConnections: Connections {
        target: player.board
        function onChanged() { player.follow() }
    }
}
