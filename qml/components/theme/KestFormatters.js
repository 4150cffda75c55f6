.pragma library

const videoEndings = [".mp4", ".m4v", ".mov", ".mkv", ".webm", ".avi"]

function mediaPathLooksVideo(path) {
    const name = String(path).toLowerCase()
    return videoEndings.some(ending => name.endsWith(ending))
}

// Minutes and seconds, for example "62:05"; a part of a second is dropped.
function timeLabel(milliseconds) {
    const total = Math.max(0, Math.floor(milliseconds / 1000))
    const seconds = total % 60
    return Math.floor(total / 60) + ":" + (seconds < 10 ? "0" : "") + seconds
}
