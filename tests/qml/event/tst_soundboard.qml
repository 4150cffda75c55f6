import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Soundboard"
    when: windowShown
    visible: true
    width: 800
    height: 300

    readonly property var board: operatorState.soundboard
    property var window: null

    Component { id: soundboardWindow; SoundboardDialog {} }
    Component { id: recordingWindow; RecordingDialog {} }
    Component { id: tilesView; SoundboardTiles { anchors.fill: parent } }
    Component { id: effectsView; EffectsPanel { anchors.fill: parent } }

    function item(name) { return findChild(window.contentItem, name) }
    function tile(index) { return item("soundboardClip" + index) }
    function firstFour() { return board.clips.slice(0, 4).join() }
    function type(text) { [...text].forEach(letter => keyClick(letter)) }
    function open() {
        window = createTemporaryObject(soundboardWindow, test)
        board.showDialog()
        tryCompare(window, "active", true)
        tryVerify(() => tile(3) !== null, 20000)
        waitForRendering(tile(3))
    }
    function cleanup() {
        board.discardChanges()
        board.selectSet(0)
        board.hideDialog()
    }

    function test_aButtonIsCarriedToTheGapItIsDroppedIn_data() {
        return [{ from: 0, on: 2, across: 0.8, order: "Big Cheer,Crowd Laugh,Applause,Boo" },
                { from: 3, on: 1, across: 0.2, order: "Applause,Boo,Big Cheer,Crowd Laugh" },
                { from: 0, on: 1, across: 0.2, order: "Applause,Big Cheer,Crowd Laugh,Boo" }]
    }
    function test_aButtonIsCarriedToTheGapItIsDroppedIn(c) {
        open()
        mousePress(tile(c.from))
        mouseMove(tile(c.from), 2, 2)
        mouseMove(tile(c.on), c.across * tile(c.on).width, 20)
        tryCompare(item("soundboardDrop" + c.on), "containsDrag", true)
        mouseRelease(tile(c.on), c.across * tile(c.on).width, 20)
        let dropped = false
        Qt.callLater(() => dropped = true)
        tryVerify(() => dropped)
        compare(firstFour(), c.order)
        compare(board.activeClip, "")
    }
    function test_aNameIsEditedInPlace() {
        open()
        mouseDoubleClickSequence(tile(1))
        keyClick(Qt.Key_Backspace)
        keyClick(Qt.Key_Return)
        verify(item("soundboardInlineName1").activeFocus, "no button is left without a name")
        keyClick(Qt.Key_Escape)
        verify(board.dialogVisible && !window.editor.unsavedChanges)

        mouseDoubleClickSequence(tile(1))
        type("ya")
        operatorState.changed()
        type("y")
        keyClick(Qt.Key_Return)
        compare(firstFour(), "Applause,yay,Crowd Laugh,Boo")
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_Return)
        compare(item("soundboardButtonName").text, "Crowd Laugh")
        window.editor.moveSelected(1)
        compare(firstFour(), "Applause,yay,Boo,Crowd Laugh")
    }
    function test_setsAreSwitchedOnlyWhenNothingIsUnsaved() {
        open()
        compare(item("soundboardSetName").text, "Default")
        mouseClick(item("soundboardNewSet"))
        type("disco ")
        mouseClick(item("soundboardSet0"))
        compare(board.setIndex, -1)
        window.editor.useFile(-1, "file://" + night.textFile("horn.mp3", "x"))
        keyClick(Qt.Key_Return)
        compare([board.sets.join(), board.clips.join(), item("soundboardSetName").text], ["Default,disco", "horn", "disco"])
        tryVerify(() => item("soundboardSet1") !== null)
        waitForRendering(item("soundboardSet1"))
        mouseClick(item("soundboardSet0"))
        compare([board.setIndex, item("soundboardSetName").text], [0, "Default"])
        compare(operatorState.status, "Soundboard set saved: Default", "the choice is written down")
    }
    function test_aTilePlaysAndStops() {
        tryCompare(board, "initialized", true, 20000)
        const tiles = createTemporaryObject(tilesView, test)
        tryVerify(() => findChild(tiles, "soundboardTile1") !== null)
        const cheer = findChild(tiles, "soundboardTile1")
        mouseClick(cheer)
        tryCompare(operatorState, "status", "Playing soundboard clip: Big Cheer")
        verify(cheer.prominent)
        mouseClick(cheer)
        compare(operatorState.status, "Soundboard stopped")
        verify(!cheer.prominent)
    }
    function test_effectsAreTurnedUpAndTappedIn() {
        const panel = createTemporaryObject(effectsView, test)
        waitForRendering(panel)
        for (const key of ["echoMix", "reverbMix", "chorusMix"]) {
            mouseClick(findChild(panel, key + "Slider"))
            verify(operatorState[key] > 0.05, key)
        }
        operatorState.chorusRateHz = 99
        compare(findChild(panel, "chorusRateHzSlider").position, 1, "a slider ends where the sound does")
        for (let press = 0; press < 3; ++press)
            mouseClick(findChild(panel, "reverbPattern"))
        waitForRendering(panel)
        mouseClick(findChild(panel, "reverbPatternEnd"))
        verify(findChild(panel, "effectsState").text.startsWith("Looping reverb"))
        mouseClick(findChild(panel, "effectsReset"))
        compare([findChild(panel, "echoMixSlider").value, operatorState.activeEffectPattern], [0, ""])
    }
    function test_theRecordingWindowSaysThatNothingIsConnected() {
        const recording = operatorState.recording
        window = createTemporaryObject(recordingWindow, test)
        recording.showDialog()
        tryCompare(window, "active", true)
        recording.setOpenFolderAfterStop(false)
        recording.setDestinationFolder(night.textFile("takes", "") + ".d")
        recording.setDefaultFormat("flac")
        compare(item("recordingFormat").displayText, "FLAC (.flac)")
        compare(item("recordingTrackList").count, 5)
        verify(item("recordingNothingConnected").visible)
        mouseClick(item("recordingStartStop"))
        compare(item("recordingStartStop").text, "Stop Recording")
        verify(recording.status.endsWith("(silent: no microphone or line input is connected)"), recording.status)
        mouseClick(item("recordingStartStop"))
        verify(recording.status.startsWith("Recording saved: "), recording.status)
        recording.hideDialog()
    }
}
