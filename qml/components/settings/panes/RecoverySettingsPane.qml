import QtQuick

SettingsPane {
    SettingsSectionHeader { text: "Event Recovery"; gapAbove: 0 }
    SettingsOptionRow {
        label: "Restore last event at startup"
        checked: operatorState.automaticallyLoadLastSession
        commitChecked: on => operatorState.automaticallyLoadLastSession = on
    }
    SettingsOptionRow {
        label: "Save event on quit"
        checked: operatorState.saveSessionOnQuit
        commitChecked: on => operatorState.saveSessionOnQuit = on
    }
    SettingsNote { text: operatorState.recoveryStatus }
    SettingsButtons {
        SettingsButton { text: "Open Sessions"; leastWidth: 190; onClicked: operatorState.showSessionDialog() }
    }
}
