.pragma library

// How a search reads a text: without case and accents, and with the letters and quotation marks of a plain keyboard.
// Songs are searched by the same rules.

const standIns = {
    "ø": "o", "ł": "l", "đ": "d", "ð": "d", "ı": "i", "æ": "ae", "œ": "oe", "þ": "th", "ß": "ss", "ς": "σ",
    "‘": "'", "’": "'", "´": "'", "“": "\"", "”": "\"", "„": "\"", "‐": "-", "–": "-", "—": "-"
}

function isAscii(text) {
    return /^[\x00-\x7f]*$/.test(text)
}

function folded(text) {
    if (isAscii(text))
        return text.toLowerCase()
    return text.replace(/´/g, "'").normalize("NFKD").toLowerCase().replace(/[\u0300-\u036f]/g, "")
        .replace(/[^\x00-\x7f]/g, letter => standIns[letter] ?? letter)
        .replace(/[ァ-ヶ]/g, letter => String.fromCharCode(letter.charCodeAt(0) - 0x60))
}

/// Where the words stand in the text, as [from, to) pairs in any order. The words are folded.
function places(text, words) {
    const found = []
    const search = (whole, add) => {
        for (const word of words)
            for (let at = whole.indexOf(word); at >= 0; at = whole.indexOf(word, at + word.length))
                add(at, at + word.length)
    }
    if (isAscii(text)) {
        search(folded(text), (from, to) => found.push([from, to]))
        return found
    }
    let whole = ""
    const origins = [] // for each letter of the folded text, its place in the text
    for (let at = 0; at < text.length; ++at) {
        const letter = folded(text[at])
        whole += letter
        for (let i = 0; i < letter.length; ++i)
            origins.push(at)
    }
    const behind = at => { // an accent may stand by itself
        do
            ++at
        while (at < text.length && folded(text[at]) === "")
        return at
    }
    search(whole, (from, to) => found.push([origins[from], behind(origins[to - 1])]))
    return found
}
