pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic

/// The choice between the appearance modes.
Rectangle {
    id: pills

    implicitWidth: 300
    implicitHeight: 38
    radius: height / 2
    color: operatorState.sunkenSurfaceColor

    Row {
        anchors { fill: parent; margins: 3 }

        Repeater {
            model: ["system", "light", "dark"]

            Button {
                id: segment

                required property string modelData
                readonly property bool chosen: operatorState.appearanceMode === modelData
                readonly property color fill: chosen ? operatorState.selectionColor : operatorState.sunkenSurfaceColor

                width: (pills.width - 6) / 3
                height: pills.height - 6
                text: modelData.charAt(0).toUpperCase() + modelData.slice(1)
                checkable: true
                checked: chosen
                Accessible.name: text + " appearance"
                ToolTip.delay: 700
                ToolTip.text: "Use " + text + " appearance."
                ToolTip.visible: hovered
                onClicked: {
                    operatorState.appearanceMode = modelData
                    checked = Qt.binding(() => chosen) // the click toggled it
                }

                contentItem: ThemeText {
                    text: segment.text
                    font.pixelSize: KestThemeLibrary.scaled(13)
                    font.bold: false
                    color: operatorState.surfaceTextColor(segment.fill)
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
                background: OperatorSurface {
                    tone: segment.chosen ? "selection" : "sunken"
                    selected: segment.chosen
                    active: segment.hovered
                    pressed: segment.down
                    focusRing: segment.activeFocus
                    bottomIndicator: segment.chosen
                    indicatorMargin: 8
                    cornerRadius: height / 2
                }
            }
        }
    }
}
