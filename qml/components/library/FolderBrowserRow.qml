import QtQuick
import QtQuick.Layouts
import "FolderUrls.js" as FolderUrls

/// A folder or a file in the folder browser.
HoverRow {
    id: folderBrowserRow

    required property int index
    required property var entry
    readonly property string fileName: entry.name
    readonly property bool fileIsDir: entry.isFolder
    readonly property bool mediaFile: FolderUrls.folderEntryIsMedia(fileName)

    signal openRequested()
    signal addRequested()
    signal dragRequested(area: DragStartArea)

    rowIndex: index
    height: Math.max(46, KestThemeLibrary.smallPixelSize + 26)
    radius: 6
    evenColor: operatorState.raisedColor
    oddColor: operatorState.surfaceColor
    hoverColor: operatorState.raisedColor

    DragStartArea {
        id: dragArea

        anchors { fill: parent; rightMargin: 42 }
        draggable: folderBrowserRow.fileIsDir
        onDoubleClicked: if (folderBrowserRow.fileIsDir) folderBrowserRow.openRequested()
        onDragRequested: folderBrowserRow.dragRequested(dragArea)
    }
    RowLayout {
        anchors { fill: parent; leftMargin: 10; rightMargin: 14 }
        spacing: 10

        ThemeText {
            Layout.preferredWidth: KestThemeLibrary.scaled(22)
            text: folderBrowserRow.fileIsDir ? "▣" : folderBrowserRow.mediaFile ? "♪" : "•"
            color: folderBrowserRow.fileIsDir ? operatorState.textPrimaryColor
                 : folderBrowserRow.mediaFile ? operatorState.accentColor : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(folderBrowserRow.fileIsDir ? 16 : 15)
            horizontalAlignment: Text.AlignHCenter
        }
        Column {
            Layout.fillWidth: true

            ThemeText {
                width: parent.width
                text: folderBrowserRow.fileName
                color: KestThemeLibrary.fileItemColor
                font.family: KestThemeLibrary.bodyFont
                font.pixelSize: KestThemeLibrary.smallPixelSize
                font.bold: folderBrowserRow.fileIsDir
                elide: Text.ElideRight
                maximumLineCount: 1
            }
            ThemeText {
                width: parent.width
                visible: text !== ""
                text: folderBrowserRow.fileIsDir ? "Drag to targets or double-click to open" : folderBrowserRow.mediaFile ? "Media file" : ""
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(11)
                elide: Text.ElideRight
            }
        }
        RowIconButton {
            commandText: "Add"
            commandIcon: "+"
            helpText: folderBrowserRow.fileIsDir ? "Add this folder as a media target" : "Add the containing folder as a media target"
            onClicked: folderBrowserRow.addRequested()
        }
    }
}
