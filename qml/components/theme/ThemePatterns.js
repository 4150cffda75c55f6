.pragma library
.import "KestCanvasPaths.js" as KestCanvasPaths

// The chrome textures. Each pattern is a fixed function of the position, so painting again gives the same picture.

const patterns = {
    pinstripe: function (ctx, w, h, s) {
        for (let y = 0; y < h; y += 4 * s) {
            bar(ctx, 0, y, w, 1, true)
            bar(ctx, 0, y + 1, w, 1, false)
        }
    },
    brushedMetal: function (ctx, w, h, s) {
        grooves(ctx, w, h, s, 3, y => bar(ctx, (37 * y) % Math.max(1, w), y, w / 3, 1, true))
    },
    phosphorLines: (ctx, w, h, s) => grooves(ctx, w, h, s, 5),
    cassetteGrooves: (ctx, w, h, s) => grooves(ctx, w, h, s, 9),
    enamel: (ctx, w, h, s) => gloss(ctx, w, h, s, 0.12, 0.38),
    softGloss: (ctx, w, h, s) => gloss(ctx, w, h, s, 0.3, 0.7),
    celGloss: (ctx, w, h, s) => gloss(ctx, w, h, s, 0.46, 0.47),
    neonGrain: (ctx, w, h, s) => grain(ctx, w, h, s, () => s),
    distressed: (ctx, w, h, s) => grain(ctx, w, h, s, n => (2 + 8 * n) * s),
    micaNoise: function (ctx, w, h, s, alpha) {
        const sheen = ctx.createLinearGradient(0, 0, w, h)
        sheen.addColorStop(0, "#FFFFFF")
        sheen.addColorStop(0.36, "#DCE9F8")
        sheen.addColorStop(0.72, "#F2F0EA")
        sheen.addColorStop(1, "#000000")
        ctx.globalAlpha = 0.55 * alpha
        ctx.fillStyle = sheen
        ctx.fillRect(0, 0, w, h)
        const dot = Math.max(1, s)
        for (let y = 0; y < h; y += 6 * s) {
            for (let x = 0; x < w; x += 8 * s) {
                const n = (23 * x + 41 * y + 5) % 31 / 31
                ctx.globalAlpha = alpha * (0.08 + 0.1 * n)
                ctx.fillStyle = n > 0.45 ? "#FFFFFF" : "#9BBBE3"
                ctx.fillRect(x + 5 * n, y + 4 * n, dot, dot)
            }
        }
        ctx.globalAlpha = 0.18 * alpha
        ctx.fillStyle = "#FFFFFF"
        ctx.fillRect(1, 1, Math.max(0, w - 2), Math.min(2 * s, h))
    },
    midnightMist: function (ctx, w, h, s, alpha) {
        const step = 8 * s
        for (let y = -step; y < h + step; y += step) {
            for (let x = -step; x < w + step; x += 2 * step) {
                const n = (13 * x + 29 * y + 97) % 37 / 37
                const wide = (18 + 28 * n) * s
                const tall = Math.max(1, (2 + 4 * n) * s)
                const mist = alpha * (0.16 + 0.22 * n)
                ctx.globalAlpha = mist
                ctx.fillStyle = n > 0.55 ? "#D9F3FF" : "#8B7CFF"
                ctx.fillRect(x + 16 * n, y + 9 * n, wide, tall)
                ctx.globalAlpha = 0.55 * mist
                ctx.fillStyle = "#6FD3FF"
                ctx.fillRect(x + 16 * n + 0.35 * wide, y + 9 * n + tall, 0.55 * wide, 1)
            }
        }
        ctx.globalAlpha = 0.45 * alpha
        for (let y = 3; y < h; y += 11 * s)
            bar(ctx, 0, y + y % 5, w, 1, false)
    },
    graphiteDust: function (ctx, w, h, s, alpha) {
        graphiteStrokes(ctx, w, h, s, alpha)
        graphiteSpecks(ctx, w, h, s, alpha)
        const edge = Math.max(4, 9 * s)
        const wide = Math.min(edge, w)
        const tall = Math.min(edge, h)
        ctx.globalAlpha = 0.34 * alpha
        ctx.fillStyle = "#000000"
        ctx.fillRect(0, 0, w, tall)
        ctx.fillRect(0, Math.max(0, h - edge), w, tall)
        ctx.fillRect(0, 0, wide, h)
        ctx.fillRect(Math.max(0, w - edge), 0, wide, h)
        ctx.globalAlpha = 0.22 * alpha
        ctx.fillStyle = "#F5EEDC"
        ctx.fillRect(0.45 * edge, 0.55 * edge, Math.max(1, w - 1.2 * edge), 1)
        ctx.fillRect(0.55 * edge, 0.45 * edge, 1, Math.max(1, h - 1.2 * edge))
    }
}

