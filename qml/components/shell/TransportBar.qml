pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// The song's commands at the top of the window, wherever the rest of it is scrolled.
OperatorSurface {
    id: bar

    readonly property bool running: operatorState.playbackStatus !== "stopped"
    readonly property real position: operatorState.playbackPositionMilliseconds
    readonly property real duration: operatorState.playbackDurationMilliseconds
    readonly property bool seekable: operatorState.currentPath !== "" && duration > 0

    height: layout.topTransportCardHeight
    cornerRadius: 0

    // A click leaves the keyboard where it was: neither Space nor Return may start or skip a song by accident.
    component TransportButton: OperatorButton {
        Layout.fillHeight: true
        focusPolicy: Qt.TabFocus
    }
    component JogButton: TransportButton {
        required property int direction

        enabled: bar.seekable
        helpText: text + " " + operatorState.jogSeconds + " s"
        onClicked: operatorState.jogPlayback(direction * operatorState.jogSeconds)
    }

    RowLayout {
        anchors { fill: parent; leftMargin: layout.columnPadding; rightMargin: layout.columnPadding; topMargin: 8; bottomMargin: 8 }
        spacing: 10

        TransportButton {
            objectName: "primaryPlaybackButton"
            Layout.preferredWidth: 300
            commandText: operatorState.primaryPlaybackButtonTitle
            commandIcon: bar.running ? "[]" : ">"
            commandLabelMode: operatorState.playbackCommandLabelMode
            prominent: true
            customFaceColor: bar.running ? operatorState.playbackHotColor : operatorState.playbackGoColor
            ToolTip.text: KestHelpLibrary.startStopTip(commandText)
            onClicked: operatorState.activatePrimaryPlaybackControl()
        }
        TransportButton {
            Layout.preferredWidth: 110
            text: operatorState.playbackStatus === "paused" ? "Resume" : "Pause"
            enabled: bar.running
            onClicked: operatorState.playPause()
        }
        TransportButton {
            Layout.preferredWidth: 90
            text: "Next"
            helpText: "Load the next singer's song"
            onClicked: operatorState.nextPerformance()
        }
        JogButton { text: "Back"; direction: -1 }
        SeekSlider {
            objectName: "transportPosition"
            Layout.fillWidth: true
            positionMilliseconds: bar.position
            durationMilliseconds: bar.duration
            enabled: bar.seekable
            focusPolicy: Qt.TabFocus
        }
        JogButton { text: "Forward"; direction: 1 }
        ThemeText {
            Layout.preferredWidth: Math.max(6.5 * font.pixelSize, implicitWidth)
            horizontalAlignment: Text.AlignRight
            color: operatorState.textPrimaryColor
            font { pixelSize: operatorState.applicationFontSize; features: { "tnum": 1 } }
            text: bar.duration <= 0 ? "--:--"
                : KestFormatters.timeLabel(bar.position) + " / "
                  + (operatorState.showRemainingTime ? "-" + KestFormatters.timeLabel(bar.duration - bar.position)
                                                     : KestFormatters.timeLabel(bar.duration))
        }
    }
}
