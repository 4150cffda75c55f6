import QtQuick
import "StubTheme.js" as Theme

/// The part of the operator state that the controls read, with the theme rules in short. `presets` comes from the runner.
QtObject {
    id: state

    required property var presets
    property var focusedWindow: null
    property int settingsFlushes: 0

    property string themePreset: "default"
    property string appearanceMode: "system"
    property string accentColor: definition.skin.accent
    property var customSkinColors: definition.skin
    property string chromeTrim: "automatic"
    property string chromeTexture: "automatic"
    property real chromeThickness: 1
    property real chromeShading: 0.35
    property var themeEffects: ({})
    property var themeComponentMetrics: ({})
    property string animationMode: "subtle"
    property string commandLabelMode: "both"
    property int applicationFontSize: 15
    property int interfacePanelControlFontSize: 19
    property int interfaceCompactControlFontSize: 17
    property int interfaceControlHeight: 41
    property bool showAreaLabels: true
    property string toastMessage: ""
    property int toastSerial: 0
    property int dialogScreenX: 0
    property int dialogScreenY: 0
    property int dialogScreenWidth: 1920
    property int dialogScreenHeight: 1040

    property string customBase: "default"
    readonly property string themeBasePreset: themePreset === "custom" ? customBase : themePreset
    readonly property var definition: themeDefinitionFor(themeBasePreset)
    readonly property var skin: Theme.effectiveSkin(definition, customSkinColors, themePreset, appearanceMode, accentColor)
    readonly property string canvasColor: skin.canvas
    readonly property string surfaceColor: skin.surface
    readonly property string raisedColor: skin.raised
    readonly property string selectionColor: skin.selectionSurface
    readonly property string borderColor: skin.border
    readonly property string textPrimaryColor: skin.textPrimary
    readonly property string textSecondaryColor: skin.textSecondary
    readonly property string sunkenSurfaceColor: Theme.sunken(canvasColor, appearanceMode)
    readonly property string chromeTrimColor: ({chrome: "#B8C2CC", cream: "#F0E3C2", gold: "#D4A72C", turquoise: "#2EC4B6",
                                                cherry: "#C84A62"})[chromeTrim] || accentColor
    readonly property var statusColors: ({success: skin.success, warning: skin.warning, error: skin.danger, ready: skin.success})
    readonly property var themePresetOptions: Theme.presetOrder.concat("custom")
    readonly property var chromeTextureOptions: Theme.textures

    signal appearanceChanged()
    signal changed()

    onSkinChanged: appearanceChanged()
    onThemePresetChanged: {
        if (themePreset === "custom")
            return
        const chosen = themeDefinitionFor(themePreset)
        const chrome = chosen.chrome
        chromeTrim = chrome.trim
        chromeTexture = chrome.texture
        chromeThickness = chrome.thickness
        chromeShading = chrome.shading
        themeEffects = {}
        themeComponentMetrics = {}
        accentColor = chosen.skin.accent
        customSkinColors = chosen.skin
        customBase = themePreset
    }

    function themeDefinitionFor(id) { return presets[id] || presets["default"] }
    function contrastColor(preferred, background, minimum = 4.55) { return Theme.readable(preferred, [background], minimum) }
    function surfaceTextColor(background) { return Theme.blackOrWhite(background) }
    function themeTextColor(color) { return Theme.readable(color, [canvasColor, surfaceColor, raisedColor, selectionColor], 5.15) }
    function flushControlSettings() { ++settingsFlushes }
}
