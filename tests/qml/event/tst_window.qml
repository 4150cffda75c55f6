import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Window"
    when: windowShown

    property var window: null

    Component { id: operatorWindow; Main {} }

    function init() {
        window = createTemporaryObject(operatorWindow, test)
        verify(window)
    }
    function cleanup() { night.clear() }

    function menuEntry(menuTitle, text) {
        for (let m = 0; m < window.menuBar.count; ++m) {
            const menu = window.menuBar.menuAt(m)
            for (let i = 0; menu.title === menuTitle && i < menu.count; ++i) {
                if (menu.actionAt(i)?.text === text)
                    return menu.actionAt(i)
            }
        }
        return null
    }

    function test_menusTellTheirKeys_data() {
        return [
            { tag: "own shortcut", menu: "File", text: "Quit Kest", keys: "Ctrl+Q" },
            { tag: "standard key", menu: "Edit", text: "Undo", keys: "Ctrl+Z" },
            { tag: "the operator's hotkey", menu: "Edit", text: "Find Song...", keys: "Ctrl+F" },
            { tag: "none", menu: "File", text: "Save Event", keys: "" }
        ]
    }
    function test_menusTellTheirKeys(row) {
        const menu = window.uiParitySnapshot().menus.find(menu => menu.title === row.menu)
        compare(menu.items.find(item => item.text === row.text).shortcut, row.keys)
    }

    function test_newEventAsksBeforeSingersGo() {
        night.sing("Ann")
        const question = findChild(window, "newEventConfirmation")
        menuEntry("File", "New Event").trigger()
        verify(question.visible)
        question.reject()
        compare(night.singers(), ["Ann"])

        menuEntry("File", "New Event").trigger()
        question.accept()
        tryCompare(operatorState.singerRows, "length", 0)
        menuEntry("File", "New Event").trigger()
        verify(!question.visible)
    }
}
