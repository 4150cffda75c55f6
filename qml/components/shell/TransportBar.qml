import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// The song's commands at the top of the window, wherever the rest of it is scrolled.
OperatorSurface {
    id: bar

    required property var player

    readonly property bool running: operatorState.playbackStatus !== "stopped"
    readonly property real position: operatorState.playbackPositionMilliseconds
    readonly property real duration: operatorState.playbackDurationMilliseconds

    height: layout.topTransportCardHeight
    cornerRadius: 0

    // A click leaves the keyboard where it was: neither Space nor Return may start or skip a song by accident.
    component TransportButton: OperatorButton {
        Layout.fillHeight: true
        focusPolicy: Qt.TabFocus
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
        OperatorSlider {
            id: slider

            Layout.fillWidth: true
            from: 0
            to: Math.max(1, bar.duration)
            enabled: operatorState.currentPath !== "" && bar.duration > 0
            Accessible.name: "Song position"
            onMoved: operatorState.requestPlaybackSeek(value)
            onPressedChanged: {
                if (!pressed)
                    operatorState.requestPlaybackSeek(value, true)
            }

            Binding { slider.value: bar.position; when: !slider.pressed }
        }
        ThemeText {
            Layout.preferredWidth: 130
            horizontalAlignment: Text.AlignRight
            color: operatorState.textPrimaryColor
            font { pixelSize: operatorState.applicationFontSize; features: { "tnum": 1 } }
            text: bar.duration <= 0 ? "--:--"
                : operatorState.showRemainingTime ? "-" + KestFormatters.timeLabel(bar.duration - bar.position)
                                                  : KestFormatters.timeLabel(bar.position) + " / " + KestFormatters.timeLabel(bar.duration)
        }
    }
}
