import QtQuick
import QtQuick.Controls.Basic
import QtTest
import KestQtQuick
import "qrc:/qt/qml/KestQtQuick/qml/components/rotation/SingerTimes.js" as SingerTimes

TestCase {
    id: test

    name: "Singers"
    when: windowShown
    width: 900
    height: 600
    visible: true

    property var ids: ({})
    property Item panel: null
    readonly property Item list: findChild(panel, "singerList")

    Component { id: entries; MouseArea { z: 9; width: 100; height: 30; onClicked: visible = false } }
    Component { id: singers; SingersPanel { width: 600; height: 500 } }
    SignalSpy { id: songWanted; target: test.panel; signalName: "addSongRequested" }

    function init() {
        operatorState.animationMode = "off"
        for (const name of ["Ann", "Bob", "Cid", "Dee"])
            ids[name] = night.sing(name)
        panel = createTemporaryObject(singers, test)
        tryVerify(() => row("Dee") !== null)
    }
    function cleanup() { night.clear() }

    function row(name) {
        for (let i = 0; i < list.count; ++i) {
            const item = findChild(list, "singerRow" + i)
            if (item && item.row.name === name)
                return item
        }
        return null
    }
    function select(name) { operatorState.selectedSingerIndex = night.singers().indexOf(name) }
    function selected() { return night.singers()[operatorState.selectedSingerIndex] }
    function dialog(name) { return findChild(panel, name) }

    function test_aQuestionIsAboutTheSingerItNamed() {
        dialog("singerQuestions").requestDelete(row("Bob").rowKey)
        const question = dialog("deleteSingerDialog")
        compare(question.title, "Delete Bob?")
        operatorState.moveSingerBefore(1, 4)
        question.accept()
        compare(night.singers(), ["Ann", "Cid", "Dee"])

        dialog("singerQuestions").requestDelete(row("Cid").rowKey)
        operatorState.deleteSinger(1)
        question.accept()
        compare(night.singers(), ["Ann", "Dee"])
    }

    function test_aNewSingerKeepsTheSyllableThatAnInputMethodHasNotFinished() {
        const header = findChild(panel, "singerEntryHeader").parent, name = findChild(header, "singerNameEntry")
        for (const [typed, added] of [["", "한"], ["김", "김한"]]) {
            header.showAddEntry()
            tryVerify(() => name.activeFocus)
            compare(name.displayText, "")
            name.text = typed
            name.cursorPosition = typed.length
            night.compose("한")
            mouseClick(findChild(header, "singerAddSubmitButton"))
            compare(night.singers().pop(), added)
        }
    }

    function test_theFirstSingerKeepsItWhileTheSessionIsConfirmed() {
        operatorState.startNewEvent()
        const header = findChild(panel, "singerEntryHeader").parent, name = findChild(header, "singerNameEntry")
        header.showAddEntry()
        tryVerify(() => name.activeFocus)
        night.compose("한")
        mouseClick(findChild(header, "singerAddSubmitButton"))
        night.compose("") // the question has the keyboard now
        operatorState.confirmSessionReady()
        mouseClick(findChild(header, "singerAddSubmitButton"))
        compare(night.singers(), ["한"])
    }

    function test_theSecondClickOfTheOneThatAskedIsNoAnswer() {
        dialog("singerQuestions").requestDelete(row("Bob").rowKey)
        const question = dialog("deleteSingerDialog")
        tryVerify(() => question.opened)
        const yes = question.standardButton(Dialog.Yes)
        createTemporaryObject(entries, yes)
        mouseDoubleClickSequence(yes, 20, 10)
        verify(question.opened)
        mouseClick(yes, 20, 10)
        compare(night.singers(), ["Ann", "Cid", "Dee"])
    }

    function test_theQuestionSaysThatTheSongWouldEnd() {
        night.queue(ids.Ann, ["One"])
        night.playNext()
        const words = name => {
            tryVerify(() => row(name) !== null)
            dialog("singerQuestions").requestDelete(row(name).rowKey)
            const question = dialog("deleteSingerDialog")
            question.close()
            return question.contentItem.text
        }
        verify(words("Ann").startsWith("Ann is on stage"), words("Ann"))
        verify(words("Bob").startsWith("This removes"), words("Bob"))
        operatorState.stopPlayback()
        verify(words("Ann").startsWith("This removes"), words("Ann"))
    }

    function test_waitsFollowTheSongWithoutNewRows() {
        night.queueSilence(ids.Ann, "One", 1000) // missing files would bring new rows
        night.queueSilence(ids.Bob, "Two", 1000)
        night.playNext()
        const minutesToBob = () => Math.round((60000 * row("Bob").nextMinute + 30000 - Date.now()) / 600000) * 10
        operatorState.updatePlaybackProgress(0, 3600000)
        tryVerify(() => minutesToBob() === 60)
        const rows = panel.singerProjection
        operatorState.updatePlaybackProgress(2400000, 3600000)
        tryVerify(() => minutesToBob() === 20)
        verify(panel.singerProjection === rows)
        compare(operatorState.singerRows[1].nextWaitMilliseconds, 1200000)
        compare(row("Cid").nextMinute, -1)
        operatorState.renameSinger(2, "Cy") // read anew in the middle of the song
        verify(row("Cy"))
        compare(minutesToBob(), 20)
    }

    /// A column whose value is not compared would keep its old text. The wait and the place are read where they are shown.
    function test_aRowIsReadAnewWhicheverValueChanges() {
        const known = operatorState.singerRows[0]
        for (const value in known) {
            const changed = Object.assign({}, known, { [value]: "another" })
            compare(row("Ann").rows.keyed.sameRow(known, changed), value === "nextWaitMilliseconds" || value === "coreIndex", value)
        }
    }

    function test_theListShowsTheSelectedSingerWhenSingersMove() {
        for (let i = 0; i < 20; ++i)
            night.sing("Singer " + i)
        select("Singer 19")
        tryCompare(list, "currentIndex", 23)
        tryVerify(() => !list.atYBeginning)
        // Whoever looks elsewhere is left in peace until the rotation changes.
        list.positionViewAtBeginning()
        operatorState.updateSingerState(2, "Away")
        tryVerify(() => row("Cid").row.state === "Away")
        verify(list.atYBeginning)
        operatorState.deleteSinger(3)
        tryCompare(list, "currentIndex", 22)
        tryVerify(() => !list.atYBeginning)
        compare(selected(), "Singer 19")
    }

    function test_theListScrollsForNoTurn() {
        for (let i = 0; i < 20; ++i)
            night.sing("Singer " + i)
        const zoe = night.sing("Zoe")
        const settled = () => {
            let done = false
            Qt.callLater(() => done = true)
            tryVerify(() => done)
        }
        night.queueSilence(ids.Ann, "One", 60000)
        night.queueSilence(ids.Cid, "Two", 60000)
        select("Ann")
        night.playNext()
        settled()
        night.finish()
        compare(night.singers()[24], "Ann")
        settled()
        tryCompare(list, "currentIndex", 24)
        verify(list.atYBeginning)

        select("Zoe")
        tryVerify(() => !list.atYBeginning)
        list.positionViewAtBeginning()
        night.playNext() // Cid passes Bob
        compare(row("Cid").index, 0)
        settled()
        verify(list.atYBeginning)
        operatorState.moveSinger(5, -1)
        tryVerify(() => !list.atYBeginning)

        night.finish()
        night.queueSilence(zoe, "Three", 60000)
        settled()
        verify(!list.atYBeginning)
        operatorState.activateQueueEntry(0)
        compare(operatorState.singerRows[0].name, "Zoe")
        settled()
        verify(!list.atYBeginning)
    }

    function test_theStatusChitMarksWhoSingsNext() {
        night.queue(ids.Bob, ["One"])
        const mark = name => findChild(row(name), "singerNextMark" + row(name).index)
        tryVerify(() => mark("Bob").visible)
        verify(!mark("Ann").visible)
        verify(row("Bob").Accessible.name.includes("Next to sing"))
    }

    function test_theMenuFollowsItsSinger() {
        mouseClick(row("Cid"), 40, 10, Qt.RightButton)
        verify(panel.singerContextVisible)
        operatorState.moveSingerBefore(2, 0)
        compare(dialog("singerContextMenu").coreIndex, 0)
        operatorState.deleteSinger(0)
        verify(!panel.singerContextVisible)
        verify(panel.activeFocus)
    }

    function test_theMenuByKeyboard() {
        select("Bob")
        list.forceActiveFocus()
        tryCompare(list, "currentIndex", 1)
        keyClick(Qt.Key_Menu)
        verify(panel.singerContextVisible)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        compare(songWanted.count, 1)
        compare(selected(), "Bob")
        keyClick(Qt.Key_Menu)
        keyClick(Qt.Key_Escape)
        verify(!panel.closeContextMenu())
    }

    function test_aDragSurvivesWhatHappensMeanwhile() {
        const dragged = row("Ann"), target = row("Cid")
        mousePress(dragged, 60, 20)
        for (let step = 1; step <= 10; ++step)
            mouseMove(dragged, 60, 20 + 4 * step)
        verify(dragged.dragActive)
        operatorState.updateSingerState(3, "Away") // new values
        night.sing("Eve")                          // a new row
        operatorState.moveSinger(1, -1)            // Bob passes Ann
        compare(row("Ann"), dragged)
        verify(dragged.dragActive)
        const drop = dragged.mapFromItem(target, 60, target.height - 4)
        mouseMove(dragged, drop.x, drop.y)
        mouseRelease(dragged, drop.x, drop.y)
        tryVerify(() => night.singers().join() === "Bob,Cid,Ann,Dee,Eve")
        verify(!dragged.dragActive)
    }

    function test_dropsKeepToTheRotationWhileTheLiveSingerLeadsTheList() {
        night.queue(ids.Cid, ["One"])
        select("Cid")
        night.playNext()
        tryCompare(row("Cid"), "index", 0)
        compare(row("Cid").dragSourceIndex, 2)
        mouseClick(row("Bob"))
        compare(selected(), "Bob")
        tryCompare(list, "currentIndex", 2)
        // Just above Ann, who is the second row and the first in the rotation.
        findChild(panel, "singerTable").dropOnRow({ source: row("Dee"), accepted: false }, 1, false)
        tryVerify(() => night.singers().join() === "Dee,Ann,Bob,Cid")
        // Before the singer on stage, who leads the list and is the last in the rotation.
        findChild(panel, "singerTable").dropOnRow({ source: row("Dee"), accepted: false }, 0, false)
        tryVerify(() => night.singers().join() === "Ann,Bob,Dee,Cid")
    }

    /// Takes hold of a singer, and carries them to that height of the list.
    function carry(name, y) {
        const from = row(name).mapToItem(test, 60, 20), to = list.mapToItem(test, 60, y)
        mousePress(test, from.x, from.y)
        for (let step = 1; step <= 10; ++step)
            mouseMove(test, from.x, from.y + step * (to.y - from.y) / 10)
        return to
    }
    function test_aSingerMayBeDroppedAnywhereInTheList_data() {
        return [
            { tag: "exactly between two", y: () => row("Cid").y - 1, singers: "Bob,Ann,Cid,Dee" },
            { tag: "on the upper half", y: () => row("Cid").y + 5, singers: "Bob,Ann,Cid,Dee" },
            { tag: "on the lower half", y: () => row("Dee").y - 8, singers: "Bob,Cid,Ann,Dee" },
            { tag: "below the last", y: () => row("Dee").y + row("Dee").height + 9, singers: "Bob,Cid,Dee,Ann" }
        ]
    }
    function test_aSingerMayBeDroppedAnywhereInTheList(data) {
        const at = carry("Ann", data.y())
        tryVerify(() => findChild(panel, "singerEndDrop").containsDrag
                        || ["Bob", "Cid", "Dee"].some(name => findChild(row(name), "singerInsertionLine").visible))
        mouseRelease(test, at.x, at.y)
        tryVerify(() => night.singers().join() === data.singers)
    }

    function test_theListScrollsUnderADrag() {
        for (let i = 0; i < 40; ++i)
            night.sing("Singer " + i)
        tryVerify(() => list.count === 44)
        list.positionViewAtBeginning()
        const bottom = carry("Ann", list.height - 5)
        tryVerify(() => list.atYEnd, 20000)
        mouseRelease(test, bottom.x, bottom.y)
        tryVerify(() => night.singers()[43] === "Ann")
    }

    function test_selectionByKey() {
        select("Ann")
        list.forceActiveFocus()
        tryCompare(list, "currentIndex", 0)
        for (const step of [[Qt.Key_Down, "Bob"], [Qt.Key_End, "Dee"], [Qt.Key_Down, "Dee"], [Qt.Key_Up, "Cid"], [Qt.Key_Home, "Ann"]]) {
            keyClick(step[0])
            compare(selected(), step[1])
        }
        panel.selectRelative(-1)
        compare(selected(), "Dee")
        panel.selectRelative(1)
        compare(selected(), "Ann")
        operatorState.selectedSingerIndex = -1
        panel.selectRelative(-1)
        compare(selected(), "Dee")
        panel.moveSelected(-1)
        compare(night.singers(), ["Ann", "Bob", "Dee", "Cid"])
        compare(selected(), "Dee")
    }

    function test_typingAName() {
        const entry = findChild(panel, "singerNameEntry")
        panel.showAddEntry()
        tryCompare(entry, "activeFocus", true)
        for (const key of "eve")
            keyClick(key)
        keyClick(Qt.Key_Return)
        verify(!panel.addEntryVisible)
        compare(night.singers().length, 5)
        panel.showAddEntry()
        compare(entry.text, "")
        entry.text = "   "
        findChild(panel, "singerNameEntry").accepted()
        verify(!panel.addEntryVisible)
        compare(night.singers().length, 5)
    }

    function test_aReturningSingerIsAskedAboutTheirSongs() {
        night.openVenue()
        night.queue(ids.Bob, ["One", "Two"])
        operatorState.deleteSinger(1)
        panel.showAddEntry()
        findChild(panel, "singerNameEntry").text = " bob "
        findChild(panel, "singerNameEntry").accepted()
        const question = dialog("restoreSingerQueueDialog")
        tryCompare(question, "opened", true)
        compare(dialog("singerQuestions").pendingRestoreQueueCount, 2)
        verify(!panel.addEntryVisible && !panel.dialogOpen)
        compare(night.singers(), ["Ann", "Cid", "Dee"])
        tryVerify(() => question.initialFocusItem.activeFocus)
        for (const typedOn of [Qt.Key_Escape, Qt.Key_Tab, Qt.Key_Return])
            keyClick(typedOn)
        wait(1000)
        verify(question.visible && question.initialFocusItem.activeFocus)
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Space)
        tryCompare(question, "visible", false)
        compare(night.singers().length, 4)
        compare(operatorState.queue.length, 2)
    }

    function test_aReturningSingerIsNotForgottenOverTheSessionQuestion() {
        const entry = dialog("singerNameEntry"), question = dialog("restoreSingerQueueDialog")
        night.openVenue()
        night.queue(ids.Bob, ["One"])
        operatorState.deleteSinger(1)
        night.leaveUnconfirmed()
        panel.showAddEntry()
        entry.text = "Bob"
        entry.accepted()
        verify(panel.addEntryVisible && !question.visible)
        operatorState.confirmSessionReady()
        entry.accepted()
        tryCompare(question, "opened", true)
        question.close()
    }

    function test_times() {
        const texts = [["", "—"], ["-", "—"], ["—", "—"], ["soon", "soon"], ["a:b", "a:b"], ["00:30", "12:30 AM"], ["21:05", "9:05 PM"]]
        for (const row of texts)
            compare(SingerTimes.hoverClockText(row[0]), row[1])
        const nextTime = wait => SingerTimes.minuteText(SingerTimes.minuteAfter(new Date(2026, 0, 1, 23, 50).getTime(), wait))
        compare([15 * 60000, -1, NaN].map(nextTime), ["00:05", "—", "—"])
    }
}
