.pragma library

/// The search text may stand in the name or in the tags, the tag text only in the tags.
function filtered(rows, searchText, tagText, regularsOnly) {
    const search = searchText.trim().toLowerCase(), tag = tagText.trim().toLowerCase()
    return rows.filter(row => {
        if (regularsOnly && !row.venueRegular)
            return false
        const name = (row.name ?? "").toLowerCase(), tags = (row.tagText ?? "").toLowerCase()
        return (name.includes(search) || tags.includes(search)) && tags.includes(tag)
    })
}
