pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "../../controls/AccessibleListKeys.js" as AccessibleListKeys
import "../../controls/ListScroll.js" as ListScroll
import "AuditTexts.js" as AuditTexts

/// What happened in the selected session, with the searched words marked. Each session's log stays where it was left.
ColumnLayout {
    id: log

    required property AuditLook look
    required property string sessionKey
    property int reportSearchCursor: -1 ///< among the matches; -1 for none
    property var logScrollPositions: ({})
    property string shownKey: ""        ///< Whose place a scroll changes; nobody's while the rows are being replaced.

    readonly property var rows: operatorState.auditActionRows
    readonly property int rowCount: rows.length
    readonly property var matches: Array.from(operatorState.auditReportMatchRows)
    readonly property int reportMatchCount: matches.length
    readonly property int activeReportIndex: matches[Math.min(reportSearchCursor, matches.length - 1)] ?? -1
    readonly property string searchText: operatorState.auditSessionSearchText
    readonly property var words: AuditTexts.searchTokens(searchText)
    readonly property real logMaxY: Math.max(0, auditActionList.contentHeight - auditActionList.height)
    readonly property real offset: ListScroll.place(auditActionList)

    function scrollTo(y: real) { ListScroll.scrollTo(auditActionList, y) }
    function pageLog(delta: int) {
        scrollTo(offset + delta * Math.max(1, auditActionList.height - 64))
    }
    function showMatch(cursor: int) {
        reportSearchCursor = cursor
        auditActionList.currentIndex = activeReportIndex
        auditActionList.positionViewAtIndex(activeReportIndex, ListView.Contain)
    }
    function goToReportMatch(delta: int) {
        if (matches.length > 0)
            showMatch(AuditTexts.steppedCursor(reportSearchCursor, delta, matches.length))
    }
    function jumpToReportIndex(rowIndex: int) {
        if (matches.includes(rowIndex))
            showMatch(matches.indexOf(rowIndex))
    }

    function saveCurrentLogPosition() {
        if (shownKey)
            logScrollPositions[shownKey] = offset
        shownKey = ""
        Qt.callLater(restoreSelectedLogPosition)
    }
    function restoreSelectedLogPosition() {
        auditActionList.model = rowCount
        auditActionList.forceLayout()
        scrollTo(logScrollPositions[sessionKey] ?? 0)
        shownKey = sessionKey
    }

    spacing: 8
    onSessionKeyChanged: saveCurrentLogPosition()
    onRowCountChanged: saveCurrentLogPosition()

    component Heading: ReportLabel {
        quiet: true
        font { pixelSize: log.look.adminTinyFontSize; bold: true }
    }

    RowLayout {
        Layout.leftMargin: 10
        spacing: log.look.logColumnGap

        Heading { text: "Time"; Layout.preferredWidth: log.look.logTimeColumnWidth }
        Heading { text: "Event"; Layout.preferredWidth: log.look.logEventColumnWidth }
        Heading { text: "Singer"; Layout.preferredWidth: log.look.logSingerColumnWidth }
        Heading { text: "Song / artist"; Layout.fillWidth: true }
    }
    RowLayout {
        spacing: log.look.logColumnGap

        ListView {
            id: auditActionList

            objectName: "auditActionList"
            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            activeFocusOnTab: true
            keyNavigationEnabled: false
            highlightFollowsCurrentItem: false
            reuseItems: true
            Accessible.role: Accessible.List
            Accessible.name: "Session report details"
            Keys.onPressed: event => AccessibleListKeys.handleNavigation(auditActionList, event)

            delegate: AuditLogRow {
                required property int index

                width: auditActionList.width
                look: log.look
                row: log.rows[index] ?? ({})
                words: log.words
                even: index % 2 === 0
                active: index === log.activeReportIndex
            }
        }
        OccurrenceRail {
            Layout.preferredWidth: log.look.logRailWidth
            Layout.fillHeight: true
            accent: log.look.searchAccent
            offset: log.offset
            range: log.logMaxY
            rowCount: log.rowCount
            matches: log.matches
            activeRow: log.activeReportIndex
            onScrollRequested: y => log.scrollTo(y)
            onJumpRequested: row => log.jumpToReportIndex(row)
        }
    }
}
