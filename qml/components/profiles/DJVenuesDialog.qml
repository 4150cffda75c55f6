import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "RecordRows.js" as RecordRows

/// The venues of the active profile. It shows and hides itself.
OperatorDialogWindow {
    id: venuesWindow

    property var venueRows: []
    readonly property var venue: venueList.highlighted
    readonly property int profileIndex: visible ? activeProfileIndex() : -1

    function activeProfileIndex(): int {
        return operatorState.djProfileRows.findIndex(row => row.isSelected && !row.isDefault)
    }
    function activeVenueId(rows: var): string {
        return rows.find(row => row.isSelected)?.id ?? ""
    }
    function syncName() {
        venueNameField.text = venue?.name ?? ""
    }
    function loadVenue(row: var) {
        nightQuestion.ask(row.name, () => operatorState.loadActiveDJVenue(venueList.indexOfId(row.id)))
    }
    function refreshVenueRows() {
        const rows = RecordRows.copyOf(operatorState.activeDJVenueRows)
        // A venue that has just been made or loaded takes the highlight; else it stays where it is.
        const active = activeVenueId(rows)
        const kept = rows.some(row => row.id === venueList.highlightedId) && (active === "" || active === activeVenueId(venueRows))
        venueRows = rows
        if (!kept)
            venueList.highlightedId = active || (rows[0]?.id ?? "")
        syncName()
    }
    function showVenues() {
        refreshVenueRows()
        show()
        raise()
        requestActivate()
    }

    title: "Kest Venues"
    minimumHeight: 460
    maximumAutoWidth: higComfortableDialogWidth(320 + 54)
    maximumAutoHeight: 620
    childDialogOpen: nightQuestion.visible
    onDismissRequested: hide()
    onVisibleChanged: {
        if (!visible)
            return
        refreshVenueRows()
        venueList.takeKeyboard()
    }

    Connections {
        target: operatorState
        enabled: venuesWindow.visible
        function onChanged() {
            if (RecordRows.differ(operatorState.activeDJVenueRows, venuesWindow.venueRows))
                venuesWindow.refreshVenueRows()
        }
    }
    ColumnLayout {
        anchors { fill: parent; margins: venuesWindow.dialogMargin }
        spacing: venuesWindow.dialogSpacing

        DialogHeader {
            title: "Venues"
            subtitle: operatorState.selectedDJProfileId === "default" ? "Load a DJ profile to manage venues."
                                                                      : "Singer repository for " + operatorState.profileName
            onCloseRequested: venuesWindow.hide()
        }
        Rectangle {
            Layout.fillWidth: true
            Layout.fillHeight: true
            radius: 7
            color: operatorState.surfaceColor

            RowLayout {
                anchors { fill: parent; margins: venuesWindow.panePadding }
                spacing: 18

                RecordListPane {
                    id: venueList

                    Layout.preferredWidth: Math.min(320, 0.28 * venuesWindow.width)
                    Layout.fillHeight: true
                    radius: 6
                    color: operatorState.sunkenSurfaceColor
                    heading: "VENUES"
                    rows: venuesWindow.venueRows
                    rowHeight: 40
                    rowSpacing: 5
                    tagOf: row => (row.isDefault ? "Default - " : "") + (row.shared ? "Shared - " : "") + row.singerCount + " singers"
                    onPicked: venuesWindow.syncName()
                    onActivated: index => venuesWindow.loadVenue(venuesWindow.venueRows[index])
                }
                ColumnLayout {
                    enabled: venuesWindow.profileIndex >= 0
                    spacing: 12

                    ProfileSentence {
                        visible: venuesWindow.profileIndex < 0
                        text: "Load a custom DJ profile before creating venue settings."
                    }
                    OperatorTextField {
                        id: venueNameField

                        Layout.fillWidth: true
                        placeholderText: "Venue name"
                        maximumLength: 80
                        selectByMouse: true
                    }
                    ProfileSentence {
                        readonly property var venue: venuesWindow.venue

                        font.pixelSize: KestThemeLibrary.scaled(13)
                        text: !venue ? "New venues start from the current singer list, queue, and history. Media and Music folders stay with the DJ profile."
                                     : venue.singerCount + " singers, " + venue.historyCount
                                       + " history entries. Each venue owns its singer list, history, and regular status."
                                       + (venue.isDefault ? " This is the default venue for this profile." : "")
                    }
                    OperatorCheckBox {
                        Layout.fillWidth: true
                        text: "Share this Venue singer repository"
                        helpText: "Share singers, regular status, queue, and history with other DJ profiles that use this same venue name."
                        enabled: venuesWindow.venue !== null
                        checked: venuesWindow.venue?.shared ?? false
                        onToggled: {
                            operatorState.setDJVenueShared(venuesWindow.profileIndex, venueList.highlightedIndex, checked, "")
                            checked = Qt.binding(() => venuesWindow.venue?.shared ?? false)
                        }
                    }
                    Flow {
                        Layout.fillWidth: true
                        spacing: 8

                        ProfileButton {
                            usualWidth: 112
                            text: "New Venue"
                            onClicked: operatorState.createDJVenue(venuesWindow.profileIndex, venueNameField.text, "")
                            ignoresSecondClick: true
                        }
                        ProfileButton {
                            usualWidth: 118
                            text: "Save Current"
                            enabled: venuesWindow.venue !== null
                            onClicked: {
                                operatorState.saveDJVenue(venuesWindow.profileIndex, venueList.highlightedIndex, venueNameField.text, "")
                                venuesWindow.syncName()
                            }
                        }
                        ProfileButton {
                            usualWidth: 126
                            text: "Set as Default"
                            helpText: "Load this venue automatically whenever this DJ profile is selected."
                            enabled: venuesWindow.venue !== null && !venuesWindow.venue.isDefault
                            onClicked: operatorState.setDefaultDJVenue(venuesWindow.profileIndex, venueList.highlightedIndex, "")
                        }
                        ProfileButton {
                            usualWidth: 78
                            text: "Load"
                            selected: true
                            enabled: venuesWindow.venue !== null
                            onClicked: venuesWindow.loadVenue(venuesWindow.venue)
                        }
                        ProfileButton {
                            usualWidth: 84
                            text: "Delete"
                            enabled: venuesWindow.venue !== null
                            onClicked: operatorState.deleteDJVenue(venuesWindow.profileIndex, venueList.highlightedIndex, "")
                            ignoresSecondClick: true
                        }
                    }
                    StatusFoot {}
                }
            }
        }
    }

    NightQuestion { id: nightQuestion }
}
