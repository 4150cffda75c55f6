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
    readonly property real level: Math.max(0, Math.min(1, Number(equalizer.eqMeterLevels[index]) || 0))
    readonly property real hue: Curves.hue(index, equalizer.eqBandCount)

    component Caption: ThemeText {
        Layout.fillWidth: true
        Layout.preferredHeight: 12
        Layout.maximumHeight: 12
        color: band.textColor
        font { family: KestThemeLibrary.monospaceFont; pixelSize: 9 }
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }

    spacing: 3

    Caption { text: Curves.signedGain(band.gain) }
    Rectangle {
        id: plot

        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.minimumHeight: 54
        radius: 4
        clip: true
        color: Qt.tint(operatorState.sunkenSurfaceColor, Qt.hsla(band.hue, 0.78, 0.48, 0.21))

        Rectangle {
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: Math.max(1, plot.height * band.level)
            color: band.level > 0.82 ? "#ff5f4a" : band.level > 0.62 ? "#ffd84d" : Qt.hsla(band.hue, 0.96, 0.6 + 0.1 * band.level, 1)
            opacity: 0.78
        }
        Rectangle {
            y: plot.height / 2 - 1
            width: plot.width
            height: 2
            color: band.centerLineColor
        }
        Rectangle {
            x: 1
            y: Curves.markY(band.gain, plot.height, height)
            width: Math.max(1, plot.width - 2)
            height: 3
            radius: 1
            color: band.textColor
        }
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
