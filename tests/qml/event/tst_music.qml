import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Music"
    when: windowShown
    width: 800
    height: 480
    visible: true

    FillerDecksPanel { id: panel; anchors.fill: parent }

    function init() {
        operatorState.animationMode = "off"
        operatorState.showFillerDeckEqualizer = false
        for (let i = 0; i < 40; ++i)
            operatorState.addFillerTrack(night.silence(i + ".wav", 5000))
        tryCompare(operatorState, "fillerTrackCount", 40)
    }
    function cleanup() {
        operatorState.hideFillerDialog()
        operatorState.deleteFillerPlaylist()
    }

    function openEditor(letter) {
        operatorState.showFillerDialog()
        const list = findChild(panel, "polishPlaylist" + letter)
        waitForRendering(list)
        list.positionViewAtBeginning()
        tryVerify(() => list.itemAtIndex(3) !== null)
        return list
    }
    function firstTracks() {
        return operatorState.fillerTracks.slice(0, 4).map(path => path.match(/(\d+)\.wav/)[1]).join("")
    }

    function test_rowIsDroppedAboveOrBelowAnother_data() {
        return [{ tag: "down, above", from: 0, to: 2, y: 5, order: "1023" },
                { tag: "down, below", from: 0, to: 2, y: 29, order: "1203" },
                { tag: "up, below", from: 3, to: 0, y: 29, order: "0312" },
                { tag: "where it is", from: 1, to: 2, y: 5, order: "0123" }]
    }
    function test_rowIsDroppedAboveOrBelowAnother(data) {
        const list = openEditor("A"), end = 34 * data.to + data.y
        mousePress(list, 80, 34 * data.from + 17)
        mouseMove(list, 100, 34 * data.from + 17, -1, Qt.LeftButton)
        mouseMove(list, 100, end, -1, Qt.LeftButton)
        mouseRelease(list, 100, end)
        tryVerify(() => list.currentIndex === data.order.indexOf(data.from))
        compare(firstTracks(), data.order)
        verify(operatorState.fillerDeckAPath.endsWith("/0.wav"))
    }

    function test_editorsShareTheSelectionAndLoadTheirOwnDeck() {
        const a = openEditor("A"), b = openEditor("B")
        const selected = () => [0, 1, 2, 3].filter(row => b.itemAtIndex(row).selected).join("")
        mouseClick(a.itemAtIndex(3), 80, 17)
        mouseClick(a.itemAtIndex(1), 80, 17, Qt.LeftButton, Qt.ShiftModifier)
        compare(selected(), "123")
        mouseClick(a.itemAtIndex(2), 80, 17, Qt.LeftButton, Qt.ControlModifier)
        compare(selected(), "13")
        mouseDoubleClickSequence(b.itemAtIndex(2), 80, 17)
        compare(operatorState.status, "Loaded 2.wav on Music deck B")
    }

    function test_menuKeepsItsTrackWhileRowsMove() {
        const list = openEditor("A")
        mouseClick(list.itemAtIndex(2), 80, 17, Qt.RightButton)
        const menu = findChild(list.parent, "fillerTrackMenu")
        tryVerify(() => menu.opened)
        operatorState.moveFillerTrackBefore(2, 0)
        mouseClick(menu.itemAt(4))
        compare(firstTracks(), "0134")
    }

    function test_listKeepsItsPlaceAndRows() {
        const list = openEditor("A")
        for (let notch = 0; notch < 10; ++notch)
            mouseWheel(list, 80, 17, 0, -120)
        compare(list.contentY - list.originY, 420)
        const row = list.itemAtIndex(14), top = row.mapToItem(list, 0, 0).y
        operatorState.fillerShuffle = !operatorState.fillerShuffle
        operatorState.removeFillerTrack(30)
        operatorState.addFillerTrack(night.silence("40.wav", 100))
        tryCompare(operatorState, "fillerTrackCount", 40)
        waitForRendering(list)
        verify(list.itemAtIndex(14) === row)
        compare(row.mapToItem(list, 0, 0).y, top)
    }

    function test_cuedDeckStartsWhereItWasMovedTo() {
        tryCompare(operatorState, "fillerDeckADurationMilliseconds", 5000)
        const row = findChild(findChild(panel, "fillerCardA"), "fillerProgressRow")
        operatorState.loadFillerTrackToDeck(2, true)
        tryCompare(operatorState, "fillerDeckADurationMilliseconds", 5000)
        mouseClick(row)
        fuzzyCompare(operatorState.fillerDeckAPositionMilliseconds, 2500, 200)
        const player = findChild(panel, "fillerMediaPlayerA"), start = player.position
        operatorState.playPauseFillerDeckA()
        tryVerify(() => player.position !== start)
        verify(player.position > 2200)
    }

    function test_aStoppedDeckShowsItsLengthOnceItsPlayerHasTheTrackAnew() {
        tryCompare(operatorState, "fillerDeckADurationMilliseconds", 5000)
        operatorState.stopFillerDeck(true)
        compare(operatorState.fillerDeckADurationMilliseconds, 0)
        tryCompare(operatorState, "fillerDeckADurationMilliseconds", 5000)
    }

    function test_aDoubleClickOnPlayPlays() {
        const play = findChild(findChild(panel, "fillerCardA"), "deckPlay")
        mouseDoubleClickSequence(play)
        tryCompare(operatorState, "fillerDeckAStatus", "playing")
        mouseClick(play)
        tryCompare(operatorState, "fillerDeckAStatus", "paused")
    }

    function test_equalizerEditsItsOwnDeck() {
        operatorState.cycleFillerDeckView()
        operatorState.cycleFillerDeckView()
        const bands = findChild(findChild(findChild(panel, "fillerMiniDecks"), "fillerEqB"), "deckEqBandRow")
        waitForRendering(bands)
        mouseClick(bands, bands.width - 3, 5)
        compare(operatorState.fillerDeckBEqualizerGains[14], 12)
        compare(operatorState.fillerDeckAEqualizerGains[14], 0)
        mouseDoubleClickSequence(bands, bands.width - 3, 5)
        compare(operatorState.fillerDeckBEqualizerGains[14], 0)
    }
}
