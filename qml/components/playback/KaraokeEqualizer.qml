import QtCore
import QtQuick
import "EqualizerCurves.js" as Curves
import "EqualizerPresets.js" as Presets

/// The karaoke equalizer as one surface edits it: the curve in use, a curve to compare it with, and the operator's own.
QtObject {
    id: equalizer

    readonly property var eqBandFrequencies: operatorState.equalizerBandFrequencies
    readonly property int eqBandCount: eqBandFrequencies.length
    readonly property var eqGains: operatorState.equalizerGains
    readonly property var eqMeterLevels: operatorState.equalizerMeterLevels
    readonly property var eqPresetRows: Curves.factoryPresets

    property var eqCompareGains: []
    readonly property bool compareStored: eqBandCount > 0 && eqCompareGains.length === eqBandCount

    property var customEqPresets: []
    property string selectedCustomEqPreset: ""

    function currentEqualizerGains() { return Curves.complete(eqGains, eqBandCount) }
    function averageGain() { return Curves.average(eqGains) }
    function applyEqualizerGains(gains) {
        Curves.complete(gains, eqBandCount).forEach((gain, band) => operatorState.setEqualizerBandGain(band, gain))
        operatorState.flushControlSettings()
    }

    // Tools
    function applyPresetGains(gains) { applyEqualizerGains(gains) }
    function smoothEqualizerCurve() { applyEqualizerGains(Curves.smoothed(currentEqualizerGains())) }
    function normalizeEqualizerCurve() { applyEqualizerGains(Curves.centred(currentEqualizerGains())) }
    function tiltEqualizerCurve(amount) { applyEqualizerGains(Curves.tilted(currentEqualizerGains(), amount)) }
    function adjustBandRange(start, end, amount) { applyEqualizerGains(Curves.raised(currentEqualizerGains(), start, end, amount)) }
    function resetBandRange(start, end) { applyEqualizerGains(Curves.flattened(currentEqualizerGains(), start, end)) }
    function tameFeedbackHotspot() { applyEqualizerGains(Curves.ringTamed(currentEqualizerGains(), eqMeterLevels)) }

    // The curve to compare with
    function storeCompareGains() { eqCompareGains = currentEqualizerGains() }
    function swapCompareGains() {
        const current = currentEqualizerGains()
        if (compareStored)
            applyEqualizerGains(eqCompareGains)
        eqCompareGains = current
    }

    // The operator's own curves
    function loadCustomEqPresets() {
        customEqPresets = Presets.parsed(store.customPresetsJson, eqBandCount)
        selectedCustomEqPreset = customEqPresets[0].name
        saveCustomEqPresets()
    }
    function saveCustomEqPresets() { store.customPresetsJson = JSON.stringify(customEqPresets) }
    function customEqPresetByName(name) { return Presets.named(customEqPresets, name) }
    function saveCustomEqPreset(name) {
        const cleaned = Presets.cleanName(name)
        if (cleaned)
            keepPresets(Presets.saved(customEqPresets, cleaned, currentEqualizerGains()), cleaned)
    }
    function renameCustomEqPreset(oldName, newName) {
        const cleaned = Presets.cleanName(newName)
        if (cleaned && cleaned !== oldName && customEqPresetByName(oldName))
            keepPresets(Presets.renamed(customEqPresets, oldName, cleaned), cleaned)
    }
    function deleteCustomEqPreset(name) {
        const left = Presets.without(customEqPresets, name)
        keepPresets(left, left.length > 0 ? left[0].name : "")
    }
    function applyCustomEqPreset(name) {
        const preset = customEqPresetByName(name)
        if (!preset)
            return
        selectedCustomEqPreset = preset.name
        applyEqualizerGains(preset.gains)
    }
    function keepPresets(presets, selected) {
        customEqPresets = presets
        selectedCustomEqPreset = selected
        saveCustomEqPresets()
    }

    readonly property Settings store: Settings {
        category: "EqualizerDialog"

        property string customPresetsJson: "[]"
    }

    Component.onCompleted: loadCustomEqPresets()
}
