import QtQuick
import QtMultimedia
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "KaraokePlayer"

    Component { id: playerComponent; KaraokePlayer {} }

    function cleanup() { night.clear() }

    function test_followsTheLoadedSong() {
        night.queueSilence(night.sing("Ann"), "Silence", 5000)
        night.queue(night.sing("Bob"), ["Missing"])
        const player = createTemporaryObject(playerComponent, test)
        operatorState.nextPerformance()
        operatorState.seekPlayback(2000) // before the song can move
        tryCompare(player, "position", 2000)
        tryCompare(operatorState, "playbackDurationMilliseconds", 5000)
        compare(operatorState.playbackPositionMilliseconds, 2000)

        operatorState.nextPerformance()
        tryCompare(operatorState, "currentTitle", "Missing")
        tryCompare(player, "mediaStatus", MediaPlayer.NoMedia) // or the last song would go on
    }

    function test_seeksAgainAfterAPause() {
        night.queueSilence(night.sing("Ann"), "Silence", 60000)
        const player = createTemporaryObject(playerComponent, test)
        operatorState.playPause()
        tryVerify(() => player.position > 0)
        for (const place of [20000, 40000, 10000]) {
            operatorState.seekPlayback(place)
            tryVerify(() => Math.abs(player.position - place) < 5000 && operatorState.playbackPositionMilliseconds > place + 300)
            operatorState.playPause()
            operatorState.playPause()
        }
    }

    function test_aSeekInTheLastMomentGoesOn() {
        night.queueSilence(night.sing("Ann"), "Silence", 30000)
        const player = createTemporaryObject(playerComponent, test)
        let wentBack = false
        // The song is decoded to its end, and the room still hears it.
        player.mediaStatusChanged.connect(() => {
            if (player.endReached && !wentBack) {
                wentBack = true
                operatorState.seekPlayback(10000)
            }
        })
        operatorState.playPause()
        tryVerify(() => player.position > 0)
        operatorState.seekPlayback(29900)
        tryVerify(() => wentBack)
        compare(player.playbackState, MediaPlayer.PlayingState)
    }
}
