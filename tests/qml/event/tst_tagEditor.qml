import QtQuick
import QtTest
import KestQtQuick
import "../../../qml/components/library/FilenameFormats.js" as FilenameFormats

TestCase {
    id: test

    name: "TagEditor"
    when: windowShown

    property var editor: null

    Component { id: fileEditorDialog; FileEditorDialog {} }

    function find(name) { return findChild(editor.contentItem, name) }
    function sized(text) { return String.fromCharCode(0, text.length >> 14, text.length >> 7 & 127, text.length & 127) }
    function frame(id, body) { return id + sized(body) + "\0\0" + body }
    /// Shows the editor on a folder with this one file, and clicks it.
    function open(name, frames) {
        const path = night.write(name, "ID3\x04\0\0" + sized(frames) + frames + "\xFF\xFB\x90\0sound")
        const folder = path.slice(0, path.lastIndexOf("/"))
        editor = createTemporaryObject(fileEditorDialog, test)
        operatorState.showFileEditor()
        operatorState.loadFileEditorFolder(folder)
        tryCompare(operatorState, "fileEditorFolder", folder)
        tryCompare(operatorState, "focusedWindow", editor)
        waitForRendering(editor.contentItem)
        mouseClick(find("fileEditorList"), 40, 20)
        compare(editor.loadedPath, path)
        return path
    }
    function cleanup() { operatorState.hideFileEditor() }

    function test_whatNobodyTypedInIsKeptThroughSeveralSaves() {
        const kept = frame("TPE1", "\0One\0Two") + frame("TALB", "\0" + "a".repeat(40000)) + frame("COMM", "\0eng\0No\xA0break\r\nSecond")
        const path = open("kept/song.mp3", kept)
        verify(!editor.dirty)
        for (const title of ["a", "ab"]) {
            find("titleField").forceActiveFocus()
            keyClick(title.slice(-1))
            mouseClick(find("saveId3Button"))
            compare(operatorState.fileEditorTag.title, title)
            verify(!editor.dirty)
            verify(night.read(path).includes(kept))
        }
    }

    function test_theNameIsOnlyASuggestionAndAFailedSaveKeepsIt() {
        const name = "named/01 - Some Artist - Some Song.mp3"
        open(name, frame("TIT2", "\0Old"))
        compare([find("artistField").text, find("titleField").text, editor.dirty], ["Some Artist", "Some Song", true])
        compare(operatorState.fileEditorTagPreview(0), "Title: Old")
        night.write(name, "RIFF by now")
        mouseClick(find("saveId3Button"))
        compare(find("fileEditorStatus").text, "Could not save ID3 tag")
        compare([find("titleField").text, editor.dirty], ["Some Song", true])
    }

    function test_tabGoesRoundTheWholeWindowBothWays() {
        open("ring/A - B.mp3", "")
        const first = find("chooseFolderButton")
        const round = key => {
            const met = []
            first.forceActiveFocus()
            do {
                keyClick(key)
                met.push(find("fileEditorList").activeFocus ? find("fileEditorList") : editor.activeFocusItem)
            } while (editor.activeFocusItem !== first && met.length < 30)
            return met.slice(0, -1).map(item => item.objectName).filter(name => /^(dialogCloseButton|saveId3Button|fileEditorList|.*Field)$/.test(name))
        }
        const order = ["saveId3Button", "fileEditorList", "artistField", "titleField", "albumField", "commentField"]
        compare(round(Qt.Key_Tab), order)
        compare(round(Qt.Key_Backtab), order.reverse())
    }

    function test_fileNames_data() {
        const both = { ignoreDots: true, ignoreDoubleSpaces: true }
        return [
            ["artistTitle", "01 - A - B - C.mp3", "01|A|B - C"],
            ["artistTitle", "3 Song.mp3", "3||"],
            ["artistTitle", "1999.mp3", "||"],
            ["artistTitle", "A..B - C.D.mp3", "|A B|C D", both],
            ["artistTitle", "A..B - C.mp3", "|A  B|C", { ignoreDots: true }],
            ["titleArtist", "B - A.mp3", "|A|B"],
            ["numberArtistTitle", "A - B.mp3", "||"],
            ["numberDashArtistTitle", "2) A - B.mp3", "2|A|B"],
            ["numberArtistTitleSpaces", "07 A Song Name.mp3", "07|A|Song Name"],
            ["trackArtistTitle", "A12 - A - B.mp3", "A12|A|B"],
            ["trackArtistTitle", "12 - A - B - C.mp3", "12|A|B - C"],
            ["trackTitleArtist", "A12 - B - A.mp3", "A12|A|B"],
            ["artistTitleVersion", "A - B - Live.mp3", "|A|B - Live"],
            ["artistTitleVersion", "A - B.mp3", "||"],
            ["artistTitleUnderscore", "A_B_C.mp3", "|A|B_C"]
        ].map(([format, name, read, cleanup]) => ({ tag: format + " " + name, format, name, read, cleanup: cleanup ?? {} }))
    }
    function test_fileNames(data) {
        const fields = FilenameFormats.fieldsFromFilename(data.name, data.format, data.cleanup)
        compare([fields.track, fields.artist, fields.title].join("|"), data.read)
    }
}
