pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts
import "ThemeEditorRules.js" as Rules

/// The theme editor's upper half: mode, preset, accent and palette.
ColumnLayout {
    id: sections

    required property var tokenColors ///< by role

    spacing: 12

    EditorSection { title: "Mode"; ThemeModePills { Layout.fillWidth: true } }
    EditorSection { title: "Themes"; ThemePresetChits { Layout.fillWidth: true } }
    EditorSection {
        title: "Base Color"

        Flow {
            Layout.fillWidth: true
            spacing: 8

            Repeater {
                model: Rules.accentChoices

                AbstractButton {
                    id: disc

                    required property var modelData

                    width: 28
                    height: 28
                    text: modelData.title
                    ToolTip.text: text
                    ToolTip.visible: hovered
                    onClicked: operatorState.accentColor = modelData.color
                    background: Rectangle {
                        radius: 14
                        color: disc.modelData.color
                        border.color: operatorState.textPrimaryColor
                        border.width: disc.visualFocus ? 4 : operatorState.accentColor === disc.modelData.color ? 2 : 0
                    }
                }
            }
        }
    }
    EditorSection {
        title: "Build Scheme"

        EditorRow {
            label: "Generator"

            OperatorButton {
                Layout.fillWidth: true
                text: "Monochrome"
                helpText: "Build monochromatic theme"
                outlined: true
                onClicked: operatorState.buildMonochromaticSkin()
            }
        }
    }
    EditorSection {
        title: "Semantic Colors"

        Repeater {
            model: Rules.paletteTokens

            EditorRow {
                id: token

                required property string modelData
                readonly property string color: sections.tokenColors[modelData]

                label: modelData

                Rectangle { Layout.preferredWidth: 28; Layout.preferredHeight: 28; radius: 4; color: token.color }
                OperatorTextField {
                    id: field

                    objectName: "themeToken_" + token.modelData
                    Layout.fillWidth: true
                    text: token.color
                    color: operatorState.surfaceTextColor(token.color)
                    selectByMouse: true
                    Accessible.name: token.modelData
                    onEditingFinished: {
                        if (text !== token.color) // or merely passing through would make the theme a custom one
                            operatorState.setCustomSkinColor(token.modelData, text)
                        text = Qt.binding(() => token.color)
                    }
                    background: Rectangle {
                        implicitHeight: 34
                        radius: 4
                        color: token.color
                        border.color: operatorState.contrastColor(operatorState.borderColor, token.color, 3.05)
                        border.width: field.activeFocus ? 2 : 1
                    }
                }
            }
        }
    }
}
