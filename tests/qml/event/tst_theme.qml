import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Theme"
    when: windowShown
    width: 800
    height: 600
    visible: true

    Component { id: texture; ThemeTexture { width: 100; height: 30 } }
    Component { id: material; ThemeMaterial { width: 100; height: 30; motionResponse: "static" } }
    Component { id: frame; ThemeFrame { width: 800; height: 600 } }
    Component { id: boldText; ThemeText { text: "Next"; font.bold: true } }
    Component { id: button; OperatorButton {} }

    // Computed here, so that a mistake in the program's own arithmetic cannot pass its check.
    function contrast(one, other) {
        const luminance = color => {
            const c = Qt.color(color)
            const linear = [c.r, c.g, c.b].map(v => v <= 0.04045 ? v / 12.92 : Math.pow((v + 0.055) / 1.055, 2.4))
            return 0.2126 * linear[0] + 0.7152 * linear[1] + 0.0722 * linear[2] + 0.05
        }
        return Math.max(luminance(one) / luminance(other), luminance(other) / luminance(one))
    }

    function cleanup() {
        operatorState.resetThemeMaterialOverrides()
        operatorState.appearanceMode = "system"
        operatorState.themePreset = "default"
    }

    function test_everyThemeIsReadable() {
        for (const preset of operatorState.themePresetOptions) {
            operatorState.themePreset = preset
            for (const mode of ["system", "light", "dark"]) {
                operatorState.appearanceMode = mode
                const grounds = [operatorState.canvasColor, operatorState.surfaceColor, operatorState.raisedColor,
                    operatorState.selectionColor]
                for (const text of [operatorState.textPrimaryColor, operatorState.textSecondaryColor])
                    for (const ground of grounds)
                        verify(contrast(text, ground) >= 4.5, [preset, mode, text, ground].join(" "))
            }
        }
    }

    function test_effectTakesTheOperatorsValueFirst() {
        operatorState.themePreset = "windowsXP"
        compare(KestThemeLibrary.effect("light", "intensity", 0.32), 0.58)
        compare(KestThemeLibrary.effect("light", "none", 0.32), 0.32)
        operatorState.setThemeEffectValue("light", "intensity", 0)
        compare(KestThemeLibrary.effect("light", "intensity", 0.32), 0)
    }

    function test_resolveFont() {
        const installed = KestThemeLibrary.availableFonts[0]
        const cases = [[["No Such Font", installed], installed], [{family: [installed], weight: 600}, installed],
            [["No Such Font"], "Arial"], [[], "Arial"]]
        for (const row of cases)
            compare(KestThemeLibrary.resolveFont(row[0]), row[1])
    }

    // A warning about a binding loop fails it too.
    function test_boldTextTakesTheTitleFontFromSixteenPixelsOn() {
        operatorState.themePreset = "lcars"
        const body = KestThemeLibrary.bodyFont, title = KestThemeLibrary.titleFont
        verify(body !== title)
        const label = createTemporaryObject(boldText, test)
        for (const [size, bold, family] of [[20, true, title], [15, true, body], [16, true, title], [20, false, body]]) {
            operatorState.applicationFontSize = size
            label.font.bold = bold
            compare(label.font.family, family, size)
        }
    }

    function test_texture_data() {
        return [
            {tag: "none of its own", preset: "default", texture: "automatic", overrides: {}, shown: ["none", 0, 0]},
            {tag: "picked by hand", preset: "default", texture: "pinstripe", overrides: {}, shown: ["pinstripe", 0.28, 0.55]},
            {tag: "the preset's", preset: "fifties", texture: "enamel", overrides: {}, shown: ["enamel", 0.16, 0.4]},
            {tag: "switched off", preset: "fifties", texture: "enamel", overrides: {opacity: 0}, shown: ["enamel", 0, 0.4]}
        ]
    }
    function test_texture(row) {
        operatorState.themePreset = row.preset
        operatorState.chromeTexture = row.texture
        for (const key in row.overrides)
            operatorState.setThemeEffectValue("textureOverlay", key, row.overrides[key])
        const finish = createTemporaryObject(texture, test)
        compare([finish.resolvedTexture, finish.strength, finish.contrast].join(), row.shown.join())
        compare(finish.visible, row.shown[0] !== "none" && row.shown[1] > 0)
    }

    // A large surface is painted in four strips; together they must be the band of the picture painted whole.
    function test_textureInABand_data() {
        return operatorState.chromeTextureOptions.slice(2).map(option => ({tag: option.id}))
    }
    function test_textureInABand(row) {
        const finish = createTemporaryObject(texture, test, {width: 300, height: 200, texture: row.tag, strength: 1, contrast: 1})
        const whole = grabImage(finish)
        finish.rail = 12
        const band = grabImage(finish)
        finish.visible = false
        const bare = grabImage(test).pixel(0, 0)
        let marks = 0
        for (let y = 0; y < 200; ++y) {
            for (let x = y % 3; x < 300; x += 3) {
                const inBand = x < 12 || x >= 288 || y < 12 || y >= 188, wanted = inBand ? whole.pixel(x, y) : bare
                if (Math.abs(band.pixel(x, y).g - wanted.g) > 0.01)
                    fail("at " + [x, y])
                marks += !Qt.colorEqual(wanted, bare)
            }
        }
        verify(marks > 5)
    }

    function test_materialDeepensWithItsLayer() {
        operatorState.themePreset = "windowsXP"
        const finish = createTemporaryObject(material, test)
        for (const row of [["base", 0.1304], ["raised", 0.1635], ["active", 0.1941]]) {
            finish.materialLayer = row[0]
            fuzzyCompare(finish.shine, row[1], 0.0001, row[0])
        }
    }

    // The bevel and trim of a live surface are seen at its edge, its middle stays free.
    function test_materialPaintsOnlyTheEdge() {
        operatorState.themePreset = "fifties"
        const finish = createTemporaryObject(material, test, {materialLayer: "active", rail: 5})
        let picture = null
        tryVerify(() => {
            picture = grabImage(finish)
            return !Qt.colorEqual(picture.pixel(50, 1), picture.pixel(50, 15))
        })
        verify(!Qt.colorEqual(picture.pixel(2, 15), picture.pixel(50, 15)))
        verify(Qt.colorEqual(picture.pixel(8, 8), picture.pixel(50, 15)))
    }

    function test_frame_data() {
        return [
            {tag: "none", preset: "default", metrics: {}, insets: [0, 0, 0]},
            {tag: "bezel", preset: "fifties", metrics: {}, insets: [24, 24, 24]},
            {tag: "elbows", preset: "lcars", metrics: {}, insets: [30, 0, 14]},
            {tag: "narrowest elbows", preset: "lcars", metrics: {railWidth: 0}, insets: [16, 0, 14]},
            {tag: "scanner", preset: "knightRider", metrics: {}, insets: [34, 34, 19.72]}
        ]
    }
    function test_frame(row) {
        operatorState.themePreset = row.preset
        for (const key in row.metrics)
            operatorState.setThemeComponentMetric("ThemeFrame", key, row.metrics[key])
        const item = createTemporaryObject(frame, test)
        compare(item.visible, row.insets[0] > 0)
        compare([item.railWidth, item.rightInset, item.verticalInset].join(), row.insets.join())
        operatorState.setThemeComponentMetric("ThemeFrame", "animationSpeed", 0)
        compare(item.scannerSweepPosition, 0.5)
    }

    function test_buttonFace_data() {
        return [
            {tag: "plain", preset: "default", given: {}, face: "#23262d"},
            {tag: "selected", preset: "default", given: {selected: true}, face: "#252d3a"},
            {tag: "main action", preset: "default", given: {prominent: true}, face: "#4f9bff"},
            {tag: "pressed entry", preset: "default", given: {contextMenuItem: true, down: true}, face: String(Qt.darker("#4f9bff", 1.12))},
            {tag: "pastel", preset: "lcars", given: {}, face: "#cc99cc"},
            {tag: "pastel disabled", preset: "lcars", given: {enabled: false}, face: "#776677"},
            {tag: "diner selected", preset: "fifties", given: {selected: true}, face: "#b8442e"},
            {tag: "own colour", preset: "fifties", given: {customFaceColor: "#123456", enabled: false}, face: "#123456"}
        ]
    }
    function test_buttonFace(row) {
        operatorState.themePreset = row.preset
        compare(String(createTemporaryObject(button, test, row.given).faceColor), row.face)
    }

    // What counts is the paint behind the letters: the gradient of a skin family need not be the face colour.
    function test_labelsReadOnTheirPaint_data() {
        const rows = []
        for (const preset of ["default", "fifties", "lcars", "windowsXP", "macAqua"])
            for (const mode of ["light", "dark"])
                rows.push({tag: preset + " " + mode, preset: preset, mode: mode})
        return rows
    }
    function test_labelsReadOnTheirPaint(row) {
        operatorState.themePreset = row.preset
        operatorState.appearanceMode = row.mode
        const states = [{}, {down: true}, {prominent: true}, {prominent: true, down: true}, {destructive: true},
            {destructive: true, down: true}, {selected: true}, {selected: true, down: true}, {tabStyle: true},
            {bottomRuleOnly: true}, {contextMenuItem: true, down: true}, {customFaceColor: "#D33F3F"},
            {customFaceColor: "#18A957"}, {customFaceColor: "#D33F3F", down: true}]
        const controls = states.map((given, i) => createTemporaryObject(button, test, Object.assign({y: 40 * i, width: 100}, given)))
        waitForRendering(test)
        const picture = grabImage(test)
        const unreadable = []
        controls.forEach((control, i) => {
            for (const y of [13, 17, 22]) {
                const ratio = contrast(control.contentItem.color, picture.pixel(50, control.y + y))
                if (ratio < 4.5)
                    unreadable.push(JSON.stringify(states[i]) + " at " + y + ": " + ratio.toFixed(1))
            }
        })
        compare(unreadable.join("\n"), "")
    }

    function test_scannerFollowsANewSpeedAtOnce() {
        operatorState.themePreset = "lcars"
        operatorState.setThemeComponentMetric("ThemeFrame", "animationSpeed", 0.08)
        const item = createTemporaryObject(frame, test)
        tryVerify(() => item.animationPhase > 0)
        operatorState.setThemeComponentMetric("ThemeFrame", "animationSpeed", 1.5)
        tryVerify(() => item.animationPhase > 0.06, 4000) // the slow cycle needs 5.4 seconds for that
        operatorState.setThemeComponentMetric("ThemeFrame", "animationSpeed", 0)
        compare(item.animationPhase, 0)
    }

    function test_commandLabel() {
        const control = createTemporaryObject(button, test, {commandText: "Next", commandIcon: "▶|"})
        for (const row of [["both", "▶|  Next"], ["icon", "▶|"], ["text", "Next"]]) {
            control.commandLabelMode = row[0]
            compare(control.displayedCommand, row[1])
            compare(control.Accessible.name, "Next")
        }
    }
}
