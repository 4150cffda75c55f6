import QtQuick

/// A line of text that crosses the screen, or stands still while the marquee is off. Whatever shapes a pass starts a new
/// one: a pass under way is never bent.
Rectangle {
    id: marqueeStrip

    required property string currentMarqueeText
    required property bool marqueeRunning
    required property bool windowShown
    property real unit: 1

    readonly property int stepsPerSecond: 30
    readonly property string marqueeDirection: operatorState.audienceMarqueeDirection
    readonly property int marqueeSpeed: operatorState.audienceMarqueeSpeed ///< In pixels a second.
    readonly property bool toTheRight: marqueeDirection === "leftToRight"
    readonly property real marqueeStartX: toTheRight ? -marqueeText.width : width
    readonly property real marqueeEndX: toTheRight ? width + 80 : -marqueeText.width - 80

    function beginMarqueeCycle() {
        marqueeText.x = marqueeRunning ? marqueeStartX : 16
    }
    /// Several changes in one turn make one new pass.
    function restartMarqueeCycle() {
        Qt.callLater(beginMarqueeCycle)
    }
    function step() {
        const x = marqueeText.x + (toTheRight ? 1 : -1) * marqueeSpeed / stepsPerSecond
        marqueeText.x = toTheRight === (x < marqueeEndX) ? x : marqueeStartX
    }

    height: Math.round(60 * unit)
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
        font.pixelSize: Math.round(36 * marqueeStrip.unit)
        onWidthChanged: marqueeStrip.restartMarqueeCycle()
    }
    // An animation would have the whole window painted twice as often.
    Timer {
        interval: 1000 / marqueeStrip.stepsPerSecond
        repeat: true
        running: marqueeStrip.marqueeRunning && marqueeStrip.windowShown
        onTriggered: marqueeStrip.step()
    }
}
