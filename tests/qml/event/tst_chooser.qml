import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Chooser"
    when: windowShown
    width: 1000
    height: 700
    visible: true

    property string songs: ""
    property PathChooser chooser: null

    Component { id: buttons; MouseArea { z: 9; width: 200; height: 30; onClicked: visible = false } }
    Component { id: choosers; PathChooser { nameFilters: fileMode === PathChooser.OpenFiles ? ["Songs (*.mp3)", "All files (*)"] : [] } }

    function initTestCase() {
        songs = night.silence("b.mp3", 10).replace(/\/b\.mp3$/, "")
        for (const name of ["c.MP3", "d.txt", "#1 Hits/a.mp3"])
            night.silence(name, 10)
    }
    function open(given, entries) {
        chooser = createTemporaryObject(choosers, test, Object.assign({ currentFolder: "file://" + songs }, given))
        chooser.open()
        tryVerify(() => findChild(chooser, "chooserPath")?.activeFocus)
        tryCompare(findChild(chooser, "chooserEntries"), "count", entries)
        waitForItemPolished(findChild(chooser, "chooserEntries"))
    }
    function entry(row) { return findChild(chooser, "chooserEntries").itemAtIndex(row) }
    function accept() { mouseClick(findChild(chooser, "chooserAccept")) }
    function answer() { return Array.from(chooser.selectedFiles).map(url => decodeURIComponent(url).replace("file://" + songs, "")) }

    function test_folder_data() {
        return [
            { tag: "the one shown", act: accept, chosen: [""] },
            { tag: "a child", act: () => { mouseClick(entry(0)); accept() }, chosen: ["/#1 Hits"] },
            { tag: "typed", typed: "/#1 Hits", act: () => keyClick(Qt.Key_Return), chosen: ["/#1 Hits"] },
            { tag: "mistyped", typed: "/nowhere", act: () => keyClick(Qt.Key_Return), chosen: [] }
        ]
    }
    function test_folder(row) {
        open({ fileMode: PathChooser.Folder }, 1)
        findChild(chooser, "chooserPath").text = row.typed ? songs + row.typed : ""
        row.act()
        compare(answer(), row.chosen)
        compare(chooser.visible, row.chosen.length === 0)
    }
    function test_aDoubleClickChoosesAFileButNotTheOneThatOpenedTheChooser() {
        open({ fileMode: PathChooser.OpenFiles }, 3)
        createTemporaryObject(buttons, entry(1))
        mouseDoubleClickSequence(entry(1), 20, 5)
        compare(answer(), [])
        verify(chooser.visible)
        mouseDoubleClickSequence(entry(1), 20, 5)
        compare(answer(), ["/b.mp3"])
    }
    function test_severalFilesOfOneKind() {
        open({ fileMode: PathChooser.OpenFiles }, 3)
        mouseClick(entry(1))
        mouseClick(entry(2), 20, 5, Qt.LeftButton, Qt.ShiftModifier)
        accept()
        compare(answer(), ["/b.mp3", "/c.MP3"])
    }
    function test_allFilesAtOnce_data() {
        return [{ tag: "from the field", before: () => {} }, { tag: "from a folder's row", before: () => mouseClick(entry(0)) }]
    }
    function test_allFilesAtOnce(row) {
        open({ fileMode: PathChooser.OpenFiles }, 3)
        row.before()
        keyClick(Qt.Key_A, Qt.ControlModifier)
        keyClick(Qt.Key_Return)
        compare(answer(), ["/b.mp3", "/c.MP3"])
    }
    function test_opensInAFolderWithAnOddName() {
        open({ fileMode: PathChooser.OpenFile, currentFolder: "file://" + songs + "/%231%20Hits" }, 1)
        compare(entry(0).fileName, "a.mp3")
    }
    function test_theLastOfSeveralQuickStepsCounts() {
        open({ fileMode: PathChooser.OpenFiles }, 3)
        const list = findChild(chooser, "chooserEntries")
        for (let round = 0; round < 8; ++round) {
            for (const folder of ["/usr/bin", "/none", songs, songs + "/%231%20Hits"]) {
                chooser.currentFolder = "file://" + folder
                wait(round % 4)
            }
            tryVerify(() => list.count === 1 && entry(0)?.fileName === "a.mp3")
        }
    }
    function test_theOfferedNameGoesAlongIntoAFolder() {
        open({ fileMode: PathChooser.SaveFile, selectedFile: "file://" + songs + "/list.csv" }, 4)
        mouseDoubleClickSequence(entry(0))
        tryCompare(findChild(chooser, "chooserEntries"), "count", 1)
        accept()
        compare(answer(), ["/#1 Hits/list.csv"])
    }
}
