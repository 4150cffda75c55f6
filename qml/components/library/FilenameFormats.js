.pragma library

// Artist, title and track number as a file's name tells them. `cleanup` is { ignoreDots, ignoreDoubleSpaces }.

const filenameFormats = [
    { label: "Artist - Title", id: "artistTitle" },
    { label: "Title - Artist", id: "titleArtist" },
    { label: "# Artist - Title", id: "numberArtistTitle" },
    { label: "# - Artist - Title", id: "numberDashArtistTitle" },
    { label: "# Artist Title", id: "numberArtistTitleSpaces" },
    { label: "Track - Artist - Title", id: "trackArtistTitle" },
    { label: "Track - Title - Artist", id: "trackTitleArtist" },
    { label: "Artist - Title - Version", id: "artistTitleVersion" },
    { label: "Artist_Title", id: "artistTitleUnderscore" }
]

// How each differs from "Artist - Title".
const rules = {
    titleArtist: { titleFirst: true },
    numberArtistTitle: { needsNumber: true },
    numberDashArtistTitle: { needsNumber: true },
    numberArtistTitleSpaces: { needsNumber: true, separator: " " },
    trackArtistTitle: { trackPart: true },
    trackTitleArtist: { trackPart: true, titleFirst: true },
    artistTitleVersion: { leastParts: 3 },
    artistTitleUnderscore: { separator: "_" }
}

function cleanedFilenameText(text, cleanup) {
    const undotted = cleanup.ignoreDots ? text.replace(/\./g, " ") : text
    return (cleanup.ignoreDoubleSpaces ? undotted.replace(/\s{2,}/g, " ") : undotted).trim()
}

function filenameStem(fileName) {
    const name = fileName.split(/[\/\\]/).pop()
    const dot = name.lastIndexOf(".")
    return (dot > 0 ? name.slice(0, dot) : name).trim()
}

function parsedFilenameStem(fileName, cleanup) {
    const stem = cleanedFilenameText(filenameStem(fileName), cleanup)
    const number = /^([0-9]+)\s*(?:[-_.)]\s*|\s+)/.exec(stem)
    return number ? { stem: stem.slice(number[0].length).trim(), track: number[1] } : { stem, track: "" }
}

function filenameParts(stem, separator) {
    return stem.split(separator).map(part => part.trim()).filter(part => part !== "")
}

/// What the name does not tell is empty.
function fieldsFromFilename(fileName, formatId, cleanup) {
    const rule = rules[formatId] ?? {}
    const separator = rule.separator ?? " - "
    const parsed = parsedFilenameStem(fileName, cleanup)
    const parts = filenameParts(parsed.stem, separator)
    if (parts.length < (rule.leastParts ?? 2) || rule.needsNumber && !parsed.track)
        return { artist: "", title: "", track: parsed.track }
    const track = rule.trackPart && !parsed.track && parts.length >= 3 ? parts.shift() : parsed.track
    const first = parts.shift(), rest = parts.join(separator)
    return rule.titleFirst ? { artist: rest, title: first, track } : { artist: first, title: rest, track }
}

function filenameCleanupStatus(cleanup) {
    const ignored = [cleanup.ignoreDoubleSpaces ? "double spaces" : "", cleanup.ignoreDots ? "dots" : ""].filter(name => name)
    return ignored.length > 0 ? "Ignoring " + ignored.join(", ") + "; detecting leading track numbers"
                              : "Detecting leading track numbers"
}
