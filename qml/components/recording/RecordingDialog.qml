pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// Starts and stops takes, and chooses where they go and what they hold.
OperatorDialogWindow {
    id: dialog

    readonly property var recording: operatorState.recording
    readonly property int labelWidth: 150

    function optionIndex(options: var, id: string): int {
        return Math.max(0, [...options].findIndex(option => option.id === id))
    }

    objectName: "recordingWindow"
    title: "Kest Recording"
    preferredWidthRatio: 0.64
    preferredHeightRatio: 0.76
    maximumAutoWidth: higComfortableDialogWidth(labelWidth + 270 + 180)
    minimumWidth: 720
    minimumHeight: 520
    visible: recording.dialogVisible
    childDialogOpen: recordingFolderDialog.visible
    onDismissRequested: recording.hideDialog()

    component Caption: ThemeText {
        color: operatorState.textPrimaryColor
        font.pixelSize: KestThemeLibrary.labelPixelSize
    }
    component Command: OperatorButton {
        required property int leastWidth

        Layout.preferredWidth: Math.max(leastWidth, implicitWidth)
    }
    component Section: OperatorSectionHeader { Layout.fillWidth: true }
    component Option: OperatorCheckBox { Layout.fillWidth: true }

    ColumnLayout {
        anchors { fill: parent; margins: dialog.dialogMargin }
        spacing: dialog.dialogSpacing

        DialogHeader {
            title: "Recording"
            onCloseRequested: dialog.dismissRequested()
        }
        RowLayout {
            spacing: 10

            Command {
                objectName: "recordingStartStop"
                leastWidth: 150
                Layout.preferredHeight: 40
                text: dialog.recording.armed ? "Stop Recording" : "Start Recording"
                prominent: !dialog.recording.armed
                destructive: dialog.recording.armed
                onClicked: dialog.recording.armed ? dialog.recording.stop() : dialog.recording.start()
            }
            Command { leastWidth: 120; Layout.preferredHeight: 40; text: "Open Folder"; onClicked: dialog.recording.openDestinationFolder() }
            Command { leastWidth: 96; Layout.preferredHeight: 40; text: "Preview"; onClicked: dialog.recording.openPreview() }
            Item { Layout.fillWidth: true }
            Rectangle {
                implicitWidth: 12
                implicitHeight: 12
                radius: 6
                color: dialog.recording.armed ? operatorState.playbackHotColor : operatorState.borderColor
            }
            Caption { text: dialog.recording.armed ? "Armed" : "Ready"; font.bold: true }
        }
        Caption {
            Layout.fillWidth: true
            text: dialog.recording.status
            color: operatorState.textSecondaryColor
            wrapMode: Text.Wrap
        }
        OperatorScrollView {
            id: form

            readonly property Item focused: activeFocus ? Window.activeFocusItem : null

            Layout.fillWidth: true
            Layout.fillHeight: true
            contentHeight: recordingContent.implicitHeight
            onFocusedChanged: reveal(focused)

            ColumnLayout {
                id: recordingContent

                width: form.width - 14 // beside the scroll bar
                spacing: 18

                Section { text: "Defaults" }
                RowLayout {
                    Caption { text: "Destination"; Layout.preferredWidth: dialog.labelWidth }
                    ThemeText {
                        Layout.fillWidth: true
                        text: dialog.recording.destinationFolder
                        color: KestThemeLibrary.fileItemColor
                        font.pixelSize: KestThemeLibrary.smallPixelSize
                        elide: Text.ElideMiddle
                    }
                    Command { leastWidth: 86; text: "Choose"; onClicked: recordingFolderDialog.open() }
                    Command { leastWidth: 76; text: "Reset"; onClicked: dialog.recording.resetDestinationFolder() }
                }
                RowLayout {
                    Caption { text: "Format"; Layout.preferredWidth: dialog.labelWidth }
                    OperatorComboBox {
                        objectName: "recordingFormat"
                        Layout.preferredWidth: Math.max(270, dialog.higTextWidth(19))
                        model: dialog.recording.formatOptions
                        textRole: "label"
                        currentIndex: dialog.optionIndex(dialog.recording.formatOptions, dialog.recording.defaultFormat)
                        onActivated: index => dialog.recording.setDefaultFormat(dialog.recording.formatOptions[index].id)
                    }
                    Item { Layout.fillWidth: true }
                }
                Section { text: "Tracks" }
                GridLayout {
                    columns: 2
                    columnSpacing: 18
                    rowSpacing: 8

                    Option { text: "Split tracks"; checked: dialog.recording.splitTracks; onToggled: dialog.recording.setSplitTracks(checked) }
                    Option { text: "Device inputs"; checked: dialog.recording.includeDeviceInputs; onToggled: dialog.recording.setIncludeDeviceInputs(checked) }
                    Option { text: "App sources"; checked: dialog.recording.includeAppSources; onToggled: dialog.recording.setIncludeAppSources(checked) }
                    Option { text: "Start with playback"; checked: dialog.recording.autoStartWithPerformance; onToggled: dialog.recording.setAutoStartWithPerformance(checked) }
                }
                Caption {
                    objectName: "recordingNothingConnected"
                    Layout.fillWidth: true
                    visible: !dialog.recording.capabilities.deviceInputAvailable
                    text: "No microphone or line input is connected, so a take will be silent."
                    font.bold: true
                    wrapMode: Text.Wrap
                }
                RecordingTrackList { Layout.fillWidth: true; capabilities: dialog.recording.capabilities }
                Section { text: "After Stop" }
                Option { text: "Open folder"; checked: dialog.recording.openFolderAfterStop; onToggled: dialog.recording.setOpenFolderAfterStop(checked) }
            }
        }
    }
    PathChooser {
        id: recordingFolderDialog

        title: "Choose Recording Folder"
        fileMode: PathChooser.Folder
        onAccepted: dialog.recording.setDestinationFolderUrl(selectedFolder)
    }
}
