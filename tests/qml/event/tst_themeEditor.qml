import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "ThemeEditor"
    when: windowShown
    width: 420
    height: 700
    visible: true

    Component { id: drawers; ThemeEditorDrawer { width: 300; height: 700 } }
    Component { id: previews; TypographyPreviewDialog {} }

    function cleanup() {
        operatorState.themePreset = "default"
        operatorState.resetThemeMaterialOverrides()
        operatorState.applicationFontSize = 20
    }
    function named(item, prefix) {
        return (item.objectName.startsWith(prefix) ? [item] : []).concat(...Array.from(item.children).map(child => named(child, prefix)))
    }

    function test_aPaletteFieldActsOnlyWhenItsTextChanged() {
        const field = findChild(createTemporaryObject(drawers, test), "themeToken_canvas"), before = field.text
        for (const [typed, preset, shown] of [[before, "default", before], ["#0a0b0c", "custom", "#0A0B0C"], ["red", "custom", "#0A0B0C"]]) {
            field.text = typed
            field.editingFinished()
            compare([operatorState.themePreset, field.text], [preset, shown])
        }
    }

    function test_everySliderMovesOneStepFromWhatTheThemeHasAndFits_data() {
        return ["default", "lcars", "fifties", "knightRiderSteel"].map(tag => ({ tag }))
    }
    function test_everySliderMovesOneStepFromWhatTheThemeHasAndFits(row) {
        operatorState.themePreset = row.tag
        const drawer = createTemporaryObject(drawers, test)
        waitForItemPolished(test.Window.window)
        const sliders = named(drawer, "themeSlider_")
        verify(sliders.length >= 14)
        for (const slider of sliders) {
            const line = slider.parent.parent, before = line.value, up = before + slider.stepSize <= slider.to
            verify(slider.mapToItem(drawer, slider.width, 0).x < drawer.width && slider.width > 80, slider.objectName)
            slider.forceActiveFocus()
            keyClick(up ? Qt.Key_Right : Qt.Key_Left)
            tryVerify(() => Math.abs(line.value - before - (up ? 1 : -1) * slider.stepSize) < 0.001, 5000, slider.objectName)
        }
    }

    function test_aSliderThatWasDraggedFollowsAReset() {
        const drawer = createTemporaryObject(drawers, test), slider = findChild(drawer, "themeSlider_Light"), before = slider.value
        waitForItemPolished(test.Window.window)
        slider.forceActiveFocus(Qt.TabFocusReason)
        tryVerify(() => slider.mapToItem(drawer, 0, slider.height).y < drawer.height, 5000, "the focus scrolls it into sight")
        mousePress(slider, 0.5 * slider.width)
        mouseMove(slider, 0.9 * slider.width)
        tryVerify(() => slider.parent.parent.value > 0.8)
        mouseRelease(slider, 0.9 * slider.width)
        operatorState.resetThemeMaterialOverrides()
        tryCompare(slider, "value", before)
    }

    function test_theFirstSkinAmongWhatIsDroppedIsImported() {
        const drawer = createTemporaryObject(drawers, test)
        const accepted = []
        const drop = urls => drawer.importDroppedSkin({ urls: urls, accept: action => accepted.push(action) })
        drop(["file:///a.rar"])
        compare(accepted, [])
        drop(["file:///a.txt", "file:///gone.WSZ"])
        compare([accepted, operatorState.status], [[Qt.CopyAction], "Dropped Winamp skin was not found"])
    }

    function test_thePreviewHidesWhenItIsDismissed() {
        const preview = createTemporaryObject(previews, test)
        preview.visible = true
        tryVerify(() => findChild(preview.contentItem, "dialogCloseButton") !== null)
        findChild(preview.contentItem, "dialogCloseButton").clicked()
        verify(!preview.visible)
    }
}
