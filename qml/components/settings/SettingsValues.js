.pragma library

const greatestPosition = 10000
const paneMargin = 26

function anchorSlug(text) {
    return String(text ?? "").toLowerCase().replace(/[^a-z0-9]+/g, "_").replace(/^_|_$/g, "")
}

function anchorName(label) {
    return "settings_anchor_" + anchorSlug(label)
}

/// An option is a record with an `id` and a `title`, or a word that is both. The first stands in for one that is not listed.
function optionIndex(options, id) {
    return Math.max(0, options.findIndex(option => (option.id ?? option) === id))
}

function percent(fraction) {
    return Math.round(fraction * 100) + "%"
}

function boundedPosition(pixels) {
    return Math.max(0, Math.min(greatestPosition, Math.round(pixels)))
}

function typedPosition(text, fallback) {
    const number = String(text).trim() === "" ? NaN : Number(text)
    return Number.isFinite(number) ? boundedPosition(number) : Math.round(fallback)
}

/// Where Shift with a key of the number pad points, else null. Shift with a digit of the top row is typing: on a French
/// keyboard that is how digits are written.
function keypadDirection(key, modifiers) {
    if (modifiers !== (Qt.ShiftModifier | Qt.KeypadModifier))
        return null
    switch (key) {
    case Qt.Key_4: case Qt.Key_Left: return { x: -1, y: 0 }
    case Qt.Key_6: case Qt.Key_Right: return { x: 1, y: 0 }
    case Qt.Key_8: case Qt.Key_Up: return { x: 0, y: -1 }
    case Qt.Key_2: case Qt.Key_Down: return { x: 0, y: 1 }
    }
    return null
}
