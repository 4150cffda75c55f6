pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "EqualizerCurves.js" as Curves

/// The karaoke equalizer: its bands, and in a window of its own the tools and the operator's presets beside them.
Item {
    id: eqLayer

    required property color background
    property bool expanded: false
    property bool compactHeight: false

    readonly property color eqTextColor: operatorState.surfaceTextColor(background)
    readonly property color eqCenterLineColor: operatorState.contrastColor("#657386", background, 3.05)
    readonly property alias menuOpen: singerDefaultMenu.visible

    KaraokeEqualizer { id: karaokeEqualizer }

    Loader {
        id: eqPresetRail

        anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
        width: active ? 256 : 0
        active: eqLayer.expanded
        sourceComponent: EqualizerPresetRail {
            equalizer: karaokeEqualizer
            textColor: eqLayer.eqTextColor
        }
    }
    ColumnLayout {
        id: eqContentLayer

        anchors { top: parent.top; right: parent.right; bottom: parent.bottom }
        anchors { left: eqPresetRail.right; leftMargin: eqLayer.expanded ? 10 : 0 }
        spacing: eqLayer.compactHeight ? layout.equalizerMeterVerticalSpacing : layout.grid

        RowLayout {
            Layout.preferredHeight: eqLayer.compactHeight ? layout.equalizerCompactHeaderMinimumHeight : layout.equalizerHeaderMinimumHeight

            ThemeText {
                Layout.fillWidth: true
                text: karaokeEqualizer.eqBandCount + " BAND EQ"
                color: eqLayer.eqTextColor
                font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
            }
            ThemeText {
                readonly property real average: karaokeEqualizer.averageGain()

                text: (average >= 0 ? "+" : "") + average.toFixed(1) + " dB AVG"
                color: eqLayer.eqTextColor
                font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(12) }
            }
        }
        Item {
            id: equalizerBandRow

            readonly property int plotMargin: KestThemeLibrary.scaled(12) + 3 ///< Above and below the plots stand the texts of the bands.

            function bandIndexAt(rowX) { return Curves.bandAt(rowX, width, bands.spacing, karaokeEqualizer.eqBandCount) }
            function gainAt(rowY) { return Curves.gainAt(rowY - plotMargin, height - 2 * plotMargin) }
            function updateBandAt(rowX, rowY) { operatorState.setEqualizerBandGain(bandIndexAt(rowX), gainAt(rowY)) }

            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.minimumHeight: 54 + 2 * plotMargin

            RowLayout {
                id: bands

                anchors.fill: parent
                spacing: layout.equalizerMeterSpacing
                uniformCellSizes: true

                Repeater {
                    model: karaokeEqualizer.eqBandCount

                    EqualizerBand {
                        objectName: "equalizerBand_" + index
                        Layout.fillWidth: true
                        Layout.fillHeight: true
                        Layout.preferredWidth: 1
                        Layout.minimumWidth: 0
                        equalizer: karaokeEqualizer
                        compared: eqLayer.expanded
                        textColor: eqLayer.eqTextColor
                        centerLineColor: eqLayer.eqCenterLineColor
                    }
                }
            }
            // One area for all bands: a drag paints a line across them.
            MouseArea {
                property bool painting: false
                property int lastBand
                property real lastY

                function paintTo(rowX, rowY) {
                    const band = equalizerBandRow.bandIndexAt(rowX)
                    const passed = Math.abs(band - lastBand), direction = Math.sign(band - lastBand)
                    // A quick hand skips bands.
                    for (let step = 1; step < passed; ++step)
                        operatorState.setEqualizerBandGain(lastBand + step * direction,
                                                           equalizerBandRow.gainAt(lastY + (rowY - lastY) * step / passed))
                    equalizerBandRow.updateBandAt(rowX, rowY)
                    lastBand = band
                    lastY = rowY
                }

                anchors { fill: parent; topMargin: equalizerBandRow.plotMargin; bottomMargin: equalizerBandRow.plotMargin }
                preventStealing: true
                onPressed: mouse => {
                    painting = true
                    lastBand = equalizerBandRow.bandIndexAt(mouse.x)
                    paintTo(mouse.x, mouse.y + y)
                }
                onPositionChanged: mouse => {
                    if (painting)
                        paintTo(mouse.x, mouse.y + y)
                }
                onDoubleClicked: mouse => {
                    painting = false
                    operatorState.setEqualizerBandGain(equalizerBandRow.bandIndexAt(mouse.x), 0)
                }
                onReleased: operatorState.flushControlSettings()
                onCanceled: operatorState.flushControlSettings()
            }
        }
        RowLayout {
            spacing: 8

            // Where large text leaves too little room the words shrink.
            component Tool: OperatorButton {
                Layout.fillWidth: true
                Layout.minimumWidth: Math.ceil(0.7 * implicitContentWidth) + leftPadding + rightPadding
                Layout.maximumWidth: Layout.preferredWidth
                fitText: true
            }

            OperatorCheckBox {
                text: "Lock"
                foregroundColor: eqLayer.eqTextColor
                helpText: KestHelpLibrary.tip("eqLock")
                checked: operatorState.equalizerBandsLocked
                onToggled: operatorState.equalizerBandsLocked = checked
            }
            Tool {
                id: singerDefaultButton

                Layout.preferredWidth: implicitWidth
                text: "Singer Default"
                helpText: KestHelpLibrary.tip("eqSingerDefault")
                onClicked: singerDefaultMenu.popup(singerDefaultButton, 0, singerDefaultButton.height)

                OperatorContextMenu {
                    id: singerDefaultMenu

                    MenuItem { text: "Save Current"; onTriggered: operatorState.saveCurrentEqualizerAsSingerDefault() }
                    MenuItem { text: "Load"; onTriggered: operatorState.loadSingerDefaultEqualizer() }
                    MenuSeparator {}
                    MenuItem { text: "Reset Default"; onTriggered: operatorState.resetSingerDefaultEqualizer() }
                }
            }
            Tool {
                Layout.preferredWidth: Math.max(eqLayer.expanded || uiSmokeMode ? 84 : 60, implicitWidth)
                text: "Reset"
                helpText: KestHelpLibrary.tip("eqReset")
                onClicked: operatorState.resetEqualizer()
            }
            Item { Layout.fillWidth: true }
        }
        Loader {
            Layout.fillWidth: true
            Layout.preferredHeight: 116
            Layout.minimumHeight: 108
            active: eqLayer.expanded
            visible: active
            sourceComponent: EqualizerTools {
                equalizer: karaokeEqualizer
                textColor: eqLayer.eqTextColor
            }
        }
    }
}
