pragma ComponentBehavior: Bound
import QtQuick

/// One thing that happened in a session.
Rectangle {
    id: line

    required property AuditLook look
    required property var row
    required property var words
    required property bool even
    required property bool active ///< the occurrence that the search stands on
    readonly property var pattern: look.sessionPattern((row.event ?? "").toLowerCase())

    height: look.heightened(64)
    radius: 5
    color: active ? look.searchFill : even ? look.translucentColor(operatorState.raisedColor, 0.22) : "transparent"
    border { width: active ? 1 : 0; color: look.searchAccent }
    Accessible.role: Accessible.ListItem
    Accessible.name: row.action ?? ""

    component Marked: HighlightedLabel {
        words: line.words
        markColor: line.look.searchAccent
        markTextColor: line.look.searchText
        font.pixelSize: line.look.adminSmallFontSize
    }

    ReportLabel {
        id: time

        x: 10
        width: line.look.logTimeColumnWidth
        height: parent.height
        text: line.row.when || "—"
        quiet: true
        font.pixelSize: line.look.adminSmallFontSize
        fontSizeMode: Text.HorizontalFit
    }
    Rectangle {
        id: event

        anchors { left: time.right; leftMargin: line.look.logColumnGap; verticalCenter: parent.verticalCenter }
        width: line.look.logEventColumnWidth
        height: Math.max(28, line.look.adminTinyFontSize + 12)
        radius: height / 2
        color: line.pattern.fill

        ReportLabel {
            anchors { fill: parent; leftMargin: 14; rightMargin: 10 }
            text: line.row.event || "Status"
            color: operatorState.contrastColor(line.pattern.accent, operatorState.canvasColor)
            font { pixelSize: line.look.adminTinyFontSize; bold: true }
            fontSizeMode: Text.HorizontalFit
        }
    }
    Marked {
        id: singer

        anchors { left: event.right; leftMargin: line.look.logColumnGap; verticalCenter: parent.verticalCenter }
        width: line.look.logSingerColumnWidth
        plain: line.row.singer || "—"
        font.bold: !!line.row.singer
    }
    Column {
        anchors { left: singer.right; leftMargin: line.look.logColumnGap; right: parent.right; rightMargin: 10 }
        anchors.verticalCenter: parent.verticalCenter
        spacing: 2

        Marked {
            width: parent.width
            plain: line.row.title || line.row.action || "—"
            font.bold: !!line.row.title
        }
        Marked {
            width: parent.width
            visible: plain !== ""
            plain: [line.row.artist, line.row.duration].filter(part => part).join(" · ")
            quiet: true
            font.pixelSize: line.look.adminTinyFontSize
        }
    }
}
