import QtQuick
import QtQuick.Layouts

/// Rebuilding the index, and the library as a file.
Rectangle {
    id: strip

    readonly property bool choosing: textExportDialog.asking || csvExportDialog.asking || pdfExportDialog.asking
    readonly property int songCount: operatorState.library.songCount

    implicitHeight: Math.max(58, row.implicitHeight + 16)
    radius: 8

    // Large text leaves no room for all of it in one line.
    GridLayout {
        id: row

        anchors { left: parent.left; right: parent.right; leftMargin: 12; rightMargin: 12; verticalCenter: parent.verticalCenter }
        columns: commands.implicitWidth + columnSpacing + options.leastWidth <= width ? 2 : 1
        columnSpacing: 12

        RowLayout {
            id: commands

            Layout.fillWidth: false
            spacing: 12

            ThemeText {
                Layout.minimumWidth: 72
                text: "Tools"
                color: operatorState.textPrimaryColor
                font.bold: true
            }
            LibraryCommandButton {
                Layout.rightMargin: 8
                leastWidth: 96
                commandText: "Rebuild"
                commandIcon: "R"
                helpText: "Rebuild the media library"
                enabled: operatorState.library.activeMediaFolderSourceCount > 0 && !operatorState.library.indexing
                onClicked: operatorState.library.rebuildActiveMediaFolders(true)
            }
            LibraryCommandButton {
                commandText: "Text"
                commandIcon: "T"
                helpText: "Export library as text"
                enabled: strip.songCount > 0
                onClicked: textExportDialog.open()
            }
            LibraryCommandButton {
                leastWidth: 68
                commandText: "CSV"
                commandIcon: "C"
                helpText: "Export library as CSV"
                enabled: strip.songCount > 0
                onClicked: csvExportDialog.open()
            }
            LibraryCommandButton {
                Layout.rightMargin: 8
                leastWidth: 68
                commandText: "PDF"
                commandIcon: "P"
                helpText: "Export library as PDF"
                enabled: strip.songCount > 0
                onClicked: pdfExportDialog.open()
            }
        }
        RowLayout {
            id: options

            readonly property real leastWidth: implicitWidth - count.implicitWidth + 5 * count.font.pixelSize

            spacing: 12

            OperatorCheckBox {
                id: pdfTwoColumns

                Layout.minimumWidth: 128
                text: "2 columns"
                font.pixelSize: KestThemeLibrary.smallPixelSize
                helpText: "Use two columns for PDF export"
            }
            OperatorCheckBox {
                id: pdfLandscape

                Layout.minimumWidth: 124
                text: "Landscape"
                font.pixelSize: KestThemeLibrary.smallPixelSize
                helpText: "Use landscape PDF export"
            }
            ThemeText {
                id: count

                Layout.fillWidth: true
                text: strip.songCount + " indexed songs"
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
                horizontalAlignment: Text.AlignRight
                wrapMode: Text.Wrap
            }
        }
    }
    SaveChooser {
        id: textExportDialog

        title: "Export Text Library"
        suffix: "txt"
        nameFilters: ["Text files (*.txt)"]
        onChosen: file => operatorState.library.exportText(file)
    }
    SaveChooser {
        id: csvExportDialog

        title: "Export CSV Library"
        suffix: "csv"
        nameFilters: ["CSV files (*.csv)"]
        onChosen: file => operatorState.library.exportCsv(file)
    }
    SaveChooser {
        id: pdfExportDialog

        title: "Export PDF Song List"
        suffix: "pdf"
        nameFilters: ["PDF files (*.pdf)"]
        onChosen: file => operatorState.library.exportPdf(file, pdfTwoColumns.checked, pdfLandscape.checked)
    }
}
