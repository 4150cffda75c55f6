.pragma library

/// Each on a square of 24: what is filled, and the lines. A button names one as its `commandIcon`.
const icons = {
    play: { fill: "M7 4 L20 12 L7 20 Z" },
    pause: { fill: "M6 4 H10 V20 H6 Z M14 4 H18 V20 H14 Z" },
    stop: { fill: "M5 5 H19 V19 H5 Z" },
    previous: { fill: "M5 5 H8 V19 H5 Z M20 5 V19 L9 12 Z" },
    next: { fill: "M4 5 V19 L15 12 Z M16 5 H19 V19 H16 Z" },
    eject: { fill: "M12 4 L20 14 H4 Z M4 17 H20 V20 H4 Z" },
    more: { fill: "M3 10 H7 V14 H3 Z M10 10 H14 V14 H10 Z M17 10 H21 V14 H17 Z" },
    add: { lines: "M12 4 V20 M4 12 H20" },
    close: { lines: "M6 6 L18 18 M18 6 L6 18" },
    audience: { lines: "M3 4 H21 V16 H3 Z M12 16 V20 M7 20 H17" },
    openWindow: { lines: "M13 4 H20 V11 M20 4 L11 13 M17 14 V20 H4 V7 H10" },
    decks: { lines: "M3 5 H10 V19 H3 Z M14 5 H21 V19 H14 Z" },
    inOrder: { lines: "M3 6 H13 M3 12 H13 M3 18 H13 M18 5 V19 M15 16 L18 19 L21 16" },
    shuffle: { lines: "M3 7 H7 L16 17 H21 M3 17 H7 L10 14 M13 10 L16 7 H21 M18 4 L21 7 L18 10 M18 14 L21 17 L18 20" },
    transition: { lines: "M4 8 H20 M17 5 L20 8 L17 11 M20 16 H4 M7 13 L4 16 L7 19" },
    keep: { lines: "M5 4 V10 H11 M5 10 C8 4 16 4 19 10 C21 16 15 21 9 19" },
    remove: { lines: "M4 7 H20 M9 7 V4 H15 V7 M6 7 L7 20 H17 L18 7 M10 11 V16 M14 11 V16" },
    off: { lines: "M12 3 V11 M7 6 C2 10 4 20 12 20 C20 20 22 10 17 6" },
    continuous: { lines: "M12 12 C9 6 3 7 3 12 C3 17 9 18 12 12 C15 6 21 7 21 12 C21 17 15 18 12 12" },
    between: { lines: "M4 5 V19 M20 5 V19 M7 12 H17 M10 9 L7 12 L10 15 M14 9 L17 12 L14 15" },
    manual: { lines: "M4 5 V19 M8 12 H20 M16 8 L20 12 L16 16" },
    fadeOut: { lines: "M3 6 C11 6 13 18 21 18 M3 20 H21" },
    addFolder: { lines: "M3 5 H9 L11 8 H21 V19 H3 Z M12 11 V16 M9 14 H15" },
    rename: { lines: "M4 20 L5 15 L16 4 L20 8 L9 19 Z" },
    rebuild: { lines: "M20 4 V9 H15 M20 9 C17 3 8 3 5 9 M4 20 V15 H9 M4 15 C7 21 16 21 19 15" },
    document: { lines: "M6 3 H14 L19 8 V21 H6 Z M9 12 H16 M9 16 H16" },
    table: { lines: "M3 5 H21 V19 H3 Z M3 10 H21 M3 14 H21 M10 5 V19" },
    page: { lines: "M6 3 H14 L19 8 V21 H6 Z M14 3 V8 H19" }
}
