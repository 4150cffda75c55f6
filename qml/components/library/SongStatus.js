.pragma library

// How a row of the library reads the check of its files, and its format.

function preflightHasResult(status) {
    return !["", "Not checked"].includes(status.trim())
}

function preflightGood(status) {
    return status === "Ready" || status === "Audio OK"
}

function preflightBad(status) {
    return status.includes("Missing") || status.includes("Unreadable")
}

function formatBadgeColor(format, otherwise) {
    const name = format.toLowerCase()
    return ["mp4", "m4v", "mov"].includes(name) ? "#6f4fd6" : name === "mp3" ? "#255ea8" : otherwise
}
