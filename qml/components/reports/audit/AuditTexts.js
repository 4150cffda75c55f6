.pragma library
.import "../../controls/FoldedText.js" as FoldedText

// The words and the arithmetic of the Session History window.

const unknown = "—"
const months = ["January", "February", "March", "April", "May", "June", "July", "August", "September", "October", "November", "December"]

function sessionsStatusText(rows) {
    if (rows.length === 0)
        return "No sessions"
    const dates = rows.map(row => row.sessionDate).filter(date => date).sort()
    const label = rows.length + (rows.length === 1 ? " session" : " sessions")
    return dates.length > 0 ? label + " · " + dates[0] + " - " + dates[dates.length - 1] : label
}

function profileFilterLabel(filter, profiles) {
    if (!filter || filter === "all")
        return "All Profiles"
    return profiles.find(profile => profile.id === filter)?.name || "Profile"
}

function selectedSessionHeading(row) {
    const profile = String(row.profileName ?? "").trim() || "Default"
    return profile + " - " + (row.name || (row.live ? "Current session" : "Selected session"))
}

function summaryEndValue(row) {
    if (row.live)
        return "In progress"
    return row.recordedCount > 0 && row.sessionEnd || "End not recorded"
}

function ordinalDay(day) {
    return day + (day >= 11 && day <= 13 ? "th" : ["th", "st", "nd", "rd"][day % 10] ?? "th")
}

/// "2024-05-03 9:41 PM" as "May 3rd, 2024" and "9:41 PM". Any other text stands alone.
function sessionDateParts(value) {
    const stamp = /^(\d{4})-(\d{2})-(\d{2})\s+(.+)$/.exec(value ?? "")
    if (!stamp)
        return { date: value || unknown, time: "" }
    const month = months[Math.max(0, Math.min(11, stamp[2] - 1))]
    return { date: month + " " + ordinalDay(Number(stamp[3])) + ", " + stamp[1], time: stamp[4] }
}

function sessionScrollKey(row) {
    return row.sourceIndex !== undefined ? "source:" + row.sourceIndex : row.name ?? ""
}

// --- Search ---

function searchTokens(text) {
    return FoldedText.folded(text).split(/\s+/).filter(word => word)
}

function escapeHtml(text) {
    return text.replace(/&/g, "&amp;").replace(/</g, "&lt;").replace(/>/g, "&gt;").replace(/"/g, "&quot;").replace(/'/g, "&#39;")
}

/// Where any of the folded words stands in the text, as [from, to) pairs that neither touch nor overlap.
function markedRanges(text, words) {
    const merged = []
    for (const range of FoldedText.places(text, words).sort((a, b) => a[0] - b[0])) {
        const last = merged[merged.length - 1]
        if (last && range[0] <= last[1])
            last[1] = Math.max(last[1], range[1])
        else
            merged.push(range)
    }
    return merged
}

/// Markup for a text with its ranges marked. The text may have been cut short since they were found.
function highlightedText(text, ranges, background, foreground) {
    const mark = `<span style="background-color:${background};color:${foreground};font-weight:700">`
    let markup = "", at = 0
    for (const [from, to] of ranges.filter(range => range[0] < text.length)) {
        markup += escapeHtml(text.slice(at, from)) + mark + escapeHtml(text.slice(from, to)) + "</span>"
        at = to
    }
    return '<span style="white-space:pre">' + markup + escapeHtml(text.slice(at)) + "</span>"
}

/// The match after or before the cursor, round the ends; -1 is no cursor.
function steppedCursor(cursor, delta, count) {
    if (cursor < 0)
        return delta < 0 ? count - 1 : 0
    return (Math.min(cursor, count - 1) + delta + count) % count
}

// --- The rail beside the log ---

function markerY(row, rowCount, travel) {
    return Math.max(0, Math.min(travel, Math.round(travel * row / Math.max(1, rowCount - 1))))
}

/// Thousands of matches share a few hundred pixels; a marker that its neighbour all but covers is left out.
function markerPlaces(matches, rowCount, travel) {
    const places = []
    for (const row of matches) {
        const y = markerY(row, rowCount, travel)
        if (places.length === 0 || y - places[places.length - 1] >= 5)
            places.push(y)
    }
    return places
}

/// The match whose marker lies nearest to a place, within reach; else -1.
function matchAt(y, reach, matches, rowCount, travel) {
    let nearest = -1
    for (const row of matches) {
        const distance = Math.abs(markerY(row, rowCount, travel) - y)
        if (distance < reach) {
            nearest = row
            reach = distance
        }
    }
    return nearest
}

// --- Export ---

function exportPreview(name, format) {
    return format === "auto" ? name + " (JSON or GCF)" : name + "." + (format === "text" ? "txt" : format)
}
