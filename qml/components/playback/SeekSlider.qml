import QtQuick

/// Follows the song, and moves it while it is dragged. A drag that began on one song never moves the next one.
OperatorSlider {
    id: slider

    required property real positionMilliseconds
    required property real durationMilliseconds

    property real scrubPosition: 0
    property bool scrubPending: false
    property bool scrubAbandoned: false
    readonly property string scrubSource: operatorState.currentPath

    function abandonScrub() {
        scrubPending = false
        scrubAbandoned = pressed
    }

    from: 0
    to: Math.max(1, durationMilliseconds)
    helpText: KestHelpLibrary.tip("playbackSeek")

    // A `stepSize` would also round the place that the mouse chooses.
    Keys.onLeftPressed: operatorState.jogPlayback(-operatorState.jogSeconds)
    Keys.onRightPressed: operatorState.jogPlayback(operatorState.jogSeconds)

    onMoved: {
        if (scrubAbandoned)
            return
        scrubPosition = value
        scrubPending = pressed
        operatorState.requestPlaybackSeek(value)
    }
    onPressedChanged: {
        if (!pressed && scrubPending)
            operatorState.requestPlaybackSeek(scrubPosition, true)
        scrubPending = scrubAbandoned = false
    }
    onScrubSourceChanged: abandonScrub()

    Connections {
        target: operatorState
        function onCurrentMediaSourceChanged() { slider.abandonScrub() }
    }
    Binding {
        slider.value: slider.durationMilliseconds > 0 ? Math.min(slider.positionMilliseconds, slider.to) : 0
        when: !slider.pressed
        restoreMode: Binding.RestoreNone
    }
}
