.pragma library
.import "EqualizerCurves.js" as Curves

// The operator's own equalizer curves: a short list of rows with a name and gains. Every change gives a new list.

const most = 8
const longestName = 24
const defaultName = "Default profile"

function cleanName(value) {
    return String(value || "").trim().slice(0, longestName)
}
function named(presets, name) {
    return presets.find(preset => preset.name === name) || null
}
// The default curve stays, whatever the operator adds.
function withinLimit(presets) {
    const kept = presets.slice()
    while (kept.length > most)
        kept.splice(Math.max(0, kept.findIndex(preset => preset.name !== defaultName)), 1)
    return kept
}

// What is stored, without rows that cannot be used. A text that is no list gives the default curve alone.
function parsed(text, bandCount) {
    let stored = []
    try {
        stored = JSON.parse(text || "[]")
    } catch (error) {
        console.warn("The equalizer presets cannot be read:", error.message)
    }
    const presets = []
    for (const row of Array.isArray(stored) ? stored : []) {
        const name = cleanName(row?.name)
        const gains = Array.isArray(row?.gains) ? row.gains : []
        if (name && gains.length >= bandCount && presets.length < most)
            presets.push({ name: name, gains: Curves.complete(gains, bandCount).map(Curves.snapped) })
    }
    if (!named(presets, defaultName))
        presets.unshift({ name: defaultName, gains: Curves.factoryPresets[0].gains.slice() })
    return withinLimit(presets)
}

function saved(presets, name, gains) {
    const changed = presets.slice()
    const known = changed.findIndex(preset => preset.name === name)
    changed.splice(known < 0 ? changed.length : known, 1, { name: name, gains: gains })
    return withinLimit(changed)
}
// A preset that had the new name already gives way.
function renamed(presets, oldName, newName) {
    const names = presets.map(preset => preset.name)
    const source = names.lastIndexOf(oldName), duplicate = names.lastIndexOf(newName)
    if (source < 0)
        return presets
    const changed = presets.slice()
    changed[source] = { name: newName, gains: presets[source].gains }
    return duplicate < 0 ? changed : changed.filter((_, row) => row !== duplicate)
}
function without(presets, name) {
    return presets.filter(preset => preset.name !== name)
}
