.pragma library

const presetOrder = ["default", "winamp", "fifties", "cassette", "knightRider", "knightRiderSteel", "miamiVice", "simpsons",
    "strangerThings", "lcars", "starTrek", "matrix", "windowsXP", "windows7", "windows10", "windows11", "macAqua", "midnight",
    "stage", "graphite", "ocean", "sunset", "monochrome"]
const textures = [["none", "None"], ["automatic", "Auto"], ["softGloss", "Soft Gloss"], ["enamel", "Enamel"],
    ["pinstripe", "Pinstripe"], ["midnightMist", "Midnight Mist"], ["graphiteDust", "Graphite Dust"], ["micaNoise", "Mica"],
    ["brushedMetal", "Brushed"], ["neonGrain", "Neon Grain"], ["celGloss", "Cel Gloss"], ["phosphorLines", "Phosphor"],
    ["cassetteGrooves", "Cassette"], ["distressed", "Distressed"]].map(row => ({id: row[0], title: row[1]}))
const known = new Map()

function channels(color) {
    const text = String(color)
    const digits = text.slice(text.length === 9 ? 3 : 1)
    return [0, 2, 4].map(at => parseInt(digits.substr(at, 2), 16))
}
function hex(rgb) { return "#" + rgb.map(value => Math.round(value).toString(16).padStart(2, "0")).join("") }
function mix(from, to, amount) {
    const target = channels(to)
    return hex(channels(from).map((value, i) => value + (target[i] - value) * amount))
}
function luminance(rgb) {
    const linear = rgb.map(value => value / 255).map(c => c <= 0.04045 ? c / 12.92 : Math.pow((c + 0.055) / 1.055, 2.4))
    return 0.2126 * linear[0] + 0.7152 * linear[1] + 0.0722 * linear[2]
}
function ratio(a, b) {
    const one = luminance(channels(a))
    const two = luminance(channels(b))
    return (Math.max(one, two) + 0.05) / (Math.min(one, two) + 0.05)
}
function blackOrWhite(background) { return ratio("#000000", background) >= ratio("#FFFFFF", background) ? "#000000" : "#FFFFFF" }

function readable(color, backgrounds, minimum) {
    const key = color + backgrounds.join() + minimum
    if (!known.has(key))
        known.set(key, findReadable(String(color), backgrounds, minimum))
    return known.get(key)
}
function findReadable(color, backgrounds, minimum) {
    const lowest = candidate => Math.min(...backgrounds.map(background => ratio(candidate, background)))
    let best = color
    let bestRatio = lowest(color)
    for (let step = 1; bestRatio < minimum && step <= 100; ++step) {
        for (const target of ["#000000", "#FFFFFF"]) {
            const candidate = mix(color, target, step / 100)
            if (lowest(candidate) > bestRatio) {
                best = candidate
                bestRatio = lowest(candidate)
            }
            if (bestRatio >= minimum)
                break
        }
    }
    return best
}

function lightness(color) {
    const rgb = channels(color)
    return (Math.max(...rgb) + Math.min(...rgb)) / 510
}
function sunken(canvas, mode) {
    const light = mode === "light" || mode === "system" && luminance(channels(canvas)) >= 0.179
    return mix(canvas, light ? "#000000" : "#FFFFFF", 0.18).toUpperCase()
}
function effectiveSkin(definition, custom, preset, mode, accent) {
    const skin = Object.assign({}, definition.skin, preset === "custom" ? custom : mode === "dark" ? definition.darkSkin : {})
    skin.accent = accent
    const light = mode === "light" && lightness(skin.canvas) < 0.5
    if (light || mode === "dark" && lightness(skin.canvas) > 0.58) {
        const weights = {canvas: 0.88, surface: 0.84, raised: 0.78, selectionSurface: 0.68, border: light ? 0.42 : 0.48}
        for (const role in weights)
            skin[role] = mix(skin[role], light ? "#EFEFEF" : "#000000", weights[role])
        skin.textPrimary = light ? "#141414" : "#F4F6FA"
        skin.textSecondary = light ? "#51565D" : "#AEB7C5"
    }
    const backgrounds = [skin.canvas, skin.surface, skin.raised, skin.selectionSurface]
    skin.textPrimary = readable(skin.textPrimary, backgrounds, 5.15)
    skin.textSecondary = readable(skin.textSecondary, backgrounds, 5.15)
    skin.border = readable(skin.border, backgrounds, 3.05)
    return skin
}
