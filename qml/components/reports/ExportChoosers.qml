import QtQuick

/// The three save choosers of a window whose report comes as text, table and print.
Item {
    id: choosers

    required property string subject ///< as their titles name it
    readonly property bool asking: textExportDialog.asking || csvExportDialog.asking || pdfExportDialog.asking

    signal textChosen(string file)
    signal csvChosen(string file)
    signal pdfChosen(string file)

    function askForText() { textExportDialog.open() }
    function askForCsv() { csvExportDialog.open() }
    function askForPdf() { pdfExportDialog.open() }

    SaveChooser {
        id: textExportDialog

        objectName: "textExportDialog"
        title: "Export " + choosers.subject + " as Text"
        suffix: "txt"
        nameFilters: ["Text files (*.txt)"]
        onChosen: file => choosers.textChosen(file)
    }
    SaveChooser {
        id: csvExportDialog

        objectName: "csvExportDialog"
        title: "Export " + choosers.subject + " as CSV"
        suffix: "csv"
        nameFilters: ["CSV files (*.csv)"]
        onChosen: file => choosers.csvChosen(file)
    }
    SaveChooser {
        id: pdfExportDialog

        objectName: "pdfExportDialog"
        title: "Export " + choosers.subject + " as PDF"
        suffix: "pdf"
        nameFilters: ["PDF files (*.pdf)"]
        onChosen: file => choosers.pdfChosen(file)
    }
}
