pragma ComponentBehavior: Bound
import QtQuick

SettingsPane {
    id: pane

    property bool monitorHeld: false ///< The operator wants to see which screen has which number.

    signal typographyPreviewRequested()

    component LabelStyleRow: SettingsChoiceRow {
        options: ["text", "icon", "both"]
        boxWidth: 140
        wide: true
    }
    component SizeRow: SettingsNumberRow {
        wide: true
        labelWidth: 170
        minimumValue: 10
        maximumValue: 32
    }

    SettingsSectionHeader { text: "Application"; gapAbove: 0 }
    SettingsChoiceRow {
        label: "Startup window"
        boxWidth: 210
        options: [{ id: "maximized", title: "Maximized Window" }, { id: "fullscreen", title: "Fullscreen" }]
        currentId: operatorState.operatorWindowOpenMode
        commitId: id => operatorState.operatorWindowOpenMode = id
    }
    Column {
        width: parent.width
        spacing: 8

        SettingsGrid {
            SettingsRow { label: "Open dialogs on monitor"; wide: true }
        }
        SettingsButtons {
            spacing: 7

            Repeater {
                model: operatorState.dialogScreenNames.length

                SettingsPillButton {
                    required property int index

                    text: operatorState.dialogScreenNames[index] ?? ""
                    checked: operatorState.dialogScreenIndex === index - 1
                    holdPreviewEnabled: index > 0
                    onClicked: operatorState.dialogScreenIndex = index - 1
                    onHoldStarted: pane.monitorHeld = true
                    onHoldEnded: pane.monitorHeld = false
                    Component.onDestruction: if (pressed) pane.monitorHeld = false // its screen was unplugged
                }
            }
        }
    }
    SettingsCheckRow {
        label: "Choose profile at startup"
        checked: operatorState.showProfileChooserAtStartup
        commitChecked: on => operatorState.showProfileChooserAtStartup = on
    }

    SettingsSectionHeader { text: "Open at Startup" }
    SettingsGrid {
        spacing: 8

        Repeater {
            model: [{ key: "library", label: "Library" }, { key: "music", label: "Music" }, { key: "soundboard", label: "Soundboard" },
                    { key: "equalizer", label: "EQ" }, { key: "profiles", label: "Profiles" },
                    { key: "remoteQueue", label: "Remote Queue" }, { key: "manageSingers", label: "Manage Singers" }]

            SettingsCheckRow {
                required property var modelData

                label: modelData.label
                checked: operatorState.startupOpenWindows[modelData.key] === true
                commitChecked: on => operatorState.setStartupOpenWindow(modelData.key, on)
            }
        }
    }
    SettingsCheckRow {
        label: "Ask before quitting"
        checked: operatorState.quitProtectionEnabled
        commitChecked: on => operatorState.quitProtectionEnabled = on
    }

    SettingsSectionHeader { text: "Workflow" }
    SafetyBanner {
        visible: !operatorState.safetyMode
        onViewRequested: safetyModeSetting.focusControl()
    }
    SettingsOnOffRow {
        id: safetyModeSetting

        label: "Keep safety confirmations on"
        value: operatorState.safetyMode
        commitValue: on => operatorState.safetyMode = on
    }
    SettingsCheckRow {
        label: "Enable diagnostics"
        checked: operatorState.diagnosticsEnabled
        commitChecked: on => operatorState.diagnosticsEnabled = on
    }

    SettingsSectionHeader { text: "Interface" }
    SettingsCheckRow {
        label: "Show panel labels"
        checked: operatorState.showAreaLabels
        commitChecked: on => operatorState.showAreaLabels = on
    }
    SettingsNumberRow {
        label: "Interface text size"
        minimumValue: 14
        maximumValue: 26
        unit: "px"
        currentValue: operatorState.applicationFontSize
        commitValue: size => operatorState.applicationFontSize = size

        SettingsButton { text: "Reset"; onClicked: operatorState.applicationFontSize = 20 }
    }
    SettingsRow {
        label: "UI preview"
        stretches: true
        spanningLabelWidth: 0

        SettingsButton { text: "Open UI Preview"; leastWidth: 150; onClicked: pane.typographyPreviewRequested() }
        SettingsRemark { text: "Shows representative controls at the current font and theme settings." }
    }
    SettingsNote { text: "Control types: panel headers, compact queue headers, Music controls, playback focal controls, and shared chrome." }
    SizeRow {
        label: "Main panel header text"
        stretches: true
        currentValue: operatorState.interfacePanelControlFontSize
        commitValue: size => operatorState.interfacePanelControlFontSize = size

        SettingsRemark { text: "px  Singers, Playback, Music" }
    }
    SizeRow {
        label: "Compact panel header text"
        stretches: true
        currentValue: operatorState.interfaceCompactControlFontSize
        commitValue: size => operatorState.interfaceCompactControlFontSize = size

        SettingsRemark { text: "px  Queue and dense controls" }
    }
    SizeRow {
        label: "Row and control height"
        minimumValue: 24
        maximumValue: 72
        unit: "px"
        currentValue: operatorState.interfaceControlHeight
        commitValue: size => operatorState.interfaceControlHeight = size
    }
    SettingsSliderRow {
        label: "Control width"
        minimumValue: 0.75
        maximumValue: 2
        currentValue: operatorState.interfaceControlWidthScale
        valueText: currentValue.toFixed(2) + "x"
        commitValue: scale => operatorState.interfaceControlWidthScale = scale
    }
    SettingsNote {
        text: "Playback focal controls keep the tuned layout: singer 28 px, song 24 px, tempo/key labels and values 23 px, "
              + "transport buttons 18 px. Their buttons fill the playback control surface."
    }

    SettingsSectionHeader { text: "Command Labels" }
    LabelStyleRow {
        label: "Default label style"
        currentId: operatorState.commandLabelMode
        commitId: id => operatorState.commandLabelMode = id
    }
    LabelStyleRow {
        label: "Toolbar controls"
        currentId: operatorState.toolbarCommandLabelMode
        commitId: id => operatorState.toolbarCommandLabelMode = id
    }
    LabelStyleRow {
        label: "Singer controls"
        currentId: operatorState.singerCommandLabelMode
        commitId: id => operatorState.singerCommandLabelMode = id
    }
    LabelStyleRow {
        label: "Playback controls"
        currentId: operatorState.playbackCommandLabelMode
        commitId: id => operatorState.playbackCommandLabelMode = id
    }
    LabelStyleRow {
        label: "Music controls"
        currentId: operatorState.fillerCommandLabelMode
        commitId: id => operatorState.fillerCommandLabelMode = id
    }
    LabelStyleRow {
        label: "Library controls"
        currentId: operatorState.library.commandLabelMode
        commitId: id => operatorState.library.commandLabelMode = id
    }

    SettingsSectionHeader { text: "Shared Colors" }
    SettingsNote {
        text: "Font/glyph color uses textPrimary. Button backgrounds use raised and surface. Borders use border and accent trim. "
              + "Switch to Custom theme to edit these directly."
    }
    SettingsButton { text: "Customize Theme"; leastWidth: 150; onClicked: operatorState.themePreset = "custom" }
    SettingsGrid {
        visible: operatorState.themePreset === "custom"

        Repeater {
            model: [{ label: "Font / glyph", key: "textPrimary" }, { label: "Secondary text", key: "textSecondary" },
                    { label: "Button background", key: "raised" }, { label: "Panel background", key: "surface" },
                    { label: "Border", key: "border" }, { label: "Trim / accent", key: "accent" }]

            SettingsColorTextRow {
                required property var modelData

                label: modelData.label
                wide: true
                currentColor: operatorState.customSkinColors[modelData.key] || operatorState[modelData.key + "Color"]
                commitColor: text => operatorState.setCustomSkinColor(modelData.key, text)
            }
        }
    }
}
