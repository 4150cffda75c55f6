import QtQuick

SettingsPane {
    gridName: "remoteSettingsGrid"

    SettingsSectionHeader { text: "Remote Queue"; gapAbove: 0 }
    SettingsOptionRow {
        label: "Accept remote requests"
        checked: operatorState.remoteQueueEnabled
        commitChecked: on => operatorState.remoteQueueEnabled = on
    }
    SettingsNumberRow {
        label: "Server port"
        minimumValue: 1024
        maximumValue: 65535
        currentValue: operatorState.remoteQueuePort
        commitValue: value => operatorState.remoteQueuePort = value
    }
    SettingsNote { text: operatorState.remoteQueueStatus }
    SettingsButtons {
        SettingsButton { text: "Open Remote Queue"; leastWidth: 150; onClicked: operatorState.showRemoteQueue() }
    }
}
