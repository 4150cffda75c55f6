import QtMultimedia
import QtQuick

/// The ad card that is on air, over the whole content area or framed within it. A clip has no sound.
Item {
    id: ad

    required property bool fullscreen
    required property bool showsVideo
    required property bool showsImage
    required property bool showsText
    property real unit: 1 ///< by which the window enlarges all this; a picture is read for its size on the screen

    readonly property real margin: fullscreen ? 0 : Math.max(24, layout.audienceContentPadding)

    VideoOutput {
        id: scheduledAdVideoSurface

        anchors { fill: parent; margins: ad.margin }
        visible: ad.showsVideo
    }
    VideoPlayer {
        id: scheduledAdVideoPlayer

        property bool failed: false ///< in this showing; it is not tried again

        function syncAdPlayback() {
            if (String(file) === "" || failed)
                stop()
            else if (!playing)
                play()
        }

        objectName: "scheduledAdVideoPlayer"
        videoOutput: scheduledAdVideoSurface
        file: ad.showsVideo ? operatorState.activeScheduledAudienceAdMediaUrl : ""
        loops: MediaPlayer.Infinite
        onOpened: {
            failed = false
            Qt.callLater(syncAdPlayback)
        }
        onErrorOccurred: (error, errorString) => {
            if (ad.showsVideo && !failed)
                operatorState.reportAudienceAdError(errorString)
            failed = true
        }
    }
    Image {
        objectName: "scheduledAdImage"
        anchors { fill: parent; margins: ad.margin }
        visible: ad.showsImage
        source: ad.showsImage ? operatorState.activeScheduledAudienceAdMediaUrl : ""
        sourceSize: Qt.size(Math.max(1, Math.min(width * ad.unit, 4096)), Math.max(1, Math.min(height * ad.unit, 4096)))
        fillMode: ad.fullscreen ? Image.PreserveAspectCrop : Image.PreserveAspectFit
        autoTransform: true
        asynchronous: true
        cache: false
    }
    Rectangle {
        id: card

        anchors.centerIn: parent
        width: ad.fullscreen ? ad.width : Math.min(ad.width - 96, 1120)
        height: ad.fullscreen ? ad.height : adText.contentHeight + 72
        visible: ad.showsText
        radius: ad.fullscreen ? 0 : 8
        color: ad.fullscreen ? "#B0000000" : "#D0111827"
        border { width: ad.fullscreen ? 0 : 2; color: "#475569" }

        Text {
            id: adText

            objectName: "scheduledAdText"
            anchors.centerIn: parent
            width: card.width - (ad.fullscreen ? 144 : 48)
            height: ad.height - (ad.fullscreen ? 72 : 96 + 72)
            text: ad.showsText ? operatorState.activeScheduledAudienceAdText : ""
            textFormat: Text.PlainText
            color: operatorState.lyricDisplayColor
            font { bold: true; pixelSize: ad.fullscreen ? Math.max(42, Math.min(96, Math.floor(card.width / 16))) : 38 }
            fontSizeMode: Text.Fit
            minimumPixelSize: 10
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
}
