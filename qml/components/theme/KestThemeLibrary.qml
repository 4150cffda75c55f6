pragma Singleton

import QtQuick
import QtQuick.Controls.Basic

/// The active theme as the documents read it. Everything is a binding on the operator state.
QtObject {
    id: library

    readonly property string basePreset: operatorState.themeBasePreset
    readonly property var definition: preset(basePreset)
    readonly property var activeSkin: definition.skin || {}
    readonly property var activeChrome: definition.chrome || {}
    readonly property var activeEffects: definition.effects || {}
    readonly property var activeComponents: definition.components || {}
    readonly property var activeTextureOverlay: activeEffects.textureOverlay || {}
    readonly property var activeJukeboxButton: activeComponents.JukeboxButton || {}
    readonly property var activeThemeFrame: activeComponents.ThemeFrame || {}
    readonly property var typography: definition.typography || {}
    readonly property var availableFonts: Qt.fontFamilies()
    readonly property string bodyFont: resolveFont(typography.body || [])
    readonly property string titleFont: resolveFont(typography.title || typography.body || [])
    readonly property string monospaceFont: resolveFont(Qt.platform.os === "osx"
                                                        ? ["Menlo", "Monaco", "Courier New"]
                                                        : ["DejaVu Sans Mono", "Liberation Mono", "Courier New"])
    readonly property int basePixelSize: operatorState.applicationFontSize
    readonly property int captionPixelSize: Math.max(10, basePixelSize - 4)
    readonly property int smallPixelSize: Math.max(11, basePixelSize - 3)
    readonly property int labelPixelSize: Math.max(12, basePixelSize - 2)
    readonly property int bodyPixelSize: Math.max(13, basePixelSize)
    readonly property int sectionTitlePixelSize: Math.max(14, basePixelSize)
    readonly property int titlePixelSize: Math.max(17, basePixelSize + 4)
    readonly property int buttonPixelSize: Math.max(13, basePixelSize - 1)
    /// A size that was drawn beside text of 20 pixels. It grows with larger text and never shrinks.
    function scaled(size: real): int { return Math.max(size, Math.round(size * basePixelSize / 20)) }
    readonly property bool luna: basePreset === "windowsXP"
    readonly property bool dark: operatorState.appearanceMode === "dark"
    readonly property var lunaColors: (dark ? definition.darkLuna : definition.luna) || {}
    readonly property color fileItemColor: themeTextColor("#40C8E0")

    // The accent, moved as far as the focus ring needs to stand out.
    readonly property color focusColor: operatorState.contrastColor(operatorState.accentColor, operatorState.surfaceColor, 3.05)

    // A map counts as changed whenever it is read anew, and every control would follow; its text changes only with it.
    readonly property string effectOverridesText: JSON.stringify(operatorState.themeEffects)
    readonly property string metricOverridesText: JSON.stringify(operatorState.themeComponentMetrics)
    readonly property var effectOverrides: JSON.parse(effectOverridesText || "{}")
    readonly property var metricOverrides: JSON.parse(metricOverridesText || "{}")

    // What all materials have in common, worked out once: a slider's step then reaches them with one number.
    component Finish: QtObject {
        required property var theme

        readonly property real thickness: operatorState.chromeThickness
        readonly property color trim: operatorState.chromeTrimColor
        readonly property bool explicitTrim: operatorState.chromeTrim !== "automatic"
        readonly property real shading: operatorState.chromeShading
        readonly property real light: unitEffect("light", "intensity", 0.32)
        readonly property real reflectivity: unitEffect("material", "reflectivity", 0)
        readonly property real roughness: unitEffect("material", "roughness", 1)
        readonly property real wear: unitEffect("material", "edgeWear", 0)
        readonly property real highlight: unitEffect("highlight", "opacity", 0)
        readonly property real bevel: theme.effect("bevel", "outer", 0)
        readonly property real highlightHeight: theme.effect("highlight", "height", 4)

        function unitEffect(group: string, key: string, fallback: real): real {
            return Math.max(0, Math.min(1, theme.effect(group, key, fallback)))
        }
    }
    readonly property Finish finish: Finish { theme: library }

    // For bindings. The operator state looks at the background colours by itself; a binding has to name them to follow them.
    function themeTextColor(preferred) { return operatorState.surfaceColor ? operatorState.themeTextColor(preferred) : preferred }

    function effect(group, key, fallback) {
        const live = (effectOverrides[group] || {})[key]
        const own = (activeEffects[group] || {})[key]
        return Number(live !== undefined ? live : own !== undefined ? own : fallback)
    }

    function componentMetric(component, key, fallback) {
        return Number(metricOverrides[component]?.[key] ?? activeComponents[component]?.[key] ?? fallback)
    }
    // Panels and decks keep their own corners until the operator has set others.
    function panelRadius(own) { return Number(metricOverrides.JukeboxPanel?.radius ?? own) }
    function deckRadius() { return Number(metricOverrides.JukeboxDeckFrame?.radius ?? 7) }

    // A number of the window frame: the operator's own, else the preset's (0 counts as missing), else the fallback.
    function frameMetric(key, fallback) {
        const own = (metricOverrides.ThemeFrame || {})[key]
        return Number(own !== undefined ? own : (definition.geometry || {})[key] || fallback)
    }

    function resolveFont(candidates) {
        const families = candidates && candidates.family ? candidates.family : candidates
        for (let i = 0; i < families.length; ++i) {
            if (availableFonts.indexOf(families[i]) >= 0)
                return families[i]
        }
        return Qt.platform.os === "osx" ? "Helvetica Neue" : "Arial"
    }

    function preset(id) { return operatorState.themeDefinitionFor(id) }
    function skin(id) { return preset(id).skin }
    function chrome(id) { return preset(id).chrome }
    function effects(id) { return preset(id).effects }
    function component(id, name) { return (preset(id).components || {})[name] || {} }

    // All tooltips of an engine share one popup. It is dressed here, where the theme is, and shows plain text only.
    readonly property Item toolTipOwner: Item {
        readonly property var shared: ToolTip.toolTip

        Component.onCompleted: {
            shared.background = library.toolTipFace
            // The style's own label lives on unseen, and would fetch the pictures that a name asks for.
            shared.contentItem.textFormat = Text.PlainText
            shared.contentItem = library.toolTipLabel
            shared.horizontalPadding = 10
        }
    }
    readonly property Item toolTipFace: Rectangle {
        color: operatorState.raisedColor
        border.color: operatorState.borderColor
        radius: 5
    }
    readonly property Item toolTipLabel: Item {
        implicitWidth: Math.min(420, label.implicitWidth)
        implicitHeight: label.height

        ThemeText {
            id: label

            width: parent.width
            text: library.toolTipOwner.shared.text
            color: operatorState.textPrimaryColor
            font.pixelSize: library.smallPixelSize
            wrapMode: Text.Wrap
        }
    }
}
