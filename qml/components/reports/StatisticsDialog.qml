pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// What the history adds up to, and the snapshots that were taken of it.
OperatorDialogWindow {
    id: statisticsWindow

    property bool pdfTwoColumns: true
    property bool pdfLandscape: true
    readonly property bool hasPlays: operatorState.statisticsPlayCount > 0
    /// The lists are announced with every change of anything; they are read only when they were rebuilt.
    readonly property int revision: visible ? operatorState.statisticsRevision : -1

    objectName: "statisticsWindow"
    title: "Kest Statistics"
    height: 720
    minimumHeight: 560
    visible: operatorState.statisticsDialogVisible
    childDialogOpen: choosers.asking || clearQuestion.visible
    onDismissRequested: operatorState.hideStatisticsDialog()

    function readLists() {
        if (revision < 0)
            return
        activity.calendar = operatorState.statisticsPerformanceCalendar
        topSingers.rows = Array.from(operatorState.statisticsTopSingerRows)
        topSongs.rows = Array.from(operatorState.statisticsTopSongRows)
        topArtists.rows = Array.from(operatorState.statisticsTopArtistRows)
        snapshots.rows = Array.from(operatorState.statisticsSnapshotRows)
    }

    onRevisionChanged: Qt.callLater(readLists)

    component ExportButton: OperatorButton {
        Layout.preferredWidth: Math.max(58, implicitWidth)
        enabled: statisticsWindow.hasPlays
    }
    component Tile: Rectangle {
        id: tile

        required property string label
        required property int value

        Layout.fillWidth: true
        implicitHeight: KestThemeLibrary.scaled(76)
        radius: 6
        color: operatorState.surfaceColor

        ColumnLayout {
            anchors.centerIn: parent
            spacing: 2

            ReportLabel { Layout.alignment: Qt.AlignHCenter; text: tile.value; font { pixelSize: KestThemeLibrary.scaled(24); bold: true } }
            ReportLabel { Layout.alignment: Qt.AlignHCenter; text: tile.label; quiet: true; font.pixelSize: KestThemeLibrary.scaled(12) }
        }
    }

    ColumnLayout {
        anchors { fill: parent; margins: statisticsWindow.dialogMargin }
        spacing: 10

        DialogHeader {
            title: "Statistics"
            onCloseRequested: operatorState.hideStatisticsDialog()

            actions: [
                ExportButton { text: "TXT"; onClicked: choosers.askForText() },
                ExportButton { text: "CSV"; onClicked: choosers.askForCsv() },
                ExportButton { text: "PDF"; onClicked: choosers.askForPdf() }
            ]
        }
        RowLayout {
            spacing: 10

            Tile { label: "Plays"; value: operatorState.statisticsPlayCount }
            Tile { label: "Singers"; value: operatorState.statisticsUniqueSingerCount }
            Tile { label: "Songs"; value: operatorState.statisticsUniqueSongCount }
            Tile { label: "Artists"; value: operatorState.statisticsUniqueArtistCount }
        }
        ActivityCalendar {
            id: activity

            Layout.fillWidth: true
        }
        RowLayout {
            spacing: 12

            StatisticsTopList { id: topSingers; title: "Top Singers" }
            StatisticsTopList { id: topSongs; title: "Top Songs" }
            StatisticsTopList { id: topArtists; title: "Top Artists" }
        }
        RowLayout {
            spacing: 10

            ReportLabel { Layout.fillWidth: true; text: "Snapshots"; font { pixelSize: KestThemeLibrary.scaled(15); bold: true } }
            OperatorCheckBox {
                text: "Two-column PDF"
                checked: statisticsWindow.pdfTwoColumns
                onToggled: statisticsWindow.pdfTwoColumns = checked
            }
            OperatorCheckBox {
                text: "Landscape PDF"
                checked: statisticsWindow.pdfLandscape
                onToggled: statisticsWindow.pdfLandscape = checked
            }
            OperatorButton {
                Layout.preferredWidth: Math.max(86, implicitWidth)
                text: "Capture"
                enabled: statisticsWindow.hasPlays && operatorState.statisticsPersistenceEnabled
                onClicked: operatorState.captureStatisticsSnapshotNow()
            }
            OperatorButton {
                objectName: "clearSnapshotsButton"
                Layout.preferredWidth: Math.max(72, implicitWidth)
                text: "Clear"
                enabled: snapshots.rows.length > 0
                onClicked: clearQuestion.open()
            }
        }
        StatisticsSnapshotList {
            id: snapshots

            Layout.fillWidth: true
        }
        // The window covers the operator's own status line, where an export tells how it ended.
        ReportLabel { Layout.fillWidth: true; text: operatorState.status; quiet: true; font.pixelSize: KestThemeLibrary.scaled(12) }
    }
    ClearSnapshotsQuestion { id: clearQuestion }
    ExportChoosers {
        id: choosers

        subject: "Statistics"
        onTextChosen: file => operatorState.exportStatisticsText(file)
        onCsvChosen: file => operatorState.exportStatisticsCsv(file)
        onPdfChosen: file => operatorState.exportStatisticsPdf(file, statisticsWindow.pdfTwoColumns, statisticsWindow.pdfLandscape)
    }
}
