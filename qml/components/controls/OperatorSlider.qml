import QtQuick
import QtQuick.Controls.Basic

/// Lying it is a tall knob over a groove, upright a fader. Letting go saves what the drag changed.
Slider {
    id: control

    property string helpText: ""
    property color contrastSurface: operatorState.surfaceColor
    readonly property color trackColor: operatorState.contrastColor(operatorState.borderColor, contrastSurface, 1.7)
    readonly property color fillColor: operatorState.contrastColor(operatorState.accentColor, contrastSurface, 2.15)
    readonly property color knobColor: operatorState.contrastColor(operatorState.raisedColor, contrastSurface, 2.05)
    readonly property color verticalKnobColor: operatorState.contrastColor(operatorState.accentColor, contrastSurface, 3)
    readonly property color effectiveKnobColor: upright ? verticalKnobColor : knobColor
    readonly property color effectiveKnobTextColor: operatorState.surfaceTextColor(effectiveKnobColor)
    readonly property color verticalKnobBorderColor: operatorState.contrastColor(effectiveKnobTextColor, effectiveKnobColor, 2)
    readonly property color horizontalKnobBorderColor: operatorState.contrastColor(operatorState.borderColor, effectiveKnobColor, 2.6)
    readonly property color knobBorderColor: upright ? verticalKnobBorderColor : horizontalKnobBorderColor
    readonly property color gripColor: operatorState.contrastColor(effectiveKnobTextColor, effectiveKnobColor, 2.5)

    readonly property bool upright: orientation === Qt.Vertical

    implicitWidth: upright ? 36 : 120
    implicitHeight: upright ? 120 : 42

    opacity: enabled ? 1 : 0.62
    Accessible.name: helpText
    ToolTip.delay: 700
    ToolTip.text: helpText
    ToolTip.visible: hovered && helpText.length > 0

    onPressedChanged: if (!pressed) operatorState.flushControlSettings()

    background: Rectangle {
        id: groove

        x: control.leftPadding + (control.upright ? (control.availableWidth - width) / 2 : 0)
        y: control.topPadding + (control.upright ? 0 : (control.availableHeight - height) / 2)
        implicitWidth: control.upright ? 8 : 120
        implicitHeight: control.upright ? 120 : 8
        width: control.upright ? 8 : control.availableWidth
        height: control.upright ? control.availableHeight : 8
        radius: 4
        color: control.trackColor
        opacity: 0.72

        Rectangle {
            x: control.upright ? 2 : 0
            y: control.upright ? control.visualPosition * groove.height : 2
            width: control.upright ? 4 : control.visualPosition * groove.width
            height: control.upright ? Math.max(0, groove.height - y) : 4
            radius: 2
            color: control.fillColor
            opacity: 0.55
        }
    }
    handle: Rectangle {
        id: knob

        x: control.leftPadding + (control.upright ? 0 : control.visualPosition * (control.availableWidth - width))
        y: control.topPadding + (control.upright ? control.visualPosition : 0.5) * (control.availableHeight - height)
        implicitWidth: control.upright ? Math.max(24, control.availableWidth) : 22
        implicitHeight: control.upright ? Math.max(28, Math.min(52, control.availableHeight * 0.16)) : Math.max(34, control.availableHeight)
        radius: 6
        color: control.effectiveKnobColor
        border.width: control.upright || control.activeFocus || control.pressed ? 2 : 1
        border.color: control.knobBorderColor

        Rectangle {
            anchors.centerIn: parent
            width: control.upright ? Math.min(20, knob.width - 8) : 2
            height: control.upright ? 3 : Math.min(18, knob.height - 8)
            radius: 1
            color: control.gripColor
            opacity: control.upright ? 0.95 : 0.75
        }
        Rectangle {
            anchors { fill: parent; margins: -3 }
            radius: knob.radius + 3
            visible: control.visualFocus
            color: "transparent"
            border.width: 2
            border.color: KestThemeLibrary.focusColor
        }
    }
}
