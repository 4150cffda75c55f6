import QtQuick
import QtMultimedia

/// What the audience sees of the song, or who sings what while there is no picture. A click turns to the next view.
Rectangle {
    id: lyricFrame

    required property Item surface ///< The PlaybackFocalSurface this belongs to.

    readonly property bool captionShown: !surface.noSongQueued
        && (!surface.playbackPlayer || surface.previewMode || operatorState.currentPath === ""
            || surface.audienceOwnsMp4Video || mp4VideoPlayer.broken
            || surface.displayCdgPath !== "" && surface.displayCdgFrameDataUrl === "")
    readonly property bool performing: operatorState.audiencePerformanceActive && !surface.previewMode

    color: performing ? operatorState.operatorLyricsBackgroundColor : operatorState.raisedColor
    radius: 7
    clip: true

    VideoOutput {
        id: videoSurface

        anchors { fill: parent; margins: 4 }
        visible: lyricFrame.surface.mp4VideoActive && !lyricFrame.surface.audienceOwnsMp4Video && !mp4VideoPlayer.broken
        fillMode: VideoOutput.PreserveAspectFit
    }
    VideoFollower {
        id: mp4VideoPlayer

        objectName: "mp4VideoPlayer"
        videoOutput: videoSurface
        shown: videoSurface.visible
    }
    Image {
        anchors { fill: parent; margins: 4 }
        visible: !lyricFrame.surface.previewMode && lyricFrame.surface.displayCdgPath !== "" && source != ""
        source: lyricFrame.surface.displayCdgFrameDataUrl
        fillMode: Image.PreserveAspectFit
        cache: false
        smooth: false
    }
    Column {
        id: caption

        anchors.centerIn: parent
        width: Math.max(1, Math.min(lyricFrame.width - 24, 440))
        visible: lyricFrame.captionShown
        opacity: lyricFrame.surface.selectedSingerWaitingForTurn ? 0.78 : 1
        spacing: 8

        ThemeText {
            width: parent.width
            text: lyricFrame.surface.displaySinger
                  || (lyricFrame.surface.audienceOwnsMp4Video ? "Video playing on audience display" : "No CDG lyrics loaded")
            color: lyricFrame.performing ? operatorState.operatorLyricsTextColor : operatorState.textSecondaryColor
            font { pixelSize: nameMetrics.fittingSize(text, width); bold: true }
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.WordWrap
            maximumLineCount: 3
            elide: Text.ElideRight
        }
        ThemeText {
            width: parent.width
            text: lyricFrame.surface.displayTitle || "No song ready"
            color: lyricFrame.performing ? operatorState.operatorLyricsTextColor : operatorState.textPrimaryColor
            font { pixelSize: lyricFrame.surface.previewSongFontSize; bold: true }
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.WordWrap
            maximumLineCount: 3
            elide: Text.ElideRight
        }
    }
    FontMetrics {
        id: nameMetrics

        // The name is as large as its longest word allows, and leaves room for the title.
        function fittingSize(name, width) {
            const largest = lyricFrame.surface.previewSingerFontSize
            const longest = Math.max(1, ...name.split(/\s+/).map(word => advanceWidth(word)))
            return Math.max(lyricFrame.surface.previewSongFontSize,
                            Math.floor(Math.min(largest, largest * width / longest, 0.2 * lyricFrame.height)))
        }

        font { family: KestThemeLibrary.titleFont; pixelSize: lyricFrame.surface.previewSingerFontSize; bold: true }
    }
    Rectangle {
        anchors.centerIn: parent
        width: noSongQueuedMessage.implicitWidth + 44
        height: noSongQueuedMessage.implicitHeight + 26
        visible: lyricFrame.surface.noSongQueued
        radius: 10
        color: operatorState.surfaceColor
        Accessible.role: Accessible.StaticText
        Accessible.name: noSongQueuedMessage.text

        ThemeText {
            id: noSongQueuedMessage

            anchors.centerIn: parent
            text: "No song queued."
            color: operatorState.textSecondaryColor
            font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
        }
    }
    MouseArea {
        anchors.fill: parent
        onClicked: operatorState.toggleKaraokePanelMode()
    }
}
