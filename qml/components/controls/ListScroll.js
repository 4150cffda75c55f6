.pragma library

/// Where a list stands, counted from its top.
function place(list) { return list.contentY - list.originY }

/// Brings a list to that place, or as far as it goes.
function scrollTo(list, place) {
    list.contentY = list.originY + Math.max(0, Math.min(place, list.contentHeight - list.height))
}
