import QtQuick
import "SingerTimes.js" as SingerTimes

/// The rotation as the singers panel and its parts read it. Rows stand in display order, the live singer first. A singer
/// is known by the row key; the operator state is always told their place in the rotation itself, the core index.
QtObject {
    id: rows

    property bool ticking: true

    /// While a song plays the rows are announced every second. They are read again only when more than their waits changed.
    property var singerProjection: []
    property var displayIndexByKey: ({})
    property var displayIndexByCore: ({})
    property var nextMinutes: [] ///< the minute of each row's next turn, or -1; replaced when one of them changes
    readonly property int count: singerProjection.length
    readonly property int selectedRow: singerDisplayIndex(operatorState.selectedSingerIndex)
    readonly property KeyedRows keyed: KeyedRows {
        keyOf: rows.singerRowKey
        // The wait follows the clock and the place follows the others: rows ask for both where they show them.
        sameRow: (known, row) => Object.keys(row).every(value => value === "nextWaitMilliseconds" || value === "coreIndex"
                                                                 || known[value] === row[value])
    }

    property int shownRevision: -1
    property real waitForNextWhenRead: 0
    property string liveKey: "" ///< on stage

    /// Singers came, went or moved. What moves because a turn ends or begins does not count.
    signal rearranged()

    function singerRowKey(row: var): string { return row ? "id:" + row.id : "" }
    function keyAt(rowIndex: int): string { return singerRowKey(singerProjection[rowIndex]) }
    function singerCoreIndex(rowIndex: int): int { return singerProjection[rowIndex]?.coreIndex ?? -1 }
    function singerDisplayIndex(coreIndex: int): int { return displayIndexByCore[coreIndex] ?? -1 }
    /// Wherever the rotation has moved the singer; -1 once they are gone.
    function coreIndexOf(key: string): int { return singerCoreIndex(displayIndexByKey[key] ?? -1) }

    function read() {
        const sameList = shownRevision >= 0, countBefore = count, liveBefore = liveKey
        shownRevision = operatorState.singerDetailsRevision
        waitForNextWhenRead = operatorState.waitForNextMilliseconds
        singerProjection = operatorState.singerRows.slice() // the list itself would be read anew with every access
        const byCore = {}, byKey = {}
        singerProjection.forEach((row, display) => byCore[row.coreIndex] = byKey[singerRowKey(row)] = display)
        displayIndexByCore = byCore
        displayIndexByKey = byKey
        liveKey = singerProjection[0]?.activeCurrent ? keyAt(0) : ""
        const turned = liveKey !== liveBefore && count === countBefore
        if (keyed.show(singerProjection, sameList) && !turned)
            rearranged()
    }
    function follow() {
        if (shownRevision !== operatorState.singerDetailsRevision)
            read()
        // The song has taken the same off every wait since the rows were read.
        const now = Date.now() + operatorState.waitForNextMilliseconds - waitForNextWhenRead
        const minutes = singerProjection.map(row => SingerTimes.minuteAfter(now, Number(row.nextWaitMilliseconds))), shown = nextMinutes
        if (minutes.some((minute, at) => minute !== shown[at]))
            nextMinutes = minutes
    }

    Component.onCompleted: follow()

    readonly property Connections stateConnections: Connections {
        target: operatorState
        function onSingerRowsChanged() { rows.follow() }
    }
    readonly property Timer clock: Timer {
        interval: 1000
        repeat: true
        running: rows.ticking
        onTriggered: rows.follow()
    }
}
