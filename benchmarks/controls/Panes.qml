import QtQuick
import QtQuick.Layouts
import KestQtQuick

/// As much as a settings window holds: fourteen panes, one of them in front.
Window {
    id: settings

    width: 1280
    height: 820
    color: operatorState.canvasColor

    RowLayout {
        anchors { fill: parent; margins: 20 }
        spacing: 20

        ColumnLayout {
            Repeater {
                model: 14
                OperatorPillButton { required property int index; text: "Pane " + index; checked: index === 0 }
            }
        }
        StackLayout {
            Repeater {
                model: 14

                ColumnLayout {
                    OperatorSectionHeader { text: "Section"; Layout.fillWidth: true }
                    Repeater {
                        model: 3

                        RowLayout {
                            ThemeText { text: "Label" }
                            OperatorTextField { text: "Text" }
                            OperatorComboBox { model: ["One", "Two"] }
                            OperatorSpinBox {}
                            OperatorSlider { value: 0.5 }
                            OperatorCheckBox { text: "Option"; checked: true }
                            OperatorButton { text: "Change" }
                            OperatorButton { text: "Reset" }
                        }
                    }
                }
            }
        }
    }
}
