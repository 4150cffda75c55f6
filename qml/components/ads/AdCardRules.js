.pragma library
.import "../theme/KestFormatters.js" as KestFormatters

const maximumCards = 128
const types = ["text", "video", "image"]
const placements = ["fullscreen", "overlay", "marquee"]

function newCard() {
    return { title: "", enabled: true, mediaType: "text", placement: "fullscreen", startTime: "18:00", endTime: "23:00",
        durationSeconds: 20, daysOfWeek: [], text: "", mediaPath: "" }
}

/// "18:00" or "18:00:15", as a card keeps its times, in this system's own form.
function shownTime(stored, locale = Qt.locale()) {
    const [hours, minutes, seconds = 0] = stored.split(":"), format = KestFormatters.clockFormat(locale)
    return secondsOf(stored) < 0 ? stored
         : locale.toString(new Date(2000, 0, 1, hours, minutes, seconds), seconds > 0 ? format.replace("mm", "mm:ss") : format)
}

/// The reverse of it, which also takes "930" and "18:00" on every system; what is no time stays as typed.
function storedTime(typed, locale = Qt.locale()) {
    const text = typed.trim(), time = /^([01]?\d|2[0-3])[:.]?([0-5]\d)(:[0-5]\d)?$/.exec(text)
    if (time)
        return time[1].padStart(2, "0") + ":" + time[2] + (time[3] ?? "")
    const packed = spaced => spaced.replace(/\s/g, ""), format = packed(KestFormatters.clockFormat(locale))
    const date = [format, format.replace("mm", "mm:ss"), format.replace(/[:.]mm/, "")].map(
        form => Date.fromLocaleTimeString(locale, packed(text), form)).find(read => !isNaN(read))
    return date ? Qt.formatTime(date, "HH:mm:ss").replace(/:00$/, "") : text
}

/// Since midnight; -1 for what is no time.
function secondsOf(text) {
    const time = /^([01]\d|2[0-3]):([0-5]\d)(?::([0-5]\d))?$/.exec(text)
    return time ? 3600 * time[1] + 60 * time[2] + Number(time[3] ?? 0) : -1
}

/// Why the card cannot be saved; empty when it can.
function complaint(card) {
    const start = secondsOf(card.startTime), end = secondsOf(card.endTime), text = card.text ?? "", isText = card.mediaType === "text"
    if (!card.title?.trim())
        return "Give this ad a title."
    if (start < 0 || end < 0 || start === end)
        return "Choose two different times, such as " + shownTime("18:00") + " and " + shownTime("23:00") + "."
    if (text.length > 512)
        return "Keep the message or caption within 512 characters."
    if (isText && !text.trim())
        return "Add the message to display."
    if (!isText && !card.mediaPath?.trim())
        return "Choose a media source."
    if (!isText && card.placement === "marquee")
        return "Marquee placement supports text. Choose Fullscreen or Overlay for media."
    return ""
}

/// Where a card stands that stood at `index`, in a list that others may have changed since; -1 when it is gone.
function placeOf(cards, card, index) {
    const wanted = JSON.stringify(card), texts = cards.map(other => JSON.stringify(other))
    return texts[index] === wanted ? index : texts.indexOf(wanted)
}

/// Slots lie within a day from now.
function slotLabel(slot) {
    const start = new Date(Number(slot.timestamp))
    return start.toDateString() === new Date().toDateString() ? slot.time : "Tomorrow · " + slot.time
}

function summary(card, defaultSeconds) {
    return shownTime(card.startTime) + " – " + shownTime(card.endTime) + "  ·  " + (card.durationSeconds || defaultSeconds) + " sec"
        + (card.enabled ? "" : "  ·  Paused")
}
