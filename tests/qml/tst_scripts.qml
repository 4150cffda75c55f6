import QtQuick
import QtTest
import "qrc:/qt/qml/KestQtQuick/qml/components/controls/AccessibleListKeys.js" as Keys
import "qrc:/qt/qml/KestQtQuick/qml/components/music/MusicRules.js" as MusicRules
import "qrc:/qt/qml/KestQtQuick/qml/components/theme/KestFormatters.js" as Formatters

TestCase {
    name: "Scripts"

    function test_timeLabel() {
        const cases = [[-5, "0:00"], [59999, "0:59"], [60000, "1:00"], [605000, "10:05"], [3725000, "62:05"]]
        for (const row of cases)
            compare(Formatters.timeLabel(row[0]), row[1])
    }

    function test_mediaPathLooksVideo() {
        const cases = [["C:\\songs\\A.MP4", true], ["file:///a.webm", true], ["a.mp3", false], ["a.mp4?x", false], [null, false]]
        for (const row of cases)
            compare(Formatters.mediaPathLooksVideo(row[0]), row[1], String(row[0]))
    }

    function test_longMusicTitleScrolls() {
        const offsets = (distance, times) => times.map(time => MusicRules.titleOffset(time, distance)).join()
        compare(offsets(160, [0, 1200, 1245, 4800, 8400, 8899, 8900, 10145]), "0,0,1,80,160,160,0,1")
        compare(offsets(110, [3700, 6200]), "55,110") // a short way takes its time
    }

    function test_musicModeGoesRoundWithoutStoppingADeck() {
        const after = playing => ["off", "continuous", "between", "manual", "after"].map(mode => MusicRules.nextMode(mode, playing))
        compare(after(false).join(), "continuous,between,after,off,off")
        compare(after(true).join(), "continuous,between,after,continuous,continuous")
        compare(MusicRules.modeLabel("manual"), "After")
    }

    function test_aDecksEqualizerIsSeenOnceItIsSwitchedOn() {
        for (const [a, b, view] of [[true, true, "aEq"], [false, false, "aEq"], [false, true, "bEq"]]) {
            const decks = { fillerDeckAEqualizerVisible: a, fillerDeckBEqualizerVisible: b }
            MusicRules.showDeckEqualizer(decks, true)
            compare(MusicRules.deckViewMode(decks.showFillerDeckEqualizer, decks.fillerDeckAEqualizerVisible,
                                            decks.fillerDeckBEqualizerVisible), view)
        }
    }

    function test_listKeys() {
        const list = {count: 40, height: 400, width: 500, currentIndex: 20}
        const unset = Object.assign({}, list, {count: 5, currentIndex: -1})
        const grid = Object.assign({}, list, {height: 350, cellWidth: 120, cellHeight: 100})
        const cases = [
            [list, Qt.Key_Home, 0], [list, Qt.Key_End, 39], [list, Qt.Key_PageDown, 30], [list, Qt.Key_PageUp, 10],
            [list, Qt.Key_Right, 21], [list, Qt.Key_A, -1], [unset, Qt.Key_Down, 1], [unset, Qt.Key_Up, 0],
            [grid, Qt.Key_Down, 24], [grid, Qt.Key_PageDown, 32], [grid, Qt.Key_Left, 19], [{count: 0}, Qt.Key_Home, -1]
        ]
        for (const row of cases)
            compare(Keys.moveTarget(row[0], row[1]), row[2])
    }

    function test_shiftExtendsInsteadOfSelecting() {
        const calls = []
        const view = {count: 5, currentIndex: 1, height: 100, positionViewAtIndex: index => calls.push("show " + index)}
        const callbacks = {select: index => calls.push("select " + index), extend: index => calls.push("extend " + index)}
        const event = {key: Qt.Key_Down, modifiers: Qt.ShiftModifier, accepted: false}
        verify(Keys.handleNavigation(view, event, callbacks) && event.accepted)
        verify(Keys.handleNavigation(view, {key: Qt.Key_Down, modifiers: 0}, callbacks))
        verify(Keys.handleNavigation(view, {key: Qt.Key_Down, modifiers: 0}))
        compare(calls.join(), "show 2,extend 2,show 3,select 3,show 4")
        compare(Keys.range(7, 3).join(), "3,4,5,6,7")
    }
}
