import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// Where the song is, and the slider that moves it.
RowLayout {
    id: seekRow

    required property Item surface ///< The PlaybackFocalSurface this belongs to.

    component TimeText: ThemeText {
        color: operatorState.textSecondaryColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: 10 }
    }

    spacing: 4

    TimeText {
        text: seekRow.surface.displayDurationKnown ? KestFormatters.timeLabel(seekRow.surface.displayPositionMilliseconds) : "--:--"
    }
    OperatorSlider {
        id: playbackSeekControl

        property real scrubPosition: 0
        property bool scrubPending: false
        readonly property string scrubSource: operatorState.currentPath

        Layout.fillWidth: true
        Layout.fillHeight: true
        padding: 0
        from: 0
        to: Math.max(1, seekRow.surface.displayDurationMilliseconds)
        stepSize: 1000 * operatorState.jogSeconds
        enabled: seekRow.surface.playbackReady && (!seekRow.surface.previewMode || seekRow.surface.previewTransportLoaded)
                 && seekRow.surface.displayDurationKnown
        helpText: KestHelpLibrary.tip("playbackSeek")

        onMoved: {
            scrubPosition = value
            scrubPending = pressed
            operatorState.requestPlaybackSeek(value)
        }
        onPressedChanged: {
            if (pressed || !scrubPending)
                return
            scrubPending = false
            operatorState.requestPlaybackSeek(scrubPosition, true)
        }
        // A drag that began on one song never moves the next one.
        onScrubSourceChanged: scrubPending = false

        Connections {
            target: operatorState
            function onCurrentMediaSourceChanged() { playbackSeekControl.scrubPending = false }
        }
        Binding {
            playbackSeekControl.value: seekRow.surface.displayPositionMilliseconds
            when: !playbackSeekControl.pressed
            restoreMode: Binding.RestoreNone
        }
    }
    TimeText {
        text: !seekRow.surface.displayDurationKnown ? "--:--"
            : operatorState.showRemainingTime ? seekRow.surface.displayRemainingLabel
                                              : KestFormatters.timeLabel(seekRow.surface.displayDurationMilliseconds)
    }
}
