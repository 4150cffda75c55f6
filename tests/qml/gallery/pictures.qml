import QtQuick
import QtTest
import KestQtQuick

/// Writes one picture of the gallery a theme and appearance mode into the current folder.
TestCase {
    name: "Gallery"
    when: windowShown
    width: gallery.width
    height: gallery.height
    visible: true

    Gallery { id: gallery }

    function test_pictures_data() {
        const rows = []
        for (const preset of ["default", "fifties", "lcars", "windowsXP", "macAqua"])
            for (const mode of ["light", "dark"])
                rows.push({tag: preset + "-" + mode, preset: preset, mode: mode})
        return rows
    }
    function test_pictures(row) {
        operatorState.animationMode = "off"
        operatorState.themePreset = row.preset
        operatorState.appearanceMode = row.mode
        const focus = findChild(gallery, "focusedButton")
        focus.forceActiveFocus()
        mouseMove(findChild(gallery, "hoveredButton"))
        wait(400)
        grabImage(gallery).save(row.tag + "@" + Screen.devicePixelRatio + ".png")
    }
}
