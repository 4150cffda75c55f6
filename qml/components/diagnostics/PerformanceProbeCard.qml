import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Starts the storage probe and shows what it measured.
Rectangle {
    id: card

    readonly property bool running: operatorState.performanceProbeRunning

    component ProbeMetric: Column {
        id: metric

        required property string title
        required property string hero

        Layout.fillWidth: true
        Layout.preferredWidth: 1
        spacing: 1

        ThemeText {
            text: metric.title
            color: operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(11)
        }
        ThemeText {
            width: metric.width
            text: metric.hero || "-"
            color: operatorState.textPrimaryColor
            font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.scaled(17); bold: true }
            elide: Text.ElideRight
        }
    }

    implicitHeight: KestThemeLibrary.scaled(132)
    radius: 7
    color: operatorState.surfaceColor

    ThemeMaterial {
        anchors.fill: parent
        materialLayer: "raised"
        cornerRadius: card.radius
        rail: 6
        drawTrim: false
        cacheLayer: true
    }
    ColumnLayout {
        anchors { fill: parent; margins: 11 }
        spacing: 7

        RowLayout {
            spacing: 8

            ThemeText {
                text: "Performance Probe"
                color: operatorState.textPrimaryColor
                font { pixelSize: KestThemeLibrary.scaled(15); bold: true }
            }
            ThemeText {
                Layout.fillWidth: true
                text: operatorState.performanceProbePayloadLabel
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
            }
            BusyIndicator {
                Layout.preferredWidth: KestThemeLibrary.scaled(26)
                Layout.preferredHeight: KestThemeLibrary.scaled(26)
                padding: 0
                palette.dark: operatorState.accentColor
                running: card.running
                visible: card.running
            }
            OperatorButton {
                objectName: "performanceProbeButton"
                Layout.preferredWidth: Math.max(100, implicitWidth)
                text: card.running ? "Running" : "Run Probe"
                enabled: !card.running
                selected: operatorState.performanceProbePhase === "completed"
                outlined: true
                onClicked: operatorState.runPerformanceProbe()
            }
        }
        RowLayout {
            ProbeMetric { title: "Disk Write"; hero: operatorState.performanceProbeWriteRate }
            ProbeMetric { title: "Disk Read"; hero: operatorState.performanceProbeReadRate }
            ProbeMetric { title: "Total"; hero: operatorState.performanceProbeTotalDuration }
        }
        ThemeText {
            Layout.fillWidth: true
            text: [operatorState.performanceProbeStatus, operatorState.performanceProbeExportPath].filter(Boolean).join("  ")
            color: operatorState.performanceProbePhase === "failed" ? operatorState.themeTextColor("#ff6b6b")
                                                                    : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(11)
            elide: Text.ElideMiddle
        }
    }
}
