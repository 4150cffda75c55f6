pragma ComponentBehavior: Bound
import QtQuick
import "MusicRules.js" as Rules

/// How loud a deck is: volumes, gain, crossfader and fade, multiplied and handed to its processor.
QtObject {
    id: level

    required property bool deckA
    required property string status
    required property string path
    required property real gain

    property bool volumeEditing: false ///< The operator holds the deck's gain; a fade would move it under the hand.
    property real fadeLevel: 0

    readonly property real baseVolume: operatorState.appVolume * operatorState.fillerVolume * gain
                                     * Rules.deckFader(deckA, operatorState.fillerCrossfader, operatorState.fillerCrossfaderCurve)
    readonly property real outputVolume: baseVolume * fadeLevel
    readonly property int fadeOutMilliseconds: Math.round(1000 * Math.max(1, operatorState.fillerFadeOutSeconds))

    function fade(from: real, to: real, milliseconds: int) {
        fadeAnimation.stop()
        const atOnce = milliseconds === 0 || volumeEditing
        fadeLevel = atOnce ? to : from
        if (atOnce)
            return
        fadeAnimation.from = from
        fadeAnimation.to = to
        fadeAnimation.duration = milliseconds
        fadeAnimation.start()
    }
    function syncFadeState() {
        if (status === "fadingIn")
            fade(0, 1, Math.round(1000 * operatorState.fillerFadeInSeconds))
        else if (status === "fadingOut")
            fade(fadeLevel, 0, fadeOutMilliseconds)
        else
            fade(fadeLevel, status === "playing" ? 1 : 0, 0)
    }

    onStatusChanged: syncFadeState()
    onPathChanged: syncFadeState()
    onOutputVolumeChanged: operatorState.setFillerAudioRouteVolume(deckA, outputVolume)
    Component.onCompleted: {
        syncFadeState()
        operatorState.setFillerAudioRouteVolume(deckA, outputVolume)
    }

    readonly property NumberAnimation fadeAnimation: NumberAnimation { target: level; property: "fadeLevel" }
    readonly property Timer fadeOutEnd: Timer {
        interval: level.fadeOutMilliseconds + operatorState.fillerHeardLaterMilliseconds
        running: level.status === "fadingOut"
        onTriggered: operatorState.completeFillerFadeOut(level.deckA)
    }
}
