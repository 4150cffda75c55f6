import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Queue"
    when: windowShown
    width: 900
    height: 600
    visible: true

    property int ann: 0
    property int bob: 0
    property Item panel: null
    readonly property Item list: findChild(panel, "queueList")

    Component {
        id: columns

        Row {
            SingersPanel { id: singers; width: 500; height: 500 }
            QueuePanel { width: 350; height: 500; singerName: singers.selectedSingerName; singerKey: singers.selectedSingerKey }
        }
    }
    Component { id: utility; CompactUtilityPanel { width: 800; height: 300; selectedPanel: "history" } }

    function init() {
        operatorState.animationMode = "off"
        ann = night.sing("Ann")
        bob = night.sing("Bob")
        night.queue(bob, ["Other"])
        night.queue(ann, ["One", "Two", "Three", "Four"])
        operatorState.selectedSingerIndex = 0
        panel = findChild(createTemporaryObject(columns, test), "queuePanel")
        tryVerify(() => findChild(list, "queueRow3") !== null)
    }
    function cleanup() { night.clear() }

    function song(title) {
        for (let i = 0; i < list.count; ++i) {
            const row = findChild(list, "queueRow" + i)
            if (row && row.row.title === title)
                return row
        }
        return null
    }
    function carry(row, target, x, y) {
        const end = row.mapFromItem(target, x, y)
        mousePress(row, 60, 20)
        for (let step = 1; step <= 8; ++step)
            mouseMove(row, 60 + (end.x - 60) * step / 8, 20 + (end.y - 20) * step / 8)
        return end
    }
    function ghost() { return findChild(panel, "queueDragGhost") }

    function test_aDropReordersOnce() {
        const one = song("One"), three = song("Three")
        const end = carry(one, three, 60, 0.8 * three.height)
        compare(night.queued(ann), ["One", "Two", "Three", "Four"])
        verify(ghost().visible)
        const pointer = ghost().mapFromItem(one, end.x, end.y)
        verify(Math.abs(pointer.x - ghost().pointerAnchor.x) < 2 && Math.abs(pointer.y - ghost().pointerAnchor.y) < 2)
        const steps = operatorState.undoCount
        mouseRelease(one, end.x, end.y)
        compare(night.queued(ann), ["Two", "Three", "One", "Four"])
        compare(operatorState.undoCount, steps + 1)
        verify(!ghost().visible)
        compare(song("One"), one)

        const back = carry(one, one, 70, 30)
        mouseRelease(one, back.x, back.y)
        compare(operatorState.undoCount, steps + 1)
    }

    function test_severalSongsMoveTogether() {
        mouseClick(song("One"))
        mouseClick(song("Three"), 60, 20, Qt.LeftButton, Qt.ControlModifier)
        const end = carry(song("Three"), song("Four"), 60, song("Four").height - 2)
        mouseRelease(song("Three"), end.x, end.y)
        compare(night.queued(ann), ["Two", "Four", "One", "Three"])
        panel.moveSelected(-1)
        compare(night.queued(ann), ["Two", "One", "Three", "Four"])
        keyClick(Qt.Key_Delete)
        compare(night.queued(ann), ["Two", "Four"])
    }

    function test_aSongChangesItsSinger() {
        waitForItemPolished(test.Window.window)
        const singer = findChild(panel.parent, "singerRow1")
        const end = carry(song("Two"), singer, 60, 10)
        mouseRelease(song("Two"), end.x, end.y)
        compare(night.queued(bob), ["Other", "Two"])
        compare(night.queued(ann), ["One", "Three", "Four"])
    }

    function test_keys() {
        list.forceActiveFocus()
        panel.selectRelative(1)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Down, Qt.ShiftModifier)
        compare(list.parent.songs.chosenIds().length, 2)
        panel.moveSelected(-1)
        compare(night.queued(ann), ["Two", "Three", "One", "Four"])
        keyClick(Qt.Key_End)
        keyClick(Qt.Key_Return)
        compare(operatorState.currentTitle, "Four")
        tryVerify(() => song("Four") && song("Four").playing)
        compare(song("Four").index, 0)
    }

    function test_theSelectionEndsWithTheSinger() {
        mouseClick(song("One"))
        operatorState.selectedSingerIndex = 1
        tryVerify(() => song("Other") !== null)
        compare(list.parent.songs.chosenIds(), [])
        panel.moveSelected(1)
        compare(night.queued(ann), ["One", "Two", "Three", "Four"])
    }

    function test_aSungSongIsQueuedAgain() {
        const sing = () => {
            night.playNext()
            night.finish() // goes to the history when the next song is loaded
        }
        sing()
        sing()
        const history = createTemporaryObject(utility, test)
        const rows = findChild(history, "historyList")
        const sung = operatorState.historyRows.slice()
        tryCompare(rows, "count", sung.length)
        tryVerify(() => rows.itemAtIndex(0) !== null)
        mouseClick(rows.itemAtIndex(0))
        sing()
        tryCompare(rows, "count", sung.length + 1)
        operatorState.selectedSingerIndex = night.singers().indexOf("Bob")
        const before = night.queued(bob)
        findChild(history, "reAddButton").clicked()
        compare(night.queued(bob), before.concat(sung[0].title))
    }

    function test_theSongOfASingerWhoLeavesShowsInTheHistoryAtOnce() {
        night.clear()
        night.queue(night.sing("Zoe"), ["Farewell"])
        night.playNext()
        night.finish()
        operatorState.deleteSinger(0)
        compare(operatorState.historyRows[0]?.title, "Farewell")
    }
}
