import QtQuick
import QtTest
import "qrc:/qt/qml/KestQtQuick/qml/components/playback/EqualizerCurves.js" as Curves
import "qrc:/qt/qml/KestQtQuick/qml/components/playback/EqualizerPresets.js" as Presets

TestCase {
    name: "Equalizer"

    readonly property var flat: Curves.factoryPresets[0].gains
    readonly property string flatText: flat.join()

    function bump(band, gain) { return flat.map((_, index) => index === band ? gain : 0) }
    function factory(name) { return Presets.named(Curves.factoryPresets, name).gains }

    function test_tools_data() {
        const levels = flat.map((_, band) => band === 8 ? 0.6 : band === 9 ? 0.5 : 0)
        return [
            {tag: "brighter", curve: Curves.tilted(flat, 3), gains: "-1.5,-1.5,-1,-1,-0.5,-0.5,0,0,0,0.5,0.5,1,1,1.5,1.5"},
            {tag: "tilt stops at the limit", curve: Curves.tilted(bump(14, 12), 3).slice(14), gains: "12"},
            {tag: "smooth a peak", curve: Curves.smoothed(bump(7, 6)).slice(5, 10), gains: "0,1.5,3,1.5,0"},
            {tag: "smooth at the edge", curve: Curves.smoothed(bump(0, 4)).slice(0, 3), gains: "3,1,0"},
            {tag: "normalize", curve: Curves.centred(factory("Bright Cut")),
             gains: "1.5,1.5,1.5,2,2,1.5,1,0,-1,-1.5,-2,-2.5,-2.5,-2.5,-2.5"},
            {tag: "group", curve: Curves.raised(bump(5, 11.5), 5, 9, 1), gains: "0,0,0,0,0,12,1,1,1,1,0,0,0,0,0"},
            {tag: "group reset", curve: Curves.flattened(factory("Warm Room"), 0, 9), gains: "0,0,0,0,0,0,0,0,0,0,-0.5,-1,-1,-1.5,-1.5"},
            {tag: "ring in silence", curve: Curves.ringTamed(flat, []), gains: "0,0,0,0,-1,-2.5,-1,0,0,0,0,0,0,0,0"},
            {tag: "ring, lower of equals", curve: Curves.ringTamed(flat, levels), gains: "0,0,0,0,0,0,0,-1,-2.5,-1,0,0,0,0,0"},
            {tag: "ring at the top", curve: Curves.ringTamed(flat, bump(14, 1)).slice(12), gains: "0,-1,-3.5"}
        ]
    }
    function test_tools(row) { compare(row.curve.join(), row.gains) }

    function test_pointerToBandAndGain() {
        for (const [x, band] of [[-40, 0], [0, 0], [51, 0], [52, 1], [400, 7], [5000, 14]])
            compare(Curves.bandAt(x, 778, 2, 15), band, "x " + x)
        for (const [y, gain] of [[-10, 12], [0, 12], [50, 6], [100, 0], [101, 0], [103, -0.5], [200, -12], [900, -12]])
            compare(Curves.gainAt(y, 200), gain, "y " + y)
        for (const gain of [-12, 0, 6, 12])
            fuzzyCompare(Curves.gainAt(Curves.markY(gain, 200, 0), 200), gain, 0.01)
    }

    function test_storedPresets_data() {
        const own = {name: "  My own curve for the large hall ", gains: [0.3, 15, "2", null, true].concat(flat)}
        const nine = Array.from({length: 9}, (_, row) => ({name: "P" + row, gains: flat}))
        return [
            {tag: "first start", text: "[]", names: "Default profile"},
            {tag: "no text", text: "", names: "Default profile"},
            {tag: "no list", text: "null", names: "Default profile"},
            {tag: "short and nameless rows", text: JSON.stringify([{name: "Short", gains: [1]}, {gains: flat}, null]), names: "Default profile"},
            {tag: "cleaned", text: JSON.stringify([own]), names: "Default profile,My own curve for the lar", gains: "0.5,12,2,0,1"},
            {tag: "too many", text: JSON.stringify(nine), names: "Default profile,P1,P2,P3,P4,P5,P6,P7"}
        ]
    }
    function test_storedPresets(row) {
        const presets = Presets.parsed(row.text, 15)
        compare(presets.map(preset => preset.name).join(), row.names)
        compare(presets[presets.length - 1].gains.slice(0, 5).join(), row.gains ?? "0,0,0,0,0")
        compare(Presets.parsed(JSON.stringify(presets), 15), presets)
    }
    function test_unreadablePresetsGiveTheDefault() {
        ignoreWarning(/cannot be read/)
        compare(JSON.stringify(Presets.parsed("[{", 15)), `[{"name":"Default profile","gains":[${flatText}]}]`)
    }

    function test_changedPresets() {
        let presets = Presets.parsed("[]", 15)
        const names = () => presets.map(preset => preset.name).join()
        for (let row = 1; row <= 9; ++row)
            presets = Presets.saved(presets, "P" + row, bump(row, row))
        compare(names(), "Default profile,P3,P4,P5,P6,P7,P8,P9") // the default curve outlives the oldest
        presets = Presets.saved(presets, "P4", bump(0, -1))
        compare(presets.length, 8)
        compare(presets[2].gains[0], -1)
        presets = Presets.renamed(presets, "P5", "P3")
        compare(names(), "Default profile,P4,P3,P6,P7,P8,P9")
        compare(presets[2].gains[5], 5)
        compare(Presets.renamed(presets, "P1", "P2"), presets)
        presets = Presets.without(presets, "Default profile")
        compare(names(), "P4,P3,P6,P7,P8,P9")
    }
}
