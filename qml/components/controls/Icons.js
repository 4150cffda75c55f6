.pragma library

/// The characters of `commandIcon` that have one meaning, as shapes on a square of 24. Any other is shown as it is.
const shapes = {
    previous: { fill: "M5 5 H8 V19 H5 Z M20 5 V19 L9 12 Z" },
    next: { fill: "M4 5 V19 L15 12 Z M16 5 H19 V19 H16 Z" },
    right: { fill: "M7 4 L20 12 L7 20 Z" },
    down: { fill: "M4 7 H20 L12 20 Z" },
    pause: { fill: "M6 4 H10 V20 H6 Z M14 4 H18 V20 H14 Z" },
    square: { fill: "M5 5 H19 V19 H5 Z" },
    eject: { fill: "M12 4 L20 14 H4 Z M4 17 H20 V20 H4 Z" },
    dots: { fill: "M3 10 H7 V14 H3 Z M10 10 H14 V14 H10 Z M17 10 H21 V14 H17 Z" },
    cross: { lines: "M6 6 L18 18 M18 6 L6 18" },
    corners: { lines: "M4 11 V4 H11 M13 20 H20 V13" }
}
const icons = {
    "|<": shapes.previous, "|◀": shapes.previous,
    ">|": shapes.next, "▶|": shapes.next, "▶❙": shapes.next,
    ">": shapes.right, "▶": shapes.right, "▸": shapes.right,
    "v": shapes.down, "▾": shapes.down,
    "||": shapes.pause, "Ⅱ": shapes.pause, "❚❚": shapes.pause,
    "[]": shapes.square, "■": shapes.square,
    "^": shapes.eject, "...": shapes.dots,
    "x": shapes.cross, "×": shapes.cross, "⌜⌟": shapes.corners
}
