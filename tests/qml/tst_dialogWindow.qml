import QtQuick
import QtQuick.Controls.Basic
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "DialogWindow"
    when: windowShown

    Component { id: dialogWindow; OperatorDialogWindow {} }
    Component {
        id: windowWithLists

        OperatorDialogWindow {
            readonly property alias combo: combo
            readonly property alias menu: menu
            readonly property alias question: question

            FocusScope { OperatorComboBox { id: combo; model: ["Newest", "Oldest"] } }
            OperatorContextMenu { id: menu; MenuItem { text: "Remove" } }
            OperatorConfirmationDialog { id: question; standardButtons: Dialog.Ok }
        }
    }
    Component { id: adminGate; AuditAdminGate {} }
    SignalSpy { id: dismissed; signalName: "dismissRequested" }

    function test_sizeAndPlace_data() {
        return [
            {tag: "whole screen", screen: [1920, 1040], given: {}, frame: [173, 20, 1574, 936]},
            {tag: "minimum beats bound", screen: [1920, 1040], given: {maximumAutoWidth: 900}, frame: [480, 20, 960, 936]},
            {tag: "bound", screen: [1920, 1040], given: {maximumAutoWidth: 900, minimumWidth: 400}, frame: [510, 20, 900, 936]},
            {tag: "no screen", screen: [0, 0], given: {minimumWidth: 0}, frame: [33, 20, 295, 280]},
            {tag: "own size", screen: [1920, 1040], given: {preserveInitialSize: true, minimumWidth: 0, width: 600, height: 400},
             frame: [660, 20, 600, 400]}
        ]
    }
    function test_sizeAndPlace(row) {
        operatorState.dialogScreenWidth = row.screen[0]
        operatorState.dialogScreenHeight = row.screen[1]
        const window = createTemporaryObject(dialogWindow, null, Object.assign({minimumWidth: 960}, row.given))
        window.applyConfiguredScreen()
        compare([window.x, window.y, window.width, window.height].join(), row.frame.join())
    }

    function test_theFocusComesBackFromAPopup_data() {
        return [{tag: "menu"}, {tag: "question"}]
    }
    function test_theFocusComesBackFromAPopup(row) {
        const window = createTemporaryObject(windowWithLists, null)
        window.show()
        tryVerify(() => window.active)
        window.combo.forceActiveFocus(Qt.TabFocusReason)
        window[row.tag].open()
        tryVerify(() => window[row.tag].opened && !window.combo.activeFocus)
        window[row.tag].close()
        tryVerify(() => window.combo.visualFocus)
        window.hide()
    }

    function test_escapeAsksTheOwner_data() {
        return [{tag: "plain", childDialogOpen: false, asked: 1}, {tag: "inner dialog", childDialogOpen: true, asked: 0}]
    }
    function test_escapeAsksTheOwner(row) {
        const window = createTemporaryObject(dialogWindow, null, {childDialogOpen: row.childDialogOpen})
        dismissed.target = window
        dismissed.clear()
        window.show()
        tryVerify(() => window.active)
        operatorState.focusedWindow = window
        keyClickIn(window, Qt.Key_Escape)
        compare(dismissed.count, row.asked)
        window.close()
        verify(window.visible)
        compare(dismissed.count, row.asked + 1)
        window.hide()
    }
    function test_escapeClosesAnOpenListFirst_data() {
        return [{tag: "combo box", listOf: window => window.combo.popup}, {tag: "menu", listOf: window => window.menu}]
    }
    function test_escapeClosesAnOpenListFirst(row) {
        const window = createTemporaryObject(windowWithLists, null)
        const list = row.listOf(window)
        dismissed.target = window
        dismissed.clear()
        window.show()
        tryVerify(() => window.active)
        operatorState.focusedWindow = window
        window.combo.forceActiveFocus()
        list.open()
        tryVerify(() => list.opened)
        keyClick(Qt.Key_Escape)
        compare([list.visible, dismissed.count], [false, 0])
        keyClick(Qt.Key_Escape)
        compare(dismissed.count, 1)
        window.hide()
    }

    function test_theAdminGateKeepsNoPassword() {
        const gate = createTemporaryObject(adminGate, null)
        const field = findChild(gate, "adminGatePassword")
        const type = keys => {
            operatorState.auditAdminGateVisible = true
            tryVerify(() => field.activeFocus)
            keys.forEach(key => keyClick(key))
        }
        type(["n", "o", Qt.Key_Return])
        verify(gate.visible)
        keyClick(Qt.Key_Escape)
        verify(!gate.visible)
        compare(field.text, "")
        type(["o", "k", Qt.Key_Enter])
        verify(!gate.visible)
        compare(field.text, "")
    }
    function keyClickIn(window, key) {
        window.contentItem.forceActiveFocus()
        keyClick(key)
    }
}
