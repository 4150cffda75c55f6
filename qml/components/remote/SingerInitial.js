.pragma library

/// What stands for a singer on a tile. The first character may be a picture, which takes two places of the text.
function initial(name) {
    return name ? String.fromCodePoint(name.codePointAt(0)).toUpperCase() : "?"
}
