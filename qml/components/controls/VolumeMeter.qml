pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import QtQuick.Controls.Basic

/// Volume fader with the live level behind it. It only reports where the DJ drags; the owner sets the volume.
Rectangle {
    id: meter

    property real volume: 1
    property real outputGain: volume
    property real visualGain: 1
    property real signalPeak: 0
    property bool active: false
    property string accessibleLabel: "Volume"
    property string helpText: ""
    readonly property string effectiveHelpText: helpText || "Drag to set " + accessibleLabel.charAt(0).toLowerCase()
                                                + accessibleLabel.slice(1) + "."
    readonly property real peakLevel: active ? Math.min(1, Math.max(0, signalPeak * outputGain * visualGain)) : 0
    // A window of 60 dB, linear in decibels.
    readonly property real displayedLevel: peakLevel > 0.001 ? Math.min(1, Math.max(0, (20 * Math.log10(peakLevel) + 60) / 60)) : 0
    readonly property color tickColor: operatorState.contrastColor("#3d4654", color, 3.05)
    readonly property color handleColor: operatorState.contrastColor(operatorState.raisedColor, color, 2.8)
    readonly property color handleBorderColor: operatorState.contrastColor(operatorState.accentColor, handleColor, 2.6)
    readonly property color handleGripColor: operatorState.contrastColor(operatorState.textSecondaryColor, handleColor, 2.4)

    signal volumeMoved(real value)
    signal volumeInteractionStarted()
    signal volumeInteractionFinished()

    function moveTo(y) {
        if (height > 0)
            volumeMoved(1 - Math.min(height, Math.max(0, y)) / height)
    }
    function finishInteraction() {
        volumeInteractionFinished()
        operatorState.flushControlSettings()
    }

    Layout.preferredWidth: 36
    Layout.fillHeight: true
    radius: 6
    color: operatorState.sunkenSurfaceColor
    clip: true

    Accessible.role: Accessible.Slider
    Accessible.name: accessibleLabel + " " + Math.round(100 * volume) + " percent"
    ToolTip.delay: 700
    ToolTip.text: effectiveHelpText
    ToolTip.visible: meterHover.hovered

    HoverHandler { id: meterHover }

    Rectangle {
        objectName: "liveLevelBar"
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 5 }
        height: Math.max(0, meter.height - 10) * meter.displayedLevel
        radius: 3
        color: meter.displayedLevel > 0.9 ? "#e5484d" : meter.displayedLevel > 0.72 ? "#e8b339" : operatorState.accentColor
        opacity: meter.active ? 0.9 : 0.28
    }
    Repeater {
        model: 7

        Rectangle {
            required property int index

            x: 5
            y: 5 + index * Math.max(1, (meter.height - 10) / 7)
            width: meter.width - 10
            height: 1
            color: meter.tickColor
        }
    }
    Rectangle {
        x: -2
        y: Math.max(4, Math.min(meter.height - height - 4, (1 - meter.volume) * (meter.height - height)))
        width: meter.width + 4
        height: 22
        radius: 5
        color: meter.handleColor
        border.width: 2
        border.color: meter.handleBorderColor

        Rectangle {
            anchors.centerIn: parent
            width: meter.width - 10
            height: 3
            radius: 1
            color: meter.handleGripColor
            opacity: 0.85
        }
    }
    MouseArea {
        anchors.fill: parent
        preventStealing: true
        onPressed: mouse => {
            meter.volumeInteractionStarted()
            meter.moveTo(mouse.y)
        }
        onPositionChanged: mouse => meter.moveTo(mouse.y)
        onReleased: meter.finishInteraction()
        onCanceled: meter.finishInteraction()
    }
}
