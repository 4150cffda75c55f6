import QtQuick
import QtTest
import KestQtQuick

/// Writes pictures of the gallery into the current folder, two a theme and appearance.
TestCase {
    id: test

    name: "Gallery"
    when: windowShown
    width: 1280
    height: 1240
    visible: true

    // grabImage counts in points of the screen.
    Item { id: frame; width: test.width * Screen.devicePixelRatio; height: test.height * Screen.devicePixelRatio }
    Component { id: gallery; Gallery {} }
    Component { id: scene; Scene {} }

    function test_pictures_data() {
        const rows = []
        for (const preset of operatorState.themePresetOptions)
            for (const mode of ["light", "dark", "system"])
                rows.push({tag: preset + "-" + mode, preset: preset, mode: mode, font: 20})
        for (const preset of ["default", "windowsXP", "macAqua"])
            rows.push({tag: preset + "-large", preset: preset, mode: "system", font: 26})
        return rows
    }
    function test_pictures(row) {
        operatorState.animationMode = "off"
        operatorState.themePreset = row.preset
        operatorState.appearanceMode = row.mode
        operatorState.applicationFontSize = row.font
        const controls = createTemporaryObject(gallery, test)
        for (const cell of findChild(controls, "focusedControls").children) {
            cell.paint()
            tryVerify(() => cell.painted)
        }
        mouseMove(findChild(controls, "hoveredButton"))
        save(row.tag)
        controls.visible = false
        const above = createTemporaryObject(scene, test)
        above.showAll()
        save(row.tag + "-scene")
    }
    function save(name) {
        wait(250)
        grabImage(frame).save(name + "@" + Screen.devicePixelRatio + ".png")
    }
}
