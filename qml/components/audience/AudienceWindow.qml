import QtQuick
import "../theme/KestFormatters.js" as KestFormatters

/// What the room sees on the second screen. The operator state decides whether it shows, where, and how large.
Window {
    id: audienceWindow

    property var playbackPlayer ///< The karaoke player, whose video song is followed here without its sound.
    readonly property bool pointedAt: pointer.hovered
    /// On a screen with more than 1080 lines everything grows alike, and looks the same.
    readonly property real unit: Math.max(1, Math.min(width / 1920, height / 1080))

    // The song
    readonly property bool performanceActive: operatorState.audiencePerformanceActive
    readonly property bool currentPathLooksVideo: KestFormatters.mediaPathLooksVideo(operatorState.currentPath)
    readonly property bool mp4VideoActive: visible && performanceActive && operatorState.currentPath !== ""
                                           && operatorState.currentCdgPath === "" && Boolean(playbackPlayer)
                                           && (currentPathLooksVideo || playbackPlayer.videoTracks.length > 0)

    // The ad card of the moment. Nothing covers a performance.
    readonly property bool scheduledAdActive: operatorState.activeScheduledAudienceAd && !performanceActive
    readonly property bool scheduledAdFullscreen: scheduledAdActive && operatorState.activeScheduledAudienceAdPlacement === "fullscreen"
    readonly property bool scheduledAdOverlay: scheduledAdActive && operatorState.activeScheduledAudienceAdPlacement === "overlay"
    readonly property bool scheduledAdMarquee: scheduledAdActive && operatorState.activeScheduledAudienceAdPlacement === "marquee"
    readonly property bool scheduledAdVideo: scheduledAdShows("video")
    readonly property bool scheduledAdImage: scheduledAdShows("image")
    readonly property bool scheduledAdText: (scheduledAdFullscreen || scheduledAdOverlay)
                                            && operatorState.activeScheduledAudienceAdText !== ""
    readonly property string effectiveMarqueeText: scheduledAdMarquee && operatorState.activeScheduledAudienceAdText
                                                   || operatorState.audienceMarqueeText

    // The corner of the screen that the window was last put on, and its size there as a window.
    property point placed
    property size windowedSize: Qt.size(layout.audienceWindowedFallbackWidth, layout.audienceWindowedFallbackHeight)

    function scheduledAdShows(mediaType) {
        return (scheduledAdFullscreen || scheduledAdOverlay) && operatorState.activeScheduledAudienceAdMediaType === mediaType
               && operatorState.activeScheduledAudienceAdMediaPath !== ""
    }
    /// Puts the window where the operator wants it. That comes before showing it: the wrong screen must not flash up.
    function applyWindowState() {
        const corner = Qt.point(operatorState.audienceScreenX, operatorState.audienceScreenY)
        const fullscreen = operatorState.audienceFullscreen
        const wasFullscreen = visibility === Window.FullScreen
        if (visibility === Window.Windowed)
            windowedSize = Qt.size(width, height)
        if (!operatorState.audienceVisible) {
            hide()
            return
        }
        if (visible && fullscreen === wasFullscreen && corner === placed)
            return // where the operator may have dragged it
        placed = corner
        if (wasFullscreen)
            showNormal()
        // Wayland takes no position, but full screen goes to this screen.
        screen = Application.screens[operatorState.audienceScreenIndex] ?? Application.screens[0]
        x = corner.x + (fullscreen ? 0 : 40)
        y = corner.y + (fullscreen ? 0 : 40)
        width = windowedSize.width
        height = windowedSize.height
        if (fullscreen)
            showFullScreen()
        else
            showNormal()
    }

    title: "Kest Audience"
    width: layout.audienceWindowedFallbackWidth
    height: layout.audienceWindowedFallbackHeight
    minimumWidth: layout.audienceWindowMinWidth
    minimumHeight: layout.audienceWindowMinHeight
    color: operatorState.audienceBackgroundColor
    transientParent: null // else it would always lie above the operator's window

    onClosing: close => {
        close.accepted = false
        operatorState.hideAudience()
    }
    onVisibleChanged: {
        if (visible)
            Qt.callLater(() => audienceRoot.forceActiveFocus())
    }
    Component.onCompleted: applyWindowState()

    Connections {
        target: operatorState
        function onChanged() { audienceWindow.applyWindowState() }
    }

    Rectangle {
        id: audienceRoot

        anchors.fill: parent
        color: operatorState.audienceBackgroundColor
        focus: true

        Keys.priority: Keys.BeforeItem
        Keys.onPressed: event => {
            const command = Qt.ControlModifier | (Qt.platform.os === "osx" ? Qt.MetaModifier : 0)
            if (!(event.modifiers & Qt.ShiftModifier) || !(event.modifiers & command))
                return
            event.accepted = event.key === Qt.Key_A || event.key === Qt.Key_F
            if (event.key === Qt.Key_A)
                operatorState.hideAudience()
            else if (event.key === Qt.Key_F)
                operatorState.toggleAudienceFullscreen()
        }

        HoverHandler { id: pointer }
        Image {
            anchors.fill: parent
            visible: operatorState.audienceBackgroundImagePath !== ""
            source: operatorState.audienceBackgroundImageUrl
            sourceSize: Qt.size(Math.max(1, Math.min(width, 4096)), Math.max(1, Math.min(height, 4096)))
            fillMode: Image.PreserveAspectCrop
            asynchronous: true
            retainWhileLoading: true
            opacity: 0.82
        }
        Rectangle {
            anchors.fill: parent
            color: "#29000000"
        }
        MouseArea {
            property point dragAnchor

            anchors.fill: parent
            z: 1
            hoverEnabled: true
            cursorShape: audienceWindow.visibility === Window.FullScreen ? Qt.ArrowCursor : Qt.SizeAllCursor
            onPressed: mouse => dragAnchor = Qt.point(mouse.x, mouse.y)
            onPositionChanged: mouse => {
                if (!pressed || audienceWindow.visibility === Window.FullScreen)
                    return
                audienceWindow.x += mouse.x - dragAnchor.x
                audienceWindow.y += mouse.y - dragAnchor.y
            }
            onDoubleClicked: operatorState.toggleAudienceFullscreen()
        }
        Item {
            width: parent.width / scale
            height: parent.height / scale
            scale: audienceWindow.unit
            transformOrigin: Item.TopLeft
            z: 2

            Item {
                id: contentArea

                anchors {
                    fill: parent
                    topMargin: operatorState.audienceMarqueeAtTop ? marqueeStrip.height : 0
                    bottomMargin: operatorState.audienceMarqueeAtTop ? 0 : marqueeStrip.height
                }
                z: 2

                AudiencePicture {
                    anchors.fill: parent
                    audience: audienceWindow
                }
                AudienceMessages {
                    anchors.fill: parent
                    z: 10
                    shown: !audienceWindow.performanceActive && !audienceWindow.scheduledAdActive
                }
                AudienceAd {
                    anchors.fill: parent
                    z: 40
                    fullscreen: audienceWindow.scheduledAdFullscreen
                    showsVideo: audienceWindow.scheduledAdVideo && audienceWindow.visible
                    showsImage: audienceWindow.scheduledAdImage && audienceWindow.visible
                    showsText: audienceWindow.scheduledAdText
                    unit: audienceWindow.unit
                }
            }
            MarqueeStrip {
                id: marqueeStrip

                width: parent.width
                y: operatorState.audienceMarqueeAtTop ? 0 : parent.height - height
                z: 4
                currentMarqueeText: audienceWindow.effectiveMarqueeText
                marqueeRunning: operatorState.audienceMarqueeEnabled || audienceWindow.scheduledAdMarquee
                windowShown: audienceWindow.visible
            }
            Rectangle {
                id: playbackProgress

                objectName: "audienceProgress"
                width: parent.width
                height: operatorState.playbackDurationMilliseconds > 0 ? operatorState.audienceProgressBarThickness : 0
                y: operatorState.audienceProgressBarPosition === "bottom" ? parent.height - height : 0
                z: 5
                visible: audienceWindow.performanceActive && height > 0 && operatorState.currentTitle !== ""
                color: "#47000000"

                Rectangle {
                    width: parent.width * Math.max(0, Math.min(operatorState.audiencePlaybackProgress, 1))
                    height: parent.height
                    color: operatorState.audienceProgressBarColor
                    opacity: 0.92
                }
            }
        }
    }
}
