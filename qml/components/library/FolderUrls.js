.pragma library

// The folder browser's place is a file URL in which every name is encoded once.

const mediaSuffixes = ["mp3", "mp4", "m4v", "mov", "mkv", "webm", "avi", "zip"]

function encodedPath(path) {
    return encodeURI(path).replace(/[#?]/g, encodeURIComponent)
}

function pathToFolderUrl(path) {
    const text = String(path ?? "").trim()
    if (text === "" || text.startsWith("file:"))
        return text || "file:///"
    const encoded = encodedPath(text.replace(/\\/g, "/"))
    return (/^[A-Za-z]:\//.test(encoded) ? "file:///" : encoded.startsWith("/") ? "file://" : "") + encoded
}

function mediaBrowserDisplayPath(url) {
    return decodeURIComponent(url).replace(/^file:\/\//, "") || "/"
}

function childUrl(url, name) {
    return url.replace(/\/$/, "") + "/" + encodedPath(name)
}

/// Empty at the top.
function parentUrl(url) {
    const parent = /^(file:\/\/.*)\/[^\/]+\/?$/.exec(url)?.[1] ?? ""
    return parent === "file://" ? "file:///" : parent
}

function folderEntryIsMedia(fileName) {
    return mediaSuffixes.includes(fileName.toLowerCase().split(".").pop())
}
