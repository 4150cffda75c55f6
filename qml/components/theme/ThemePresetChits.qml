pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

/// The choice of the theme, each chit painted in its own colours.
Flow {
    id: chits

    readonly property int columns: Math.max(1, Math.floor((width + spacing) / 128))

    spacing: 8

    Repeater {
        model: operatorState.themePresetOptions

        Button {
            id: chit

            required property string modelData
            readonly property bool chosen: operatorState.themePreset === modelData
            readonly property string themeName: custom ? "Custom" : KestThemeLibrary.preset(modelData).name || modelData
            readonly property var themeSkin: (custom ? operatorState.customSkinColors : KestThemeLibrary.skin(modelData)) || {}
            readonly property color chipCanvas: themeSkin.canvas || operatorState.canvasColor
            readonly property color chipSurface: themeSkin.surface || operatorState.surfaceColor
            readonly property color chipAccent: !custom && themeSkin.accent || operatorState.accentColor
            readonly property color selectedHighlight: operatorState.contrastColor(operatorState.selectionColor, chipSurface, 3.05)

            readonly property bool custom: modelData === "custom"

            width: Math.floor((chits.width - (chits.columns - 1) * chits.spacing) / chits.columns)
            height: 40
            leftPadding: 6
            rightPadding: 6
            text: themeName
            Accessible.name: themeName + (chosen ? ", selected" : "")
            ToolTip.delay: 700
            ToolTip.text: "Use the " + themeName + " theme."
            ToolTip.visible: hovered
            onClicked: operatorState.themePreset = modelData

            contentItem: ThemeText {
                leftPadding: 6 // clear of the accent stripe
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 9
                text: chit.chosen ? "✓ " + chit.themeName : chit.themeName
                font.pixelSize: KestThemeLibrary.scaled(12)
                font.bold: chit.chosen
                color: operatorState.surfaceTextColor(chit.chipSurface)
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
            }
            background: Rectangle {
                radius: 7
                color: chit.chipCanvas
                border.color: operatorState.contrastColor(operatorState.borderColor, chit.chipCanvas, 3.05)

                Rectangle {
                    anchors { fill: parent; margins: 4 }
                    radius: 3
                    color: chit.chipSurface
                    opacity: 0.96
                }
                Rectangle {
                    anchors { left: parent.left; top: parent.top; bottom: parent.bottom; margins: 4 }
                    width: 6
                    radius: 2
                    color: chit.chipAccent
                }
                Rectangle {
                    anchors { fill: parent; margins: 4 }
                    radius: 3
                    visible: chit.activeFocus
                    color: "transparent"
                    border.color: operatorState.surfaceTextColor(chit.chipSurface)
                }
                Rectangle {
                    anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 4 }
                    height: 2
                    radius: 1
                    visible: chit.chosen
                    color: chit.selectedHighlight
                }
                Rectangle {
                    anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 4; bottomMargin: 8 }
                    height: 2
                    radius: 1
                    visible: chit.chosen
                    color: Qt.lighter(chit.selectedHighlight, 1.35)
                }
            }
        }
    }
}
