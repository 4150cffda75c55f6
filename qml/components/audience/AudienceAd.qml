import QtMultimedia
import QtQuick

/// The ad card that is on air, over the whole content area or framed within it. A clip has no sound.
Item {
    id: ad

    required property bool fullscreen
    required property bool showsVideo
    required property bool showsImage
    required property bool showsText
    property real unit: 1 ///< which the audience's other texts are scaled by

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
        sourceSize: Qt.size(Math.max(1, Math.min(width, 4096)), Math.max(1, Math.min(height, 4096)))
        fillMode: ad.fullscreen ? Image.PreserveAspectCrop : Image.PreserveAspectFit
        autoTransform: true
        asynchronous: true
        cache: false
    }
    Rectangle {
        id: card

        anchors.centerIn: parent
        width: ad.fullscreen ? ad.width : Math.min(ad.width - 96, 1120 * ad.unit)
        height: ad.fullscreen ? ad.height : adText.contentHeight + 72 * ad.unit
        visible: ad.showsText
        radius: ad.fullscreen ? 0 : 8
        color: ad.fullscreen ? "#B0000000" : "#D0111827"
        border { width: ad.fullscreen ? 0 : 2; color: "#475569" }

        Text {
            id: adText

            objectName: "scheduledAdText"
            anchors.centerIn: parent
            width: card.width - (ad.fullscreen ? 144 : 48 * ad.unit)
            height: ad.height - (ad.fullscreen ? 72 : 96 + 72 * ad.unit)
            text: ad.showsText ? operatorState.activeScheduledAudienceAdText : ""
            textFormat: Text.PlainText
            color: operatorState.lyricDisplayColor
            font {
                bold: true
                pixelSize: ad.fullscreen ? Math.max(42, Math.min(Math.max(96, 64 * ad.unit), Math.floor(card.width / 16))) : Math.round(38 * ad.unit)
            }
            fontSizeMode: Text.Fit
            minimumPixelSize: 10
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
}
