import QtQuick
import QtQuick.Controls.Basic

/// Asks what a volume or media key shall stand for, and leads through the function row when the keyboard is learned.
Item {
    id: prompts

    /// Each window that can hold the focus has its own; only one of them asks.
    property bool showing: true
    readonly property bool open: learning.visible || calibration.visible

    component Words: ThemeText {
        width: parent.width
        color: operatorState.textPrimaryColor
        font.pixelSize: operatorState.applicationFontSize
        wrapMode: Text.Wrap
    }

    OperatorConfirmationDialog {
        id: learning

        title: "Learn function row"
        visible: prompts.showing && operatorState.actionKeyLearningVisible
        standardButtons: Dialog.Cancel
        onRejected: operatorState.cancelActionKeyLearning()
        contentItem: Column {
            spacing: 18

            Words {
                text: "Press the key that your keyboard has where " + operatorState.actionKeyLearningTarget + " belongs."
            }
            Words {
                text: operatorState.actionKeyLearningProgress
                color: operatorState.textSecondaryColor
            }
        }
    }
    OperatorConfirmationDialog {
        id: calibration

        title: "Action key detected"
        visible: prompts.showing && operatorState.actionKeyCalibrationVisible
        footer: null
        onRejected: operatorState.dismissActionKeyCalibration()
        contentItem: Column {
            spacing: 18

            Words {
                text: "Which function key is \"" + operatorState.actionKeyCalibrationLabel + "\" on this keyboard?"
            }
            Flow {
                width: parent.width
                spacing: 8

                Repeater {
                    model: operatorState.functionKeyCalibrationChoices()

                    OperatorButton {
                        required property string modelData

                        width: 84
                        text: modelData
                        onClicked: operatorState.assignActionKeyAlias(modelData, remember.checked)
                    }
                }
            }
            OperatorCheckBox {
                id: remember

                text: "Remember for the next nights"
                checked: true
            }
            OperatorButton {
                text: "Not a function key"
                onClicked: operatorState.dismissActionKeyCalibration()
            }
        }
    }
}
