pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The profiles or the venues. The highlight stays with its record, whatever happens to the rows around it.
Rectangle {
    id: pane

    required property string heading
    required property var rows  ///< each with `id`, `name` and `isSelected`
    required property var tagOf ///< what stands beside a row's name
    property int rowHeight: KestThemeLibrary.scaled(48)
    property alias rowSpacing: list.spacing
    property string highlightedId: ""
    readonly property int highlightedIndex: indexOfId(highlightedId)
    readonly property var highlighted: rows[highlightedIndex] ?? null

    signal picked()             ///< the operator has moved the highlight
    signal activated(int index) ///< by a double click or Return

    function indexOfId(id: string): int {
        return rows.findIndex(row => row.id === id)
    }
    function pick(id: string) {
        highlightedId = id
        picked()
    }
    function takeKeyboard() {
        list.forceActiveFocus()
    }

    radius: 7
    color: operatorState.surfaceColor

    ColumnLayout {
        anchors { fill: parent; margins: 10 }
        spacing: 8

        ReportLabel { text: pane.heading; font { pixelSize: KestThemeLibrary.scaled(13); bold: true } }
        ReportList {
            id: list

            function followHighlight() {
                currentIndex = indexOfKey(pane.highlightedId)
            }

            Layout.fillWidth: true
            Layout.fillHeight: true
            rows: pane.rows
            keyOf: row => row.id
            Accessible.name: pane.heading

            onRowsShown: followHighlight()
            onNavigated: row => pane.pick(pane.rows[row].id)
            Keys.onReturnPressed: {
                if (pane.highlighted)
                    pane.activated(pane.highlightedIndex)
            }

            Connections {
                target: pane
                function onHighlightedIdChanged() {
                    list.followHighlight()
                    list.positionViewAtIndex(list.currentIndex, ListView.Contain)
                }
            }

            delegate: HoverRow {
                id: entry

                required property int index
                required property string rowKey
                readonly property var record: list.rowOf(rowKey)

                width: list.width
                height: pane.rowHeight
                rowIndex: index
                selected: rowKey === pane.highlightedId
                current: record.isSelected === true
                // The active record is told by its bold name and edge; only what the buttons act on is filled.
                color: selected ? selectedColor : rowHovered ? hoverColor : idleColor
                evenColor: operatorState.raisedColor
                oddColor: operatorState.surfaceColor
                Accessible.role: Accessible.ListItem
                Accessible.name: record.name ?? ""

                RowLayout {
                    anchors { fill: parent; leftMargin: 8; rightMargin: 8 }

                    ReportLabel {
                        Layout.fillWidth: true
                        text: entry.record.name ?? ""
                        font.bold: entry.current
                        fontSizeMode: Text.HorizontalFit
                        minimumPixelSize: KestThemeLibrary.scaled(12)
                    }
                    ReportLabel { text: pane.tagOf(entry.record); quiet: true; font.pixelSize: KestThemeLibrary.scaled(11) }
                }
                MouseArea {
                    anchors.fill: parent
                    onClicked: {
                        pane.pick(entry.rowKey)
                        list.forceActiveFocus()
                    }
                    onDoubleClicked: pane.activated(entry.index)
                }
            }
        }
    }
}
