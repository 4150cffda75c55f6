import QtQuick

SettingsPane {
    id: pane

    signal clearRequested()

    gridName: "statisticsSettingsGrid"

    SettingsSectionHeader { text: "Statistics"; gapAbove: 0 }
    SettingsOptionRow {
        label: "Save statistics snapshots"
        checked: operatorState.statisticsPersistenceEnabled
        commitChecked: on => operatorState.statisticsPersistenceEnabled = on
    }
    SettingsOptionRow {
        label: "Include singer top lists"
        enabled: operatorState.statisticsPersistenceEnabled
        checked: operatorState.statisticsSaveSingers
        commitChecked: on => operatorState.statisticsSaveSingers = on
    }
    SettingsOptionRow {
        label: "Include song top lists"
        enabled: operatorState.statisticsPersistenceEnabled
        checked: operatorState.statisticsSaveSongs
        commitChecked: on => operatorState.statisticsSaveSongs = on
    }
    SettingsOptionRow {
        label: "Include artist top lists"
        enabled: operatorState.statisticsPersistenceEnabled
        checked: operatorState.statisticsSaveArtists
        commitChecked: on => operatorState.statisticsSaveArtists = on
    }
    SettingsNumberRow {
        label: "Snapshot limit"
        minimumValue: 25
        maximumValue: 10000
        currentValue: operatorState.statisticsSnapshotLimit
        commitValue: value => operatorState.statisticsSnapshotLimit = value
    }
    SettingsButtons {
        SettingsButton { text: "Open Statistics"; leastWidth: 140; onClicked: operatorState.showStatisticsDialog() }
        SettingsButton {
            text: "Capture Now"
            leastWidth: 112
            enabled: operatorState.statisticsPersistenceEnabled && operatorState.statisticsPlayCount > 0
            onClicked: operatorState.captureStatisticsSnapshotNow()
        }
        SettingsButton {
            text: "Clear Snapshots"
            leastWidth: 132
            enabled: operatorState.statisticsSnapshotRows.length > 0
            onClicked: pane.clearRequested()
        }
    }
}
