pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The archived nights. The current row stays with its night when they are listed anew.
ReportList {
    id: archiveList

    required property bool active
    property string currentName: ""
    readonly property int revision: active ? operatorState.recoveryArchiveRevision : -1

    signal restoreRequested(string name)

    function restoreCurrent() {
        if (currentIndex >= 0)
            restoreRequested(rows[currentIndex].name)
    }
    function choose(name: string) {
        currentName = name
        currentIndex = indexOfKey(name)
    }

    objectName: "polishArchiveList"
    spacing: 4
    keyOf: row => row.name
    Accessible.name: "Archived sessions"

    onRevisionChanged: {
        if (revision >= 0)
            rows = Array.from(operatorState.recoveryArchiveRows)
    }
    onRowsShown: choose(currentName)
    onNavigated: row => choose(rows[row].name)
    Keys.onReturnPressed: restoreCurrent()
    Keys.onEnterPressed: restoreCurrent()

    delegate: HoverRow {
        id: line

        required property int index
        required property string rowKey
        readonly property var row: archiveList.rowOf(rowKey)

        objectName: "sessionArchiveRow" + index
        width: archiveList.width
        height: Math.max(52, archiveContent.implicitHeight + 12)
        rowIndex: index
        selected: ListView.isCurrentItem
        evenColor: operatorState.raisedColor
        oddColor: operatorState.surfaceColor
        Accessible.role: Accessible.ListItem
        Accessible.name: `${row.date}. ${row.singers} singers. ${row.queue} queued, ${row.history} history. ${row.preview}`
        ToolTip.delay: 700
        ToolTip.text: row.preview || "No singers"
        ToolTip.visible: rowHovered

        ColumnLayout {
            id: archiveContent

            anchors { fill: parent; margins: 6 }
            spacing: 2

            ReportLabel { Layout.fillWidth: true; text: line.row.date ?? ""; font.bold: true }
            ReportLabel {
                Layout.fillWidth: true
                text: `${line.row.singers} singers · ${line.row.queue} queued · ${line.row.history} history`
                      + (line.row.hasCurrent ? " · loaded song" : "")
                quiet: true
                font.pixelSize: KestThemeLibrary.scaled(12)
            }
        }
        MouseArea {
            anchors.fill: parent
            onPressed: archiveList.forceActiveFocus()
            onClicked: archiveList.choose(line.rowKey)
            onDoubleClicked: archiveList.restoreRequested(line.rowKey)
        }
    }
}
