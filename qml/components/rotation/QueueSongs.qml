import QtQuick
import "../controls/AccessibleListKeys.js" as AccessibleListKeys

/// The selected singer's songs, and which of them are chosen. A song is known by its row key: every edit finds its place in
/// the queue when it runs.
QtObject {
    id: songs

    property string singerKey: "" ///< the selected singer
    readonly property var rows: operatorState.selectedSingerQueueRows.slice()
    readonly property KeyedRows keyed: KeyedRows {}
    readonly property int count: keyed.model.count
    property var chosen: ({})  ///< row key -> true
    property string anchor: "" ///< where a selection with Shift begins

    property string shownSinger: ""

    /// The anchor is another song, or stands elsewhere now.
    signal anchored(int row)

    function keyAt(row: int): string { return keyed.keys[row] ?? "" }
    function isWaiting(key: string): bool { return keyed.byKey[key]?.playing === false }

    function show() {
        const owner = rows.length > 0 ? rows[0].singerKey : ""
        const sameSinger = owner === shownSinger || shownSinger === "" && owner === singerKey // their first song
        shownSinger = owner
        keyed.show(rows, sameSinger)
        const kept = {}
        for (const key in chosen) {
            if (sameSinger && keyed.byKey[key])
                kept[key] = true
        }
        chosen = kept
        if (!keyed.byKey[anchor])
            anchor = ""
        anchored(keyed.indexOf(anchor))
    }

    // --- Choosing ---

    function choose(key: string) {
        chosen = { [key]: true }
        anchor = key
        anchored(keyed.indexOf(key))
    }
    function extendTo(row: int) {
        const range = {}
        AccessibleListKeys.range(Math.max(0, keyed.indexOf(anchor)), row).forEach(at => range[keyAt(at)] = true)
        chosen = range
    }
    function toggle(key: string) {
        const others = Object.assign({}, chosen)
        if (others[key])
            delete others[key]
        else
            others[key] = true
        chosen = others
        anchor = key
        anchored(keyed.indexOf(key))
    }
    /// The row that is chosen then, or -1.
    function chooseRelative(step: int): int {
        if (count === 0)
            return -1
        const at = keyed.indexOf(anchor)
        const target = at < 0 ? (step > 0 ? 0 : count - 1) : (at + step + count) % count
        choose(keyAt(target))
        return target
    }

    // --- Edits. The loaded song answers for its entry in the queue. ---

    function queueIndexOf(key: string): int {
        return operatorState.queueRows.find(entry => String(entry.id) === key)?.queueIndex ?? -1
    }
    function chosenIds(): var {
        return rows.filter(row => chosen[String(row.id)]).map(row => row.playing && row.actionQueueId > 0 ? row.actionQueueId : row.id)
    }
    function moveChosen(step: int) {
        if (chosenIds().length > 0)
            operatorState.moveQueueEntries(chosenIds(), step)
    }
    function removeChosen() {
        if (chosenIds().length > 0)
            operatorState.removeQueueEntries(chosenIds())
    }
    function load(key: string) {
        if (queueIndexOf(key) >= 0)
            operatorState.activateQueueEntry(queueIndexOf(key))
    }
    function play(key: string) {
        if (queueIndexOf(key) >= 0)
            operatorState.playQueueEntryNow(queueIndexOf(key))
    }

    // --- Drops. They go before a row, or behind the last one. ---

    function dropSong(songId: int, target: int) {
        if (target < rows.length)
            operatorState.queueSongBefore(songId, rows[target].queueIndex)
        else
            operatorState.queueSongById(songId, operatorState.selectedSingerIndex)
    }
    /// With a chosen song go all the others that are chosen.
    function dropRow(key: string, target: int) {
        const ids = chosen[key] ? chosenIds() : [Number(key)]
        const moved = id => ids.indexOf(id) >= 0
        const order = rows.filter(row => !row.playing).map(row => row.id)
        const next = rows.slice(target).find(row => !moved(row.id))
        const staying = order.filter(id => !moved(id))
        const at = next ? staying.indexOf(next.id) : staying.length
        const wanted = staying.slice(0, at).concat(order.filter(moved), staying.slice(at))
        if (wanted.join() !== order.join())
            operatorState.moveQueueEntriesBefore(ids, next ? next.queueIndex : operatorState.queueRows.length)
    }

    onRowsChanged: show()
    Component.onCompleted: show()
}
