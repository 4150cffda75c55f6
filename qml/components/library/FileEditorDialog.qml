import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "FilenameFormats.js" as FilenameFormats
import "FolderUrls.js" as FolderUrls

/// The window in which the tags of MP3 files are corrected, one file at a time.
OperatorDialogWindow {
    id: editor

    property int selectedRow: -1 ///< Highlighted; the arrow keys move it without loading the file.
    property string loadedName: ""
    property alias loadedPath: fields.loadedPath
    property alias dirty: fields.dirty

    function load(row: int) {
        selectedRow = row
        operatorState.selectFileEditorFile(row)
    }
    function followTag() {
        if (visible && (operatorState.fileEditorTag.path ?? "") !== loadedPath)
            syncFields()
    }
    function syncFields() {
        const tag = operatorState.fileEditorTag
        loadedName = tag.fileName ?? ""
        fields.show(tag)
        applyFilenameFormat()
    }
    function applyFilenameFormat() {
        if (loadedPath !== "")
            fields.suggest(FilenameFormats.fieldsFromFilename(loadedName, controls.formatId, controls.cleanup))
    }
    function save() {
        const text = fields.textsToSave(operatorState.fileEditorTag)
        if (operatorState.saveFileEditorTag(text.title, text.artist, text.album, text.year, text.track, text.genre, text.comment))
            fields.markSaved()
    }

    title: "Kest MP3 Tag Editor"
    height: 640
    minimumHeight: 480
    minimumWidth: Math.min(controls.implicitWidth + 280 + 420 + 20 + 2 * dialogMargin, Screen.desktopAvailableWidth - 40)
    visible: operatorState.fileEditorVisible
    childDialogOpen: folderChooser.visible

    onDismissRequested: operatorState.hideFileEditor()
    onVisibleChanged: {
        followTag()
        if (visible)
            Qt.callLater(controls.focusFirst)
    }

    Connections {
        target: operatorState
        function onChanged() { editor.followTag() }
    }
    Connections {
        target: operatorState.fileEditorRowModel
        function onReplaced() { editor.selectedRow = -1 }
    }
    ColumnLayout {
        anchors { fill: parent; margins: editor.dialogMargin }
        spacing: 8
        palette.mid: operatorState.textSecondaryColor // of scroll bars

        PaneSplitView {
            Layout.fillWidth: true
            Layout.fillHeight: true

            TagEditorControls {
                id: controls

                SplitView.minimumWidth: 260
                fileLoaded: editor.loadedPath !== ""
                rowSelected: editor.selectedRow >= 0
                dirty: editor.dirty
                onFolderRequested: {
                    if (operatorState.fileEditorFolder)
                        folderChooser.currentFolder = FolderUrls.pathToFolderUrl(operatorState.fileEditorFolder)
                    folderChooser.open()
                }
                onFormatChosen: editor.applyFilenameFormat()
                onReadRequested: editor.load(editor.selectedRow)
                onSaveRequested: editor.save()
            }
            TagEditorFiles {
                SplitView.preferredWidth: 360
                SplitView.minimumWidth: 280
                SplitView.maximumWidth: Math.max(280, editor.width - 2 * editor.dialogMargin - controls.width - 440)
                selectedRow: editor.selectedRow
                showFileDetails: controls.showFileDetails
                onHighlightRequested: row => editor.selectedRow = row
                onLoadRequested: row => editor.load(row)
            }
            TagEditorFields {
                id: fields

                SplitView.fillWidth: true
                SplitView.minimumWidth: 420
            }
        }
        Rectangle {
            Layout.fillWidth: true
            implicitHeight: 32
            radius: 6
            color: operatorState.raisedColor

            ThemeText {
                anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
                text: FilenameFormats.filenameCleanupStatus(controls.cleanup)
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.captionPixelSize
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
            }
        }
    }
    PathChooser {
        id: folderChooser

        title: "Choose MP3 Folder"
        fileMode: PathChooser.Folder
        onAccepted: {
            editor.selectedRow = -1
            operatorState.loadFileEditorFolder(String(selectedFolder))
        }
    }
}
