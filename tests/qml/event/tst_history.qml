import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "History"
    when: windowShown
    width: 600
    height: 400
    visible: true

    HistoryList { id: history; anchors.fill: parent }
    Component { id: utilityPanel; CompactUtilityPanel { width: 600; height: 400; selectedPanel: "history" } }
    Component { id: historyWindow; HistoryDialog {} }

    function init() {
        operatorState.animationMode = "off"
        night.sing("Ann")
    }
    function cleanup() { operatorState.startNewEvent() }
    function hidden(change) {
        history.visible = false
        change()
        history.visible = true
    }
    function restore() {
        operatorState.saveEventRecovery()
        night.remember("Cid", 1)
        operatorState.restoreEventRecovery()
        tryVerify(() => operatorState.historyRows[0].singer === "Ann")
    }

    /// The texts in an item that are there in full.
    function wholeTexts(item) {
        const own = item.truncated === false ? [item.text] : []
        return Array.from(item.children).reduce((texts, child) => texts.concat(wholeTexts(child)), own)
    }
    function test_aRowTellsItsTimeInFull() {
        night.remember("Ann", 1)
        const list = findChild(history, "historyList")
        tryVerify(() => list.itemAtIndex(0) !== null)
        tryVerify(() => wholeTexts(list.itemAtIndex(0)).includes(operatorState.historyRows[0].played))
    }

    function button(item, text) {
        return item.text === text && item.clicked ? item : Array.from(item.children).map(child => button(child, text)).find(found => found)
    }
    function test_aDoubleClickOnReplayAsksNothingAboutTheSongItStarts_data() {
        return [{ tag: "panel", component: utilityPanel, list: "historyList" }, { tag: "window", component: historyWindow, list: "historyPolishList" }]
    }
    function test_aDoubleClickOnReplayAsksNothingAboutTheSongItStarts(row) {
        operatorState.confirmSessionReady()
        night.sing("Bob")
        night.remember("Old", 1)
        operatorState.showHistoryDialog()
        const view = createTemporaryObject(row.component, test), list = findChild(view, row.list)
        tryVerify(() => list.itemAtIndex(0) !== null)
        waitForRendering(list)
        mouseClick(list.itemAtIndex(0))
        mouseDoubleClickSequence(button(view.contentItem ?? view, "Replay"))
        compare(operatorState.currentTitle, "Old")
        verify(!findChild(view, "replayConfirmation").visible)
        operatorState.hideHistoryDialog()
    }

    // The list reads only the rows that are new.
    function test_theListFollowsEveryChange() {
        const steps = {
            "first songs": [3, () => night.remember("Ann", 3)],
            "one more": [4, () => night.remember("Bob", 1)],
            "undo": [4, () => { night.sing("Cid"); operatorState.undo() }],
            "one while hidden": [5, () => hidden(() => night.remember("Bob", 1))],
            "two while hidden": [7, () => hidden(() => { night.remember("Ann", 1); night.remember("Bob", 1) })],
            "a regular": [7, () => { night.markRegular("ann"); verify(history.rows[1].venueRegular) }],
            "past the limit": [2000, () => night.remember("Bob", 1995)],
            "one past the limit": [2000, () => night.remember("Ann", 1)],
            "restore": [2000, restore],
            "new event": [0, () => operatorState.startNewEvent()]
        }
        for (const name in steps) {
            steps[name][1]()
            compare(findChild(history, "historyList").count, steps[name][0], name)
            verify(JSON.stringify(history.rows) === JSON.stringify(operatorState.historyRows.slice()), name)
        }
    }
}
