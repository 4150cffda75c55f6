import QtQuick
import QtQuick.Controls.Basic
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Playback"
    when: windowShown
    width: 900
    height: 560
    visible: true

    Component { id: surfaceComponent; PlaybackFocalSurface { width: 800; height: 500 } }

    Component { id: panelComponent; PlaybackPanel { width: 640; height: revealed ? 500 : collapsedHeight } }

    readonly property var idle: ({
        playbackStatus: "stopped", currentPath: "", currentCdgPath: "", currentTitle: "", currentSinger: "", cdgFrameDataUrl: "",
        selectedSingerPreviewTitle: "", selectedSingerPreviewSinger: "", selectedSingerPreviewCdgPath: "",
        selectedSingerPreviewDurationMilliseconds: 0, selectedSingerHasQueuedSong: false, selectedSingerReadyForPlayback: false,
        playbackPositionMilliseconds: 0, playbackDurationMilliseconds: 0, playbackTempo: 1, playbackKeySemitones: 0,
        lyricsSyncMilliseconds: 0, audienceVisible: false, equalizerVisible: false, remoteRequestsVisible: false, recording: null,
        karaokePanelCollapsed: false, interfaceControlWidthScale: 1,
        remoteQueueRequestRows: [], calls: []
    })
    readonly property var next: ({
        selectedSingerPreviewTitle: "Fernweh", selectedSingerPreviewSinger: "Ann", selectedSingerPreviewCdgPath: "/f.cdg",
        selectedSingerPreviewDurationMilliseconds: 65000, selectedSingerHasQueuedSong: true, selectedSingerReadyForPlayback: true
    })
    readonly property var playing: ({
        playbackStatus: "playing", currentPath: "/f.mp3", currentCdgPath: "/f.cdg", currentTitle: "Fernweh", currentSinger: "Ann",
        playbackPositionMilliseconds: 5000, playbackDurationMilliseconds: 70000
    })

    function set(...states) { Object.assign(operatorState, idle, ...states) }
    function shown(given, ...states) {
        set(...states)
        const surface = createTemporaryObject(surfaceComponent, test, Object.assign({playbackPlayer: player}, given))
        waitForRendering(surface)
        return surface
    }
    function cleanup() { set() }

    QtObject { id: player; property var videoTracks: []; property real playbackRate: 1 }

    function test_faces_data() {
        const video = Object.assign({}, playing, {currentPath: "/f.mp4", currentCdgPath: "", currentSinger: ""})
        return [
            {tag: "nothing queued", states: [], button: "LOAD NEXT SONG", enabled: false, time: "Time left unknown", seen: ["No song queued."]},
            {tag: "next song", states: [next], button: "START: Fernweh", enabled: true, time: "Time left -1:05", seen: ["Ann", "Fernweh"]},
            {tag: "not yet their turn", states: [next, {selectedSingerReadyForPlayback: false}], button: "START: Fernweh", enabled: false,
             time: "Time left -1:05", seen: ["Ann"]},
            {tag: "loaded and stopped", states: [next, playing, {playbackStatus: "stopped"}], button: "START: Fernweh", enabled: true,
             time: "Time left -1:00", seen: ["Ann"]},
            {tag: "another song loaded", states: [next, playing, {playbackStatus: "stopped", currentSinger: "Bob"}], button: "START: Fernweh",
             enabled: true, time: "Time left -1:05", seen: ["Ann"]},
            {tag: "before the first picture", states: [playing], button: "STOP: Fernweh", enabled: true, time: "Time left -1:05", seen: ["Ann"]},
            {tag: "paused past the end", states: [playing, {playbackStatus: "paused", playbackPositionMilliseconds: 80000}],
             button: "STOP: Fernweh", enabled: true, time: "Time left -0:00", seen: ["Ann"]},
            {tag: "plain sound", states: [playing, {currentCdgPath: ""}], button: "STOP: Fernweh", enabled: true, time: "Time left -1:05",
             unseen: ["Ann"]},
            {tag: "video for the audience", states: [video, {audienceVisible: true}], button: "STOP: Fernweh", enabled: true,
             time: "Time left -1:05", seen: ["Video playing on audience display"]}
        ]
    }
    function test_faces(row) {
        const surface = shown({}, ...row.states)
        const button = findChild(surface, "karaokePrimaryPlaybackButton")
        compare(button.displayedCommand, row.button)
        compare(button.enabled, row.enabled)
        compare(textsOf(surface).includes(row.time), true)
        for (const text of row.seen ?? [])
            verify(textsOf(surface).includes(text), text)
        for (const text of row.unseen ?? [])
            verify(!textsOf(surface).includes(text), text)
    }
    /// Every text that can be seen, and the names that are spoken for it.
    function textsOf(item) {
        if (!item.visible || item.opacity === 0)
            return []
        const own = item instanceof Text ? [item.text, item.Accessible.name] : []
        return Array.from(item.children).reduce((texts, child) => texts.concat(textsOf(child)), own)
    }

    function test_adjustments() {
        const surface = shown({}, playing)
        const steps = [["lyricsSyncPlus", "lyricsSyncMilliseconds", 5000, 5000], ["lyricsSyncPlus", "lyricsSyncMilliseconds", 0, 50],
                       ["lyricsSyncMinus", "lyricsSyncMilliseconds", -5000, -5000]]
        for (const [name, property, from, to] of steps) {
            operatorState[property] = from
            mouseClick(findChild(surface, name))
            compare(operatorState[property], to)
        }
        for (const [name, property, value, text] of [["tempoResetValue", "playbackTempo", 1.15, "1.15x"],
                                                     ["keyResetValue", "playbackKeySemitones", 2, "+2"],
                                                     ["syncResetValue", "lyricsSyncMilliseconds", -100, "-0.10s"]]) {
            operatorState[property] = value
            const readout = findChild(surface, name)
            compare(readout.text, text)
            mouseDoubleClickSequence(readout)
            compare(operatorState[property], idle[property])
        }
        operatorState.currentCdgPath = ""
        compare(findChild(surface, "lyricsSyncPlus").enabled, false)
    }

    QtObject {
        id: recorder

        property bool armed: false
        function start() { armed = true }
        function stop() { armed = false }
    }
    function test_recordButton() {
        const surface = shown({}, next)
        const button = findChild(surface, "karaokeRecordButton")
        operatorState.recording = recorder
        const seen = [button.text]
        mouseClick(button)
        seen.push(button.text)
        set(playing, {recording: recorder})
        seen.push(button.text)
        mouseClick(button)
        seen.push(button.text)
        compare(seen.join(), "●,ARM,REC,●")
        // The tooltip comes later than the click, and tells what the button does by then.
        mouseMove(button)
        mouseClick(button)
        tryCompare(button.ToolTip.toolTip, "visible", true)
        compare(button.ToolTip.toolTip.text, "Stop recording")
    }

    function test_scrubbing() {
        const surface = shown({}, playing)
        const slider = findSlider(surface)
        operatorState.calls = []
        mouseDrag(slider, 30, slider.height / 2, 200, 0)
        const calls = operatorState.calls
        verify(calls.length >= 2 && calls[calls.length - 1].endsWith("true"), calls.join())
        compare(slider.value, 5000) // follows the song again
        // The song changes while the slider is held.
        mousePress(slider, 30, slider.height / 2)
        mouseMove(slider, 120, slider.height / 2)
        operatorState.currentPath = "/next.mp3"
        operatorState.calls = []
        mouseMove(slider, 160, slider.height / 2)
        mouseRelease(slider, 160, slider.height / 2)
        verify(!operatorState.calls.some(call => /seek/i.test(call)), operatorState.calls.join())
    }
    function test_theMouseSeeksFinelyAndKeysJog() {
        const slider = findSlider(shown({}, playing))
        const places = [100, 102].map(x => {
            mouseClick(slider, x, slider.height / 2)
            return slider.scrubPosition
        })
        verify(places[1] > places[0] && places[1] - places[0] < 2000, places.join())
        operatorState.calls = []
        slider.forceActiveFocus()
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_Left)
        compare(operatorState.calls.join(), "jog 5,jog -5")
    }
    function findSlider(item) {
        if (item.scrubPosition !== undefined)
            return item
        for (const child of item.children) {
            const found = findSlider(child)
            if (found)
                return found
        }
        return null
    }

    function test_bandsFollowThePointer() {
        const surface = shown({}, {equalizerVisible: true})
        const first = findChild(surface, "equalizerBand_0")
        const last = findChild(surface, "equalizerBand_14")
        verify(last.visible && Math.abs(first.width - last.width) <= 1)
        const row = first.parent
        mousePress(row, 2, 15)
        mouseMove(row, row.width - 2, row.height - 15)
        mouseRelease(row, row.width - 2, row.height - 15)
        compare([0, 7, 14].map(band => operatorState.equalizerGains[band]).join(), "12,0,-12") // passed bands too
        mouseDoubleClickSequence(row, 2, 40)
        compare(operatorState.equalizerGains[0], 0)
        operatorState.resetEqualizer()
    }

    /// A request that comes in while the button is held pushes the others on.
    function test_requestKeepsItsAnswer() {
        const ann = {id: "a", singer: "ann", title: "Fernweh", state: "pending", canAdd: true}
        const bob = {id: "b", singer: "🎤 Bob", title: "Heimweh", state: "failed"}
        const surface = shown({}, {remoteRequestsVisible: true, remoteQueueRequestRows: [ann]})
        verify(["A", "Waiting", "Unknown"].every(text => textsOf(surface).includes(text)))
        const add = findButton(surface, "Add")
        mousePress(add)
        operatorState.remoteQueueRequestRows = [bob, ann]
        mouseRelease(add)
        compare(operatorState.calls.join(), "accept 1")
        mouseMove(surface, 1, 1) // the rows wait for the pointer
        tryVerify(() => textsOf(surface).includes("🎤"))
    }
    function test_nameOfARegularWhoAsksCanBeRead() {
        const request = {id: "a", singer: "Annabel", title: "Fernweh", state: "pending", canAdd: true, venueRegular: true}
        const surface = shown({width: 520}, {remoteRequestsVisible: true, remoteQueueRequestRows: [request]})
        const named = item => item.text === "Annabel" ? item : Array.from(item.children).map(named).find(found => found)
        tryVerify(() => named(surface).width > 0)
        verify(!named(surface).truncated && textsOf(surface).includes("Regular"))
    }
    function findButton(item, command) {
        if (item.commandText === command && item.visible)
            return item
        for (const child of item.children) {
            const found = findButton(child, command)
            if (found)
                return found
        }
        return null
    }

    function test_panelAndItsWindow() {
        set()
        const panel = createTemporaryObject(panelComponent, test)
        const meterIs = on => compare(operatorState.spectralMeterEnabled, on)
        meterIs(false)
        operatorState.showEqualizer()
        meterIs(true)
        operatorState.karaokePanelCollapsed = true
        meterIs(false)
        waitForRendering(panel)
        const collapse = findButton(panel, "Reveal")
        verify(collapse.mapToItem(panel, 0, 0).y >= 0 && collapse.mapToItem(panel, 0, collapse.height).y <= panel.height)

        operatorState.showLyrics()
        panel.showEqualizerWindow()
        compare(panel.separateWindowVisible, true)
        compare(panel.activePanelTitle, "Equalizer")
        meterIs(true)
        const tab = findChild(panel, "previewPopoutEqTab")
        verify(tab.selected)
        tryVerify(() => tab.Window.window.active)
        tab.Window.window.focusContent()
        keyClick(Qt.Key_E, Qt.ControlModifier)
        compare(panel.separateWindowVisible, true)
        keyClick(Qt.Key_E, Qt.ControlModifier | Qt.ShiftModifier)
        compare(panel.separateWindowVisible, false)
        meterIs(false)
    }
    function test_headerWidthsFollowTheScale() {
        for (const [scale, widths] of [[1, "104,78,90,34"], [1.25, "130,98,113,43"], [0.75, "78,59,68,26"]]) {
            set({interfaceControlWidthScale: scale})
            const panel = createTemporaryObject(panelComponent, test, {width: 900})
            waitForRendering(panel)
            compare(["Preview", "EQ", "Remote", "Audience"].map(text => findButton(panel, text).width).join(), widths)
        }
    }

    function test_hiddenSurfaceDecodesNoVideo() {
        set(playing, {currentPath: "/f.mp4", currentCdgPath: ""})
        operatorState.currentMediaUrl = "file:///missing.mp4"
        const surface = createTemporaryObject(surfaceComponent, test, {playbackPlayer: player})
        const follower = findChild(surface, "mp4VideoPlayer")
        compare(follower.file, operatorState.currentMediaUrl)
        surface.visible = false
        compare(follower.file, Qt.url(""))
        operatorState.currentMediaUrl = ""
    }
    function test_brokenVideoNeverStopsTheSong() {
        ignoreWarning(/video picture cannot be shown/)
        const surface = shown({}, playing, {currentPath: "/missing.mp4", currentCdgPath: "", currentMediaUrl: "file:///missing.mp4"})
        tryVerify(() => textsOf(surface).includes("Ann"))
        verify(!operatorState.calls.some(call => call.startsWith("error")))
        operatorState.currentMediaUrl = ""
    }
}
