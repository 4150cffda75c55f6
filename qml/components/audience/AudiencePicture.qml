import QtQuick
import QtMultimedia

/// The song as the room sees it: its video, its lyrics, or who sings what while there is no picture.
Item {
    id: picture

    required property Window audience ///< The AudienceWindow this belongs to.

    readonly property bool captionShown: audience.performanceActive && operatorState.currentTitle !== ""
                                         && !videoSurface.visible && !lyrics.visible

    VideoOutput {
        id: videoSurface

        objectName: "audienceVideoSurface"
        anchors { fill: parent; margins: layout.audienceContentPadding }
        visible: picture.audience.mp4VideoActive && !audienceMp4VideoPlayer.broken
        fillMode: VideoOutput.PreserveAspectFit
        Component.onCompleted: {
            if ("endOfStreamPolicy" in this) // newer than the oldest Qt that this program runs with
                this["endOfStreamPolicy"] = VideoOutput["KeepLastFrame"]
        }
    }
    VideoFollower {
        id: audienceMp4VideoPlayer

        videoOutput: videoSurface
        shown: videoSurface.visible
    }
    Image {
        id: lyrics

        objectName: "audienceLyrics"
        anchors { fill: parent; margins: layout.audienceContentPadding }
        visible: picture.audience.performanceActive && operatorState.currentCdgPath !== "" && operatorState.cdgFrameDataUrl !== ""
        source: operatorState.cdgFrameDataUrl
        fillMode: Image.PreserveAspectFit
        cache: false
        smooth: false
        scale: operatorState.lyricDisplayScale
    }
    Column {
        id: caption

        objectName: "audienceCaption"
        anchors.centerIn: parent
        width: Math.max(1, Math.min(parent.width - 128, 1100))
        scale: Math.min(1, (parent.height - 24) / Math.max(1, height)) // the longest names stay whole
        visible: picture.captionShown
        spacing: 18

        Column {
            width: parent.width
            spacing: 10

            AudienceText {
                width: parent.width
                text: operatorState.audienceNowPlayingLine
                color: operatorState.lyricDisplayColor
                font.pixelSize: 54
                wrapMode: Text.Wrap
            }
            AudienceText {
                width: parent.width
                text: operatorState.currentArtist || "Karaoke"
                color: operatorState.lyricDisplayColor
                opacity: 0.78
                font.pixelSize: 30
                elide: Text.ElideRight
            }
        }
        Rectangle {
            width: parent.width
            height: layout.audienceUpNextHeight
            radius: 8
            color: "#CC111827"
            border.color: "#334155"

            AudienceText {
                anchors { fill: parent; leftMargin: layout.audienceUpNextHorizontalPadding; rightMargin: layout.audienceUpNextHorizontalPadding }
                text: operatorState.audienceUpNextLine
                color: "#e5e7eb"
                font.pixelSize: 24
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
            }
        }
    }
}
