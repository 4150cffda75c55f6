import QtQuick
import QtQuick.Controls
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Controls"
    when: windowShown
    width: 800
    height: 600
    visible: true

    Component { id: button; OperatorButton {} }
    Component { id: pills; ThemeModePills {} }
    Component { id: meter; VolumeMeter { width: 36; height: 200 } }
    Component {
        id: rowWithButton

        HoverRow {
            width: 300
            height: 40

            OperatorButton { objectName: "inside"; hoverEnabled: true; x: 200; width: 80; text: "Away" }
        }
    }
    Component {
        id: question

        OperatorConfirmationDialog { title: "Delete Ann?"; standardButtons: Dialog.Yes | Dialog.No }
    }
    Component { id: toast; ToastCard {} }
    Component { id: identity; KestIdentityPanel { width: 520; height: 200; appVersion: "1.0"; versionInteractive: true } }
    Component {
        id: menu

        OperatorContextMenu {
            MenuItem { text: "Edit" }
            Action { text: "Remove" }
        }
    }
    Component {
        id: form

        Column {
            OperatorTextArea { text: "notes" }
            OperatorCheckBox { text: "Ask" }
            OperatorSpinBox {}
        }
    }
    SignalSpy { id: asked; signalName: "versionRequested" }
    SignalSpy { id: pressed; signalName: "clicked" }
    SignalSpy { id: moved; signalName: "volumeMoved" }

    function init() {
        operatorState.themePreset = "default"
        operatorState.applicationFontSize = 15
    }

    function test_outsideTextIsNeverMarkup() {
        const control = createTemporaryObject(button, test, {text: "<img src='http://example.org/x.png'>"})
        compare(control.contentItem.textFormat, Text.PlainText)
        const tip = control.ToolTip.toolTip
        failOnWarning(/img tag/)
        tip.text = "<img src=x>"
        compare(tip.contentItem.children[0].text, "<img src=x>")
        compare(tip.contentItem.children[0].textFormat, Text.PlainText)
        createTemporaryObject(question, test, {title: "Delete <img src=x>?"})
    }

    function test_aDoubleClickActsTwiceUnlessTheButtonIgnoresTheSecond() {
        for (const [ignoresSecondClick, clicks] of [[false, 2], [true, 1]]) {
            pressed.target = createTemporaryObject(button, test, {text: "+", ignoresSecondClick})
            pressed.clear()
            mouseDoubleClickSequence(pressed.target)
            compare(pressed.count, clicks)
        }
    }

    function test_clickOnTheChosenPillKeepsIt() {
        operatorState.appearanceMode = "system"
        const control = createTemporaryObject(pills, test)
        const light = control.children[0].children[1]
        mouseClick(light)
        compare(operatorState.appearanceMode, "light")
        mouseClick(light)
        verify(light.checked)
        operatorState.appearanceMode = "dark"
        verify(!light.checked)
        operatorState.appearanceMode = "system"
    }

    function test_aButtonInARowSharesTheHover() {
        const row = createTemporaryObject(rowWithButton, test)
        const inside = findChild(row, "inside")
        mouseMove(row, 20, 20)
        verify(row.rowHovered && !inside.hovered)
        mouseMove(row, 240, 16)
        verify(inside.hovered)
        verify(row.rowHovered)
        mouseMove(test, 500, 500)
        verify(!row.rowHovered)
    }

    function test_theCautiousAnswerHoldsTheFocus() {
        const dialog = createTemporaryObject(question, test)
        dialog.open()
        tryVerify(() => dialog.opened && dialog.standardButton(Dialog.No).activeFocus)
        keyClick(Qt.Key_Escape)
        tryVerify(() => !dialog.visible)
    }

    function test_volumeMeter() {
        const control = createTemporaryObject(meter, test, {outputGain: 1, active: true})
        const levels = [[0.001, 0, "level 0"], [0.1, 2 / 3, "accent"], [0.5, 0.8997, "yellow"], [1, 1, "full"]]
        for (const row of levels) {
            control.signalPeak = row[0]
            fuzzyCompare(control.displayedLevel, row[1], 0.0001, row[2])
        }
        const flushes = operatorState.settingsFlushes
        moved.target = control
        mousePress(control, 18, 50)
        mouseMove(control, 18, 500, -1, Qt.LeftButton)
        mouseRelease(control, 18, 500)
        compare(moved.signalArguments[0][0], 0.75)
        compare(moved.signalArguments[1][0], 0)
        compare(operatorState.settingsFlushes, flushes + 1)
    }

    function test_menuEntriesLookAlike() {
        const control = createTemporaryObject(menu, test)
        control.popup(10, 10)
        tryVerify(() => control.opened && control.height >= 76)
        for (const index of [0, 1]) {
            const entry = control.itemAt(index)
            verify(entry.width >= 190 && entry.height >= 38)
            compare(entry.contentItem.font.pixelSize, 18)
        }
        control.close()
    }

    function test_aMenuGrowsWithTheFont() {
        const control = createTemporaryObject(menu, test)
        const entry = control.itemAt(0)
        entry.text = "Delete Selected Singer"
        control.popup(10, 10)
        control.close()
        operatorState.applicationFontSize = 26
        control.popup(10, 10)
        tryVerify(() => control.opened && !entry.contentItem.truncated, 1000)
        control.close()
    }

    function test_inputsFollowTheFontSize() {
        const inputs = createTemporaryObject(form, test).children
        operatorState.applicationFontSize = 24
        for (const input of inputs)
            compare(input.font.pixelSize, 24)
    }

    function test_tabLeavesATextArea() {
        const inputs = createTemporaryObject(form, test).children
        inputs[0].forceActiveFocus()
        keyClick(Qt.Key_Tab)
        verify(inputs[1].activeFocus)
        compare(inputs[0].text, "notes")
    }

    function test_aRepeatedToastShowsAgain() {
        operatorState.animationMode = "off"
        const card = createTemporaryObject(toast, test)
        operatorState.toastMessage = "Saved"
        ++operatorState.toastSerial
        tryCompare(card, "opacity", 1)
        card.opacity = 0
        ++operatorState.toastSerial
        tryCompare(card, "opacity", 1)
        operatorState.animationMode = "subtle"
    }

    function test_versionLink() {
        const panel = createTemporaryObject(identity, test)
        asked.target = panel
        mouseClick(panel, 480, 38)
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Space)
        compare(asked.count, 3)
    }
}
