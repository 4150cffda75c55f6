pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

/// The choice of the chrome texture, each drawn over the current trim colour.
Flow {
    id: chits

    readonly property int columns: Math.max(1, Math.floor((width + spacing) / 128))

    spacing: 8

    Repeater {
        model: operatorState.chromeTextureOptions

        Button {
            id: chit

            required property var modelData
            readonly property bool chosen: operatorState.chromeTexture === modelData.id

            width: Math.floor((chits.width - (chits.columns - 1) * chits.spacing) / chits.columns)
            height: 62
            text: modelData.title
            checkable: true
            checked: chosen
            Accessible.name: text + " texture"
            ToolTip.delay: 700
            ToolTip.text: "Use the " + text + " chrome texture."
            ToolTip.visible: hovered
            onClicked: {
                operatorState.chromeTexture = modelData.id
                checked = Qt.binding(() => chosen) // the click toggled it
            }

            contentItem: ThemeText {
                topPadding: 26
                text: chit.chosen ? "✓ " + chit.text : chit.text
                font.pixelSize: KestThemeLibrary.scaled(12)
                font.bold: false
                color: operatorState.surfaceTextColor(chit.chosen ? operatorState.selectionColor : operatorState.raisedColor)
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 9
                elide: Text.ElideRight
            }
            background: OperatorSurface {
                tone: "surface"
                selected: chit.chosen
                active: chit.hovered
                pressed: chit.down
                focusRing: chit.activeFocus
                bottomIndicator: chit.chosen
                cornerRadius: 7

                Rectangle {
                    anchors { left: parent.left; right: parent.right; top: parent.top; margins: 4 }
                    height: 23
                    radius: 3
                    color: operatorState.chromeTrimColor

                    ThemeTexture {
                        anchors.fill: parent
                        cornerRadius: 3
                        texture: chit.modelData.id
                        strength: 0.8
                        contrast: 0.75
                        patternScale: 1
                    }
                }
            }
        }
    }
}
