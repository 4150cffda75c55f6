pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "AuditTexts.js" as AuditTexts

/// Whose session it was, and its five figures.
ColumnLayout {
    id: header

    required property AuditLook look
    required property var row
    required property bool exportable
    readonly property var start: AuditTexts.sessionDateParts(row.sessionStart)
    readonly property var end: AuditTexts.sessionDateParts(AuditTexts.summaryEndValue(row))

    signal exportRequested()

    Layout.fillHeight: false
    spacing: 10

    component Chip: SessionSummaryChip {
        required property string patternName

        look: header.look
        detail: label
        pattern: header.look.sessionPattern(patternName)
    }

    RowLayout {
        spacing: 8

        ReportLabel {
            Layout.fillWidth: true
            text: AuditTexts.selectedSessionHeading(header.row)
            font { pixelSize: header.look.adminHeaderFontSize + 5; bold: true }
        }
        AuditButton {
            objectName: "auditExportButton"
            leastWidth: 104
            leastHeight: 34
            text: "Export"
            helpText: "Export this session report"
            enabled: header.exportable
            font.pixelSize: header.look.adminSmallFontSize
            Accessible.name: "Export selected session report"
            onClicked: header.exportRequested()
        }
    }
    RowLayout {
        spacing: 12

        Chip { label: "Singers"; value: header.row.singerCount ?? "—"; patternName: "singers" }
        Chip { label: "Performances"; value: header.row.performedCount ?? header.row.recordedCount ?? "—"; patternName: "performed" }
        Chip { label: "Failures"; value: header.row.failedCount ?? "—"; patternName: "failures" }
        Chip { label: "Session Start"; value: header.start.date; detail: header.start.time; detailLarge: true; patternName: "sessionStart" }
        Chip { label: "Last Performance"; value: header.end.date; detail: header.end.time; detailLarge: true; patternName: "sessionEnd" }
    }
}
