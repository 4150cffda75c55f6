.pragma library

// Keyboard navigation of every list and grid. A list's key handler asks `handleNavigation` first and treats the key
// itself only when that returns false.

const containItem = 4 // ListView.Contain, which a library script cannot name

function countOf(view) {
    if (!view)
        return 0
    if (typeof view.count === "number")
        return view.count
    return view.model && typeof view.model.length === "number" ? view.model.length : 0
}

function columnCount(view) {
    return view && view.cellWidth > 0 ? Math.max(1, Math.floor(view.width / view.cellWidth)) : 1
}

function pageStep(view) {
    if (!view)
        return 1
    if (view.cellHeight > 0) {
        const columns = columnCount(view)
        return Math.max(columns, Math.floor(view.height / view.cellHeight) * columns)
    }
    const rowHeight = view.currentItem && view.currentItem.height > 0 ? view.currentItem.height : 36
    return Math.max(1, Math.floor(view.height / Math.max(1, rowHeight + (view.spacing || 0))) - 1)
}

function range(anchor, current) {
    const indexes = []
    for (let i = Math.min(anchor, current); i <= Math.max(anchor, current); ++i)
        indexes.push(i)
    return indexes
}

function moveTarget(view, key) {
    const last = countOf(view) - 1
    if (last < 0)
        return -1
    const current = Math.max(0, view.currentIndex)
    switch (key) {
    case Qt.Key_Home: return 0
    case Qt.Key_End: return last
    case Qt.Key_PageUp: return Math.max(0, current - pageStep(view))
    case Qt.Key_PageDown: return Math.min(last, current + pageStep(view))
    case Qt.Key_Up: return Math.max(0, current - columnCount(view))
    case Qt.Key_Down: return Math.min(last, current + columnCount(view))
    case Qt.Key_Left: return Math.max(0, current - 1)
    case Qt.Key_Right: return Math.min(last, current + 1)
    }
    return -1
}

function handleNavigation(view, event, callbacks) {
    const target = moveTarget(view, event.key)
    if (target < 0)
        return false
    view.currentIndex = target
    view.positionViewAtIndex(target, containItem)
    const report = callbacks && (event.modifiers & Qt.ShiftModifier ? callbacks.extend : callbacks.select)
    if (report)
        report(target)
    event.accepted = true
    return true
}
