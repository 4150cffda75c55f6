import QtQuick
import QtQuick.Controls.Basic

SpinBox {
    id: control

    property string helpText: ""
    readonly property color inputSurfaceColor: operatorState.sunkenSurfaceColor
    readonly property color inputTextColor: operatorState.contrastColor(operatorState.textPrimaryColor, inputSurfaceColor)
    readonly property color inputBorderColor: operatorState.contrastColor(activeFocus ? operatorState.accentColor
                                                                                      : operatorState.borderColor, inputSurfaceColor, 3.05)

    locale: Qt.locale("C") // A port is 8765, not 8,765.
    // Half a number is no wish for the smallest one.
    valueFromText: text => /^\d+$/.test(text) && Number(text) >= from && Number(text) <= to ? Number(text) : value
    font.family: KestThemeLibrary.bodyFont
    font.pixelSize: KestThemeLibrary.basePixelSize
    palette {
        text: inputTextColor
        buttonText: inputTextColor
        base: inputSurfaceColor
        button: inputSurfaceColor
        highlight: operatorState.selectionColor
        highlightedText: operatorState.textPrimaryColor
    }

    opacity: enabled ? 1 : 0.62
    Accessible.name: helpText
    ToolTip.delay: 700
    ToolTip.text: helpText
    ToolTip.visible: hovered && helpText.length > 0

    contentItem: TextInput {
        text: control.displayText
        font: control.font
        color: control.palette.text
        selectionColor: control.palette.highlight
        selectedTextColor: control.palette.highlightedText
        horizontalAlignment: Qt.AlignHCenter
        verticalAlignment: Qt.AlignVCenter
        readOnly: !control.editable
        validator: control.validator
        inputMethodHints: control.inputMethodHints
        selectByMouse: true
        clip: width < implicitWidth
    }
    up.indicator: StepMark { control: control; x: control.width - width; rising: true; pressed: control.up.pressed; hovered: control.up.hovered }
    down.indicator: StepMark { control: control; pressed: control.down.pressed; hovered: control.down.hovered }
    background: Rectangle {
        implicitWidth: 110
        implicitHeight: 34
        radius: 5
        color: control.inputSurfaceColor
        border.width: control.activeFocus ? 2 : 1
        border.color: control.inputBorderColor
    }

    // Lies inside the frame, so that the frame's corners and focus colour show all around.
    component StepMark: Item {
        id: mark

        required property Item control
        property bool rising: false
        property bool pressed: false
        property bool hovered: false

        implicitWidth: 30
        implicitHeight: 34
        height: control.height

        Rectangle {
            anchors { fill: parent; margins: 3 }
            radius: 3
            color: mark.control.inputTextColor
            opacity: mark.pressed ? 0.24 : mark.hovered ? 0.12 : 0
        }
        Rectangle {
            anchors.centerIn: parent
            width: 10
            height: 2
            color: mark.control.inputTextColor
        }
        Rectangle {
            anchors.centerIn: parent
            width: 2
            height: 10
            visible: mark.rising
            color: mark.control.inputTextColor
        }
    }
}
