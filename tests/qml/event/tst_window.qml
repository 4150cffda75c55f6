import QtQuick
import QtMultimedia
import QtQuick.Controls.Basic
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Window"
    when: windowShown

    property var window: null

    Component { id: operatorWindow; Main {} }
    Component {
        id: updater

        QtObject {
            property string channel: "stable"
            property bool busy: false
            property bool installing: false
            property real downloadProgress: 0
            property bool updateAvailable: true
            property bool installReady: true
            property string status: ""
            property string availableVersion: "2.0"
            property string downloadedPath: ""
            property string installationBlockReason: "Not now"
            property string approved: ""

            signal reviewRequested()

            function downloadUpdate() { busy = true }
            function approveInstallAndRestart(version) { approved = version }
        }
    }

    function init() {
        operatorState.confirmSessionReady()
        window = createTemporaryObject(operatorWindow, test)
        verify(window)
    }
    function cleanup() {
        operatorState.safetyMode = false
        night.clear()
    }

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
            { tag: "a window that is missing", menu: "Help", text: "Kest Help", keys: "Ctrl+/" },
            { tag: "none", menu: "File", text: "Save Event", keys: "" }
        ]
    }
    function test_menusTellTheirKeys(row) {
        const menu = window.uiParitySnapshot().menus.find(menu => menu.title === row.menu)
        compare(menu.items.find(item => item.text === row.text).shortcut, row.keys)
    }

    /// The keys that the entries of a menu and of its submenus have of their own.
    function shortcutsIn(menu) {
        let keys = []
        for (let i = 0; i < menu.count; ++i) {
            if (menu.menuAt(i))
                keys = keys.concat(shortcutsIn(menu.menuAt(i)))
            else
                keys = keys.concat(operatorState.shortcutSequences(menu.actionAt(i)?.shortcut ?? ""))
        }
        return keys
    }
    function test_aKeyOfTheMenusIsNoHotkey() {
        operatorState.resetAllHotkeys()
        const hotkeys = operatorState.hotkeyRows.map(row => row.sequence)
        let keys = []
        for (let m = 0; m < window.menuBar.count; ++m)
            keys = keys.concat(shortcutsIn(window.menuBar.menuAt(m)))
        verify(keys.length > 10)
        for (const key of keys) {
            verify(!hotkeys.includes(key), key + " would do nothing any more")
            operatorState.setHotkeySequence("jogForward", key)
            compare(operatorState.hotkeySequence("jogForward"), "Ctrl+Right", key)
        }
    }

    function test_everyHotkeyDoesSomething() {
        for (const row of operatorState.hotkeyRows.filter(row => row.scope !== "Search")) {
            verify(window.menuBar.actions.table[row.id], row.id)
            operatorState.setHotkeySequence(row.id, "")
            operatorState.setHotkeySequence(row.id, row.sequence)
            compare(operatorState.hotkeySequence(row.id), row.sequence, row.id + " has a key of the menus")
        }
    }

    function test_theHotkeysMakeRoomWhenTheyAreSwitchedOff() {
        for (const [atStartup, shown] of [[true, "hotkeys"], [false, "tonight"]]) {
            operatorState.functionKeyHotbarVisibleAtStartup = atStartup
            compare(window.assistBarMode, shown)
        }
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

    function test_nothingIsUndoneBehindAQuestion_data() {
        return [
            { tag: "newEventConfirmation", ask: () => menuEntry("File", "New Event").trigger() },
            { tag: "replayConfirmation", ask: question => question.replay(operatorState.historyRows[0]) }
        ]
    }
    function test_nothingIsUndoneBehindAQuestion(row) {
        const search = findChild(window, "searchOverlay"), question = findChild(window, row.tag)
        window.requestActivate()
        tryCompare(operatorState, "focusedWindow", window)
        night.remember("Old", 1)
        night.queueSilence(night.sing("Ann"), "Silence", 60000)
        night.playNext()
        night.sing("Bob")
        tryCompare(search, "visible", true) // for Bob's song
        search.closeOverlay()
        row.ask(question)
        tryCompare(question, "opened", true)
        keyClick(Qt.Key_Z, Qt.ControlModifier)
        compare(night.singers(), ["Ann", "Bob"])
        question.reject()
        tryCompare(question, "visible", false)
        keyClick(Qt.Key_Z, Qt.ControlModifier)
        compare(night.singers(), ["Ann"])
    }

    function test_aQuestionGoesWhenItIsAnsweredElsewhere_data() {
        const askAboutDuplicate = () => operatorState.queueSongById(night.song("Two"), 0)
        const askToLoad = () => operatorState.activateQueueEntry(operatorState.queueRows.length - 1)
        return [
            { tag: "duplicate confirmed", name: "duplicateConfirmation", ask: askAboutDuplicate, answer: () => operatorState.confirmDuplicateQueueAction() },
            { tag: "duplicate cancelled", name: "duplicateConfirmation", ask: askAboutDuplicate, answer: () => operatorState.cancelDuplicateQueueAction() },
            { tag: "loading cancelled", name: "activationConfirmation", ask: askToLoad, answer: () => operatorState.cancelQueueActivation() },
            { tag: "the song to stop has ended", name: "playbackConfirmation", ask: () => operatorState.activatePrimaryPlaybackControl(),
              answer: () => night.finish() }
        ]
    }
    function test_aQuestionGoesWhenItIsAnsweredElsewhere(row) {
        const ann = night.sing("Ann")
        night.queueSilence(ann, "Silence", 60000)
        night.queue(ann, ["Two"])
        night.playNext()
        operatorState.safetyMode = true
        operatorState.startStopProtection = "confirmation"
        row.ask()
        const question = findChild(window, row.name)
        operatorState.changed()
        verify(question.visible)
        row.answer()
        verify(!question.visible)
        verify(!window.operatorDialogOpen)
    }

    function test_aQuestionAboutAReplayNamesWhoseSongItWillBe() {
        night.remember("Old", 1)
        night.sing("Bob")
        night.queueSilence(night.sing("Ann"), "Silence", 60000)
        night.playNext() // Ann leads the list now, and is the second in the rotation
        operatorState.selectedSingerIndex = 0
        const question = findChild(window, "replayConfirmation")
        question.replay(operatorState.historyRows[0])
        verify(question.visible && question.contentItem.text.startsWith("Bob - Old comes on stage."))
        compare(operatorState.currentSinger, "Ann")
        question.accept()
        compare(operatorState.currentSinger, "Bob")
    }

    /// So wide that every button can be clicked.
    function widen() {
        tryCompare(window, "windowModeApplied", true)
        window.showNormal()
        window.width = 1366
        window.height = 768
        tryVerify(() => findChild(window, "nextButton").mapToItem(null, 0, 0).x < 1366 && window.contentItem.width === 1366)
    }
    function test_nextCutsNobodyByASlip() {
        widen()
        for (const name of ["Ann", "Bob", "Cid"])
            night.queueSilence(night.sing(name), name + "s song", 60000)
        const next = findChild(window, "nextButton"), question = findChild(window, "playbackConfirmation")
        operatorState.safetyMode = true
        operatorState.startStopProtection = "doubleClick"
        night.playNext()
        mouseClick(next)
        compare(operatorState.currentSinger, "Ann")
        tryVerify(() => !operatorState.nextArmed)
        mouseClick(next)
        mouseClick(next)
        compare(operatorState.currentSinger, "Bob")
        compare(operatorState.playbackStatus, "playing")

        operatorState.startStopProtection = "confirmation"
        operatorState.activateNextControl() // the double click before may not be over
        verify(question.visible)
        compare(question.text, "End Bob - Bobs song and go on to Cid - Cids song?")
        question.reject()
        compare(operatorState.currentSinger, "Bob")
        operatorState.activateNextControl()
        question.accept()
        compare(operatorState.currentSinger, "Cid")
        operatorState.startStopProtection = "doubleClick"
    }

    function test_aDoubleClickOnStartStartsTheSong_data() {
        return [{ tag: "none" }, { tag: "doubleClick" }]
    }
    function test_aDoubleClickOnStartStartsTheSong(row) {
        widen()
        night.queueSilence(night.sing("Ann"), "Silence", 60000)
        operatorState.safetyMode = true
        operatorState.startStopProtection = row.tag
        mouseDoubleClickSequence(findChild(window, "primaryPlaybackButton"))
        compare(operatorState.playbackStatus, "playing")
        operatorState.startStopProtection = "doubleClick"
    }

    function test_theTransportActsAtOnceWhateverIsTyped() {
        widen()
        night.queueSilence(night.sing("Ann"), "Silence", 60000)
        night.playNext()
        const pause = findChild(window, "pauseButton"), name = findChild(window, "singerNameEntry")
        const search = findChild(window, "searchOverlay"), words = findChild(window, "quickSongSearchField")
        night.sing("Bob")
        tryCompare(search, "visible", true) // for Bob's song
        search.closeOverlay()
        findChild(window, "singersPanel").showAddEntry()
        name.text = "Half a na"
        mouseClick(pause)
        compare(operatorState.playbackStatus, "paused")
        verify(name.visible && name.text === "Half a na")
        const singers = findChild(window, "singerList")
        tryVerify(() => findChild(singers, "singerRow1") !== null)
        mouseClick(findChild(singers, "singerRow0")) // ends the typing, and nothing else
        verify(!name.visible && name.text === "")
        compare(operatorState.selectedSingerIndex, 1)

        search.openWithText("sil")
        mouseClick(pause)
        compare(operatorState.playbackStatus, "playing")
        verify(search.visible && words.text === "sil")
        search.closeOverlay()
    }

    function test_theNextSingersNameIsNoSongForTheLastOne() {
        const search = findChild(window, "searchOverlay"), name = findChild(window, "singerNameEntry")
        night.song("Tina's Song")
        window.requestActivate()
        tryCompare(operatorState, "focusedWindow", window)
        const ann = night.sing("Ann")
        tryCompare(search, "visible", true) // for Ann's song
        keyClick(Qt.Key_N, Qt.ControlModifier)
        verify(!search.visible)
        tryCompare(name, "activeFocus", true)
        "tina".split("").forEach(letter => keyClick(letter))
        keyClick(Qt.Key_Return)
        compare(night.singers(), ["Ann", "Tina"])
        compare(night.queued(ann), [])

        // The keys of a hasty DJ arrive together when the program was busy.
        tryCompare(search, "visible", true)
        search.closeOverlay()
        night.sing("Bob")
        window.dispatchHotkey("addSinger")
        verify(name.activeFocus)
        wait(0)
        verify(!search.visible)
        keyClick(Qt.Key_Escape)
        night.sing("Cid")
        keyClick("t")
        wait(0)
        compare(findChild(window, "quickSongSearchField").text, "t")
    }

    function test_aDoubleClickOnATabDoesNothingToWhatItBringsUnderTheHand() {
        widen()
        for (let at = 0; at < 12; ++at)
            night.remember("Old " + at, 1)
        const ann = night.sing("Ann"), panel = findChild(window, "compactUtility"), tab = findChild(panel, "utilityHistoryTab")
        for (let singer = 0; singer < 12; ++singer)
            night.sing("Singer " + singer)
        operatorState.selectedSingerIndex = 0
        tryVerify(() => panel.strip)
        const at = tab.mapToItem(window.contentItem, tab.width / 2, tab.height / 2), rows = findChild(panel, "historyList")
        mouseClick(window.contentItem, at.x, at.y)
        tryVerify(() => rows.visible && rows.itemAt(10, rows.contentY + rows.mapFromItem(window.contentItem, at.x, at.y).y) !== null)
        mouseDoubleClickSequence(window.contentItem, at.x, at.y)
        compare(night.queued(ann), [])
    }
    function test_aDoubleClickThatMakesThePanelLowerSelectsNobody_data() {
        return [{ tag: "utilitySoundboardTab" }, { tag: "utilityCollapseButton" }]
    }
    function test_aDoubleClickThatMakesThePanelLowerSelectsNobody(row) {
        widen()
        for (let singer = 0; singer < 25; ++singer)
            night.sing("Singer " + singer)
        const search = findChild(window, "searchOverlay")
        tryCompare(search, "visible", true) // for the last one's song
        search.closeOverlay()
        const panel = findChild(window, "compactUtility"), button = findChild(panel, row.tag)
        panel.showHistory()
        operatorState.selectedSingerIndex = 0
        const rows = findChild(window, "singerList"), above = () => rows.mapToItem(window.contentItem, 0, rows.height).y
        tryVerify(() => !panel.strip && above() < button.mapToItem(window.contentItem, 0, 0).y)
        const at = button.mapToItem(window.contentItem, button.width / 2, button.height / 2)
        mouseDoubleClickSequence(window.contentItem, at.x, at.y)
        verify(above() > at.y)
        compare(operatorState.selectedSingerIndex, 0)
        operatorState.utilityPanelCollapsed = false
    }

    function test_zoomKeepsTheWindowOnTheScreen() {
        tryCompare(window, "windowModeApplied", true)
        menuEntry("Window", "Zoom").trigger()
        tryCompare(window, "visibility", Window.Windowed)
        verify(window.height <= Math.max(window.greatestHeight, window.minimumHeight), window.height)
    }

    function test_aStatusThatIsCutCanBeReadWhole() {
        widen()
        const text = findChild(window, "statusText")
        operatorState.reportPlaybackError("It is longer than any window is wide. ".repeat(12))
        tryVerify(() => text.truncated)
        mouseMove(text, 20, 10)
        tryVerify(() => text.ToolTip.visible && text.ToolTip.text === operatorState.status)
    }

    function test_theTimeBesideStartIsThatOfTheSongItNames() {
        const time = findChild(window, "transportTimeLeft")
        night.queueSilence(night.sing("Ann"), "Long", 61000)
        night.queue(night.sing("Bob"), ["Of unknown length"])
        night.playNext()
        tryVerify(() => /^-\d/.test(time.text), 30000)
        operatorState.stopPlayback()
        tryCompare(time, "text", "1:01")
        operatorState.playPause()
        night.finish()
        compare(time.text, "--:--")
    }

    function test_theKeyboardAloneReachesTheMenus() {
        night.sing("Ann")
        window.requestActivate()
        tryCompare(operatorState, "focusedWindow", window)
        keyClick(Qt.Key_F, Qt.AltModifier)
        const file = window.menuBar.menuAt(0)
        tryVerify(() => file.opened)
        for (let step = 0; step < file.count && file.itemAt(file.currentIndex)?.text !== "New Event"; ++step)
            keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        tryVerify(() => findChild(window, "newEventConfirmation").opened)
    }

    function test_theStatusStripTellsOfAMediaFolderThatIsGone() {
        const library = operatorState.library, hint = findChild(window, "mediaFolderAttention")
        const song = night.textFile("song.txt", "la")
        tryCompare(hint, "text", "Choose a media folder in Settings > Media")
        library.addMediaFolderSource("/none")
        tryCompare(hint, "text", "Media folder unavailable - open Settings > Media")
        verify(hint.visible)
        library.removeMediaFolderSource(0)
        library.addMediaFolderSource(song.slice(0, song.lastIndexOf("/")))
        tryVerify(() => !hint.visible)
        library.removeMediaFolderSource(0)
        tryVerify(() => !operatorState.mediaIndexing) // until then nothing can be queued
    }

    function test_aSmallScreenShowsTheRotationAndWhatIsLeftOfTheSong_data() {
        return [{ tag: "laptop", width: 1366, height: 730, rows: 9 }, { tag: "smallest", width: 1180, height: 700, rows: 8 }]
    }
    function test_aSmallScreenShowsTheRotationAndWhatIsLeftOfTheSong(row) {
        const ann = night.sing("Ann")
        night.queueSilence(ann, "Silence", 60000)
        for (let singer = 1; singer < 12; ++singer)
            night.sing("Singer " + singer)
        night.playNext()
        tryVerify(() => window.windowModeApplied)
        window.showNormal()
        window.width = row.width
        window.height = row.height
        const list = findChild(window, "singerList"), left = findChild(window, "transportTimeLeft")
        tryVerify(() => list.height >= row.rows * (findChild(list, "singerRow0").height + list.spacing) - list.spacing)
        tryVerify(() => left.visible && /^-[01]:[0-5]\d$/.test(left.text))
    }

    function test_largeTextInAThickFrameCutsNoTimeOfATurn() {
        night.sing("Ann")
        operatorState.themePreset = "lcars"
        operatorState.applicationFontSize = 26
        tryVerify(() => window.windowModeApplied)
        window.showNormal()
        window.width = 1180
        window.height = 700
        const scroller = findChild(window, "singerScroller")
        tryVerify(() => findChild(scroller, "singerRow0"))
        const metrics = findChild(scroller, "singerRow0").metrics
        tryVerify(() => metrics.nameColumnWidth + 2 * metrics.timeColumnWidth <= scroller.width)
        operatorState.applicationFontSize = 20
        operatorState.themePreset = "default"
    }

    function test_songFilesGoToTheSingerTheyWereChosenFor() {
        const ann = night.sing("Ann")
        const queue = findChild(window, "queuePanel"), key = queue.singerKey
        night.sing("Bob")
        operatorState.moveSingerBefore(1, 0)
        queue.addSongFiles(["file://" + night.silence("Picked.mp3", 1000)], key)
        tryVerify(() => night.queued(ann).join() === "Picked")
    }

    function test_greenButtonsCanBeReadInEveryTheme() {
        const linear = value => value <= 0.04045 ? value / 12.92 : Math.pow((value + 0.055) / 1.055, 2.4)
        const light = color => 0.05 + 0.2126 * linear(color.r) + 0.7152 * linear(color.g) + 0.0722 * linear(color.b)
        const buttons = [findChild(window, "remoteLiveButton"),
                         findChild(findChild(window, "restoreSingerQueueDialog").contentItem, "restoreSongsButton")]
        const faint = []
        operatorState.remoteQueuePort = night.freePort()
        operatorState.remoteQueueEnabled = true
        verify(buttons[0].customTextColorEnabled)
        for (const mode of ["light", "dark"]) {
            for (const theme of operatorState.themePresetOptions) {
                operatorState.themePreset = theme
                operatorState.appearanceMode = mode
                for (const button of buttons) {
                    const ratio = light(button.contentItem.color) / light(button.faceColor)
                    if (!(Math.max(ratio, 1 / ratio) >= 4.5))
                        faint.push([button.objectName, theme, mode].join(" "))
                }
            }
        }
        operatorState.remoteQueueEnabled = false
        operatorState.themePreset = "default"
        compare(faint.join(), "")
    }

    function test_theSoundboardPlayerPlaysWhatIsLoaded() {
        const player = findChild(window, "soundboardMediaPlayer")
        const board = operatorState.soundboard
        tryCompare(board, "initialized", true, 20000)
        operatorState.playSoundboardClip(board.clips.indexOf("Big Cheer"))
        tryCompare(player, "playbackState", MediaPlayer.PlayingState)
        board.stop()
        compare(player.playbackState, MediaPlayer.StoppedState)
        compare(player.mediaStatus, MediaPlayer.NoMedia)
        operatorState.playSoundboardClip(board.clips.indexOf("Pop"))
        tryCompare(operatorState, "status", "Soundboard ready", 10000)

        board.editClip(-1, "Damaged", night.textFile("damaged.mp3", "no sound in here"))
        operatorState.playSoundboardClip(board.clips.indexOf("Damaged"))
        tryVerify(() => operatorState.status.startsWith("Soundboard error: "), 10000)
        compare(board.activeClip, "")
        board.discardChanges()
        operatorState.playSoundboardClip(board.clips.indexOf("Pop"))
        tryCompare(operatorState, "status", "Soundboard ready", 10000)
    }

    function test_theUpdateReviewOffersOneStepAtATime() {
        updates.openReview()
        verify(window.updateReviewVisible)
        const review = findChild(window, "updateReview")
        const offered = () => ["updateCheck", "updateDownload", "updateInstall"].filter(name => {
            const button = findChild(review.contentItem, name)
            return button.visible && button.enabled
        }).join()
        compare(offered(), "updateCheck") // also while automatic checks are off
        updates.channel = "private"
        compare(offered(), "")
        updates.channel = "stable"
        review.controller = createTemporaryObject(updater, test)
        compare(offered(), "updateCheck,updateDownload")
        findChild(review.contentItem, "updateDownload").click()
        compare(offered(), "")
        review.controller.busy = false
        review.controller.downloadedPath = "/update"
        compare(offered(), "updateCheck") // ready, but blocked
        review.controller.installationBlockReason = ""
        compare(offered(), "updateCheck,updateInstall")
        findChild(review.contentItem, "updateInstall").click()
        compare(review.controller.approved, "2.0")
    }
}
