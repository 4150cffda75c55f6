.pragma library
.import "../theme/KestFormatters.js" as KestFormatters

/// A minute since 1970 as the table shows it; a negative one is none.
function minuteText(minute) {
    return minute >= 0 ? KestFormatters.clockTime(new Date(60000 * minute)) : "—"
}

/// The minute in which a wait ends, -1 for a singer who does not wait.
function minuteAfter(now, waitMilliseconds) {
    return waitMilliseconds >= 0 ? Math.floor((now + waitMilliseconds) / 60000) : -1
}

/// "21:05" as this system writes the time.
function clockText(value) {
    const text = String(value || "").trim(), parts = text.split(":")
    const hours = Number(parts[0]), minutes = Number(parts[1])
    if (text === "" || text === "-")
        return "—"
    return parts.length < 2 || !Number.isFinite(hours) || !Number.isFinite(minutes) ? text
         : KestFormatters.clockTime(new Date(2000, 0, 1, hours, minutes))
}

/// The length "03:45" in a form that is not taken for a time of day.
function lengthText(value) {
    const parts = String(value || "").split(":").map(Number)
    if (parts.length !== 2 || !parts.every(Number.isFinite))
        return "—"
    return (parts[0] > 0 ? parts[0] + "′" + (parts[1] < 10 ? "0" : "") : "") + parts[1] + "″"
}
