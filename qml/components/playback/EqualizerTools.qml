pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Work on the whole curve in one click.
Rectangle {
    id: tools

    required property KaraokeEqualizer equalizer
    required property color textColor

    // A narrow window takes the room beside the texts.
    component ToolLabel: ThemeText {
        Layout.fillWidth: true
        Layout.minimumWidth: implicitWidth
        Layout.maximumWidth: Layout.preferredWidth
        color: tools.textColor
        font { pixelSize: KestThemeLibrary.scaled(12); bold: true }
        elide: Text.ElideRight
    }
    component Tool: OperatorButton {
        property real roomyWidth

        Layout.fillWidth: true
        Layout.preferredWidth: roomyWidth
        Layout.minimumWidth: Math.ceil(implicitContentWidth) + leftPadding + rightPadding
        Layout.maximumWidth: roomyWidth
        Layout.preferredHeight: 30
        leftPadding: 2
        font.pixelSize: KestThemeLibrary.scaled(12)
    }
    component ToolRow: RowLayout {
        Layout.preferredHeight: 30
        Layout.maximumHeight: 30
        spacing: 7
    }
    component Filler: Item { Layout.fillWidth: true }

    radius: 6
    color: operatorState.sunkenSurfaceColor
    border.color: operatorState.borderColor

    ColumnLayout {
        anchors { fill: parent; margins: 8 }
        spacing: 7

        ToolRow {
            ToolLabel { Layout.preferredWidth: 64; text: "Factory" }
            Repeater {
                model: tools.equalizer.eqPresetRows

                Tool {
                    required property var modelData

                    roomyWidth: Math.max(84, implicitWidth + 18)
                    text: modelData.name
                    onClicked: tools.equalizer.applyPresetGains(modelData.gains)
                }
            }
            Filler {}
        }
        ToolRow {
            ToolLabel { Layout.preferredWidth: 64; text: "Compare" }
            Tool { text: "Store A"; roomyWidth: 84; onClicked: tools.equalizer.storeCompareGains() }
            Tool { text: "Swap A/B"; roomyWidth: 92; onClicked: tools.equalizer.swapCompareGains() }
            ToolLabel {
                Layout.preferredWidth: 72
                text: tools.equalizer.compareStored ? "A stored" : "A empty"
                color: operatorState.textSecondaryColor
                font.bold: false
            }
            ToolLabel { Layout.preferredWidth: 52; text: "Curve" }
            Tool { text: "Smooth"; roomyWidth: 78; onClicked: tools.equalizer.smoothEqualizerCurve() }
            Tool { text: "Normalize"; roomyWidth: 90; onClicked: tools.equalizer.normalizeEqualizerCurve() }
            Tool { text: "Darker"; roomyWidth: 76; onClicked: tools.equalizer.tiltEqualizerCurve(-3) }
            Tool { text: "Brighter"; roomyWidth: 84; onClicked: tools.equalizer.tiltEqualizerCurve(3) }
            Filler {}
        }
        ToolRow {
            ToolLabel { Layout.preferredWidth: 64; text: "Groups" }
            Tool { text: "Low -"; roomyWidth: 64; onClicked: tools.equalizer.adjustBandRange(0, 4, -1) }
            Tool { text: "Low +"; roomyWidth: 64; onClicked: tools.equalizer.adjustBandRange(0, 4, 1) }
            Tool { text: "Mid -"; roomyWidth: 64; onClicked: tools.equalizer.adjustBandRange(5, 9, -1) }
            Tool { text: "Mid +"; roomyWidth: 64; onClicked: tools.equalizer.adjustBandRange(5, 9, 1) }
            Tool { text: "High -"; roomyWidth: 68; onClicked: tools.equalizer.adjustBandRange(10, 14, -1) }
            Tool { text: "High +"; roomyWidth: 68; onClicked: tools.equalizer.adjustBandRange(10, 14, 1) }
            Tool { text: "Tame Ring"; roomyWidth: 92; onClicked: tools.equalizer.tameFeedbackHotspot() }
            ToolLabel { Layout.preferredWidth: 42; text: "Reset" }
            Tool { text: "Lows"; roomyWidth: 62; onClicked: tools.equalizer.resetBandRange(0, 4) }
            Tool { text: "Mids"; roomyWidth: 62; onClicked: tools.equalizer.resetBandRange(5, 9) }
            Tool { text: "Highs"; roomyWidth: 64; onClicked: tools.equalizer.resetBandRange(10, 14) }
            Filler {}
        }
        Item { Layout.fillHeight: true }
    }
}
