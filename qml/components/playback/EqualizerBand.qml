pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "EqualizerCurves.js" as Curves

/// One band of the equalizer: its gain, its live level, its frequency.
ColumnLayout {
    id: band

    required property int index
    required property KaraokeEqualizer equalizer
    required property color textColor
    required property color centerLineColor
    property bool compared: false ///< Marks the stored curve too.

    readonly property real gain: Number(equalizer.eqGains[index]) || 0

    component Caption: ThemeText {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.preferredHeight: KestThemeLibrary.scaled(12)
        Layout.maximumHeight: Layout.preferredHeight
        color: band.textColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(9) }
        leftPadding: 1
        rightPadding: 1
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: 9
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }

    spacing: 3

    Caption { text: Curves.signedGain(band.gain) }
    EqualizerPlot {
        id: plot

        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.minimumHeight: 54
        hue: Curves.hue(band.index, band.equalizer.eqBandCount)
        gain: band.gain
        level: Number(band.equalizer.eqMeterLevels[band.index]) || 0
        centerLineColor: band.centerLineColor
        handleColor: band.textColor

        Rectangle {
            x: 2
            y: Curves.markY(Number(band.equalizer.eqCompareGains[band.index]) || 0, plot.height, height)
            width: Math.max(1, plot.width - 4)
            height: 2
            radius: 1
            visible: band.compared && band.equalizer.compareStored
            color: KestThemeLibrary.themeTextColor("#ffd84d")
            opacity: 0.95
        }
    }
    Caption { text: Curves.frequencyLabel(band.equalizer.eqBandFrequencies[band.index]) }
}
