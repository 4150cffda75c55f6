pragma ComponentBehavior: Bound
import QtQuick

/// A card for each session.
ReportList {
    id: auditSessionList

    required property AuditLook look
    required property int selectedIndex

    signal selectRequested(int row)

    function sessionCardColor(row: var, rowIndex: int, hovered: bool): color {
        if (rowIndex === selectedIndex)
            return Qt.lighter(operatorState.selectionColor, hovered ? 1.12 : 1)
        if (row.live)
            return look.translucentColor(look.sessionPattern("live").accent, hovered ? 0.22 : 0.14)
        if (hovered)
            return look.translucentColor(operatorState.textPrimaryColor, 0.08)
        return look.translucentColor(operatorState.raisedColor, rowIndex % 2 === 0 ? 0.42 : 0.24)
    }
    function followSelection() {
        currentIndex = Math.min(selectedIndex, count - 1)
        positionViewAtIndex(currentIndex, ListView.Contain)
    }

    objectName: "auditSessionList"
    spacing: 8
    Accessible.name: "Session history"
    onSelectedIndexChanged: Qt.callLater(followSelection)
    onCountChanged: Qt.callLater(followSelection)

    delegate: Rectangle {
        id: sessionRow

        required property int index
        required property string rowKey
        readonly property var row: auditSessionList.rowOf(rowKey)

        width: auditSessionList.width
        height: Math.max(82, lines.height + 16)
        radius: 8
        color: auditSessionList.sessionCardColor(row, index, sessionMouse.containsMouse)
        Accessible.role: Accessible.ListItem
        Accessible.name: row.name + ", " + row.summary

        Column {
            id: lines

            anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter; margins: 12 }
            spacing: 3

            ReportLabel {
                width: parent.width
                text: sessionRow.row.name ?? ""
                font { pixelSize: auditSessionList.look.adminBodyFontSize; bold: true }
                fontSizeMode: Text.HorizontalFit
            }
            ReportLabel {
                width: parent.width
                text: sessionRow.row.summary ?? ""
                quiet: true
                font.pixelSize: auditSessionList.look.adminTinyFontSize
                wrapMode: Text.Wrap
                maximumLineCount: 2
            }
        }
        MouseArea {
            id: sessionMouse

            anchors.fill: parent
            hoverEnabled: true
            cursorShape: Qt.PointingHandCursor
            onClicked: {
                auditSessionList.forceActiveFocus()
                auditSessionList.selectRequested(sessionRow.index)
            }
        }
    }
}
