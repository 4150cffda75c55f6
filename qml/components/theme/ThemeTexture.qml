import QtQuick
import "ThemePatterns.js" as ThemePatterns

/// The chrome texture: one of twelve patterns, drawn at low opacity over whatever lies beneath.
Canvas {
    id: finish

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
    property real cornerRadius: 0
    property real rail: 0
    property real headerHeight: 0

    readonly property string presetTexture: KestThemeLibrary.activeChrome.texture || "automatic"

    // A texture picked by hand shows even where the preset keeps its overlay switched off.
    function overlayValue(key, handPicked) {
        if (overrides[key] !== undefined)
            return Number(overrides[key])
        return manualTexture && !defaults[key] ? handPicked : Number(defaults[key] ?? 0)
    }

    visible: resolvedTexture !== "none" && strength > 0 && contrast > 0

    onWidthChanged: requestPaint()
    onHeightChanged: requestPaint()
    onResolvedTextureChanged: requestPaint()
    onStrengthChanged: requestPaint()
    onPatternScaleChanged: requestPaint()
    onContrastChanged: requestPaint()
    onCornerRadiusChanged: requestPaint()
    onRailChanged: requestPaint()
    onHeaderHeightChanged: requestPaint()
    onVisibleChanged: if (visible) requestPaint()

    onPaint: {
        const ctx = getContext("2d")
        ctx.reset()
        if (!visible || width <= 0 || height <= 0)
            return
        ThemePatterns.draw(ctx, resolvedTexture, width, height, Math.max(0.25, Math.min(6, patternScale)), strength * contrast)
        ThemePatterns.trim(ctx, width, height, cornerRadius, rail, headerHeight)
    }
}
