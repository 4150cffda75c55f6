pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The MP3 files of the tag editor's folder.
Rectangle {
    id: pane

    required property int selectedRow
    required property bool showFileDetails

    signal highlightRequested(int row)
    signal loadRequested(int row)

    radius: 6
    color: operatorState.raisedColor

    Connections {
        target: operatorState.fileEditorRowModel
        function onReplaced() {
            fileList.currentIndex = Math.min(0, fileList.count - 1)
            fileList.positionViewAtBeginning()
        }
    }
    ColumnLayout {
        anchors { fill: parent; margins: 10 }
        spacing: 8

        ShownPath {
            Layout.fillWidth: true
            path: operatorState.fileEditorFolder
            placeholder: "No folder selected"
        }
        ListView {
            id: fileList

            objectName: "fileEditorList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            model: operatorState.fileEditorRowModel
            clip: true
            reuseItems: true
            boundsBehavior: Flickable.StopAtBounds
            highlightMoveDuration: 0
            activeFocusOnTab: true
            ScrollBar.vertical: ScrollBar { minimumSize: 0.05 }
            Keys.onPressed: event => {
                if (event.key !== Qt.Key_Return && event.key !== Qt.Key_Enter)
                    AccessibleListKeys.handleNavigation(fileList, event, { select: pane.highlightRequested, extend: pane.highlightRequested })
                else if (currentIndex >= 0)
                    pane.loadRequested(currentIndex)
            }
            delegate: HoverRow {
                id: row

                required property int index
                required property var entry

                rowIndex: index
                selected: index === pane.selectedRow
                current: fileList.activeFocus && fileList.currentIndex === index
                transparentOddRows: true
                width: fileList.width
                height: pane.showFileDetails ? 46 : 32
                radius: 4

                MouseArea {
                    anchors.fill: parent
                    onClicked: {
                        fileList.currentIndex = row.index
                        fileList.forceActiveFocus()
                        pane.loadRequested(row.index)
                    }
                }
                Column {
                    anchors.centerIn: parent
                    width: parent.width - 20

                    ThemeText {
                        width: parent.width
                        text: row.entry.name
                        color: row.selected || row.current ? operatorState.contrastColor(KestThemeLibrary.fileItemColor, row.faceColor)
                                                           : KestThemeLibrary.fileItemColor
                        font.pixelSize: KestThemeLibrary.scaled(13)
                        elide: Text.ElideRight
                        maximumLineCount: 1
                    }
                    ThemeText {
                        width: parent.width
                        visible: pane.showFileDetails
                        text: row.entry.size + "  |  " + row.entry.modified
                        color: operatorState.textSecondaryColor
                        font.pixelSize: KestThemeLibrary.scaled(11)
                        elide: Text.ElideRight
                    }
                }
            }
        }
    }
}
