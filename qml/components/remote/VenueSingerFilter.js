.pragma library
.import "../controls/FoldedText.js" as FoldedText

/// The search text may stand in the name or in the tags, the tag text only in the tags.
function filtered(rows, searchText, tagText, regularsOnly) {
    const search = FoldedText.folded(searchText).trim(), tag = FoldedText.folded(tagText).trim()
    return rows.filter(row => {
        if (regularsOnly && !row.venueRegular)
            return false
        const name = FoldedText.folded(row.name ?? ""), tags = FoldedText.folded(row.tagText ?? "")
        return (name.includes(search) || tags.includes(search)) && tags.includes(tag)
    })
}
