.pragma library

const trackDragKey = "kest-filler-track"
const modeCycle = ["off", "continuous", "between", "after"]

// A deck's share of the crossfader, which runs from -1 (deck A alone) to 1 (deck B alone).
function deckFader(deckA, crossfader, curve) {
    const towardsB = Math.max(0, Math.min(1, (crossfader + 1) / 2))
    const share = deckA ? 1 - towardsB : towardsB
    return curve === "linear" ? share : Math.sin(share * Math.PI / 2)
}

// "manual" and "after" play alike: the way round knows one of them, the lists of modes the other.
function shownMode(mode) { return mode === "after" ? "manual" : mode }
function roundMode(mode) { return mode === "manual" ? "after" : mode }
// Off stops the decks, so the way round leaves it out while one plays.
function nextMode(mode, playing) {
    const modes = playing ? modeCycle.slice(1) : modeCycle
    return modes[(modes.indexOf(roundMode(mode)) + 1) % modes.length]
}
function isRunning(status) { return status === "playing" || status === "fadingIn" || status === "fadingOut" }
function modeLabel(mode) { return roundMode(mode).charAt(0).toUpperCase() + roundMode(mode).slice(1) }
function modeIcon(mode) { return ({ off: "[]", continuous: "∞", between: "⇥" })[mode] ?? "↪" }

function deckViewMode(showEqualizer, deckAVisible, deckBVisible) {
    return !showEqualizer || deckAVisible === deckBVisible ? "dual" : deckAVisible ? "aEq" : "bEq"
}
// One deck makes room for the other's equalizer: with both or none chosen, none would show.
function showDeckEqualizer(state, shown) {
    state.showFillerDeckEqualizer = shown
    if (shown && state.fillerDeckAEqualizerVisible === state.fillerDeckBEqualizerVisible) {
        state.fillerDeckAEqualizerVisible = true
        state.fillerDeckBEqualizerVisible = false
    }
}
function deckViewModeLabel(view) { return view === "aEq" ? "A+EQ" : view === "bEq" ? "EQ+B" : "A+B" }

// How far a long title has moved to the left: it rests, moves a pixel each 45 ms, rests again and jumps back.
function titleOffset(milliseconds, distance) {
    const moving = Math.max(5000, 45 * distance)
    const moved = (milliseconds % (1200 + moving + 500) - 1200) / moving
    return Math.round(distance * Math.max(0, Math.min(1, moved)))
}
