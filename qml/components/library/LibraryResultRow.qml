import QtQuick
import "SongStatus.js" as SongStatus

/// One song in the library's table.
HoverRow {
    id: row

    required property int index
    required property var entry
    required property LibraryColumns columns

    readonly property bool preflightVisible: SongStatus.preflightHasResult(entry.preflight)
    readonly property bool bad: SongStatus.preflightBad(entry.preflight)
    readonly property color primaryColor: operatorState.contrastColor(operatorState.textPrimaryColor, faceColor)
    readonly property color secondaryColor: operatorState.contrastColor(operatorState.textSecondaryColor, faceColor)

    signal picked(int modifiers)
    signal queueRequested()
    signal menuRequested()
    signal dragRequested(area: DragStartArea)

    objectName: "libraryResultRow" + index
    rowIndex: index
    height: KestThemeLibrary.scaled(44)
    radius: 0
    evenColor: operatorState.raisedColor
    oddColor: operatorState.surfaceColor
    hoverColor: operatorState.raisedColor
    Accessible.role: Accessible.ListItem
    Accessible.name: (selected ? "Selected. " : "") + entry.title + ", " + entry.artist + ". Format " + entry.format
                     + (entry.preflight ? ". Preflight: " + entry.preflight : "")

    MouseArea {
        anchors.fill: parent
        acceptedButtons: Qt.RightButton
        onClicked: row.menuRequested()
    }
    DragStartArea {
        id: dragArea

        anchors { fill: parent; rightMargin: row.columns.actionsColumnWidth + row.columns.tableMargin }
        onClicked: mouse => row.picked(mouse.modifiers)
        onDoubleClicked: row.queueRequested()
        onDragRequested: row.dragRequested(dragArea)
    }
    Row {
        x: row.columns.tableMargin
        height: parent.height
        spacing: row.columns.tableColumnSpacing

        ThemeText {
            anchors.verticalCenter: parent.verticalCenter
            width: row.columns.checkboxColumnWidth
            text: row.selected ? "☑" : "☐"
            color: row.selected ? row.primaryColor : row.secondaryColor
            font.pixelSize: KestThemeLibrary.scaled(15)
        }
        Column {
            anchors.verticalCenter: parent.verticalCenter
            width: row.columns.titleColumnWidth

            ThemeText {
                width: parent.width
                text: row.entry.title
                color: row.primaryColor
                font.pixelSize: KestThemeLibrary.scaled(14)
                font.bold: true
                elide: Text.ElideRight
                maximumLineCount: 1
            }
            ThemeText {
                width: parent.width
                text: row.entry.artist + (row.entry.disc ? "  [" + row.entry.disc + "]" : "")
                color: row.secondaryColor
                font.pixelSize: KestThemeLibrary.scaled(12)
                elide: Text.ElideMiddle
                maximumLineCount: 1
            }
        }
        ThemeText {
            anchors.verticalCenter: parent.verticalCenter
            width: row.columns.providerColumnWidth
            visible: row.columns.providerColumnVisible
            text: row.entry.provider ? "[" + row.entry.provider + "]" : ""
            color: row.secondaryColor
            font.pixelSize: KestThemeLibrary.scaled(13)
            Accessible.name: row.entry.provider ? "Karaoke Provider " + row.entry.provider : "Provider unknown"
        }
        Rectangle {
            id: badge

            anchors.verticalCenter: parent.verticalCenter
            width: row.columns.formatColumnWidth
            height: KestThemeLibrary.scaled(24)
            radius: 6
            opacity: 0.95
            color: SongStatus.formatBadgeColor(row.entry.format, operatorState.sunkenSurfaceColor)

            ThemeText {
                anchors.centerIn: parent
                text: row.entry.format
                color: operatorState.contrastColor("#ffffff", badge.color)
                font.pixelSize: KestThemeLibrary.scaled(11)
                font.bold: true
            }
        }
        Item {
            width: row.columns.preflightColumnWidth
            height: parent.height
            visible: row.columns.preflightColumnVisible

            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: 9
                height: 9
                radius: 5
                visible: row.preflightVisible
                color: row.bad ? KestThemeLibrary.themeTextColor("#ff4d4d")
                     : SongStatus.preflightGood(row.entry.preflight) ? KestThemeLibrary.themeTextColor("#22c55e") : row.secondaryColor
            }
            ThemeText {
                anchors { left: parent.left; leftMargin: 16; right: parent.right; verticalCenter: parent.verticalCenter }
                visible: row.preflightVisible
                text: row.entry.preflight
                color: row.bad ? operatorState.contrastColor(KestThemeLibrary.themeTextColor("#ff7b72"), row.faceColor) : row.secondaryColor
                font.pixelSize: KestThemeLibrary.scaled(13)
                elide: Text.ElideRight
            }
        }
        RowIconButton {
            id: resultActionButton

            anchors.verticalCenter: parent.verticalCenter
            width: 42
            focusPolicy: Qt.NoFocus // the list has a key for it
            commandText: "Song actions"
            commandIcon: "..."
            helpText: "Open song actions"
            Accessible.name: "Song actions for " + row.entry.title
            onClicked: row.menuRequested()
        }
    }
}
