import QtQuick

SettingsPane {
    SettingsSectionHeader { text: "Event Recovery"; gapAbove: 0 }
    SettingsOptionRow {
        label: "Restore last session at startup"
        checked: operatorState.automaticallyLoadLastSession
        commitChecked: on => operatorState.automaticallyLoadLastSession = on
    }
    SettingsOptionRow {
        label: "Save session on quit"
        checked: operatorState.saveSessionOnQuit
        commitChecked: on => operatorState.saveSessionOnQuit = on
    }
    SettingsNote { text: operatorState.recoveryStatus }
    SettingsButtons {
        SettingsButton { text: "Open Session Management"; leastWidth: 190; onClicked: operatorState.showSessionDialog() }
    }
}
