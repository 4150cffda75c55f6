pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// What the media check found. There may be thousands: only the rows in sight are ever read.
SettingsList {
    id: issues

    objectName: "settingsMediaIssueList"
    height: 160
    model: visible ? operatorState.library.preflightIssueCount : 0
    Accessible.name: "Media issues"
    onRowActivated: row => operatorState.library.revealPreflightIssue(row)

    delegate: HoverRow {
        id: issueRow

        required property int index
        readonly property var found: operatorState.library.preflightIssueRows[index] ?? ({})
        readonly property string issue: found.issue ?? ""

        width: issues.rowWidth
        height: Math.max(66, lines.height + 18)
        radius: 6
        rowIndex: index
        current: ListView.isCurrentItem && issues.activeFocus

        RowLayout {
            anchors { fill: parent; margins: 9 }
            spacing: 10

            Rectangle { Layout.fillHeight: true; implicitWidth: 6; radius: 3; color: "#e76f51" }
            Column {
                id: lines

                Layout.fillWidth: true
                spacing: 2

                SettingsText { text: issueRow.issue; color: KestThemeLibrary.themeTextColor("#ffb4a2"); font.bold: true }
                SettingsText {
                    width: parent.width
                    text: (issueRow.found.title || "Untitled") + (issueRow.found.artist ? " - " + issueRow.found.artist : "")
                    elide: Text.ElideRight
                }
                SettingsText {
                    width: parent.width
                    text: (issueRow.issue.includes("CDG") ? issueRow.found.cdgPath : issueRow.found.mediaPath) ?? ""
                    color: KestThemeLibrary.fileItemColor
                    font { family: KestThemeLibrary.monospaceFont; pixelSize: KestThemeLibrary.captionPixelSize }
                    elide: Text.ElideMiddle
                }
            }
            SettingsButton {
                text: "Open Folder"
                leastWidth: 104
                focusPolicy: Qt.NoFocus // The list's own keys do it; Tab must not walk through every issue.
                onClicked: issues.rowActivated(issueRow.index)
            }
        }
    }
}
