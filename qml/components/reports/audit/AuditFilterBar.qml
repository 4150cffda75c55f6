pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "AuditTexts.js" as AuditTexts

/// Narrows the sessions by profile, text, date and counts. The values in force are the operator state's.
ColumnLayout {
    id: bar

    required property AuditLook look
    required property bool hasMatches
    readonly property bool typing: sessionSearchField.activeFocus
    readonly property string preset: operatorState.auditSessionDatePreset
    readonly property string profile: operatorState.auditSessionProfileFilter
    readonly property int singers: operatorState.auditSessionMinimumSingers
    readonly property int songs: operatorState.auditSessionMinimumSongs

    signal filtered()
    signal stepRequested(int delta) ///< through the occurrences of the search

    function takeKeyboard() {
        sessionSearchField.forceActiveFocus()
    }
    /// What `change` does not name stays as it is.
    function updateSessionFilters(change: var) {
        filtered()
        operatorState.setAuditSessionFilters(sessionSearchField.text, change.preset ?? preset, change.singers ?? singers,
                                             change.songs ?? songs, change.profile ?? profile)
    }

    spacing: 10

    component FilterButton: AuditButton {
        leastHeight: sessionSearchField.height
        font.pixelSize: bar.look.adminSmallFontSize
    }
    component DateButton: FilterButton {
        required property string preset

        leastWidth: 92
        selected: bar.preset === preset
        Accessible.name: "Show " + text + " sessions"
        onClicked: bar.updateSessionFilters({ preset: preset })
    }
    component ProfileItem: NamedMenuItem {
        required property string profileId

        checkable: true
        checked: bar.profile === profileId
        onTriggered: {
            bar.updateSessionFilters({ profile: profileId })
            checked = Qt.binding(() => bar.profile === profileId)
        }
    }

    Flow {
        Layout.fillWidth: true
        spacing: 6

        FilterButton {
            id: profileFilterButton

            width: Math.min(implicitWidth, 260)
            leastWidth: 154
            text: AuditTexts.profileFilterLabel(bar.profile, operatorState.djProfileRows)
            helpText: "Filter sessions by profile"
            onClicked: {
                profiles.model = Array.from(operatorState.djProfileRows)
                profileFilterMenu.open()
            }

            OperatorContextMenu {
                id: profileFilterMenu

                y: profileFilterButton.height

                ProfileItem { text: "All Profiles"; profileId: "all" }
                MenuSeparator {}
                Repeater {
                    id: profiles

                    ProfileItem {
                        required property var modelData

                        text: modelData.name || "Profile"
                        profileId: modelData.id
                    }
                }
            }
        }
        AuditField {
            id: sessionSearchField

            objectName: "sessionSearchField"
            width: 320
            look: bar.look
            text: operatorState.auditSessionSearchText
            helpText: "Search sessions"
            placeholderText: "Search sessions..."
            onTextEdited: bar.updateSessionFilters({})
            onAccepted: bar.updateSessionFilters({})
        }
        FilterButton {
            text: "↑"
            helpText: "Previous search occurrence (F1)"
            enabled: bar.hasMatches
            Accessible.name: "Previous report search result"
            onClicked: bar.stepRequested(-1)
        }
        FilterButton {
            text: "↓"
            helpText: "Next search occurrence (F2)"
            enabled: bar.hasMatches
            Accessible.name: "Next report search result"
            onClicked: bar.stepRequested(1)
        }
        DateButton { text: "Today"; preset: "today" }
        DateButton { text: "Yesterday"; preset: "yesterday"; leastWidth: 118 }
        DateButton { text: "7 Days"; preset: "pastWeek" }
        DateButton { text: "Month"; preset: "thisMonth" }
        DateButton { text: "Year"; preset: "thisYear" }
        FilterButton {
            leastWidth: 88
            text: "Clear"
            Accessible.name: "Clear session filters"
            onClicked: {
                bar.filtered()
                operatorState.clearAuditSessionFilters()
            }
        }
    }
    RowLayout {
        spacing: 20

        CountFilterPill {
            look: bar.look
            label: "Singers ≥"
            value: bar.singers
            onDecrease: bar.updateSessionFilters({ singers: value - 1 })
            onIncrease: bar.updateSessionFilters({ singers: value + 1 })
            onPreset: bar.updateSessionFilters({ singers: 20 })
        }
        CountFilterPill {
            look: bar.look
            label: "Songs ≥"
            value: bar.songs
            onDecrease: bar.updateSessionFilters({ songs: value - 1 })
            onIncrease: bar.updateSessionFilters({ songs: value + 1 })
            onPreset: bar.updateSessionFilters({ songs: 20 })
        }
        ReportLabel {
            Layout.fillWidth: true
            text: bar.singers > 0 || bar.songs > 0 ? "Showing sessions that meet the count filters" : "Count filters off"
            quiet: true
            font.pixelSize: bar.look.adminSmallFontSize
            horizontalAlignment: Text.AlignRight
        }
    }
}
