import QtQuick
import "../SettingsValues.js" as SettingsValues

SettingsPane {
    id: pane

    readonly property var recording: operatorState.recording
    readonly property var formats: recording.formatOptions

    signal folderRequested()

    SettingsSectionHeader { text: "Recording"; gapAbove: 0 }
    SettingsPathRow {
        label: "Save recordings to"
        path: pane.recording.destinationFolder

        SettingsButton { text: "Choose"; leastWidth: 82; onClicked: pane.folderRequested() }
        SettingsButton { text: "Open"; leastWidth: 72; onClicked: pane.recording.openDestinationFolder() }
        SettingsButton { text: "Reset"; leastWidth: 72; onClicked: pane.recording.resetDestinationFolder() }
    }
    SettingsChoiceRow {
        label: "Recording format"
        boxWidth: 260
        options: pane.formats.map(format => ({ id: format.id, title: format.label }))
        currentId: pane.recording.defaultFormat
        commitId: id => pane.recording.setDefaultFormat(id)

        SettingsText {
            text: pane.formats[SettingsValues.optionIndex(pane.formats, pane.recording.defaultFormat)]?.supported ? "Available" : "Planned"
            secondary: true
            font.pixelSize: KestThemeLibrary.smallPixelSize
        }
    }
    SettingsCheckRow {
        label: "Split sources into separate tracks"
        checked: pane.recording.splitTracks
        commitChecked: on => pane.recording.setSplitTracks(on)
    }
    SettingsCheckRow {
        label: "Include audio input devices"
        checked: pane.recording.includeDeviceInputs
        commitChecked: on => pane.recording.setIncludeDeviceInputs(on)
    }
    SettingsCheckRow {
        label: "Include app audio sources"
        checked: pane.recording.includeAppSources
        commitChecked: on => pane.recording.setIncludeAppSources(on)
    }
    SettingsCheckRow {
        label: "Start with singer playback"
        checked: pane.recording.autoStartWithPerformance
        commitChecked: on => pane.recording.setAutoStartWithPerformance(on)
    }
    SettingsCheckRow {
        label: "Open folder after stop"
        checked: pane.recording.openFolderAfterStop
        commitChecked: on => pane.recording.setOpenFolderAfterStop(on)
    }

    SettingsSectionHeader { text: "Recording Controls" }
    SettingsButtons {
        SettingsButton {
            text: pane.recording.armed ? "Stop Recording" : "Start Recording"
            leastWidth: 150
            prominent: !pane.recording.armed
            destructive: pane.recording.armed
            onClicked: pane.recording.armed ? pane.recording.stop() : pane.recording.start()
        }
        SettingsButton { text: "Recording Dialog"; leastWidth: 150; onClicked: pane.recording.showDialog() }
        SettingsButton { text: "Preview"; leastWidth: 96; onClicked: pane.recording.openPreview() }
    }
    SettingsNote { text: pane.recording.status }
}
