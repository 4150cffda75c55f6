import QtQuick
import QtQuick.Templates
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Settings"
    when: windowShown

    property var window: null

    Component { id: settingsWindow; SettingsDialog {} }

    function initTestCase() {
        window = settingsWindow.createObject(test)
    }
    function init() {
        operatorState.showSettingsDialog()
        window.requestActivate()
        tryCompare(operatorState, "focusedWindow", window)
        window.applySettingsSearch("")
    }
    function cleanup() {
        operatorState.applicationFontSize = 20
        operatorState.resetAudienceSettings()
        night.clear()
    }

    /// Everything in sight below an item.
    function shown(item) {
        return Array.from(item.children).filter(child => child.visible).reduce((all, child) => all.concat(child, shown(child)), [])
    }
    function pane(title) {
        const index = window.settingsPanes.findIndex(entry => entry.title === title)
        window.showPane(index)
        waitForPolish(window)
        return findChild(window, "settingsPaneStack").itemAt(index).item
    }
    function control(place, label, type) {
        return shown(findChild(place, "settings_anchor_" + window.anchorSlug(label))).find(item => item instanceof type)
    }
    function press(place, text) {
        shown(place).find(item => item instanceof AbstractButton && item.text === text).forceActiveFocus()
        keyClick(Qt.Key_Space)
    }
    function typeOver(field, text) {
        field.forceActiveFocus()
        keySequence(StandardKey.SelectAll)
        keyClick(Qt.Key_Delete)
        for (const character of text)
            keyClick(character)
    }

    function test_aSearchLeadsToTheFirstPaneThatMatches_data() {
        return [
            { tag: " Font ", lands: "General", counts: { General: 1, Keyboard: 1 } },
            { tag: "eq", lands: "Playback", counts: { Playback: 2, Music: 1, Remote: 2 } },
            { tag: "ads", lands: "Ads", counts: { Ads: 2 } },
            { tag: "media sources", lands: "Media", counts: { Media: 1 } },
            { tag: "audio output", lands: "Audio", counts: { Audio: 1 } },
            { tag: "audience window", lands: "Audience", counts: { Audience: 1 } },
            { tag: "remote queue", lands: "Remote", counts: { Remote: 1 } },
            { tag: "zebra", lands: "Recovery", counts: {} }
        ]
    }
    function test_aSearchLeadsToTheFirstPaneThatMatches(data) {
        pane("Recovery")
        window.applySettingsSearch(data.tag)
        compare(window.title, "Kest Settings - " + data.lands)
        compare(window.paneTitleForTab(operatorState.settingsPaneIndex), data.lands)
        window.settingsPanes.forEach((entry, index) => compare(window.paneMatchCount(index), data.counts[entry.title] ?? 0, entry.title))
        compare(findChild(window, "settingsSearchHint").text === "No settings match.", data.tag === "zebra")
    }

    function test_everyRowIsFoundByItsLabel() {
        const rows = item => item instanceof SettingsRow ? [item] : Array.from(item.children).reduce((all, child) => all.concat(rows(child)), [])
        const stack = findChild(window, "settingsPaneStack"), lost = []
        tryVerify(() => window.settingsPanes.every((entry, index) => stack.itemAt(index).item))
        const places = window.settingsPanes.map((entry, index) => rows(stack.itemAt(index).item))
        for (const row of [].concat(...places)) {
            window.applySettingsSearch(row.label)
            if (findChild(window, "settingsSearchHint").text === "No settings match.")
                lost.push(row.label)
        }
        compare(lost, [])
        window.applySettingsSearch("Key shift")
        compare(window.currentSettingsPaneName, "Playback")
        window.applySettingsSearch("Ask before quitting")
        compare(window.currentSettingsPaneName, "General")
    }

    function test_aPaneIsWholeBeforeTheWindowWasEverDrawn() {
        const opening = createTemporaryObject(settingsWindow, test)
        opening.showKeyboardTab()
        const page = findChild(opening, "settingsPaneStack").itemAt(operatorState.settingsPaneIndex).item
        verify(findChild(page, "settings_shortcut_addSinger"))
    }

    function test_typingASearchMarksItsRows() {
        typeOver(findChild(window, "settingsSearchField"), "cache")
        compare(window.currentSettingsPaneName, "Media")
        verify(findChild(window, "settings_anchor_common_word_cache_size").searchMatched)
        verify(!findChild(window, "settings_anchor_indexing").searchMatched)
    }

    function test_whatIsTypedIsStoredOrGivesWay_data() {
        return [
            { tag: "colour", pane: "Playback", label: "GO", typed: "#12ab34", member: "playbackGoColor", shows: "#12AB34" },
            { tag: "no colour", pane: "Playback", label: "NO GO", typed: "green", member: "playbackNoGoColor" },
            { tag: "accent", pane: "Theme", label: "Accent color", typed: "#12", member: "accentColor" },
            { tag: "port", pane: "Remote", label: "Server port", typed: "18765", member: "remoteQueuePort", shows: "18765" },
            { tag: "half a port", pane: "Remote", label: "Server port", typed: "87", member: "remoteQueuePort" },
            { tag: "no number", pane: "Playback", label: "Jog interval", typed: "x", member: "jogSeconds" }
        ]
    }
    function test_whatIsTypedIsStoredOrGivesWay(data) {
        const wanted = data.shows ?? String(operatorState[data.member])
        const field = control(pane(data.pane), data.label, TextInput)
        typeOver(field, data.typed)
        keyClick(Qt.Key_Tab)
        compare(String(operatorState[data.member]), wanted)
        compare(field.text, wanted)
    }

    function test_typingSurvivesNewsAndIsCommittedWhenThePaneGoes() {
        const field = control(pane("Theme"), "Profile name", TextInput)
        typeOver(field, "Fri")
        night.sing("Ann")
        keyClick("d")
        window.showAudioTab()
        compare(operatorState.profileName, "Frid")
        keyClick("z")
        compare(field.text, "Frid")
    }

    function test_passingThroughThePaletteStoresNothing() {
        operatorState.themePreset = "custom"
        const theme = pane("Theme"), stored = JSON.stringify(operatorState.customSkinColors), status = operatorState.status
        control(theme, "canvas", TextInput).forceActiveFocus()
        for (let key = 0; key < 11; ++key)
            keyClick(Qt.Key_Tab)
        compare(JSON.stringify(operatorState.customSkinColors), stored)
        compare(operatorState.status, status)
        keyClick(Qt.Key_Space) // Reset Custom Skin
        compare(operatorState.themePreset, "default")
    }

    function test_theKeypadMovesAMessageWhileItIsWritten() {
        const block = findChild(pane("Audience"), "audienceMessageSettings1")
        const field = control(block, "Message", TextInput)
        operatorState.setAudienceTextFieldPosition(1, 5, 100, true)
        typeOver(field, "Bar ")
        keyClick(Qt.Key_4, Qt.ShiftModifier | Qt.KeypadModifier)
        keyClick(Qt.Key_Down, Qt.ShiftModifier | Qt.KeypadModifier)
        compare(operatorState.audienceTextFields[1].trim(), "Bar")
        keyClick("2", Qt.ShiftModifier) // as a French keyboard writes it
        verify(field.activeFocus && field.text.endsWith("2"))
        compare([operatorState.audienceTextFieldXPositions[1], operatorState.audienceTextFieldYPositions[1]], [0, 110])
    }

    function test_aPositionTakesWholeNumbersAndKeepsItsValueWhenEmptied() {
        const x = control(findChild(pane("Audience"), "audienceMessageSettings0"), "Position", TextInput)
        for (const [typed, stored] of [["0042", 42], ["", 42], ["12000", 1200]]) {
            typeOver(x, typed)
            keyClick(Qt.Key_Return)
            compare(operatorState.audienceTextFieldXPositions[0], stored)
            compare(x.text, String(stored))
        }
    }

    function test_aShortcutIsChangedInPlaceAndATakenKeyIsRefused() {
        const field = shown(findChild(pane("Keyboard"), "settings_shortcut_addSinger")).find(item => item instanceof TextInput)
        for (const typed of ["ctrl+j", "F12"]) {
            typeOver(field, typed)
            keyClick(Qt.Key_Return)
            compare(operatorState.hotkeySequence("addSinger"), "Ctrl+J")
            compare(field.text, "Ctrl+J")
            verify(field.activeFocus)
        }
        press(pane("Keyboard"), "Reset All")
        tryCompare(field, "text", "Ctrl+N")
    }

    // A row that reads one setting and writes another, or none, would spring back.
    function test_everyBoxListAndSliderHoldsWhatTheKeyboardGivesIt() {
        const staying = ["Accept remote requests", "Check for Kest updates", "Audience display", "Main audio device", "Recording format"]
        const memberOf = item => item instanceof CheckBox ? "checked" : item instanceof ComboBox ? "currentIndex"
                               : item instanceof Slider || item instanceof SpinBox ? "value" : ""
        for (const entry of window.settingsPanes.filter(entry => entry.title !== "Ads")) {
            const controls = shown(pane(entry.title)).filter(item => memberOf(item) && item.enabled)
            for (const item of controls.filter(item => !staying.includes(item.Accessible.name))) {
                const member = memberOf(item)
                const before = item[member]
                const [more, less] = item instanceof Slider ? [Qt.Key_Right, Qt.Key_Left] : [Qt.Key_Up, Qt.Key_Down]
                const keys = member === "checked" ? [Qt.Key_Space, Qt.Key_Space]
                           : before === 0 && member === "currentIndex" || before === item.to ? [less, more] : [more, less]
                item.forceActiveFocus()
                keyClick(keys[0])
                verify(item[member] !== before, entry.title + ": " + item.Accessible.name)
                keyClick(keys[1])
                if (!(item instanceof Slider)) // which may have begun between two steps
                    compare(item[member], before, entry.title + ": " + item.Accessible.name)
            }
        }
    }

    function test_theCacheIsRebuiltForWholeHundredsOnly() {
        const row = findChild(pane("Media"), "settings_anchor_common_word_cache_size")
        operatorState.commonSearchCacheWordLimit = 1000
        row.commitSliderValue(1049)
        compare(operatorState.commonSearchCacheWordLimit, 1000)
        row.commitSliderValue(1050)
        compare(operatorState.commonSearchCacheWordLimit, 1100)
        operatorState.commonSearchCacheWordLimit = 2000
        row.commitSliderValue(1100)
        compare(operatorState.commonSearchCacheWordLimit, 1100)
    }

    function test_theUpdateTokenIsHandedOverAndForgotten() {
        updates.channel = "private"
        const page = pane("Updates"), field = findChild(page, "updateAccessTokenField")
        const check = shown(page).find(item => item instanceof Button && item.text === "Check Now")
        verify(!check.enabled)
        typeOver(field, "secret")
        press(page, "Use Token")
        verify(updates.accessConfigured && check.enabled)
        verify(field.text === "" && !field.canUndo)
        press(page, "Clear")
        verify(!updates.accessConfigured)
    }

    function test_theSafetyBannerLeadsToItsSwitch() {
        const general = pane("General")
        press(general, "OFF")
        keyClick(Qt.Key_Space) // The chosen pill stays chosen.
        verify(!operatorState.safetyMode && window.activeFocusItem.checked)
        press(general, "View")
        keyClick(Qt.Key_Space)
        verify(operatorState.safetyMode)
    }

    function test_resettingTheAudienceAsksAndNamesTheAdCards() {
        const question = findChild(window, "resetAudienceConfirmation")
        const namesCards = () => shown(question.contentItem).some(item => item.text === "Your ad cards are deleted too.")
        operatorState.audienceMarqueeSingerCount = 17
        press(pane("Audience"), "Reset Audience")
        tryVerify(() => question.opened)
        verify(!namesCards())
        operatorState.scheduledAudienceAdsJson = '[{"text": "Happy hour"}]'
        verify(namesCards())
        keyClick(Qt.Key_Escape)
        tryVerify(() => !question.visible)
        verify(window.visible)
        compare(operatorState.audienceMarqueeSingerCount, 17)

        press(pane("Audience"), "Reset Audience")
        tryVerify(() => question.opened)
        press(question.contentItem, "Yes")
        verify(operatorState.audienceMarqueeSingerCount !== 17)
    }

    function test_learningTheFunctionRowPromptsHere() {
        press(pane("Keyboard"), "Learn Row")
        tryVerify(() => window.childDialogOpen)
        operatorState.cancelActionKeyLearning()
        tryVerify(() => !window.childDialogOpen)
    }

    function test_theSizesStandOnOneLineAtLargeText() {
        operatorState.applicationFontSize = 24
        wait(0) // The window places itself anew.
        window.width = 1280
        const page = pane("General")
        tryVerify(() => page.width > 600)
        waitForPolish(window)
        const left = label => control(page, label, SpinBox).mapToItem(page, 0, 0).x
        compare(left("Row and control height"), left("Main panel header text"))
    }

    function test_nothingLeavesItsPaneOrItsRow_data() {
        return [14, 20, 26].map(size => ({ tag: size + " px", size: size }))
    }
    function test_nothingLeavesItsPaneOrItsRow(data) {
        operatorState.applicationFontSize = data.size
        wait(0) // The window places itself anew.
        window.width = Math.min(1120, Math.max(960, window.settingsMaximumAutoWidth)) // as on a screen of 1366 pixels
        for (const entry of window.settingsPanes) {
            const page = pane(entry.title)
            tryVerify(() => page.width > 600)
            waitForPolish(window)
            for (const item of shown(page).filter(item => item instanceof Text || item instanceof Control && !(item instanceof ScrollBar))) {
                const name = entry.title + ": " + (item.text ?? item.Accessible.name)
                verify(item.mapToItem(page, item.width, 0).x <= page.width - page.contentMargin + 1, name)
                verify(!(item instanceof Text) || item.contentWidth <= item.width + 1, name)
            }
        }
    }
}
