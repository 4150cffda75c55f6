pragma ComponentBehavior: Bound
import QtQuick

/// Follows a deck's track and moves it while it is dragged. A drag that began on one track never moves the next one.
OperatorSlider {
    id: slider

    required property MusicDeck deck

    property real scrubPosition: 0
    property bool scrubPending: false
    property bool scrubAbandoned: false

    function commitSeek() {
        seekTimer.stop()
        if (scrubPending)
            deck.player.seek(scrubPosition)
        scrubPending = false
    }

    from: 0
    to: Math.max(1, deck.durationMilliseconds)
    enabled: deck.durationMilliseconds > 0
    Accessible.name: deck.deckName + " position"

    onMoved: {
        if (scrubAbandoned)
            return
        scrubPosition = value
        scrubPending = true
        seekTimer.start()
    }
    onPressedChanged: {
        if (!pressed)
            commitSeek()
        scrubAbandoned = false
    }

    Timer {
        id: seekTimer

        interval: 40
        onTriggered: slider.commitSeek()
    }
    Connections {
        target: operatorState
        function onFillerMediaSourceChanged(deckA: bool) {
            if (deckA !== slider.deck.deckA)
                return
            slider.scrubPending = false
            slider.scrubAbandoned = slider.pressed
        }
    }
    Binding {
        slider.value: Math.min(slider.deck.positionMilliseconds, slider.to) // again when the length becomes known
        when: !slider.pressed
        restoreMode: Binding.RestoreNone
    }
}
