import QtQuick
import QtTest
import KestQtQuick
import "../../qml/components/audience/CardSnapping.js" as CardSnapping

TestCase {
    id: test

    name: "Audience"
    when: windowShown
    width: 900
    height: 200
    visible: true

    Component { id: windowComponent; AudienceWindow { playbackPlayer: player } }
    Component { id: barComponent; TonightBar { width: 900; height: 42 } }
    Component { id: spyComponent; SignalSpy {} }
    QtObject { id: player; property var videoTracks: []; property real playbackRate: 1 }

    readonly property var idle: ({
        playbackStatus: "stopped", currentPath: "", currentCdgPath: "", currentTitle: "", cdgFrameDataUrl: "", playbackDurationMilliseconds: 0,
        audiencePerformanceActive: false, audienceVisible: true, audienceFullscreen: false, audienceScreenX: 0, audienceScreenY: 0,
        audienceMarqueeEnabled: true, audienceMarqueeAtTop: false, audienceMarqueeText: "Welcome", audienceMarqueeDirection: "rightToLeft",
        audienceMarqueeSpeed: 60, audienceTextFields: [], activeScheduledAudienceAd: false, activeScheduledAudienceAdPlacement: "",
        activeScheduledAudienceAdText: "", upcomingAudienceAdSlots: [], tonightBarRows: [], sessionReadyConfirmed: true, calls: []
    })
    readonly property var singing: ({
        playbackStatus: "playing", audiencePerformanceActive: true, currentPath: "/f.mp3", currentTitle: "Fernweh",
        audienceNowPlayingLine: "Fernweh - Ann", playbackDurationMilliseconds: 60000, audiencePlaybackProgress: 0.5
    })
    readonly property var messages: ({
        audienceTextFields: ["Welcome", " ", "Be kind"], audienceTextFieldFontSizes: [40, 30, 30],
        audienceTextFieldXPositions: [100, 0, 5000], audienceTextFieldYPositions: [200, 0, 100],
        audienceTextColors: ["#fff", "#fff", "#fff"], audienceTextBackgroundColors: ["#000", "#000", "#000"],
        audienceTextBorderColors: ["#fff", "#fff", "#fff"]
    })

    function set(...states) { Object.assign(operatorState, idle, ...states) }
    function shown(...states) {
        set(...states)
        const audience = createTemporaryObject(windowComponent, test)
        if (operatorState.audienceVisible) {
            tryVerify(() => audience.visible)
            waitForRendering(audience.contentItem)
        }
        return audience
    }
    function cleanup() { set({audienceVisible: false}) }

    function test_picture_data() {
        const lyrics = {currentCdgPath: "/f.cdg", cdgFrameDataUrl: String(Qt.resolvedUrl("lyrics.svg"))}
        const ad = {activeScheduledAudienceAd: true, activeScheduledAudienceAdPlacement: "marquee"}
        return [
            {tag: "between songs", states: [messages], seen: "audienceMessageCard0 audienceMessageCard2"},
            {tag: "an ad", states: [messages, ad], seen: ""},
            {tag: "plain sound", states: [messages, ad, singing], seen: "audienceCaption audienceProgress"},
            {tag: "lyrics to come", states: [singing, lyrics, {cdgFrameDataUrl: ""}], seen: "audienceCaption audienceProgress"},
            {tag: "lyrics", states: [singing, lyrics], seen: "audienceLyrics audienceProgress"},
            {tag: "video", states: [singing, {currentPath: "/f.mp4"}], seen: "audienceProgress audienceVideoSurface"},
            {tag: "lyrics before video", states: [singing, lyrics, {currentPath: "/f.mp4"}], seen: "audienceLyrics audienceProgress"},
            {tag: "no title", states: [singing, {currentTitle: ""}], seen: ""}
        ]
    }
    function test_picture(row) {
        const names = ["audienceCaption", "audienceLyrics", "audienceMessageCard0", "audienceMessageCard1", "audienceMessageCard2",
                       "audienceProgress", "audienceVideoSurface"]
        const audience = shown(...row.states)
        compare(names.filter(name => findChild(audience.contentItem, name)?.visible).join(" "), row.seen)
    }
    function test_brokenVideoNeverStopsTheSong() {
        ignoreWarning(/video picture cannot be shown/)
        const audience = shown(singing, {currentPath: "/missing.mp4", currentMediaUrl: "file:///missing.mp4"})
        tryVerify(() => findChild(audience.contentItem, "audienceCaption").visible)
        verify(!operatorState.calls.some(call => call.startsWith("error")))
        operatorState.currentMediaUrl = ""
    }
    function test_longestNamesStayInSight() {
        const audience = shown(singing, {audienceNowPlayingLine: "Fernweh - " + "W".repeat(200)})
        const caption = findChild(audience.contentItem, "audienceCaption")
        tryVerify(() => caption.height * caption.scale <= caption.parent.height)
        for (const corner of [caption.mapToItem(null, 0, 0), caption.mapToItem(null, caption.width, caption.height)])
            verify(corner.x >= 0 && corner.x <= audience.width && corner.y >= 0 && corner.y <= audience.height, corner)
    }

    function test_followsTheOperatorsScreen() {
        const audience = shown({audienceVisible: false, audienceScreenX: 100})
        compare(audience.visible, false)
        const stands = (x, y, visibility) => tryVerify(() => audience.x === x && audience.y === y && audience.visibility === visibility, 2000,
                                                       [audience.x, audience.y, audience.visibility].join())
        operatorState.showAudience()
        stands(140, 40, Window.Windowed)
        audience.x = 300 // dragged
        operatorState.changed()
        stands(300, 40, Window.Windowed)
        operatorState.moveAudience(50, 60)
        stands(90, 100, Window.Windowed)
        operatorState.toggleAudienceFullscreen()
        compare(audience.visibility, Window.FullScreen)
        operatorState.moveAudience(0, 0)
        compare(audience.visibility, Window.FullScreen)
        operatorState.toggleAudienceFullscreen()
        stands(40, 40, Window.Windowed)
        compare([audience.width, audience.height].join(), "900,600")
        audience.close()
        compare(operatorState.audienceVisible, false)
        compare(audience.visible, false)
    }
    function test_keys_data() {
        const both = Qt.ControlModifier | Qt.ShiftModifier
        return [
            {tag: "hide", key: Qt.Key_A, modifiers: both, visible: false, fullscreen: false},
            {tag: "full screen", key: Qt.Key_F, modifiers: both, visible: true, fullscreen: true},
            {tag: "without Shift", key: Qt.Key_A, modifiers: Qt.ControlModifier, visible: true, fullscreen: false},
            {tag: "without Control", key: Qt.Key_F, modifiers: Qt.ShiftModifier, visible: true, fullscreen: false}
        ]
    }
    function test_keys(row) {
        for (const states of [{}, messages]) { // from the window itself, then from a chosen card
            const audience = shown(states)
            audience.requestActivate()
            tryVerify(() => audience.active && audience.activeFocusItem)
            if (states === messages)
                mouseClick(findChild(audience.contentItem, "audienceMessageCard0"))
            keyClick(row.key, row.modifiers)
            compare(operatorState.audienceVisible, row.visible)
            compare(operatorState.audienceFullscreen, row.fullscreen)
            audience.destroy()
        }
    }

    function test_marquee() {
        const audience = shown({audienceMarqueeText: "Up next: 美空 🎤"})
        const words = findChild(audience.contentItem, "marqueeText")
        const strip = words.parent
        tryVerify(() => words.x < strip.width && words.x > strip.width - 60)
        fuzzyCompare(strip.marqueeDurationMs, 1000 * (strip.width + words.width + 80) / 60, 1)
        // Whatever leaves the line as it is does not disturb it.
        tryVerify(() => words.x < strip.width - 20)
        operatorState.audienceUpNextLine = "Bob"
        operatorState.changed()
        wait(20)
        verify(words.x < strip.width - 15)
        operatorState.audienceMarqueeText = "Up next: Bob"
        tryVerify(() => words.x > strip.width - 10)
        operatorState.audienceMarqueeDirection = "leftToRight"
        tryVerify(() => words.x < 0)
        operatorState.audienceMarqueeEnabled = false
        tryCompare(words, "x", 16)
        Object.assign(operatorState, {activeScheduledAudienceAd: true, activeScheduledAudienceAdPlacement: "marquee",
                                      activeScheduledAudienceAdText: "Happy hour"})
        tryVerify(() => words.x < 0 && words.text === "Happy hour")
        // Short passes follow each other.
        operatorState.audienceMarqueeSpeed = 20000
        tryVerify(() => words.x > 100)
        tryVerify(() => words.x < 100)
    }

    function test_snapping_data() {
        return [
            {tag: "near edge", value: 10, result: 0}, {tag: "far edge", value: 690, result: 700}, {tag: "centre", value: 340, result: 350},
            {tag: "quarter", value: 90, result: 100}, {tag: "free", value: 200, result: 200}, {tag: "too wide", value: 40, size: 1200, result: 0}
        ]
    }
    function test_snapping(row) {
        compare(CardSnapping.snappedTopLeft(row.value, row.size ?? 300, 1000), row.result)
    }
    function test_dragAndNudge() {
        const audience = shown(messages)
        const card = findChild(audience.contentItem, "audienceMessageCard0")
        const outside = findChild(audience.contentItem, "audienceMessageCard2")
        const guides = findChild(audience.contentItem, "audienceMessageGuides")
        compare(outside.x, outside.parent.width - outside.width)
        mousePress(card, 20, 20)
        verify(guides.visible)
        for (const step of [15, 60, 110, 155])
            mouseMove(card, 20 + step - (card.x - 100), 20)
        mouseRelease(card, 20, 20)
        verify(!guides.visible)
        const calls = operatorState.calls
        verify(calls.length >= 3 && calls.slice(0, -1).every(call => call.endsWith("false")), calls.join())
        compare(calls[calls.length - 1], `card 0 ${card.x} 200 true`)
        verify(card.x > 200)

        const from = card.x
        keyClick(Qt.Key_Left, Qt.ShiftModifier)
        compare(card.x, from)
        keyClick(Qt.Key_Left, Qt.ShiftModifier | Qt.KeypadModifier)
        compare(card.x, from - 10)
        keyClick(Qt.Key_2, Qt.ShiftModifier | Qt.KeypadModifier)
        compare(card.y, 210)
        keyClick(Qt.Key_Escape)
        keyClick(Qt.Key_2, Qt.ShiftModifier | Qt.KeypadModifier)
        compare(card.y, 210)
    }

    function test_tonightBar() {
        const row = (id, state, target, fixVisible) => ({id: id, label: id, value: "…", state: state, target: target, fixTarget: target,
                                                         fixLabel: "Fix", fixVisible: fixVisible})
        set({sessionReadyConfirmed: false, upcomingAudienceAdSlots: [{time: "21:30"}],
             tonightBarRows: [row("identity", "ok", "profiles", false), row("audience", "warn", "audience-show", true), row("next", "ok", "queue", false)]})
        const bar = createTemporaryObject(barComponent, test, {reaches: target => target !== "profiles"})
        const asked = createTemporaryObject(spyComponent, test, {target: bar, signalName: "targetRequested"})
        const cycled = createTemporaryObject(spyComponent, test, {target: bar, signalName: "cycleRequested"})
        compare([bar.opacity, bar.slideOffset].join(), "0,-48")
        tryVerify(() => bar.opacity === 1 && bar.slideOffset === 0)
        const nextAd = findChild(bar, "tonightBarNextAd")
        verify(!nextAd.visible)
        verify(!findChild(bar, "tonightBarTarget_next").visible)
        for (const name of ["tonightBarChip_identity", "tonightBarTarget_audience", "tonightBarChip_next", "tonightBarConfirm"])
            mouseClick(findChild(bar, name))
        verify(bar.sessionConfirmed && nextAd.visible)
        compare(nextAd.text, "Next Ad · 21:30")
        mouseClick(nextAd)
        mouseClick(findChild(bar, "tonightBarCycle"))
        compare(asked.signalArguments.map(one => one[0]).join(), "audience-show,queue,audience-ads")
        compare(cycled.count, 1)
        bar.displayActive = false
        tryVerify(() => bar.opacity === 0 && bar.slideOffset === -48)
    }
}
