.pragma library

// A list that is read from the operator state follows its property ever after, so only a copy can tell a change.

function copyOf(rows) {
    return JSON.parse(JSON.stringify(rows))
}

function differ(rows, copy) {
    return JSON.stringify(rows) !== JSON.stringify(copy)
}
