import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import KestQtQuick

/// Every control in every state on one sheet.
Rectangle {
    id: sheet

    width: 1280
    height: 1240
    color: operatorState.canvasColor

    component Caption: ThemeText {
        font.pixelSize: KestThemeLibrary.captionPixelSize
        color: operatorState.textSecondaryColor
    }

    component Line: Flow {
        Layout.fillWidth: true
        spacing: 12
    }
    // Only one control can have the focus: each of these gets it in turn and leaves its picture in its place.
    component Focused: Rectangle {
        id: cell

        default property Item control
        property bool painted: false

        function paint() {
            control.forceActiveFocus(Qt.TabFocusReason)
            grabToImage(picture => {
                still.source = picture.url
                control.visible = false
                painted = true
            }, Qt.size(width * Screen.devicePixelRatio, height * Screen.devicePixelRatio))
        }

        width: control.width + 8
        height: control.height + 8
        color: operatorState.canvasColor
        Component.onCompleted: {
            control.parent = cell
            control.anchors.centerIn = cell
        }
        children: Image { id: still; anchors.fill: parent }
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
        Line {
            OperatorButton { text: "Add singer" }
            OperatorButton { text: "Add singer"; highlighted: true; prominent: true }
            OperatorButton { text: "Remove"; destructive: true }
            OperatorButton { text: "Selected"; selected: true }
            OperatorButton { text: "Disabled"; enabled: false }
            OperatorButton { text: "Disabled selected"; enabled: false; selected: true }
            OperatorButton { objectName: "hoveredButton"; hoverEnabled: true; text: "Hovered" }
            OperatorButton { text: "Pressed"; down: true }
            OperatorButton { commandText: "Next"; commandIcon: "▶|" }
            OperatorButton { commandText: "Next"; commandIcon: "▶|"; commandLabelMode: "icon"; implicitWidth: 40 }
            OperatorButton { text: "A label too long"; width: 90 }
        }
        Line {
            Repeater {
                model: ["History", "Soundboard", "Clips"]
                OperatorButton { required property string modelData; required property int index; text: modelData; tabStyle: true; selected: index === 0 }
            }
            Repeater {
                model: ["Rules", "Names"]
                OperatorButton { required property string modelData; required property int index; text: modelData; bottomRuleOnly: true; selected: index === 0 }
            }
            OperatorButton { text: "Menu entry"; contextMenuItem: true }
            OperatorPillButton { text: "Auto"; checked: true }
            OperatorPillButton { text: "Monitor 1" }
            OperatorPillButton { text: "Monitor 2"; enabled: false }
            ThemeModePills {}
        }
        OperatorSectionHeader { text: "Inputs"; Layout.fillWidth: true }
        Line {
            OperatorTextField { placeholderText: "Search songs"; width: 190 }
            OperatorTextField { text: "Señorita gypsy"; width: 190 }
            OperatorSpinBox { value: 12 }
            OperatorSpinBox { value: 12; editable: true; enabled: false }
            OperatorComboBox { model: ["Karaoke first", "Alphabetical"]; width: 200 }
        }
        Line {
            OperatorCheckBox { text: "Ask before quitting"; checked: true }
            OperatorCheckBox { text: "Show labels" }
            OperatorCheckBox { text: "Partly"; tristate: true; checkState: Qt.PartiallyChecked }
            OperatorCheckBox { text: "Disabled"; enabled: false; checked: true }
            OperatorSlider { value: 0.4; width: 180 }
            OperatorSlider { value: 0.8; enabled: false; width: 120 }
            OperatorTextArea { text: "Two lines\nof notes"; width: 190 }
        }
        OperatorSectionHeader { text: "With the focus"; Layout.fillWidth: true }
        Line {
            objectName: "focusedControls"

            Focused { OperatorButton { text: "Add singer" } }
            Focused { OperatorPillButton { text: "Monitor 1" } }
            Focused { OperatorTextField { text: "Señorita"; width: 150 } }
            Focused { OperatorSpinBox { value: 12 } }
            Focused { OperatorComboBox { model: ["Newest"]; width: 150 } }
            Focused { OperatorCheckBox { text: "Labels" } }
            Focused { OperatorSlider { value: 0.4 } }
            Focused { OperatorSlider { value: 0.4; orientation: Qt.Vertical; height: 70 } }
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
