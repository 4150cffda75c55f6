.pragma library

// Arithmetic of an equalizer curve: a list of gains in dB, lowest band first, each a multiple of 0.5 from -12 to +12.

const factoryPresets = [
    { name: "Flat", gains: [0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0] },
    { name: "Vocal Lift", gains: [-2, -1.5, -1, -0.5, 0, 1, 1.5, 2, 1.5, 1, 0, -0.5, -1, -1.5, -2] },
    { name: "Feedback Tame", gains: [-1, -1, -1.5, -2, -2.5, -2, -1.5, -1, -1.5, -2.5, -2, -1, -0.5, 0, 0] },
    { name: "Warm Room", gains: [2, 1.5, 1, 0.5, 0, 0, -0.5, 0, 0.5, 0, -0.5, -1, -1, -1.5, -1.5] },
    { name: "Bright Cut", gains: [0, 0, 0, 0.5, 0.5, 0, -0.5, -1.5, -2.5, -3, -3.5, -4, -4, -4, -4] }
]

function clamped(value, least, most) { return Math.max(least, Math.min(most, value)) }
function snapped(gain) { return clamped(Math.floor(2 * gain + 0.5) / 2, -12, 12) }

function complete(gains, count) {
    return Array.from({ length: count }, (_, band) => Number(gains[band]) || 0)
}
function average(gains) {
    let sum = 0
    for (const gain of gains)
        sum += Number(gain)
    return gains.length > 0 ? sum / gains.length : 0
}

function smoothed(gains) {
    const last = gains.length - 1
    return gains.map((gain, band) => snapped((gains[Math.max(0, band - 1)] + 2 * gain + gains[Math.min(last, band + 1)]) / 4))
}
function centred(gains) {
    const middle = average(gains)
    return gains.map(gain => snapped(gain - middle))
}
// A positive amount raises the highs and lowers the lows.
function tilted(gains, amount) {
    return gains.map((gain, band) => snapped(gain + (band / Math.max(1, gains.length - 1) - 0.5) * amount))
}
function raised(gains, start, end, amount) {
    return gains.map((gain, band) => band >= start && band <= end ? snapped(gain + amount) : gain)
}
function flattened(gains, start, end) {
    return gains.map((gain, band) => band >= start && band <= end ? 0 : gain)
}

// Cuts around the band that rings loudest. Feedback never starts below 315 Hz, and most of it lies from 2 kHz up.
function ringTamed(gains, levels) {
    const lowest = 5
    let loudest = lowest, highest = -1
    for (let band = lowest; band < gains.length; ++band) {
        const score = (Number(levels[band]) || 0) * (band >= 9 ? 1.2 : 1) + 0.05 * Math.max(0, gains[band])
        if (score > highest) {
            loudest = band
            highest = score
        }
    }
    const tamed = gains.slice()
    for (const offset of [-1, 0, 1]) {
        const band = clamped(loudest + offset, 0, gains.length - 1)
        tamed[band] = snapped(tamed[band] - (offset === 0 ? 2.5 : 1))
    }
    return tamed
}

// Where a curve is drawn and touched

function bandAt(x, width, spacing, count) {
    const cell = Math.max(1, (width - spacing * (count - 1)) / count)
    return clamped(Math.floor(x / (cell + spacing)), 0, count - 1)
}
function gainAt(y, height) {
    return snapped(12 - 24 * clamped(y, 0, Math.max(1, height)) / Math.max(1, height))
}
// The top of a line of this thickness that marks a gain.
function markY(gain, height, thickness) {
    return clamped((1 - (gain + 12) / 24) * height - thickness / 2, 0, height - thickness)
}
function signedGain(gain) {
    return (gain > 0 ? "+" : "") + Number(gain).toFixed(1)
}
function frequencyLabel(hertz) {
    return hertz < 1000 ? String(hertz) : hertz / 1000 + "k"
}
// Blue for the lowest band, over green and red to violet.
function hue(band, count) {
    const turn = 0.62 - 0.72 * clamped(band, 0, count - 1) / Math.max(1, count - 1)
    return turn < 0 ? turn + 1 : turn
}
