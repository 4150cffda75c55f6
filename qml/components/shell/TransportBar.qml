pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// The song's commands at the top of the window, wherever the rest of it is scrolled.
OperatorSurface {
    id: bar

    readonly property bool running: operatorState.playbackStatus !== "stopped"
    readonly property bool paused: operatorState.playbackStatus === "paused"
    readonly property bool armed: operatorState.primaryPlaybackArmed
    /// When a song has ended, Start names another one than is still loaded.
    readonly property bool namesLoaded: running || operatorState.queuedPreviewTitle === operatorState.currentTitle
                                                   && operatorState.queuedPreviewSinger === operatorState.currentSinger
    readonly property real position: namesLoaded ? operatorState.playbackPositionMilliseconds : 0
    readonly property real duration: namesLoaded ? operatorState.playbackDurationMilliseconds : operatorState.queuedPreviewDurationMilliseconds
    readonly property bool seekable: operatorState.currentPath !== "" && namesLoaded && duration > 0
    /// Large text beside an open drawer would leave the big button no room to name its song.
    readonly property bool cramped: width < 52 * operatorState.applicationFontSize

    /// On a very large screen the singer and the time grow too.
    readonly property real loudness: Math.max(1, Math.min(2, width / 1920))

    height: Math.round(KestThemeLibrary.scaled(layout.topTransportCardHeight) * loudness)
    cornerRadius: 0

    // A click leaves the keyboard where it was: neither Space nor Return may start or skip a song by accident.
    component TransportButton: OperatorButton {
        Layout.fillHeight: true
        focusPolicy: Qt.TabFocus
        commandLabelMode: bar.cramped ? "icon" : operatorState.toolbarCommandLabelMode
        outlined: true
    }
    component JogButton: TransportButton {
        required property int direction

        commandIcon: direction < 0 ? "«" : "»"
        commandText: operatorState.jogSeconds + " s"
        helpText: (direction < 0 ? "Back " : "Forward ") + commandText
        enabled: bar.seekable
        onClicked: operatorState.jogPlayback(direction * operatorState.jogSeconds)
    }

    RowLayout {
        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding; topMargin: 8; bottomMargin: 8 }
        spacing: 10

        TransportButton {
            objectName: "primaryPlaybackButton"
            Layout.fillWidth: true
            Layout.preferredWidth: 600
            Layout.horizontalStretchFactor: 3
            commandText: operatorState.primaryPlaybackButtonTitle
            commandIcon: bar.running ? "■" : "▶"
            commandLabelMode: operatorState.playbackCommandLabelMode
            elideMode: bar.armed ? Text.ElideMiddle : Text.ElideRight // "again" stands last
            prominent: true
            fitText: true
            font { bold: true; pixelSize: Math.round(KestThemeLibrary.titlePixelSize * bar.loudness) }
            customFaceColor: bar.armed ? operatorState.statusColors.warning : bar.running ? operatorState.playbackHotColor
                           : operatorState.queuedPreviewTitle === "" ? operatorState.playbackNoGoColor : operatorState.playbackGoColor
            ToolTip.text: KestHelpLibrary.startStopTip(commandText)
            onClicked: operatorState.activatePrimaryPlaybackControl()
            // Where one click is enough, the second one of a double click would end the song that the first has started.
            onDoubleClicked: if (operatorState.primaryPlaybackArmed) operatorState.activatePrimaryPlaybackControl()
        }
        // What the DJ asks most often while somebody sings, to be read from a step away. Before, it is the song's length.
        ThemeText {
            readonly property bool known: bar.duration > 0

            objectName: "transportTimeLeft"
            Layout.preferredWidth: Math.max(implicitWidth, widestTime.advanceWidth)
            horizontalAlignment: Text.AlignHCenter
            text: !known ? "--:--" : bar.running ? "-" + KestFormatters.timeLabel(bar.duration - bar.position)
                                                 : KestFormatters.timeLabel(bar.duration)
            color: bar.running ? operatorState.textPrimaryColor : operatorState.textSecondaryColor
            font { pixelSize: widestTime.font.pixelSize; bold: true; features: { "tnum": 1 } }
            Accessible.role: Accessible.StaticText
            Accessible.name: (bar.running ? "Time left " : "Length ") + (known ? text : "unknown")

            TextMetrics {
                id: widestTime

                font { family: KestThemeLibrary.bodyFont; pixelSize: Math.round(2 * operatorState.applicationFontSize * bar.loudness); bold: true }
                text: "-0:00"
            }
        }
        TransportButton {
            objectName: "pauseButton"
            Layout.minimumWidth: commandLabelMode === "icon" ? 48 : 6 * font.pixelSize
            commandText: bar.paused ? "Resume" : "Pause"
            commandIcon: bar.paused ? "▶" : "❚❚"
            customFaceColor: bar.paused ? operatorState.statusColors.warning : "transparent"
            enabled: bar.running
            onClicked: operatorState.playPause()
        }
        JogButton { Layout.leftMargin: 10; direction: -1 }
        SeekSlider {
            objectName: "transportPosition"
            Layout.fillWidth: true
            Layout.preferredWidth: 200
            Layout.minimumWidth: 100
            Layout.horizontalStretchFactor: 1
            positionMilliseconds: bar.position
            durationMilliseconds: bar.duration
            enabled: bar.seekable
            focusPolicy: Qt.TabFocus
        }
        JogButton { direction: 1 }
        ThemeText {
            visible: !operatorState.showRemainingTime && bar.width > 62 * operatorState.applicationFontSize
            color: operatorState.textSecondaryColor
            font { pixelSize: KestThemeLibrary.captionPixelSize; features: { "tnum": 1 } }
            text: bar.duration <= 0 ? "--:--" : KestFormatters.timeLabel(bar.position) + " / " + KestFormatters.timeLabel(bar.duration)
        }
        TransportButton {
            objectName: "nextButton"
            commandText: operatorState.nextArmed ? "Again" : "Next"
            commandIcon: "▶❙"
            customFaceColor: operatorState.nextArmed ? operatorState.statusColors.warning : "transparent"
            Layout.minimumWidth: commandLabelMode === "icon" ? 48 : 5 * font.pixelSize
            helpText: !bar.running ? "Load the next singer's song"
                    : KestHelpLibrary.startStopTip(bar.paused ? "End this song and load the next singer's"
                                                              : "End this song and start the next singer's")
            // Start and Stop take a double click, so the hand gives one here too; the second would pass over one more singer.
            onClicked: {
                if (!sameGesture.running || operatorState.nextArmed)
                    operatorState.activateNextControl()
                if (!operatorState.nextArmed)
                    sameGesture.restart()
            }

            Timer { id: sameGesture; interval: Application.styleHints.mouseDoubleClickInterval }
        }
    }
}
