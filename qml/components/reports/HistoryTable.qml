pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The columns and rows of the History window.
ColumnLayout {
    id: table

    required property var rows
    required property int selectedIndex

    readonly property int playedWidth: KestThemeLibrary.scaled(90)
    readonly property int singerWidth: KestThemeLibrary.scaled(170)

    signal selectRequested(int row)
    signal replayRequested(int row)

    function replayCurrent() {
        const row = historyList.currentIndex
        if (row < 0)
            return
        selectRequested(row)
        replayRequested(row)
    }
    function followSelection() {
        historyList.currentIndex = selectedIndex < historyList.count ? selectedIndex : -1
    }

    spacing: 10
    onSelectedIndexChanged: followSelection()

    component Heading: ReportLabel {
        quiet: true
        font { pixelSize: KestThemeLibrary.scaled(12); bold: true }
    }

    Rectangle {
        Layout.fillWidth: true
        implicitHeight: 34
        color: operatorState.surfaceColor

        RowLayout {
            anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
            spacing: 10

            Heading { text: "Played"; Layout.preferredWidth: table.playedWidth }
            Heading { text: "Singer"; Layout.preferredWidth: table.singerWidth }
            Heading { text: "Title"; Layout.fillWidth: true }
        }
    }
    ReportList {
        id: historyList

        objectName: "historyPolishList"
        Layout.fillWidth: true
        Layout.fillHeight: true
        spacing: 2
        cacheBuffer: Math.max(2 * height, 240)
        keyOf: row => String(row.id)
        rows: table.rows
        Accessible.name: "History"
        onRowsShown: table.followSelection()
        onNavigated: row => table.selectRequested(row)
        Keys.onReturnPressed: table.replayCurrent()
        Keys.onEnterPressed: table.replayCurrent()

        delegate: HoverRow {
            id: line

            required property int index
            required property string rowKey
            readonly property var row: historyList.rowOf(rowKey)

            width: historyList.width
            height: KestThemeLibrary.scaled(42)
            rowIndex: index
            selected: index === table.selectedIndex
            current: ListView.isCurrentItem
            evenColor: operatorState.raisedColor
            oddColor: operatorState.surfaceColor
            Accessible.role: Accessible.ListItem
            Accessible.name: [row.played, row.singer, row.title].join(", ")

            RowLayout {
                anchors { fill: parent; leftMargin: 10; rightMargin: 10 }
                spacing: 10

                ReportLabel { Layout.preferredWidth: table.playedWidth; text: line.row.played ?? ""; quiet: true; font.pixelSize: KestThemeLibrary.scaled(12) }
                ReportLabel { Layout.preferredWidth: table.singerWidth; text: line.row.singer ?? ""; font { pixelSize: KestThemeLibrary.scaled(13); bold: true } }
                ColumnLayout {
                    spacing: 0

                    ReportLabel { Layout.fillWidth: true; text: line.row.title ?? ""; font { pixelSize: KestThemeLibrary.scaled(13); bold: true } }
                    ReportLabel { Layout.fillWidth: true; text: line.row.artist || "Unknown"; quiet: true; font.pixelSize: KestThemeLibrary.scaled(11) }
                }
            }
            MouseArea {
                anchors.fill: parent
                onPressed: historyList.forceActiveFocus()
                onClicked: table.selectRequested(line.index)
                onDoubleClicked: table.replayRequested(line.index)
            }
        }
    }
}
