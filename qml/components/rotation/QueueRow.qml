import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// One song of the selected singer; the first one may be the song that is loaded now.
HoverRow {
    id: queueRow

    required property int index
    required property string rowKey
    required property Item panel

    readonly property var row: panel.songsByKey[rowKey] ?? ({ title: "", artist: "", path: "", issue: "" })
    readonly property bool playing: row.playing === true
    readonly property real loadedLength: playing ? operatorState.playbackDurationMilliseconds : 0
    readonly property string dragKind: "queue"
    readonly property int dragCoreIndex: Number(row.queueIndex ?? -1)
    readonly property color textColor: operatorState.surfaceTextColor(faceColor)
    readonly property string issue: row.issue ?? ""

    objectName: "queueRow" + index
    rowIndex: index
    selected: panel.selectedSongs[rowKey] === true
    current: ListView.isCurrentItem && ListView.view.activeFocus
    width: ListView.view ? ListView.view.width : 0
    height: panel.queueRowHeight
    opacity: mouse.dragActive ? 0.64 : 1

    Accessible.role: Accessible.ListItem
    Accessible.name: row.title + ", " + row.artist + (playing ? ", loaded" : "") + (issue === "" ? "" : ", " + issue)

    Component.onCompleted: {
        if (panel.takeEntering(rowKey))
            playEntrance()
    }

    Rectangle {
        anchors.fill: parent
        radius: queueRow.radius
        color: operatorState.accentColor
        opacity: 0.16
        visible: queueRow.playing
    }
    RowLayout {
        anchors { fill: parent; leftMargin: 8; rightMargin: 10 }
        spacing: 8

        ThemeText {
            Layout.preferredWidth: 24
            text: queueRow.playing ? "♪" : queueRow.row.number ?? ""
            color: queueRow.textColor
            opacity: queueRow.playing ? 1 : 0.7
            font.pixelSize: Math.max(13, operatorState.applicationFontSize - 4)
            horizontalAlignment: Text.AlignHCenter
        }
        ColumnLayout {
            Layout.fillWidth: true
            spacing: 1

            ThemeText {
                Layout.fillWidth: true
                text: queueRow.row.title
                color: queueRow.textColor
                font { bold: true; pixelSize: Math.max(13, operatorState.applicationFontSize - 2) }
                elide: Text.ElideRight
            }
            ThemeText {
                Layout.fillWidth: true
                text: queueRow.issue || queueRow.row.artist
                color: queueRow.issue ? operatorState.contrastColor(operatorState.statusColors.warning, queueRow.faceColor) : queueRow.textColor
                opacity: queueRow.issue ? 1 : 0.75
                font.pixelSize: Math.max(12, operatorState.applicationFontSize - 6)
                elide: Text.ElideRight
            }
        }
        ThemeText {
            text: queueRow.loadedLength > 0 ? KestFormatters.timeLabel(queueRow.loadedLength)
                : queueRow.row.path ? operatorState.queueEntryDurationText(queueRow.row.path) : ""
            color: queueRow.textColor
            font { family: KestThemeLibrary.monospaceFont; pixelSize: Math.max(12, operatorState.applicationFontSize - 5) }
        }
    }
    DraggableRow {
        id: mouse

        anchors.fill: parent
        row: queueRow
        dragKeys: ["kest/queue"]
        draggable: !queueRow.playing
        onPressed: event => queueRow.panel.pressSong(queueRow.rowKey, event)
        onDragActiveChanged: queueRow.panel.carrySong(dragActive ? mouse : null, queueRow.rowKey)
        onDoubleClicked: event => {
            if (event.button === Qt.LeftButton)
                queueRow.panel.loadSong(queueRow.rowKey)
        }
        onClicked: event => {
            if (event.button === Qt.LeftButton && event.modifiers === Qt.NoModifier)
                queueRow.panel.selectSong(queueRow.rowKey)
        }
    }
}
