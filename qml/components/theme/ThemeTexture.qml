import QtQuick

/// The chrome texture: one of twelve patterns, drawn at low opacity over whatever lies beneath.
TexturePicture {
    property string texture: operatorState.chromeTexture
    readonly property var defaults: KestThemeLibrary.activeTextureOverlay
    readonly property var overrides: KestThemeLibrary.effectOverrides.textureOverlay || {}
    readonly property string resolvedTexture: texture !== "automatic" ? texture : presetTexture !== "automatic" ? presetTexture : "none"
    property real strengthMultiplier: 1
    property real contrastMultiplier: 1
    readonly property bool manualTexture: texture !== "automatic" && texture !== "none" && texture !== presetTexture
    readonly property real baseStrength: overlayValue("opacity", 0.28)
    property real strength: Math.max(0, Math.min(1, baseStrength * strengthMultiplier))
    property real patternScale: Number(overrides.scale ?? defaults.scale ?? 1)
    readonly property real baseContrast: overlayValue("contrast", 0.55)
    property real contrast: Math.max(0, Math.min(1, baseContrast * contrastMultiplier))

    readonly property string presetTexture: KestThemeLibrary.activeChrome.texture || "automatic"

    // A texture picked by hand shows even where the preset keeps its overlay switched off.
    function overlayValue(key, handPicked) {
        if (overrides[key] !== undefined)
            return Number(overrides[key])
        return manualTexture && !defaults[key] ? handPicked : Number(defaults[key] ?? 0)
    }

    visible: resolvedTexture !== "none" && strength > 0 && contrast > 0
    pattern: resolvedTexture
    coarseness: patternScale
    ink: strength * contrast
}
