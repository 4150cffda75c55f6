pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Tonight's latest performances, and the nights in the archives.
Rectangle {
    id: pane

    required property bool active ///< The window is on screen.
    required property var historyRows

    signal restoreRequested(string name)

    radius: 7
    color: operatorState.surfaceColor

    component Heading: ReportLabel { font { pixelSize: KestThemeLibrary.scaled(13); bold: true } }
    component Notice: ReportLabel {
        Layout.fillWidth: true
        quiet: true
        horizontalAlignment: Text.AlignHCenter
    }

    ColumnLayout {
        anchors { fill: parent; margins: 12 }
        spacing: 8

        Heading { text: "SESSION HISTORY SUMMARY" }
        Notice { Layout.preferredHeight: KestThemeLibrary.scaled(48); text: "No performances recorded yet"; visible: pane.historyRows.length === 0 }
        ReportList {
            id: historySummaryList

            Layout.fillWidth: true
            Layout.preferredHeight: Math.min(260, 0.4 * pane.height, count * (58 + spacing))
            visible: pane.historyRows.length > 0
            spacing: 4
            keyOf: row => String(row.id)
            rows: pane.historyRows
            Accessible.name: "Session history summary"

            delegate: HoverRow {
                id: line

                required property int index
                required property string rowKey
                readonly property var row: historySummaryList.rowOf(rowKey)

                width: historySummaryList.width
                height: Math.max(58, texts.implicitHeight + 8)
                rowIndex: index
                selected: ListView.isCurrentItem
                evenColor: operatorState.raisedColor
                oddColor: operatorState.surfaceColor

                GridLayout {
                    id: texts

                    anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter; margins: 8 }
                    columns: 2
                    rowSpacing: 2

                    ReportLabel { Layout.preferredWidth: KestThemeLibrary.scaled(84); text: line.row.played ?? ""; quiet: true; font.pixelSize: KestThemeLibrary.scaled(12) }
                    ReportLabel { Layout.fillWidth: true; text: line.row.singer ?? ""; font.bold: true }
                    ReportLabel {
                        Layout.fillWidth: true
                        Layout.columnSpan: 2
                        text: (line.row.artist ? line.row.artist + " - " : "") + line.row.title
                        quiet: true
                        font.pixelSize: KestThemeLibrary.scaled(13)
                    }
                }
                MouseArea {
                    anchors.fill: parent
                    onPressed: historySummaryList.forceActiveFocus()
                    onClicked: historySummaryList.currentIndex = line.index
                    onDoubleClicked: operatorState.showHistoryDialog()
                }
            }
        }
        Rectangle { Layout.fillWidth: true; implicitHeight: 1; color: operatorState.borderColor }
        Heading { text: "ARCHIVED SESSIONS" }
        Notice { Layout.fillHeight: true; text: "No archived sessions"; visible: archiveList.rows.length === 0 }
        SessionArchiveList {
            id: archiveList

            Layout.fillWidth: true
            Layout.fillHeight: true
            visible: rows.length > 0
            active: pane.active
            onRestoreRequested: name => pane.restoreRequested(name)
        }
        OperatorButton {
            objectName: "sessionRestoreButton"
            Layout.alignment: Qt.AlignRight
            Layout.preferredWidth: Math.max(168, implicitWidth)
            text: "Restore Selected"
            enabled: archiveList.currentIndex >= 0 && !operatorState.library.indexing
            onClicked: archiveList.restoreCurrent()
        }
    }
}
