.pragma library

var messageSnapThreshold = 16 // pixels
var messageGuideFractions = [0.25, 0.5, 0.75]

/// Where the near edge of a dragged card lands along one axis: at an edge of the area, centred on a guide, or where it is.
function snappedTopLeft(value, size, extent) {
    const limit = Math.max(0, extent - size)
    if (value <= messageSnapThreshold)
        return 0
    if (Math.abs(value - limit) <= messageSnapThreshold)
        return limit
    const centre = value + size / 2
    const distance = fraction => Math.abs(centre - extent * fraction)
    const nearest = messageGuideFractions.reduce((best, fraction) => distance(fraction) < distance(best) ? fraction : best)
    const snapped = distance(nearest) <= messageSnapThreshold ? extent * nearest - size / 2 : value
    return Math.max(0, Math.min(snapped, limit))
}
