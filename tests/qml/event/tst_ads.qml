import QtQuick
import QtTest
import KestQtQuick

TestCase {
    id: test

    name: "Ads"
    when: windowShown
    width: 700
    height: 1200
    visible: true

    property Item editor: null

    Component { id: editors; AdCardsEditor { width: 684 } }
    Component { id: rooms; AudienceWindow {} }

    function init() {
        store([])
        editor = createTemporaryObject(editors, test)
    }
    function cleanup() {
        store([])
        operatorState.hideAudience()
        night.clear()
    }
    function card(title, more) {
        return Object.assign({ title, text: title, enabled: true, startTime: "00:00", endTime: "23:59:59", durationSeconds: 600 }, more)
    }
    function store(cards) { operatorState.setScheduledAudienceAdsJson(JSON.stringify(cards)) }
    function titles() { return JSON.parse(operatorState.scheduledAudienceAdsJson).map(stored => stored.title) }

    function test_aLongListFillsInStepsAndAtOnceForTheForm() {
        const rows = item => item instanceof AdCardRow ? 1 : Array.from(item.children).reduce((sum, child) => sum + rows(child), 0)
        const cards = count => Array.from({ length: count }, (_, number) => card("Ad " + number))
        store(cards(12))
        verify(rows(editor) < 12)
        tryVerify(() => rows(editor) === 12)
        store(cards(30))
        editor.select(0)
        compare(rows(editor), 30)
    }

    function test_whatIsMissingIsNamed_data() {
        const times = "Use different start and end times in 24-hour HH:mm format."
        return [[{ title: " " }, "Give this ad a title."], [{ endTime: "18:00:00" }, times], [{ startTime: "2460" }, times],
                [{ text: "x".repeat(513) }, "Keep the message or caption within 512 characters."], [{ text: " " }, "Add the message to display."],
                [{ mediaType: "image" }, "Choose a media source."],
                [{ mediaType: "video", mediaPath: "/a.mp4", placement: "marquee" }, "Marquee placement supports text. Choose Fullscreen or Overlay for media."],
                [{ startTime: "2200", endTime: "200" }, ""]].map(([given, error]) => ({ tag: JSON.stringify(given).slice(0, 40), given, error }))
    }
    function test_whatIsMissingIsNamed(row) {
        editor.add()
        for (const [key, value] of Object.entries(Object.assign({ title: "Bar", text: "Open" }, row.given)))
            editor.edit(key, value)
        editor.save()
        compare([editor.errorText, editor.dirty, titles().length], [row.error, row.error !== "", row.error ? 0 : 1])
    }

    function test_aChangeGoesIntoTheListThatIsStoredByThen() {
        store([card("A"), card("B")])
        editor.select(1)
        editor.edit("title", "B2")
        store([card("B"), card("C")])
        editor.save()
        compare([titles(), editor.selectedIndex], [["B2", "C"], 0])

        editor.edit("title", "B3")
        store([card("D")])
        editor.save()
        compare(titles(), ["D", "B3"])

        findChild(editor, "adCardForm").deleteRequested()
        store([card("B", { title: "B3" }), card("E"), card("F")])
        findChild(editor, "adDeleteDialog").accept()
        compare(titles(), ["E", "F"])
    }

    function test_aFieldThatWasLeftOpenDoesNotBringTheFormBack() {
        editor.add()
        const field = findChild(editor, "adStartTimeField")
        field.forceActiveFocus()
        findChild(editor, "adCardForm").closeRequested()
        field.editingFinished()
        verify(!editor.dirty)
    }

    function test_aLongMessageFitsAndASongTakesItsPlace() {
        const room = createTemporaryObject(rooms, test), words = findChild(room.contentItem, "scheduledAdText")
        operatorState.scheduledAudienceAdIntervalSeconds = 600
        operatorState.showAudience()
        for (const placement of ["fullscreen", "overlay"]) {
            store([card("Long", { text: "<b>Two for one ".repeat(34), placement })])
            tryVerify(() => words.visible && words.text.startsWith("<b>"))
            tryVerify(() => words.contentHeight <= words.height && words.parent.height <= room.height, 5000, placement)
        }
        night.queueSilence(night.sing("Ann"), "One", 5000)
        night.playNext()
        verify(!words.visible)
    }

    function test_aMessageGrowsWithTheScreen() {
        const room = createTemporaryObject(rooms, test), words = findChild(room.contentItem, "scheduledAdText")
        operatorState.scheduledAudienceAdIntervalSeconds = 600
        operatorState.showAudience()
        for (const placement of ["fullscreen", "overlay"]) {
            const sizes = [[1920, 1080], [3840, 2160]].map(([width, height]) => {
                Object.assign(room, { width, height })
                store([card("Short", { text: "Two for one", placement })])
                tryVerify(() => words.visible && room.contentItem.width === width)
                return words.mapToItem(null, Qt.rect(0, 0, 1, words.font.pixelSize)).height
            })
            compare(sizes[1], 2 * sizes[0], placement)
        }
    }

    function test_aClipThatIsNoneIsReportedOnceAndLeavesTheSongAlone() {
        const room = createTemporaryObject(rooms, test), player = findChild(room, "scheduledAdVideoPlayer")
        operatorState.scheduledAudienceAdIntervalSeconds = 600
        store([card("Gone", { mediaType: "video", mediaPath: "/no/such.mp4" })])
        tryVerify(() => room.scheduledAdVideo)
        compare(String(player.source), "")
        operatorState.showAudience()
        tryVerify(() => player.failed && operatorState.status.startsWith("Playback error"))
        night.sing("Ann")
        player.errorOccurred(1, "again")
        compare(operatorState.status, "Added singer Ann")
    }
}
