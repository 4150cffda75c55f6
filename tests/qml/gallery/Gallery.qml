import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import KestQtQuick

/// Every control in every state on one sheet.
Rectangle {
    id: sheet

    width: 1240
    height: 1020
    color: operatorState.canvasColor

    component Caption: ThemeText {
        font.pixelSize: KestThemeLibrary.captionPixelSize
        color: operatorState.textSecondaryColor
    }

    ColumnLayout {
        anchors { fill: parent; margins: 20 }
        spacing: 12

        DialogHeader {
            title: "Kest Gallery"
            subtitle: operatorState.themePreset + ", " + operatorState.appearanceMode
            actions: [
                OperatorButton { text: "Reload" },
                OperatorButton { text: "Save changes"; prominent: true }
            ]
        }
        OperatorSectionHeader { text: "Buttons"; Layout.fillWidth: true }
        RowLayout {
            spacing: 12
            OperatorButton { text: "Add singer" }
            OperatorButton { text: "Add singer"; highlighted: true; prominent: true }
            OperatorButton { text: "Remove"; destructive: true }
            OperatorButton { text: "Selected"; selected: true }
            OperatorButton { text: "Disabled"; enabled: false }
            OperatorButton { text: "Disabled selected"; enabled: false; selected: true }
            OperatorButton { objectName: "hoveredButton"; hoverEnabled: true; text: "Hovered" }
            OperatorButton { objectName: "focusedButton"; text: "Focused" }
            OperatorButton { text: "Pressed"; down: true }
            OperatorButton { commandText: "Next"; commandIcon: "▶|" }
            OperatorButton { commandText: "Next"; commandIcon: "▶|"; commandLabelMode: "icon"; implicitWidth: 40 }
            OperatorButton { text: "A label too long"; Layout.preferredWidth: 90 }
        }
        RowLayout {
            spacing: 12
            Repeater {
                model: ["History", "Soundboard", "Clips"]
                OperatorButton { required property string modelData; required property int index; text: modelData; tabStyle: true; selected: index === 0; Layout.preferredWidth: 110 }
            }
            Repeater {
                model: ["Rules", "Names"]
                OperatorButton { required property string modelData; required property int index; text: modelData; bottomRuleOnly: true; selected: index === 0; Layout.preferredWidth: 90 }
            }
            OperatorButton { text: "Menu entry"; contextMenuItem: true }
            OperatorPillButton { text: "Auto"; checked: true }
            OperatorPillButton { text: "Monitor 1" }
            OperatorPillButton { text: "Monitor 2"; enabled: false }
            ThemeModePills {}
        }
        OperatorSectionHeader { text: "Inputs"; Layout.fillWidth: true }
        RowLayout {
            spacing: 12
            OperatorTextField { placeholderText: "Search songs"; Layout.preferredWidth: 150 }
            OperatorTextField { text: "Señorita gypsy"; Layout.preferredWidth: 150 }
            OperatorTextField { objectName: "focusedField"; text: "Focused text"; Layout.preferredWidth: 150 }
            OperatorSpinBox { value: 12 }
            OperatorSpinBox { value: 12; editable: true; enabled: false }
            OperatorComboBox { model: ["Karaoke first", "Alphabetical"]; Layout.preferredWidth: 160 }
            OperatorComboBox { objectName: "focusedCombo"; model: ["Focused combo"]; Layout.preferredWidth: 160 }
        }
        RowLayout {
            spacing: 16
            OperatorCheckBox { text: "Ask before quitting"; checked: true }
            OperatorCheckBox { text: "Show labels" }
            OperatorCheckBox { text: "Partly"; tristate: true; checkState: Qt.PartiallyChecked }
            OperatorCheckBox { text: "Disabled"; enabled: false; checked: true }
            OperatorCheckBox { objectName: "focusedCheck"; text: "Focused" }
            OperatorSlider { value: 0.4; Layout.preferredWidth: 180 }
            OperatorSlider { value: 0.8; enabled: false; Layout.preferredWidth: 120 }
            OperatorTextArea { text: "Two lines\nof notes"; Layout.preferredWidth: 150 }
        }
        RowLayout {
            spacing: 20
            Layout.fillHeight: true

            ColumnLayout {
                Layout.alignment: Qt.AlignTop
                Layout.fillWidth: true
                OperatorSectionHeader { text: "Rows"; Layout.fillWidth: true }
                Repeater {
                    model: ["Even row", "Odd row", "Selected row", "Alert row", "Drop target", "Odd again"]

                    HoverRow {
                        id: row

                        required property string modelData
                        required property int index

                        rowIndex: index
                        selected: index === 2
                        alert: index === 3
                        dropTarget: index === 4
                        Layout.fillWidth: true
                        Layout.preferredHeight: 36

                        ThemeText {
                            anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter }
                            text: row.modelData
                            color: operatorState.surfaceTextColor(row.faceColor)
                        }
                    }
                }
            }
            ColumnLayout {
                Layout.alignment: Qt.AlignTop
                Layout.fillWidth: false
                OperatorSectionHeader { text: "Surfaces"; Layout.fillWidth: true }
                Repeater {
                    model: ["raised", "sunken", "selection", "canvas"]
                    OperatorSurface {
                        id: tile

                        required property string modelData

                        tone: modelData
                        bottomIndicator: modelData === "selection"
                        Layout.preferredWidth: 190
                        Layout.preferredHeight: 54

                        Caption { anchors.centerIn: parent; text: tile.modelData }
                    }
                }
            }
            Item {
                Layout.preferredWidth: 200
                Layout.fillHeight: true
                LunaPanel { anchors.fill: parent }
                ThemeMaterial { anchors.fill: parent; materialLayer: "active"; headerHeight: 30; cornerRadius: 8 }
                Caption { anchors.centerIn: parent; text: "Material" }
            }
            VolumeMeter { active: true; signalPeak: 0.4; volume: 0.7; Layout.maximumHeight: 260 }
            OperatorSlider { orientation: Qt.Vertical; value: 0.6; Layout.fillHeight: true; Layout.maximumHeight: 260 }
            FullscreenChevron { color: operatorState.textPrimaryColor }
            FullscreenChevron { color: operatorState.textPrimaryColor; exitFullscreen: true }
        }
        OperatorSectionHeader { text: "Themes"; Layout.fillWidth: true }
        ThemePresetChits { Layout.fillWidth: true }
    }
}
