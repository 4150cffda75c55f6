import QtQuick
import QtQuick.Layouts
import "../theme/KestFormatters.js" as KestFormatters

/// One song of the selected singer; the first one may be the song that is loaded now.
HoverRow {
    id: queueRow

    required property int index
    required property string rowKey
    required property KeyedRows songs

    readonly property var row: songs.byKey[rowKey] ?? ({ title: "", artist: "", path: "", issue: "" })
    readonly property bool playing: row.playing === true
    readonly property real loadedLength: playing ? operatorState.playbackDurationMilliseconds : 0
    readonly property string dragKind: "queue"
    readonly property int dragCoreIndex: Number(row.queueIndex ?? -1)
    readonly property color textColor: operatorState.surfaceTextColor(faceColor)
    readonly property string issue: row.issue ?? ""

    signal pressed(var mouse)
    signal selectRequested()
    signal loadRequested()
    /// With the mouse area that carries the row, or null when it is let go.
    signal carried(DraggableRow carrier)

    objectName: "queueRow" + index
    rowIndex: index
    current: ListView.isCurrentItem && ListView.view.activeFocus
    width: ListView.view ? ListView.view.width : 0
    opacity: mouse.dragActive ? 0.64 : 1

    Accessible.role: Accessible.ListItem
    Accessible.name: row.title + ", " + row.artist + (playing ? ", loaded" : "") + (issue === "" ? "" : ", " + issue)

    Component.onCompleted: {
        if (songs.takeEntering(rowKey))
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

            RowLayout {
                spacing: 8

                ThemeText {
                    Layout.fillWidth: true
                    text: queueRow.row.title
                    color: queueRow.textColor
                    font { bold: true; pixelSize: Math.max(13, operatorState.applicationFontSize - 2) }
                    elide: Text.ElideRight
                }
                ThemeText {
                    text: queueRow.loadedLength > 0 ? KestFormatters.timeLabel(queueRow.loadedLength)
                        : queueRow.row.path ? operatorState.queueEntryDurationText(queueRow.row.path) : ""
                    color: queueRow.textColor
                    font { family: KestThemeLibrary.monospaceFont; pixelSize: Math.max(12, operatorState.applicationFontSize - 5) }
                }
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
    }
    DraggableRow {
        id: mouse

        anchors.fill: parent
        row: queueRow
        dragKeys: ["kest/queue"]
        draggable: !queueRow.playing
        onPressed: event => queueRow.pressed(event)
        onDragActiveChanged: queueRow.carried(dragActive ? mouse : null)
        onDoubleClicked: event => {
            if (event.button === Qt.LeftButton)
                queueRow.loadRequested()
        }
        onClicked: event => {
            if (event.button === Qt.LeftButton && event.modifiers === Qt.NoModifier)
                queueRow.selectRequested()
        }
    }
}
