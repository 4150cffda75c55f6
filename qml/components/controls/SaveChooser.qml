import QtQuick
import QtQuick.Controls.Basic
import "../library/FolderUrls.js" as FolderUrls

/// Asks where a file is to be written. A name typed without a suffix gets one afterwards, so the question about replacing
/// is asked here, about the name that will really be written.
Item {
    id: chooser

    required property string suffix ///< without its dot
    property alias title: picker.title
    property alias nameFilters: picker.nameFilters
    property alias selectedFile: picker.selectedFile
    readonly property bool asking: picker.visible || question.visible ///< for the window's `childDialogOpen`

    signal chosen(string file) ///< its URL, as typed

    function open() {
        picker.open()
    }
    function choose(file: string) {
        question.file = file
        question.replacedName = operatorState.fileReplacedByExport(file, suffix)
        if (question.replacedName)
            question.open()
        else
            chosen(file)
    }

    visible: false // takes no room in a layout

    PathChooser {
        id: picker

        fileMode: PathChooser.SaveFile
        currentFolder: FolderUrls.pathToFolderUrl(operatorState.auditExportDefaultFolder())
        onAccepted: chooser.choose(selectedFile)
    }
    ReplaceFileQuestion {
        id: question

        property string file: ""

        onAccepted: chooser.chosen(file)
    }
}
