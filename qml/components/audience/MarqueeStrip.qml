import QtQuick

/// A line of text that crosses the screen, or stands still while the marquee is off. Whatever shapes a pass starts a new
/// one: a pass under way is never bent.
Rectangle {
    id: marqueeStrip

    required property string currentMarqueeText
    required property bool marqueeRunning
    required property bool windowShown

    property real activeMarqueeDistance: 1 ///< The length of the pass under way, in pixels.
    property bool configuringMarqueeCycle: false
    readonly property string marqueeDirection: operatorState.audienceMarqueeDirection
    readonly property int marqueeSpeed: operatorState.audienceMarqueeSpeed ///< In pixels a second.
    readonly property bool toTheRight: marqueeDirection === "leftToRight"
    readonly property real marqueeStartX: toTheRight ? -marqueeText.width : width
    readonly property real marqueeEndX: toTheRight ? width + 80 : -marqueeText.width - 80
    readonly property int marqueeDurationMs: Math.max(1, Math.round(1000 * activeMarqueeDistance / Math.max(1, marqueeSpeed)))

    function beginMarqueeCycle() {
        activeMarqueeDistance = Math.max(1, width + marqueeText.width + 80)
        configuringMarqueeCycle = true
        marqueeAnimation.stop()
        marqueeText.x = marqueeRunning ? marqueeStartX : 16
        configuringMarqueeCycle = false
        if (marqueeRunning && windowShown)
            marqueeAnimation.start()
    }
    /// Several changes in one turn make one new pass.
    function restartMarqueeCycle() {
        Qt.callLater(beginMarqueeCycle)
    }
    function completeMarqueeCycle() {
        if (!configuringMarqueeCycle && marqueeRunning && windowShown)
            restartMarqueeCycle()
    }

    height: 52
    color: operatorState.audienceMarqueeBackgroundColor
    opacity: 0.86
    clip: true

    onCurrentMarqueeTextChanged: restartMarqueeCycle()
    onWidthChanged: restartMarqueeCycle()
    onMarqueeDirectionChanged: restartMarqueeCycle()
    onMarqueeRunningChanged: restartMarqueeCycle()
    onMarqueeSpeedChanged: restartMarqueeCycle()
    onWindowShownChanged: restartMarqueeCycle()
    Component.onCompleted: restartMarqueeCycle()

    AudienceText {
        id: marqueeText

        objectName: "marqueeText"
        y: (parent.height - height) / 2
        text: marqueeStrip.currentMarqueeText
        color: operatorState.audienceMarqueeTextColor
        font.pixelSize: 24
        onWidthChanged: marqueeStrip.restartMarqueeCycle()
    }
    NumberAnimation {
        id: marqueeAnimation

        target: marqueeText
        property: "x"
        from: marqueeStrip.marqueeStartX
        to: marqueeStrip.marqueeEndX
        duration: marqueeStrip.marqueeDurationMs
        onStopped: marqueeStrip.completeMarqueeCycle()
    }
}
