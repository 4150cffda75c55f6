import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// Where the song is, and the slider that moves it.
RowLayout {
    id: seekRow

    required property Item surface ///< The PlaybackFocalSurface this belongs to.

    component TimeText: ThemeText {
        color: operatorState.textSecondaryColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(10) }
    }

    spacing: 4

    TimeText {
        text: seekRow.surface.displayDurationKnown ? KestFormatters.timeLabel(seekRow.surface.displayPositionMilliseconds) : "--:--"
    }
    SeekSlider {
        id: playbackSeekControl

        Layout.fillWidth: true
        Layout.fillHeight: true
        padding: 0
        positionMilliseconds: seekRow.surface.displayPositionMilliseconds
        durationMilliseconds: seekRow.surface.displayDurationMilliseconds
        enabled: seekRow.surface.playbackReady && (!seekRow.surface.previewMode || seekRow.surface.previewTransportLoaded)
                 && seekRow.surface.displayDurationKnown
    }
    TimeText {
        text: !seekRow.surface.displayDurationKnown ? "--:--"
            : operatorState.showRemainingTime ? seekRow.surface.displayRemainingLabel
                                              : KestFormatters.timeLabel(seekRow.surface.displayDurationMilliseconds)
    }
}
