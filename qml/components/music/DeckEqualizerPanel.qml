pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../playback/EqualizerCurves.js" as Curves

/// A deck's equalizer over its live bands. A press or a drag draws the curve, a double click flattens one band.
Rectangle {
    id: deckEq

    required property MusicDeck deck

    readonly property var bandFrequencies: operatorState.equalizerBandFrequencies
    readonly property int bandCount: bandFrequencies.length
    readonly property var gains: deck.deckA ? operatorState.fillerDeckAEqualizerGains : operatorState.fillerDeckBEqualizerGains
    readonly property var levels: !visible ? [] : deck.deckA ? operatorState.fillerDeckAEqualizerMeterLevels
                                                             : operatorState.fillerDeckBEqualizerMeterLevels

    objectName: deck.deckA ? "fillerEqA" : "fillerEqB"
    radius: 5
    color: operatorState.sunkenSurfaceColor
    clip: true

    RowLayout {
        id: header

        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 8 }
        height: 18

        ThemeText {
            Layout.fillWidth: true
            text: deckEq.deck.deckName + " EQ"
            color: deckEq.deck.color
            font { bold: true; pixelSize: KestThemeLibrary.scaled(12) }
        }
        OperatorButton {
            Layout.preferredWidth: 54
            Layout.preferredHeight: 22
            text: "Reset"
            font.pixelSize: KestThemeLibrary.scaled(10)
            onClicked: operatorState.resetFillerDeckEqualizer(!deckEq.deck.deckA)
        }
    }
    Row {
        id: bands

        anchors { fill: parent; margins: 8; topMargin: header.y + header.height + 7 }
        spacing: 2

        Repeater {
            model: deckEq.bandCount

            Column {
                id: band

                required property int index

                width: Math.max(1, (bands.width - bands.spacing * (deckEq.bandCount - 1)) / deckEq.bandCount)
                spacing: 2

                EqualizerPlot {
                    width: band.width
                    height: bands.height - 12
                    radius: 3
                    hue: Curves.hue(band.index, deckEq.bandCount)
                    gain: Number(deckEq.gains[band.index]) || 0
                    level: Number(deckEq.levels[band.index]) || 0
                    centerLineColor: operatorState.borderColor
                    handleColor: operatorState.surfaceTextColor(deckEq.color)
                }
                ThemeText {
                    // Bands too narrow for their texts have one for three of them.
                    readonly property int covered: band.width < 25 ? 3 : 1

                    x: (band.width - width) / 2
                    width: covered * (band.width + bands.spacing) - bands.spacing
                    height: 10
                    text: band.index % covered === 0 ? Curves.frequencyLabel(deckEq.bandFrequencies[band.index]) : ""
                    color: operatorState.textSecondaryColor
                    font { family: KestThemeLibrary.monospaceFont; pixelSize: covered > 1 ? 10 : 8 }
                    horizontalAlignment: Text.AlignHCenter
                }
            }
        }
    }
    MouseArea {
        property bool drawing: false

        function setBandAt(x: real, gain: real) {
            operatorState.setFillerDeckEqualizerBandGain(!deckEq.deck.deckA, Curves.bandAt(x, width, bands.spacing, deckEq.bandCount), gain)
        }
        function updateBandAt(x: real, y: real) { setBandAt(x, Curves.gainAt(y - 11, height - 22)) }

        objectName: "deckEqBandRow"
        anchors.fill: bands
        preventStealing: true
        onPressed: mouse => {
            drawing = true
            updateBandAt(mouse.x, mouse.y)
        }
        onPositionChanged: mouse => {
            if (drawing)
                updateBandAt(mouse.x, mouse.y)
        }
        onDoubleClicked: mouse => {
            drawing = false // the hand still moves before it lets go
            setBandAt(mouse.x, 0)
        }
        onReleased: operatorState.flushControlSettings()
        onCanceled: operatorState.flushControlSettings()
    }
}
