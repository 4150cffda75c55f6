import QtQuick

/// Rows of the event as a list model that changes in place. A delegate stays with its row while the row's values change or
/// the row moves, so a drag, a double click or an open menu survives every refresh.
QtObject {
    id: keyed

    property var keyOf: row => String(row.id)
    /// Whether a row reads as before. It then stays the same object, and nothing that shows it has to look again.
    property var sameRow: (known, row) => false
    readonly property ListModel model: ListModel {} ///< one `rowKey` a row
    property var byKey: ({})                        ///< the row behind each key
    property var entering: ({})                     ///< keys that came with the last change and have not been shown

    property var keys: []

    /// True when rows came, went or moved. A list that belongs to something else than before (`sameList` false) has no
    /// newcomers.
    function show(rows, sameList = true) {
        const next = rows.map(keyOf)
        const found = {}, newcomers = {}
        let changed = next.length !== keys.length
        next.forEach((key, at) => {
            const known = byKey[key]
            found[key] = known && sameRow(known, rows[at]) ? known : rows[at]
            changed = changed || found[key] !== known
            if (sameList && !known)
                newcomers[key] = true
        })
        entering = newcomers
        if (changed)
            byKey = found
        if (next.length === keys.length && next.every((key, at) => key === keys[at]))
            return false
        arrange(next)
        return true
    }
    function takeEntering(key) {
        const first = entering[key] === true
        delete entering[key]
        return first
    }
    function indexOf(key) {
        return keys.indexOf(key)
    }

    function arrange(next) {
        for (let at = keys.length - 1; at >= 0; --at) {
            if (!byKey[keys[at]])
                remove(at)
        }
        for (let at = 0; at < next.length; ++at) {
            // The usual change of a rotation, one row moving down, is one move instead of one for every row it passes.
            if (keys[at] !== next[at] && keys[at + 1] === next[at])
                move(at, Math.min(next.indexOf(keys[at]), keys.length - 1))
            if (keys[at] === next[at])
                continue
            const from = keys.indexOf(next[at], at + 1)
            if (from < 0)
                insert(at, next[at])
            else
                move(from, at)
        }
    }
    function insert(at, key) {
        keys.splice(at, 0, key)
        model.insert(at, { rowKey: key })
    }
    function remove(at) {
        keys.splice(at, 1)
        model.remove(at)
    }
    function move(from, to) {
        keys.splice(to, 0, keys.splice(from, 1)[0])
        model.move(from, to, 1)
    }
}
