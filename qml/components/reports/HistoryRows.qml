import QtQuick

/// The songs sung tonight, newest first. A night has thousands, and the state announces them with every change of
/// anything: they are read only when they were rebuilt, and then only the new ones.
QtObject {
    property bool active: true ///< While it is not, the rows stay as they are.
    property var rows: []

    property int readRevision: -1
    readonly property int revision: active ? operatorState.historyRowsRevision : -1

    onRevisionChanged: {
        if (revision < 0 || revision === readRevision)
            return
        const kept = revision === readRevision + 1 ? operatorState.historyRowsKept : 0
        const published = operatorState.historyRows
        readRevision = revision
        rows = published.slice(0, published.length - kept).concat(rows.slice(0, kept))
    }
}
