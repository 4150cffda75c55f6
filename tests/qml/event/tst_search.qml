import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Search"
    when: windowShown
    width: 1000
    height: 700
    visible: true

    property int ann: 0
    property Item overlay: null
    readonly property Item field: findChild(overlay, "quickSongSearchField")
    readonly property var titles: ["Amber", "Apple", "Arrow", "Banana", "Bridge", "Candle"]

    Component { id: search; SearchOverlay { width: 1000; height: 700 } }
    Component { id: workspace; MouseArea { width: 1000; height: 700; acceptedButtons: Qt.AllButtons } }
    SignalSpy { id: dismissals; signalName: "dismissed" }
    SignalSpy { id: pressed; signalName: "pressed" }

    function init() {
        const library = night.sing("Library")
        night.queue(library, titles)
        night.clear()
        ann = night.sing("Ann")
        overlay = createTemporaryObject(search, test)
        dismissals.target = overlay
        dismissals.clear()
    }
    function cleanup() { night.clear() }
    function shown() { return operatorState.searchResults.map(text => text.replace(/^Artist - /, "").replace(/  \[.*/, "")) }
    function chosen() { return overlay.selectedIndexes.map(index => shown()[index]) }
    function press(keys) {
        for (const key of keys.split(" ")) {
            const shift = key.startsWith("+")
            keyClick({ up: Qt.Key_Up, down: Qt.Key_Down }[shift ? key.slice(1) : key], shift ? Qt.ShiftModifier : Qt.NoModifier)
        }
    }

    function test_returnQueuesWhatWasTypedNotWhatStoodThereBefore() {
        overlay.openWithText("a")
        compare(chosen(), ["Amber"])
        keyClick(Qt.Key_Backspace)
        "candle".split("").forEach(letter => keyClick(letter))
        keyClick(Qt.Key_Return)
        compare(night.queued(ann), ["Candle"])
        verify(!overlay.visible)
        compare(operatorState.status, "Queued 1 song")
    }

    function test_whatIsBeingComposedIsSearchedAndItsEndChangesNothing() {
        overlay.openWithText("")
        night.compose("an")
        tryVerify(() => shown().join() === "Banana,Candle")
        press("down")
        night.compose("", "an")
        keyClick(Qt.Key_Return)
        compare(night.queued(ann), ["Candle"])
    }

    function test_returnAloneQueuesNothing() {
        overlay.openWithText("")
        keyClick(Qt.Key_Return)
        verify(overlay.visible)
        compare(night.queued(ann), [])
    }

    function test_aDoubleClickQueuesASongButNotTheOneThatOpenedTheSearch() {
        const behind = createTemporaryObject(workspace, test, { z: -1 })
        behind.clicked.connect(() => overlay.openWithText(""))
        overlay.openWithText("")
        const list = findChild(overlay, "searchList")
        tryVerify(() => list.itemAtIndex(2) !== null)
        const place = list.itemAtIndex(2).mapToItem(test, 50, 10)
        overlay.closeOverlay()

        mouseDoubleClickSequence(test, place.x, place.y)
        verify(overlay.visible)
        compare(night.queued(ann), [])
        wait(Application.styleHints.mouseDoubleClickInterval) // another gesture
        mouseDoubleClickSequence(test, place.x, place.y)
        compare(night.queued(ann), ["Arrow"])
    }

    function test_keysChooseRows_data() {
        return [
            { tag: "down", keys: "down", songs: ["Apple"] },
            { tag: "up at the top", keys: "up", songs: ["Amber"] },
            { tag: "range", keys: "down down +down +down +down", songs: ["Arrow", "Banana", "Bridge", "Candle"] },
            { tag: "shorter range", keys: "down +down +down +up", songs: ["Apple", "Arrow"] },
            { tag: "range upwards", keys: "down down +up", songs: ["Apple", "Arrow"] },
            { tag: "a plain key ends it", keys: "+down +down down", songs: ["Banana"] }
        ]
    }
    function test_keysChooseRows(data) {
        overlay.openWithText("")
        compare(shown(), titles)
        press(data.keys)
        compare(chosen(), data.songs)
        keyClick(Qt.Key_Return)
        compare(night.queued(ann), data.songs)
    }

    function test_escapeClearsThenCloses() {
        overlay.openWithText("bri")
        keyClick(Qt.Key_Escape)
        verify(overlay.visible)
        compare(field.text, "")
        compare(shown(), titles)
        keyClick(Qt.Key_Escape)
        verify(!overlay.visible)
        compare(dismissals.count, 1)
    }

    function test_noClickReachesWhatLiesBeneath() {
        const beneath = createTemporaryObject(workspace, test)
        pressed.target = beneath
        pressed.clear()
        overlay.z = 1
        for (const button of [Qt.LeftButton, Qt.RightButton, Qt.MiddleButton]) {
            overlay.openWithText("a")
            mouseClick(overlay, 500, 562, button) // on the panel
            verify(overlay.visible)
            mouseClick(overlay, 20, 350, button)
            verify(!overlay.visible)
        }
        compare(pressed.count, 0)
    }

    function test_filtersStayWhenTheOverlayCloses() {
        overlay.openWithText("artist")
        const toggle = findChild(overlay, "songSearchFiltersToggle")
        mouseClick(toggle)
        findChild(overlay, "songSearchFieldFilter").forceActiveFocus()
        keyClick(Qt.Key_Space)
        compare(toggle.text, "▾ Filters (1)")
        compare(shown(), []) // every title is searched, no artist
        compare(chosen(), [])
        overlay.closeOverlay()
        overlay.openWithText("")
        compare(toggle.text, "▸ Filters (1)")
        operatorState.library.cycleFieldFilter("")
        operatorState.library.cycleFieldFilter("")
        compare(toggle.text, "▸ Filters")
    }

    function test_filtersActHereBesideAnOpenLibraryWindow() {
        const library = operatorState.library
        library.showDialog()
        library.searchPage("bri", true)
        overlay.openWithText("artist")
        mouseClick(findChild(overlay, "songSearchFiltersToggle"))
        const filter = findChild(overlay, "songSearchFieldFilter")
        for (const [label, hits] of [["Title", []], ["Artist", titles], ["All", titles]]) {
            mouseClick(filter)
            compare(filter.label, label)
            compare(shown(), hits)
            compare(library.total, label === "Artist" ? 0 : 1, "the window goes on with its own text")
        }
        library.searchPage("", true)
        library.hideDialog()
    }

    function test_withoutASingerNothingIsQueued() {
        night.clear()
        overlay.openWithText("")
        press("down")
        keyClick(Qt.Key_Return)
        verify(overlay.visible)
    }
}
