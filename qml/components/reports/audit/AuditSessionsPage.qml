pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "AuditTexts.js" as AuditTexts

/// The sessions that pass the filters, and the report of the selected one.
ColumnLayout {
    id: page

    required property AuditLook look
    required property bool listening ///< The page has the window's keys.
    property var sessions: []
    readonly property int selectedIndex: operatorState.selectedAuditSessionIndex
    readonly property var selectedSessionRow: sessions[selectedIndex] ?? ({})
    readonly property string scrollKey: AuditTexts.sessionScrollKey(selectedSessionRow)

    signal exportRequested()

    function takeKeyboard() {
        filters.takeKeyboard()
    }
    /// The rows are announced with every change of anything, but they change only with the selection's signal.
    function readSessions() {
        sessions = Array.from(operatorState.auditSessionRows)
    }
    function selectSessionIndex(rowIndex: int) {
        if (sessions.length === 0)
            return
        log.reportSearchCursor = -1
        operatorState.selectAuditSession(Math.max(0, Math.min(sessions.length - 1, rowIndex)))
    }
    function moveSessionSelection(delta: int) {
        selectSessionIndex(selectedIndex + delta)
    }

    spacing: 10
    Component.onCompleted: readSessions()

    component PageKey: Shortcut { enabled: page.listening }

    PageKey { sequence: "Up"; onActivated: page.moveSessionSelection(-1) }
    PageKey { sequence: "Down"; onActivated: page.moveSessionSelection(1) }
    PageKey { sequence: "PgUp"; onActivated: log.pageLog(-1) }
    PageKey { sequence: "PgDown"; onActivated: log.pageLog(1) }
    PageKey { sequence: "Home"; enabled: page.listening && !filters.typing; onActivated: page.selectSessionIndex(0) }
    PageKey { sequence: "End"; enabled: page.listening && !filters.typing; onActivated: page.selectSessionIndex(page.sessions.length - 1) }
    PageKey { sequence: "F1"; enabled: page.listening && log.reportMatchCount > 0; onActivated: log.goToReportMatch(-1) }
    PageKey { sequence: "F2"; enabled: page.listening && log.reportMatchCount > 0; onActivated: log.goToReportMatch(1) }

    Connections {
        target: operatorState
        function onAuditSelectionChanged() { page.readSessions() }
    }

    AuditFilterBar {
        id: filters

        look: page.look
        hasMatches: log.reportMatchCount > 0
        onFiltered: log.reportSearchCursor = -1
        onStepRequested: delta => log.goToReportMatch(delta)
    }
    RowLayout {
        spacing: 10

        AuditSessionList {
            Layout.preferredWidth: 340
            Layout.fillHeight: true
            Layout.margins: 10
            look: page.look
            rows: page.sessions
            selectedIndex: page.selectedIndex
            onNavigated: row => page.selectSessionIndex(row)
            onSelectRequested: row => page.selectSessionIndex(row)
        }
        ColumnLayout {
            Layout.margins: 10
            spacing: 8

            AuditReportHeader {
                visible: page.sessions.length > 0
                look: page.look
                row: page.selectedSessionRow
                exportable: log.rowCount > 0
                onExportRequested: page.exportRequested()
            }
            AuditActionLog {
                id: log

                look: page.look
                sessionKey: page.scrollKey
            }
        }
    }
    RowLayout {
        spacing: 8

        ReportLabel {
            Layout.fillWidth: true
            text: AuditTexts.sessionsStatusText(page.sessions)
            quiet: true
            font.pixelSize: page.look.adminSmallFontSize
        }
        AuditButton {
            leastWidth: 106
            leastHeight: 34
            text: "Refresh"
            font.pixelSize: page.look.adminControlFontSize
            Accessible.name: "Refresh session history"
            onClicked: operatorState.refreshAuditSessions()
        }
    }
}
