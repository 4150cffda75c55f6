import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// The karaoke song: its picture and controls, its equalizer, or the singers' requests. While a song runs it shows that
/// song; while playback is stopped it shows what the selected singer will sing.
Rectangle {
    id: root

    property bool equalizerVisible: operatorState.equalizerVisible
    property bool remoteRequestsVisible: operatorState.remoteRequestsVisible
    property bool expanded: false ///< Larger, with the tools of the equalizer: for a window of its own.
    property var playbackPlayer

    // The song
    readonly property bool previewMode: operatorState.playbackStatus === "stopped"
    readonly property string displayTitle: previewMode ? operatorState.selectedSingerPreviewTitle : operatorState.currentTitle
    readonly property string displaySinger: previewMode ? operatorState.selectedSingerPreviewSinger : operatorState.currentSinger
    readonly property string displayCdgPath: previewMode ? operatorState.selectedSingerPreviewCdgPath : operatorState.currentCdgPath
    readonly property string displayCdgFrameDataUrl: previewMode ? operatorState.queuedPreviewCdgFrameDataUrl
                                                                 : operatorState.cdgFrameDataUrl

    // Where it stands
    readonly property bool previewTransportLoaded: previewMode && operatorState.currentPath !== ""
                                                   && operatorState.currentTitle === displayTitle
                                                   && operatorState.currentSinger === displaySinger
    readonly property real displayPositionMilliseconds: !previewMode || previewTransportLoaded
                                                        ? operatorState.playbackPositionMilliseconds : 0
    readonly property real displayDurationMilliseconds: previewMode ? operatorState.selectedSingerPreviewDurationMilliseconds
                                                                    : operatorState.playbackDurationMilliseconds
    readonly property bool displayDurationKnown: displayDurationMilliseconds > 0
    readonly property real displayRemainingMilliseconds: displayDurationKnown
                                                         ? Math.max(0, displayDurationMilliseconds - displayPositionMilliseconds) : 0
    readonly property string displayRemainingLabel: displayDurationKnown
                                                    ? "-" + KestFormatters.timeLabel(displayRemainingMilliseconds) : "--:--"

    // What the operator can do with it
    readonly property bool playbackHot: operatorState.playbackStatus === "playing" || operatorState.playbackStatus === "paused"
    readonly property bool playbackReady: previewMode ? operatorState.selectedSingerReadyForPlayback : operatorState.currentPath !== ""
    readonly property bool selectedSingerWaitingForTurn: previewMode && operatorState.selectedSingerHasQueuedSong && !playbackReady
    readonly property bool noSongQueued: previewMode && !operatorState.selectedSingerHasQueuedSong
    readonly property color playbackSignalColor: playbackHot ? operatorState.playbackHotColor
                                               : playbackReady ? operatorState.playbackGoColor : operatorState.sunkenSurfaceColor
    readonly property color playbackSignalTextColor: playbackReady ? "transparent" : operatorState.textSecondaryColor

    // A song whose picture is a video
    readonly property bool currentPathLooksVideo: KestFormatters.mediaPathLooksVideo(operatorState.currentPath)
    readonly property bool mp4VideoActive: operatorState.currentPath !== "" && operatorState.currentCdgPath === "" && !previewMode
                                           && Boolean(playbackPlayer)
                                           && (currentPathLooksVideo || playbackPlayer.videoTracks.length > 0)
    readonly property bool audienceOwnsMp4Video: operatorState.audienceVisible && mp4VideoActive

    readonly property color utilityPanelBackground: operatorState.canvasColor
    readonly property int previewSongFontSize: expanded ? 24 : 18
    readonly property int previewSingerFontSize: 3 * previewSongFontSize
    readonly property alias menuOpen: eqLayer.menuOpen
    readonly property bool lit: playbackHot || Boolean(operatorState.recording?.armed)

    radius: layout.operatorMediaFrameCornerRadius
    color: equalizerVisible || remoteRequestsVisible ? utilityPanelBackground : operatorState.surfaceColor
    clip: true

    ThemeMaterial {
        anchors.fill: parent
        materialLayer: root.lit ? "active" : "raised"
        motionResponse: root.lit ? "live" : "responsive"
        liveTint: operatorState.playbackHotColor
        cornerRadius: root.radius
        rail: 8
        drawTrim: false
    }
    ColumnLayout {
        id: lyricsLayer

        anchors { fill: parent; leftMargin: 6; topMargin: 6; rightMargin: 48 }
        visible: !root.equalizerVisible && !root.remoteRequestsVisible
        spacing: 2

        RowLayout {
            spacing: 10

            PlaybackControlPane {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1 // as wide as the picture
                Layout.minimumWidth: 190
                surface: root
            }
            KaraokePicture {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                Layout.minimumWidth: Math.min(190, lyricsLayer.width - 200) // the commands come first
                surface: root
            }
        }
        PlaybackSeekRow {
            Layout.fillWidth: true
            Layout.preferredHeight: 34
            Layout.maximumHeight: 34
            surface: root
        }
    }
    EqualizerLayer {
        id: eqLayer

        anchors { fill: parent; margins: layout.equalizerHeatmapPadding; rightMargin: layout.equalizerHeatmapPadding + 44 }
        visible: root.equalizerVisible
        background: root.utilityPanelBackground
        expanded: root.expanded
        compactHeight: root.height < layout.equalizerCompactHeightThreshold
    }
    RemoteRequestLayer {
        anchors { fill: parent; margins: 8 }
        visible: root.remoteRequestsVisible
    }
    VolumeMeter {
        objectName: "singerVolumeMeter"
        anchors { top: parent.top; right: parent.right; bottom: parent.bottom; margins: 6 }
        width: 36
        visible: !root.remoteRequestsVisible
        accessibleLabel: "Karaoke volume"
        volume: operatorState.musicVolume
        signalPeak: operatorState.mainAudioPipeline.peakAmplitude
        active: operatorState.playbackStatus === "playing"
        onVolumeMoved: value => operatorState.musicVolume = value
    }
}
