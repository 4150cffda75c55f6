.pragma library

const maximumCards = 128
const types = ["text", "video", "image"]
const placements = ["fullscreen", "overlay", "marquee"]

function newCard() {
    return { title: "", enabled: true, mediaType: "text", placement: "fullscreen", startTime: "18:00", endTime: "23:00",
        durationSeconds: 20, daysOfWeek: [], text: "", mediaPath: "" }
}

/// "930" becomes "09:30"; what is no such time stays as typed.
function formattedTime(value) {
    const typed = String(value || "").trim()
    const time = /^([01]?\d|2[0-3])([0-5]\d)$/.exec(typed)
    return time ? time[1].padStart(2, "0") + ":" + time[2] : typed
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
        return "Use different start and end times in 24-hour HH:mm format."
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

function slotLabel(slot) {
    const start = new Date(Number(slot.timestamp))
    return start.toDateString() === new Date().toDateString() ? slot.time : Qt.formatDateTime(start, "ddd, MMM d · HH:mm")
}

function summary(card, defaultSeconds) {
    return card.startTime + " – " + card.endTime + "  ·  " + (card.durationSeconds || defaultSeconds) + " sec"
        + (card.enabled ? "" : "  ·  Paused")
}
