import QtQuick
import QtQuick.Layouts

SettingsPane {
    id: pane

    signal backgroundImageRequested()
    signal resetRequested()

    SettingsSectionHeader { text: "Audience Window"; gapAbove: 0 }
    SettingsButtons {
        SettingsButton { text: "Open Audience"; leastWidth: 132; onClicked: operatorState.showAudience() }
        SettingsButton { text: "Toggle Fullscreen"; leastWidth: 150; onClicked: operatorState.toggleAudienceFullscreen() }
        SettingsButton { text: "Move to Next Display"; leastWidth: 170; onClicked: operatorState.cycleAudienceDisplay() }
    }
    SettingsRow {
        label: "Audience display"
        wide: true
        stretches: true

        SettingsComboBox {
            Layout.fillWidth: true
            Layout.preferredWidth: leastWidth
            options: operatorState.audienceScreenNames.map((title, id) => ({ id, title }))
            storedId: operatorState.audienceScreenIndex
            Accessible.name: "Audience display"
            onCommitted: id => operatorState.audienceScreenIndex = id
        }
    }

    SettingsSectionHeader { text: "Audience Background" }
    SettingsColorTextRow {
        label: "Background colour"
        currentColor: operatorState.audienceBackgroundColor
        commitColor: text => operatorState.audienceBackgroundColor = text
    }
    SettingsPathRow {
        label: "Background image"
        path: operatorState.audienceBackgroundImagePath
        placeholderText: "No image selected"

        SettingsButton { text: "Choose"; leastWidth: 82; onClicked: pane.backgroundImageRequested() }
        SettingsButton {
            text: "Clear"
            leastWidth: 70
            enabled: operatorState.audienceBackgroundImagePath !== ""
            onClicked: operatorState.clearAudienceBackgroundImage()
        }
    }

    SettingsSectionHeader { text: "Lyrics" }
    SettingsSliderRow {
        label: "Lyric text size"
        minimumValue: 0.75
        maximumValue: 1.5
        step: 0.05
        currentValue: operatorState.lyricDisplayScale
        commitValue: value => operatorState.lyricDisplayScale = value
    }
    SettingsColorTextRow {
        label: "Lyric text colour"
        currentColor: operatorState.lyricDisplayColor
        commitColor: text => operatorState.lyricDisplayColor = text
    }

    SettingsSectionHeader { text: "Operator Lyrics Window" }
    SettingsColorTextRow {
        label: "Light background"
        currentColor: operatorState.operatorLyricsLightBackgroundColor
        commitColor: text => operatorState.operatorLyricsLightBackgroundColor = text
    }
    SettingsColorTextRow {
        label: "Light lyrics"
        currentColor: operatorState.operatorLyricsLightTextColor
        commitColor: text => operatorState.operatorLyricsLightTextColor = text
    }
    SettingsColorTextRow {
        label: "Dark background"
        currentColor: operatorState.operatorLyricsDarkBackgroundColor
        commitColor: text => operatorState.operatorLyricsDarkBackgroundColor = text
    }

    SettingsSectionHeader { text: "Progress Bar" }
    SettingsColorTextRow {
        label: "Bar colour"
        currentColor: operatorState.audienceProgressBarColor
        commitColor: text => operatorState.audienceProgressBarColor = text
    }
    SettingsNumberRow {
        label: "Thickness"
        minimumValue: 1
        maximumValue: 12
        unit: "px"
        currentValue: operatorState.audienceProgressBarThickness
        commitValue: value => operatorState.audienceProgressBarThickness = value
    }
    SettingsChoiceRow {
        label: "Position"
        options: ["top", "bottom"]
        currentId: operatorState.audienceProgressBarPosition
        commitId: id => operatorState.audienceProgressBarPosition = id
    }

    SettingsSectionHeader { text: "Marquee" }
    SettingsOptionRow {
        label: "Show marquee"
        checked: operatorState.audienceMarqueeEnabled
        commitChecked: on => operatorState.audienceMarqueeEnabled = on
    }
    SettingsNumberRow {
        label: "Singer count"
        minimumValue: 1
        maximumValue: 20
        currentValue: operatorState.audienceMarqueeSingerCount
        commitValue: value => operatorState.audienceMarqueeSingerCount = value
    }
    SettingsChoiceRow {
        label: "Position"
        options: ["bottom", "top"]
        currentId: operatorState.audienceMarqueeAtTop ? "top" : "bottom"
        commitId: id => operatorState.audienceMarqueeAtTop = id === "top"
    }
    SettingsSliderRow {
        label: "Marquee speed"
        minimumValue: 1
        maximumValue: 120
        step: 1
        valueText: currentValue + " px/s"
        valueCharacters: 8
        currentValue: operatorState.audienceMarqueeSpeed
        commitValue: value => operatorState.audienceMarqueeSpeed = value
    }
    SettingsChoiceRow {
        label: "Direction"
        options: ["rightToLeft", "leftToRight"]
        currentId: operatorState.audienceMarqueeDirection
        commitId: id => operatorState.audienceMarqueeDirection = id
    }
    SettingsColorTextRow {
        label: "Background colour"
        currentColor: operatorState.audienceMarqueeBackgroundColor
        commitColor: text => operatorState.audienceMarqueeBackgroundColor = text
    }
    SettingsColorTextRow {
        label: "Text colour"
        currentColor: operatorState.audienceMarqueeTextColor
        commitColor: text => operatorState.audienceMarqueeTextColor = text
    }

    SettingsSectionHeader { text: "Audience Messages" }
    SettingsSliderRow {
        label: "Text shadow"
        step: 0.05
        currentValue: operatorState.audienceTextShadowStrength
        commitValue: value => operatorState.audienceTextShadowStrength = value
    }
    Repeater {
        model: operatorState.audienceTextFields.length // A new text must not rebuild the block that it is typed in.

        AudienceMessageSettings {}
    }

    SettingsSectionHeader { text: "Danger Zone" }
    SettingsNote {
        text: "Reset Audience returns the Audience window fields back to basics."
        color: KestThemeLibrary.themeTextColor("#ffb86b")
    }
    SettingsButton {
        text: "Reset Audience"
        leastWidth: 132
        destructive: true
        helpText: "Reset all audience display settings to defaults."
        onClicked: pane.resetRequested()
    }
}
