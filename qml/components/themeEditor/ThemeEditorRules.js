.pragma library

const paletteTokens = ["canvas", "surface", "raised", "selectionSurface", "border", "textPrimary", "textSecondary", "accent",
    "success", "warning", "danger", "geometryPin", "geometryCurve", "geometryFill"]

const accentChoices = [
    ["Red", "#FF453A"], ["Orange", "#FF9F0A"], ["Yellow", "#FFD60A"], ["Green", "#30D158"], ["Cyan", "#64D2FF"], ["Blue", "#0A84FF"],
    ["Indigo", "#5E5CE6"], ["Purple", "#BF5AF2"], ["Pink", "#FF2D55"], ["Teal", "#40C8E0"], ["Gray", "#8E8E93"], ["Coral", "#FF6B5F"],
    ["Lime", "#A3E635"], ["Mint", "#4ADE80"], ["Sky", "#38BDF8"], ["Violet", "#8B5CF6"]
].map(([title, color]) => ({ title, color }))

function metric(title, key, low, high, fallback, step = 1) {
    return { title, key, low, high, fallback, step }
}

const scannerMetrics = [metric("Scanner rail", "railWidth", 18, 44, 34), metric("Nose curve", "elbowRadius", 22, 58, 42),
    metric("LED rail height", "bandHeight", 5, 14, 9), metric("Scanner LEDs", "scannerDots", 5, 15, 9),
    metric("Motion speed", "animationSpeed", 0, 1.5, 0.22, 0.01)]

/// What can be changed of the frame that a base preset draws round the window.
const frameMetrics = {
    lcars: [metric("Rail width", "railWidth", 16, 48, 30), metric("Elbow curve", "elbowRadius", 12, 48, 28),
        metric("Band height", "bandHeight", 4, 12, 10), metric("Motion speed", "animationSpeed", 0, 1.5, 0.12, 0.01)],
    fifties: [metric("Cabinet trim", "railWidth", 12, 28, 24), metric("Corner curve", "elbowRadius", 16, 48, 30)],
    knightRider: scannerMetrics,
    knightRiderSteel: scannerMetrics
}

function titleCase(value) {
    return value ? value[0].toUpperCase() + value.slice(1) : ""
}

function optionIndex(options, id) {
    return Math.max(0, Array.from(options).findIndex(option => option.id === id))
}

function tokenColor(token, customColors, skin) {
    const standIns = {
        geometryPin: skin.textPrimary || "#F4F5F7",
        geometryCurve: skin.accent || "#4F9BFF",
        geometryFill: skin.selectionSurface || "#252D3A"
    }
    return customColors[token] || skin[token] || standIns[token] || "#000000"
}

/// An archive, or what may be a folder.
function isClassicWinampSkinUrl(value) {
    return /\.(wsz|zip)$|^[^.]*$/i.test(String(value))
}
