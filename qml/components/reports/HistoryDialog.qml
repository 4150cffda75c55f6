pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Tonight's performances: sing one again, queue it again, find its file, or export them all.
OperatorDialogWindow {
    id: historyWindow

    property int selectedIndex: -1 ///< It stays with its row when a song that ends pushes that down.
    property int selectedId: 0
    property bool pdfTwoColumns: true
    property bool pdfLandscape: true
    readonly property bool canSing: selectedIndex >= 0 && operatorState.selectedSingerIndex >= 0

    objectName: "historyWindow"
    title: "Kest History"
    height: 660
    minimumHeight: 480
    maximumAutoWidth: higDataDialogWidth(90 + 170 + 220 + 30)
    visible: operatorState.historyDialogVisible
    childDialogOpen: exportMenu.visible || pdfOptions.visible || replayQuestion.visible || choosers.asking

    onSelectedIndexChanged: selectedId = sung.rows[selectedIndex]?.id ?? 0
    onDismissRequested: {
        if (pdfOptions.visible)
            pdfOptions.reject()
        else if (replayQuestion.visible)
            replayQuestion.reject()
        else if (exportMenu.visible)
            exportMenu.close()
        else
            operatorState.hideHistoryDialog()
    }
    onVisibleChanged: {
        if (visible)
            return
        exportMenu.close()
        pdfOptions.reject()
        replayQuestion.reject()
    }

    HistoryRows {
        id: sung

        active: historyWindow.visible
        onRowsChanged: historyWindow.selectedIndex = rows.findIndex(row => row.id === historyWindow.selectedId)
    }
    ColumnLayout {
        anchors { fill: parent; margins: historyWindow.dialogMargin }
        spacing: 10

        DialogHeader {
            title: "History"
            onCloseRequested: operatorState.hideHistoryDialog()

            actions: OperatorButton {
                id: exportButton

                objectName: "historyExportButton"
                text: "Export ▾"
                enabled: sung.rows.length > 0
                ToolTip.visible: false // it would cover the menu
                onClicked: exportMenu.open()

                OperatorContextMenu {
                    id: exportMenu

                    objectName: "historyExportMenu"
                    y: exportButton.height

                    MenuItem { text: "Text…"; enabled: exportButton.enabled; onTriggered: choosers.askForText() }
                    MenuItem { text: "CSV…"; enabled: exportButton.enabled; onTriggered: choosers.askForCsv() }
                    MenuItem {
                        objectName: "historyPdfExportItem"
                        text: "PDF…"
                        enabled: exportButton.enabled
                        onTriggered: pdfOptions.open()
                    }
                }
            }
        }
        ReportLabel { text: sung.rows.length + " performances"; quiet: true; font.pixelSize: KestThemeLibrary.scaled(12) }
        HistoryTable {
            Layout.fillWidth: true
            Layout.fillHeight: true
            rows: sung.rows
            selectedIndex: historyWindow.selectedIndex
            onSelectRequested: row => historyWindow.selectedIndex = row
            onReplayRequested: row => replayQuestion.replay(sung.rows[row])
        }
        RowLayout {
            spacing: 8

            RowButton {
                text: "Replay"
                ignoresSecondClick: true
                enabled: historyWindow.canSing
                onClicked: replayQuestion.replay(sung.rows[historyWindow.selectedIndex])
            }
            RowButton {
                text: "Re-add"
                enabled: historyWindow.canSing
                onClicked: operatorState.reAddHistoryEntry(historyWindow.selectedIndex, operatorState.selectedSingerIndex)
            }
            RowButton {
                text: "Reveal"
                enabled: historyWindow.selectedIndex >= 0
                onClicked: operatorState.revealHistoryEntry(historyWindow.selectedIndex)
            }
            Item { Layout.fillWidth: true }
            ReportLabel {
                Layout.maximumWidth: 360
                text: operatorState.status
                color: operatorState.themeTextColor("#7f8b9c")
                font.pixelSize: KestThemeLibrary.scaled(12)
            }
        }
    }
    ReplayQuestion { id: replayQuestion }
    ExportChoosers {
        id: choosers

        subject: "History"
        onTextChosen: file => operatorState.exportHistoryText(file)
        onCsvChosen: file => operatorState.exportHistoryCsv(file)
        onPdfChosen: file => operatorState.exportHistoryPdf(file, historyWindow.pdfTwoColumns, historyWindow.pdfLandscape)
    }
    OperatorConfirmationDialog {
        id: pdfOptions

        objectName: "historyPdfOptions"
        title: "PDF Export Options"
        standardButtons: Dialog.Ok | Dialog.Cancel
        initialFocusItem: twoColumnChoice
        onAccepted: choosers.askForPdf()

        contentItem: ColumnLayout {
            spacing: 12

            OperatorCheckBox {
                id: twoColumnChoice

                text: "Two-column PDF"
                checked: historyWindow.pdfTwoColumns
                onToggled: historyWindow.pdfTwoColumns = checked
            }
            OperatorCheckBox {
                text: "Landscape PDF"
                checked: historyWindow.pdfLandscape
                onToggled: historyWindow.pdfLandscape = checked
            }
        }
    }

    component RowButton: OperatorButton { Layout.preferredWidth: Math.max(92, implicitWidth) }
}
