.pragma library

// Replaces the context's path by a rounded rectangle; every themed canvas shares this outline.
function roundedRectPath(ctx, x, y, width, height, radius) {
    ctx.beginPath()
    addRoundedRect(ctx, x, y, width, height, radius)
}

function addRoundedRect(ctx, x, y, width, height, radius) {
    const r = Math.max(0, Math.min(radius, width / 2, height / 2))
    const right = x + width
    const bottom = y + height
    ctx.moveTo(x + r, y)
    ctx.lineTo(right - r, y)
    ctx.quadraticCurveTo(right, y, right, y + r)
    ctx.lineTo(right, bottom - r)
    ctx.quadraticCurveTo(right, bottom, right - r, bottom)
    ctx.lineTo(x + r, bottom)
    ctx.quadraticCurveTo(x, bottom, x, bottom - r)
    ctx.lineTo(x, y + r)
    ctx.quadraticCurveTo(x, y, x + r, y)
    ctx.closePath()
}
