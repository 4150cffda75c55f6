pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "EqualizerPresets.js" as Presets

/// The operator's own equalizer curves, by name.
Rectangle {
    id: rail

    required property KaraokeEqualizer equalizer
    required property color textColor

    radius: 6
    color: operatorState.sunkenSurfaceColor
    border.color: operatorState.borderColor

    ColumnLayout {
        anchors { fill: parent; margins: 8 }
        spacing: 7

        ThemeText {
            Layout.fillWidth: true
            text: "Preset Manager"
            color: rail.textColor
            font { pixelSize: KestThemeLibrary.scaled(13); bold: true }
        }
        RowLayout {
            spacing: 6

            OperatorTextField {
                id: customPresetName

                Layout.fillWidth: true
                Layout.preferredHeight: 30
                placeholderText: "Preset name"
                text: rail.equalizer.selectedCustomEqPreset
                font.pixelSize: KestThemeLibrary.scaled(12)
                onAccepted: rail.equalizer.saveCustomEqPreset(text)
            }
            OperatorButton {
                Layout.preferredWidth: 58
                Layout.preferredHeight: 30
                text: "Save"
                font.pixelSize: KestThemeLibrary.scaled(11)
                onClicked: rail.equalizer.saveCustomEqPreset(customPresetName.text)
            }
        }
        RowLayout {
            Layout.preferredHeight: 24
            spacing: 6

            ThemeText {
                Layout.fillWidth: true
                text: "Saved Presets"
                color: rail.textColor
                font { pixelSize: KestThemeLibrary.scaled(11); bold: true }
            }
            ThemeText {
                Layout.preferredWidth: 34
                text: rail.equalizer.customEqPresets.length + "/" + Presets.most
                color: operatorState.textSecondaryColor
                font.pixelSize: KestThemeLibrary.scaled(11)
                horizontalAlignment: Text.AlignRight
            }
        }
        ListView {
            id: customEqPresetList

            Layout.fillWidth: true
            Layout.fillHeight: true
            clip: true
            spacing: 5
            model: rail.equalizer.customEqPresets.length
            ScrollBar.vertical: ScrollBar { policy: ScrollBar.AsNeeded }

            delegate: Rectangle {
                id: row

                required property int index
                readonly property string name: rail.equalizer.customEqPresets[index]?.name ?? ""
                readonly property bool current: name === rail.equalizer.selectedCustomEqPreset

                width: ListView.view.width
                height: 34
                radius: 4
                color: current ? operatorState.raisedColor : operatorState.canvasColor
                border.color: current ? operatorState.accentColor : operatorState.borderColor

                RowLayout {
                    anchors { fill: parent; margins: 4 }
                    spacing: 5

                    OperatorTextField {
                        id: presetRowName

                        readonly property string originalName: row.name

                        Layout.fillWidth: true
                        Layout.preferredHeight: 26
                        Accessible.name: "Name of preset " + originalName
                        font.pixelSize: KestThemeLibrary.scaled(11)
                        selectByMouse: true
                        onOriginalNameChanged: text = originalName
                        onEditingFinished: {
                            rail.equalizer.renameCustomEqPreset(originalName, text)
                            text = originalName
                        }
                        Component.onCompleted: text = originalName
                    }
                    OperatorButton {
                        Layout.preferredWidth: 44
                        Layout.preferredHeight: 26
                        text: "Load"
                        font.pixelSize: KestThemeLibrary.scaled(10)
                        onClicked: {
                            customPresetName.text = row.name
                            rail.equalizer.applyCustomEqPreset(row.name)
                        }
                    }
                    OperatorButton {
                        Layout.preferredWidth: 54
                        Layout.preferredHeight: 26
                        text: "Delete"
                        font.pixelSize: KestThemeLibrary.scaled(10)
                        destructive: true
                        onClicked: rail.equalizer.deleteCustomEqPreset(row.name)
                    }
                }
            }
        }
    }
}
