pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "MusicRules.js" as Rules

/// A track in a list. It can be carried to another row, and a track that is dropped on it moves there in the playlist.
HoverRow {
    id: row

    required property int index
    required property string path
    required property string trackTitle
    required property bool compact ///< A compact row takes a drop before itself only.
    default property alias buttons: content.data

    readonly property alias mouseArea: rowMouse
    readonly property bool dropsBelow: !compact && dropArea.drag.y >= height / 2

    signal clicked(int button, int modifiers)
    signal loadRequested()
    signal carried(bool active)
    signal dropped(string movedPath)

    function takeDrop(movedPath: string, below: bool) {
        operatorState.moveFillerTrackBefore(operatorState.fillerTrackRow(movedPath), operatorState.fillerTrackRow(path) + (below ? 1 : 0))
        dropped(movedPath)
    }

    width: ListView.view.width
    height: KestThemeLibrary.scaled(compact ? 28 : 34)
    radius: compact ? 5 : 4
    rowIndex: index
    transparentOddRows: true
    dropTarget: dropArea.containsDrag
    dropColor: selectedColor // the insertion line has the accent's colour
    Accessible.role: Accessible.ListItem
    Accessible.name: trackTitle

    DraggableRow {
        id: rowMouse

        anchors.fill: parent
        row: row
        dragKeys: [Rules.trackDragKey]
        onClicked: mouse => row.clicked(mouse.button, mouse.modifiers)
        onDoubleClicked: mouse => {
            if (mouse.button === Qt.LeftButton)
                row.loadRequested()
        }
        onDragActiveChanged: row.carried(dragActive)
    }
    DropArea {
        id: dropArea

        anchors.fill: parent
        keys: [Rules.trackDragKey]
        // Later: the carried row is still in its own handler, and the move may take it out of the view.
        onDropped: drop => Qt.callLater(row.takeDrop, drop.source["path"], row.dropsBelow)
    }
    RowLayout {
        id: content

        anchors { fill: parent; leftMargin: row.compact ? 5 : 8; rightMargin: row.compact ? 5 : 12 }
        spacing: row.compact ? 4 : 8

        ThemeText {
            Layout.preferredWidth: Math.max(row.compact ? 20 : 28, implicitWidth)
            text: row.index + 1
            color: row.selected ? title.color : operatorState.textSecondaryColor
            font.pixelSize: KestThemeLibrary.scaled(row.compact ? 10 : 12)
            horizontalAlignment: Text.AlignRight
        }
        ThemeText {
            id: title

            Layout.fillWidth: true
            text: row.trackTitle
            color: row.selected || row.dropTarget ? operatorState.surfaceTextColor(row.selectedColor) : operatorState.textPrimaryColor
            font.pixelSize: KestThemeLibrary.scaled(row.compact ? 11 : 13)
            elide: Text.ElideRight
        }
    }
    Rectangle {
        y: row.dropsBelow ? row.height - height : 0
        width: row.width
        height: 2
        visible: row.dropTarget
        color: operatorState.accentColor
    }
}
