import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Help"
    when: windowShown

    Component { id: operatorWindow; Main {} }

    function guideText() {
        return KestHelpLibrary.searchEntries().map(entry => entry.body + " " + (entry.example ?? "")).join("\n")
    }

    function test_titlesRankAboveTagsAndTiesGoByName() {
        compare(KestHelpLibrary.search("  Tempo ").slice(0, 6).map(entry => entry.title + " " + entry.score),
                ["Tempo, key, and sync 204", "Playback, Audio, and Effects 92", "DJ effects 88", "Equalizer 88", "Preview 88", "Soundboard 88"])
        compare(KestHelpLibrary.search("equalizer")[0].score, 120 + 60 + 36 + 20 + 20 + 8)
        compare(KestHelpLibrary.search("xylophone"), [])
    }

    function test_anEmptyQueryOffersTheChapters() {
        KestHelpLibrary.search("basics")
        for (const query of ["", "  ", null]) {
            const featured = KestHelpLibrary.search(query, 12)
            compare(featured.map(entry => entry.title), KestHelpLibrary.chapters.slice(0, 12).map(chapter => chapter.title))
            verify(featured.every(entry => entry.score === undefined))
        }
    }

    function test_theGuideNamesOnlyMenusPanesAndKeysThatExist() {
        const window = createTemporaryObject(operatorWindow, test)
        const menus = window.uiParitySnapshot().menus
        const places = { Settings: SettingsSearch.panes.map(pane => pane.title) }
        const keys = operatorState.hotkeyRows.map(row => row.sequence)
        keys.push("Ctrl+Alt+Shift+Return", "Ctrl+Shift+V", "Ctrl+J") // in no menu, in a submenu, and an example
        for (const menu of menus) {
            places[menu.title] = menu.items.filter(item => item.text).map(item => item.text.replace("...", ""))
            keys.push(...menu.items.map(item => String(item.shortcut)))
        }
        const paths = guideText().match(new RegExp("\\b(" + Object.keys(places).join("|") + ") > (?=[A-Z]).{0,9}[^>]{0,20}", "g"))
        verify(paths.length > 0)
        for (const path of paths) {
            const [place, rest] = path.split(" > ")
            verify(places[place].some(entry => rest.startsWith(entry)), path)
        }
        for (const key of guideText().match(/\b((Ctrl|Alt|Shift)\+)+(\w+|[-+\/])|\bF\d+\b/g))
            verify(keys.includes(key), key)
    }

    function test_aSearchOpensTheGuideAtItsTopic() {
        const window = createTemporaryObject(operatorWindow, test)
        tryVerify(() => window.windowModeApplied)
        window.dispatchHotkey("searchHelp")
        tryVerify(() => operatorState.focusedWindow?.objectName === "helpSearchWindow")
        const search = operatorState.focusedWindow
        tryVerify(() => findChild(search, "helpSearchField").activeFocus)
        for (const key of "tempox")
            keyClick(key)
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return) // nothing to open
        verify(search.visible)
        for (const key of [Qt.Key_Backspace, Qt.Key_Up, Qt.Key_Down, Qt.Key_Down, Qt.Key_Return])
            keyClick(key)
        verify(!search.visible)

        tryVerify(() => operatorState.focusedWindow?.objectName === "helpWindow")
        const guide = operatorState.focusedWindow
        compare(guide.activeChapter.sections[guide.selectedSection].heading, "DJ effects")
        keyClick(Qt.Key_Down)
        compare([guide.activeChapter.title, guide.selectedSection], ["Audience Display", -1])
        keyClick(Qt.Key_Escape)
        verify(!guide.visible && !window.operatorDialogOpen)
    }
}
