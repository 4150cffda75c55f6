pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "ThemeEditorRules.js" as Rules

/// The theme editor's lower half: frame, material, effects and sizes.
ColumnLayout {
    id: sections

    readonly property var frameMetrics: Rules.frameMetrics[operatorState.themeBasePreset] ?? []

    component EffectSlider: EditorSlider {
        required property string group
        required property string key
        property real fallback: 0

        value: KestThemeLibrary.effect(group, key, fallback)
        onMoved: wanted => operatorState.setThemeEffectValue(group, key, wanted)
    }
    component RadiusSlider: EditorSlider {
        required property string part

        stepSize: 1
        onMoved: wanted => operatorState.setThemeComponentMetric(part, "radius", wanted)
    }

    spacing: 12

    ThemeTexture { id: textureSettings; visible: false }

    EditorSection {
        title: "Frame geometry"
        visible: sections.frameMetrics.length > 0

        Repeater {
            model: sections.frameMetrics

            EditorSlider {
                required property var modelData

                label: modelData.title
                from: modelData.low
                to: modelData.high
                stepSize: modelData.step
                value: KestThemeLibrary.frameMetric(modelData.key, modelData.fallback)
                onMoved: wanted => operatorState.setThemeComponentMetric("ThemeFrame", modelData.key, wanted)
            }
        }
    }
    EditorSection {
        title: "Surface material"

        ThemeTextureChits { Layout.fillWidth: true }
        EditorRow {
            label: "Trim"

            OperatorComboBox {
                readonly property int stored: Rules.optionIndex(operatorState.chromeTrimOptions, operatorState.chromeTrim)

                Layout.fillWidth: true
                textRole: "title"
                model: operatorState.chromeTrimOptions
                currentIndex: stored
                Accessible.name: "Trim"
                onActivated: index => operatorState.chromeTrim = operatorState.chromeTrimOptions[index].id
            }
        }
        EditorSlider {
            label: "Thickness"
            from: 1
            to: 5
            stepSize: 0.25
            value: operatorState.chromeThickness
            onMoved: wanted => operatorState.chromeThickness = wanted
        }
        EditorSlider { label: "Shading"; value: operatorState.chromeShading; onMoved: wanted => operatorState.chromeShading = wanted }
    }
    EditorSection {
        title: "Material Effects"

        EffectSlider { label: "Light"; group: "light"; key: "intensity"; fallback: 0.32 }
        EffectSlider { label: "Reflect"; group: "material"; key: "reflectivity"; fallback: 0.12 }
        EffectSlider { label: "Roughness"; group: "material"; key: "roughness"; fallback: 0.72 }
        EffectSlider { label: "Texture"; group: "textureOverlay"; key: "opacity"; value: textureSettings.strength }
        EffectSlider { label: "Texture scale"; group: "textureOverlay"; key: "scale"; from: 0.25; to: 6; value: textureSettings.patternScale }
        EffectSlider { label: "Texture contrast"; group: "textureOverlay"; key: "contrast"; value: textureSettings.contrast }
        EffectSlider { label: "Edge Wear"; group: "material"; key: "edgeWear" }
        EffectSlider { label: "Highlight"; group: "highlight"; key: "opacity"; fallback: 0.08 }
    }
    EditorSection {
        title: "Component Metrics"

        // The panels of the singers and their songs are square until the slider has been moved.
        RadiusSlider { label: "Panel Radius"; part: "JukeboxPanel"; from: 2; to: 18; value: KestThemeLibrary.panelRadius(8) }
        RadiusSlider { label: "Button Radius"; part: "JukeboxButton"; from: 2; to: 20; value: KestThemeLibrary.componentMetric(part, "radius", 5) }
        RadiusSlider { label: "Deck Radius"; part: "JukeboxDeckFrame"; from: 4; to: 24; value: KestThemeLibrary.deckRadius() }
        EditorSlider {
            label: "UI Size"
            from: 14
            to: 26
            stepSize: 1
            value: operatorState.applicationFontSize
            onMoved: wanted => operatorState.applicationFontSize = Math.round(wanted)
        }
        EditorRow {
            label: "Labels"

            OperatorComboBox {
                readonly property var modes: ["both", "icon", "text"]

                Layout.fillWidth: true
                model: modes
                currentIndex: Math.max(0, modes.indexOf(operatorState.commandLabelMode))
                Accessible.name: "Labels"
                onActivated: operatorState.commandLabelMode = currentText
            }
        }
    }
}
