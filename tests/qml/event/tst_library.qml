import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Library"
    when: windowShown

    property int ann: 0
    property var window: null
    property Item list: null
    readonly property var library: operatorState.library

    Component { id: libraryDialog; LibraryDialog {} }
    Component { id: issuesDialog; MediaPreflightDialog {} }
    Component { id: operatorWindow; Main {} }
    SignalSpy { id: pictures; signalName: "pictureChanged" }
    SignalSpy { id: drags; signalName: "draggingChanged" }

    function title(number) { return "Tune " + (100 + number) }
    function find(name) { return findChild(window.contentItem, name) }
    function row(index) {
        tryVerify(() => list.itemAtIndex(index) !== null)
        return list.itemAtIndex(index)
    }
    function search(text) {
        find("librarySearchField").text = text
        find("librarySearchField").searchNow()
    }
    function check() {
        library.runPreflight()
        tryCompare(library, "preflightInProgress", false, 20000)
    }
    function present(shown) {
        window = shown
        library.showDialog()
        tryCompare(operatorState, "focusedWindow", window)
        list = find("libraryResultsList")
        search("tune")
        waitForRendering(list)
    }
    /// Goes on with the library of an operator's window, and answers that window.
    function inOperatorWindow() {
        library.hideDialog()
        window.destroy()
        const main = createTemporaryObject(operatorWindow, test)
        tryVerify(() => main.windowModeApplied)
        present(findChild(main, "libraryDialogLoader").item)
        return main
    }

    function initTestCase() {
        operatorState.closeSongPickerAfterQueue = false
        operatorState.safetyMode = true
    }
    function init() {
        for (let i = 0; i < 120; ++i) // again, for they leave with the last media folder
            night.song(title(i))
        ann = night.sing("Ann")
        library.pageSize = 100
        present(createTemporaryObject(libraryDialog, test))
    }
    function cleanup() {
        search("")
        library.hideDialog()
        library.hidePreflightIssues()
        operatorState.hideStatisticsDialog()
        while (library.mediaFolderSources.length > 0) {
            tryCompare(library, "indexing", false, 20000)
            library.removeMediaFolderSource(0)
        }
        tryCompare(library, "indexing", false, 20000)
        night.clear()
    }

    function test_returnQueuesTheChosenRows_data() {
        const plain = Qt.NoModifier, shift = Qt.ShiftModifier, control = Qt.ControlModifier
        return [
            { tag: "range", clicks: [[3, plain], [1, shift]], songs: [1, 2, 3] },
            { tag: "single rows", clicks: [[4, plain], [0, control], [2, control]], songs: [0, 2, 4] },
            { tag: "a range without an anchor", clicks: [[2, shift]], songs: [2] },
            { tag: "the current row is not among them", clicks: [[0, plain], [2, shift], [1, control]], songs: [1] }
        ]
    }
    function test_returnQueuesTheChosenRows(data) {
        data.clicks.forEach(([index, modifiers]) => mouseClick(row(index), 100, 20, Qt.LeftButton, modifiers))
        keyClick(Qt.Key_Return)
        compare(night.queued(ann), data.songs.map(title))
    }

    function test_whatIsBeingComposedIsSearched() {
        find("librarySearchField").forceActiveFocus()
        night.compose(" 115")
        tryCompare(list, "count", 1)
    }

    function test_aFlickIsOverBeforeItCouldBecomeADrag() {
        pictures.target = drags.target = findChild(list, "librarySongDrag")
        mousePress(row(0), 100, 20)
        mouseMove(row(0), 160, 20, -1, Qt.LeftButton)
        mouseRelease(row(0), 160, 20)
        pictures.wait()
        mouseClick(row(2), 100, 20)
        compare(list.selectedRows, [2])
        compare(drags.count, 0)
    }

    function test_onlyAnotherListingGoesToTheTop() {
        mouseClick(row(0), 100, 20)
        keyClick(Qt.Key_End)
        const place = list.contentY
        check()
        verify(list.preflightColumnVisible)
        compare([list.contentY, list.currentIndex, list.selectedRows], [place, 99, [99]])
        compare(row(99).entry.preflight, "Missing media")

        mouseClick(find("libraryNextPage"))
        compare(list.count, 20)
        tryCompare(list, "atYBeginning", true)
        compare(row(0).entry.title, title(100))
        compare(list.selectedRows, [])
    }

    function test_theChoiceStaysWithItsSongs() {
        mouseClick(find("libraryRecentFilter"))
        mouseClick(row(1), 100, 20)
        mouseClick(row(3), 100, 20, Qt.LeftButton, Qt.ControlModifier)
        list.positionViewAtEnd()
        const place = list.contentY
        night.remember(title(0), 1) // it was sung, and leaves the page
        check()
        compare([list.selectedRows, list.currentIndex, list.contentY], [[0, 2], 2, place])
        keyClick(Qt.Key_Return)
        compare(night.queued(ann), [title(1), title(3)])
        mouseClick(find("libraryRecentFilter"))
    }

    function test_theMenuStaysWithItsSong() {
        const menu = find("libraryRowContextMenu")
        mouseClick(row(1), 100, 20)
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        check()
        verify(menu.visible, "the same song is still in its row")
        search("tune 15")
        verify(!menu.visible)

        mouseClick(row(1), 100, 20, Qt.RightButton)
        keyClick(Qt.Key_Escape)
        verify(!menu.visible && window.visible)
        keyClick(Qt.Key_Menu)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        compare(night.queued(ann), [row(1).entry.title])
        keyClick(Qt.Key_Escape)
        verify(!window.visible)
    }

    function test_theMenuKeyIsNotLostToTheStatistics() {
        const statistics = findChild(inOperatorWindow(), "statisticsDialogLoader")
        operatorState.showStatisticsDialog()
        tryVerify(() => statistics.item !== null && operatorState.focusedWindow === statistics.item, 20000)
        window.requestActivate()
        tryCompare(operatorState, "focusedWindow", window)
        mouseClick(row(0), 100, 20)
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        verify(find("libraryRowContextMenu").visible)
    }

    function test_aQuestionComesForwardAndThenTheLibrary() {
        const main = inOperatorWindow()
        night.queue(ann, [title(0)])
        mouseDoubleClickSequence(row(0), 100, 20)
        verify(operatorState.duplicateQueueActionPending, operatorState.status)
        tryCompare(operatorState, "focusedWindow", main)
        findChild(main, "duplicateConfirmation").accept()
        tryCompare(operatorState, "focusedWindow", window)
        compare(night.queued(ann), [title(0), title(0)])
    }

    function test_theBrowserOpensAndAddsAnyFolder_data() {
        return ["#1 Hits", "Why?", "A%20B", "100%", "歌 [SC]", "back\\slash"].map(name => ({ tag: name }))
    }
    function test_theBrowserOpensAndAddsAnyFolder(data) {
        const folder = night.write("browse/" + data.tag.length + data.tag.charCodeAt(0) + "/" + data.tag + "/inside.txt", "").replace("/inside.txt", "")
        const above = folder.slice(0, folder.lastIndexOf("/"))
        mouseClick(find("libraryToolsTab"))
        find("folderBrowser").folderUrl = "file://" + above
        list = find("folderBrowserList")
        tryVerify(() => list.itemAtIndex(0)?.fileName === data.tag)
        waitForRendering(list)
        mouseDoubleClickSequence(row(0), 100, 20)
        tryVerify(() => list.itemAtIndex(0)?.fileName === "inside.txt")
        compare(find("folderBrowserPath").text, folder)

        // With a folder that is not there no index is built, which would replace the songs of the other tests.
        library.addMediaFolderSource("/none")
        mouseClick(find("addBrowsedFolder"))
        compare(library.mediaFolderSources[1].path, folder)
        mouseClick(find("folderBrowserUp"))
        tryCompare(find("folderBrowserPath"), "text", above)
    }

    function test_theIssuesKeepTheirPlaceThroughAnotherCheck() {
        check()
        const issues = createTemporaryObject(issuesDialog, test)
        library.showPreflightIssues()
        tryCompare(operatorState, "focusedWindow", issues)
        const issueList = findChild(issues.contentItem, "preflightIssueList")
        keyClick(Qt.Key_End)
        const last = library.preflightIssueCount - 1
        compare(issueList.currentIndex, last)
        mouseClick(findChild(issues.contentItem, "preflightRunAgain"))
        tryCompare(library, "preflightInProgress", false, 20000)
        compare(issueList.currentIndex, last)
        verify(!issueList.atYBeginning)
    }
}
