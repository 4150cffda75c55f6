pragma ComponentBehavior: Bound
import QtQuick
import "../SettingsValues.js" as SettingsValues

SettingsPane {
    id: pane

    readonly property var outputs: operatorState.audioOutputOptions

    SettingsSectionHeader { text: "Audio Output"; gapAbove: 0 }
    Row {
        width: parent.width
        spacing: 22

        Column {
            id: choice

            width: Math.min(300, 0.4 * parent.width)
            spacing: 10

            SettingsText { objectName: SettingsValues.anchorName(text); text: "Main audio device" }
            SettingsComboBox {
                objectName: "audioOutputCombo"
                width: parent.width
                options: pane.outputs
                storedId: operatorState.audioOutputDeviceId
                Accessible.name: "Main audio device"
                onCommitted: id => operatorState.audioOutputDeviceId = id
            }
            SettingsNote { text: "Current route: " + operatorState.audioOutputDeviceName; font.pixelSize: KestThemeLibrary.smallPixelSize }
            SettingsButton { text: "Refresh"; leastWidth: 100; onClicked: operatorState.refreshAudioOutputDevices() }
        }
        Column {
            width: parent.width - choice.width - parent.spacing
            spacing: 8

            SettingsSectionHeader { text: "Detected Outputs"; gapAbove: 0 }
            SettingsList {
                id: audioOutputList

                objectName: "audioOutputList"
                height: 386 - y
                spacing: 5
                model: pane.outputs.length
                Accessible.name: "Audio outputs"
                onRowActivated: row => operatorState.audioOutputDeviceId = pane.outputs[row].id

                delegate: AudioOutputRow {
                    required property int index

                    width: audioOutputList.rowWidth
                    rowIndex: index
                    output: pane.outputs[index] ?? ({})
                    current: activeFocus
                    onChosen: audioOutputList.rowActivated(index)
                }
            }
        }
    }
}
