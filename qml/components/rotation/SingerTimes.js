.pragma library

/// A minute since 1970 as the table shows it; a negative one is none.
function minuteText(minute) {
    return minute >= 0 ? Qt.formatTime(new Date(60000 * minute), "HH:mm") : "—"
}

/// The minute in which a wait ends, -1 for a singer who does not wait.
function minuteAfter(now, waitMilliseconds) {
    return waitMilliseconds >= 0 ? Math.floor((now + waitMilliseconds) / 60000) : -1
}

/// "21:05" as the timing card says it.
function hoverClockText(value) {
    const text = String(value || "").trim()
    if (text === "" || text === "—" || text === "-")
        return "—"
    const parts = text.split(":")
    const hours = Number(parts[0]), minutes = Number(parts[1])
    if (parts.length < 2 || !Number.isFinite(hours) || !Number.isFinite(minutes))
        return text
    const time = new Date()
    time.setHours(hours, minutes, 0, 0)
    return Qt.formatTime(time, "h:mm AP")
}
