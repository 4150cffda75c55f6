pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

SettingsPane {
    id: pane

    function componentMetric(component: string, key: string, fallback: real): real {
        return Number(KestThemeLibrary.metricOverrides[component]?.[key] ?? fallback)
    }

    component Swatch: AbstractButton {
        id: swatch

        required property string modelData

        implicitWidth: 38
        implicitHeight: 34
        focusPolicy: Qt.StrongFocus
        Accessible.name: "Accent color " + modelData
        onClicked: operatorState.accentColor = modelData

        background: Rectangle {
            radius: 7
            color: swatch.modelData
            border { width: operatorState.accentColor === swatch.modelData ? 2 : 0; color: "#ffffff" }

            Rectangle {
                anchors { fill: parent; margins: -3 }
                radius: 10
                visible: swatch.visualFocus
                color: "transparent"
                border { width: 2; color: KestThemeLibrary.focusColor }
            }
        }
    }

    ThemeTexture { id: textureSettings; visible: false }

    SettingsTextRow {
        label: "Profile name"
        currentText: operatorState.profileName
        commitText: text => operatorState.profileName = text
    }

    SettingsSectionHeader { text: "Theme" }
    SettingsRow {
        label: "Appearance"

        ThemeModePills {}
    }
    SettingsRow {
        label: "Accent color"

        RowLayout {
            spacing: 5

            Repeater {
                model: ["#3F8CFF", "#00A36C", "#D94F70", "#F59E0B", "#8B5CF6", "#C7CCD6"]

                Swatch {}
            }
        }
        SettingsField {
            Layout.preferredWidth: Math.max(104, 5.6 * font.pixelSize + 16)
            storedText: operatorState.accentColor
            Accessible.name: "Accent color"
            onCommitted: text => operatorState.accentColor = text
        }
    }
    ThemePresetChits { width: parent.width }
    SettingsChoiceRow {
        label: "Chrome trim"
        wide: true
        boxWidth: 150
        options: operatorState.chromeTrimOptions
        currentId: operatorState.chromeTrim
        commitId: id => operatorState.chromeTrim = id
    }

    SettingsSectionHeader { text: "Texture" }
    ThemeTextureChits { width: parent.width }
    SettingsSliderRow {
        label: "Texture strength"
        currentValue: textureSettings.strength
        commitValue: strength => operatorState.setThemeEffectValue("textureOverlay", "opacity", strength)
    }
    SettingsSliderRow {
        label: "Chrome thickness"
        minimumValue: 1
        maximumValue: 5
        step: 0.25
        currentValue: operatorState.chromeThickness
        valueText: currentValue.toFixed(1) + " px"
        valueCharacters: 6
        commitValue: thickness => operatorState.chromeThickness = thickness
    }
    SettingsSliderRow {
        label: "Surface shading"
        currentValue: operatorState.chromeShading
        commitValue: shading => operatorState.chromeShading = shading
    }
    SettingsSliderRow {
        label: "Motion speed"
        searchTags: "animation scanner kitt lcars subtle rail theme frame off"
        visible: ["lcars", "knightRider", "knightRiderSteel"].includes(operatorState.themeBasePreset)
        maximumValue: 1.5
        currentValue: pane.componentMetric("ThemeFrame", "animationSpeed", operatorState.themeBasePreset === "lcars" ? 0.12 : 0.22)
        valueText: currentValue <= 0.001 ? "Off" : currentValue.toFixed(2) + "x"
        commitValue: speed => operatorState.setThemeComponentMetric("ThemeFrame", "animationSpeed", speed)
    }

    SettingsSectionHeader { text: "Animations" }
    SettingsChoiceRow {
        label: "Fade length"
        stretches: true
        spanningLabelWidth: 0
        boxWidth: 170
        options: [{ id: "off", title: "Off" }, { id: "quick", title: "Quick" }, { id: "subtle", title: "Subtle" },
                  { id: "standard", title: "Standard" }, { id: "long", title: "Long" }]
        currentId: operatorState.animationMode
        commitId: id => operatorState.animationMode = id

        SettingsRemark { text: "Applies to row insertions, playback control color changes, splash fade, and toasts." }
    }

    SettingsGrid {
        visible: operatorState.themePreset === "custom"

        SettingsSectionHeader { text: "Custom Palette" }
        Repeater {
            model: ["canvas", "surface", "raised", "selectionSurface", "border", "textPrimary", "textSecondary", "accent",
                    "geometryPin", "geometryCurve", "geometryFill"]

            SettingsColorTextRow {
                required property string modelData

                label: modelData
                wide: true
                currentColor: operatorState.customSkinColors[modelData] || "#000000"
                commitColor: text => operatorState.setCustomSkinColor(modelData, text)
            }
        }
        SettingsButton { text: "Reset Custom Skin"; leastWidth: 150; onClicked: operatorState.resetCustomSkin() }
    }
}