function draw(ctx, name, width, height, scale, alpha) {
    const pattern = patterns[name]
    if (!pattern)
        return
    ctx.globalAlpha = alpha
    pattern(ctx, width, height, scale, alpha)
}

function bar(ctx, x, y, width, height, light) {
    ctx.fillStyle = light ? "#FFFFFF" : "#000000"
    ctx.fillRect(x, y, width, height)
}

function grooves(ctx, w, h, s, spacing, streak) {
    for (let y = 0; y < h; y += spacing * s) {
        bar(ctx, 0, y, w, s, false)
        bar(ctx, 0, y + s, w, s, true)
        if (streak)
            streak(y)
    }
}

function gloss(ctx, w, h, s, lightEnd, darkStart) {
    const shine = ctx.createLinearGradient(0, 0, 0.35 * w, h * s)
    shine.addColorStop(0, "#FFFFFF")
    shine.addColorStop(lightEnd, "#FFFFFF")
    shine.addColorStop(darkStart, "#000000")
    shine.addColorStop(1, "#FFFFFF")
    ctx.fillStyle = shine
    ctx.fillRect(0, 0, w, h)
}

function grain(ctx, w, h, s, length) {
    for (let y = 0; y < h; y += 7 * s) {
        for (let x = 0; x < w; x += 11 * s) {
            const n = (17 * x + 31 * y) % 23 / 23
            bar(ctx, x + 6 * n, y + 4 * n, length(n), s, n > 0.5)
        }
    }
}

function graphiteStrokes(ctx, w, h, s, alpha) {
    ctx.lineCap = "square"
    for (let y = -0.15 * h; y < h + 12 * s; y += 5 * s) {
        const n = (19 * y + 7 * w) % 41 / 41
        ctx.globalAlpha = alpha * (0.1 + 0.18 * n)
        ctx.strokeStyle = n > 0.48 ? "#F4EEDF" : "#000000"
        ctx.lineWidth = Math.max(1, (n > 0.65 ? 2 : 1) * s)
        ctx.beginPath()
        ctx.moveTo(-12 * s + 9 * n, y + 7 * n)
        ctx.lineTo(w + 12 * s, y + 0.1 * w + 12 * n)
        ctx.stroke()
    }
}

function graphiteSpecks(ctx, w, h, s, alpha) {
    for (let y = 0; y < h; y += 9 * s) {
        for (let x = 0; x < w; x += 13 * s) {
            const n = (17 * x + 31 * y + 11) % 29 / 29
            ctx.globalAlpha = alpha * (0.12 + 0.22 * n)
            ctx.fillStyle = n > 0.54 ? "#D8D0BF" : "#050504"
            ctx.fillRect(x + 5 * n, y + 4 * n, Math.max(1, (1 + 3 * n) * s), Math.max(1, s))
            if (n > 0.72) {
                ctx.globalAlpha = 0.16 * alpha
                ctx.fillStyle = "#EEE7D7"
                ctx.fillRect(x + 2 * s, y + 2 * s, Math.max(1, 4 * s), Math.max(1, s))
            }
        }
    }
}

// Takes away what lies outside the rounded outline and, with a rail, inside the band along the edges. Erasing gives
// smooth edges where a clip would leave steps.
function trim(ctx, width, height, corner, rail, headerHeight) {
    ctx.globalAlpha = 1
    ctx.globalCompositeOperation = "destination-out"
    ctx.fillStyle = "#000000"
    if (corner > 0) {
        ctx.fillRule = Qt.OddEvenFill
        KestCanvasPaths.roundedRectPath(ctx, 0, 0, width, height, corner)
        ctx.rect(-1, -1, width + 2, height + 2)
        ctx.fill()
        ctx.fillRule = Qt.WindingFill
    }
    if (rail <= 0)
        return
    const top = Math.max(rail, headerHeight)
    const innerWidth = Math.max(0, width - 2 * rail)
    const innerHeight = Math.max(0, height - top - rail)
    KestCanvasPaths.roundedRectPath(ctx, rail, top, innerWidth, innerHeight, corner - rail)
    ctx.fill()
    if (top > rail) // below a header the corners are square
        ctx.fillRect(rail, top, innerWidth, innerHeight / 2)
}
