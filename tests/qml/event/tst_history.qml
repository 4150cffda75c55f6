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
