import QtQuick
import QtQuick.Layouts

SettingsPane {
    SettingsSectionHeader { text: "Playback"; gapAbove: 0 }
    SettingsSliderRow {
        label: "Karaoke volume"
        currentValue: operatorState.musicVolume
        commitValue: value => operatorState.musicVolume = value
    }
    SettingsSliderRow {
        label: "Startup karaoke volume"
        objectName: "masterVolumeAtStartupSetting"
        currentValue: operatorState.masterVolumeAtStartup
        commitValue: value => operatorState.masterVolumeAtStartup = value
    }
    SettingsNote {
        text: "Sets the main playback volume when Kest opens, including when restoring a session."
        font.pixelSize: KestThemeLibrary.smallPixelSize
    }
    SettingsSliderRow {
        label: "Playback tempo"
        minimumValue: 0.5
        maximumValue: 1.5
        step: 0.05
        valueText: currentValue.toFixed(2) + "x"
        currentValue: operatorState.playbackTempo
        commitValue: value => operatorState.playbackTempo = value
    }
    SettingsRow {
        id: keyShift

        readonly property int semitones: operatorState.playbackKeySemitones

        label: "Key shift"

        SettingsButton {
            text: "-"
            leastWidth: 36
            helpText: KestHelpLibrary.tip("keyDown")
            enabled: keyShift.semitones > -6
            onClicked: operatorState.playbackKeySemitones = keyShift.semitones - 1
        }
        SettingsText {
            Layout.preferredWidth: Math.max(120, 7.4 * font.pixelSize)
            text: (keyShift.semitones > 0 ? "+" : "") + keyShift.semitones + " semitones"
            font.family: KestThemeLibrary.monospaceFont
            horizontalAlignment: Text.AlignHCenter
        }
        SettingsButton {
            text: "+"
            leastWidth: 36
            helpText: KestHelpLibrary.tip("keyUp")
            enabled: keyShift.semitones < 6
            onClicked: operatorState.playbackKeySemitones = keyShift.semitones + 1
        }
        SettingsButton { text: "Reset"; onClicked: operatorState.resetPlaybackAdjustments() }
    }

    SettingsSectionHeader { text: "Playback Controls" }
    SettingsNumberRow {
        label: "Jog interval"
        minimumValue: 1
        maximumValue: 60
        unit: "seconds"
        currentValue: operatorState.jogSeconds
        commitValue: value => operatorState.jogSeconds = value
    }
    SettingsNumberRow {
        label: "Start skip"
        minimumValue: 0
        maximumValue: 10
        unit: "seconds"
        currentValue: operatorState.karaokeSkipSeconds
        commitValue: value => operatorState.karaokeSkipSeconds = value
    }
    SettingsOptionRow {
        label: "Show remaining playback time"
        checked: operatorState.showRemainingTime
        commitChecked: on => operatorState.showRemainingTime = on
    }

    SettingsSectionHeader { text: "Transport Safety" }
    SettingsChoiceRow {
        label: "Play/stop protection"
        options: ["none", "confirmation", "doubleClick"]
        currentId: operatorState.startStopProtection
        commitId: id => operatorState.startStopProtection = id
    }

    SettingsSectionHeader { text: "GO / NO GO Colors" }
    SettingsColorTextRow {
        label: "GO"
        currentColor: operatorState.playbackGoColor
        commitColor: text => operatorState.playbackGoColor = text
    }
    SettingsColorTextRow {
        label: "NO GO"
        currentColor: operatorState.playbackNoGoColor
        commitColor: text => operatorState.playbackNoGoColor = text
    }
    SettingsColorTextRow {
        label: "HOT / playing"
        currentColor: operatorState.playbackHotColor
        commitColor: text => operatorState.playbackHotColor = text
    }

    SettingsSectionHeader { text: "Queue and Rotation" }
    SettingsOptionRow {
        label: "Remove loaded songs from queue"
        checked: operatorState.queueRemovesLoadedSongs
        commitChecked: on => operatorState.queueRemovesLoadedSongs = on
    }
    SettingsChoiceRow {
        label: "Move singer after"
        options: ["playbackEnds", "playbackStarts"]
        currentId: operatorState.moveSingerToBottomWhenLive ? "playbackStarts" : "playbackEnds"
        commitId: id => operatorState.moveSingerToBottomWhenLive = id === "playbackStarts"
    }

    SettingsSectionHeader { text: "Fast Add Workflow" }
    SettingsOptionRow {
        label: "Open song picker after singer add"
        checked: operatorState.autoOpenSongPickerAfterSingerAdd
        commitChecked: on => operatorState.autoOpenSongPickerAfterSingerAdd = on
    }
    SettingsOptionRow {
        label: "Close song picker after queueing"
        checked: operatorState.closeSongPickerAfterQueue
        commitChecked: on => operatorState.closeSongPickerAfterQueue = on
    }
    SettingsOptionRow {
        label: "Title-case singer names"
        checked: operatorState.titleCaseSingerNames
        commitChecked: on => operatorState.titleCaseSingerNames = on
    }

    SettingsSectionHeader { text: "Crossfade" }
    SettingsOptionRow {
        label: "Fade singer songs"
        checked: operatorState.crossfadeEnabled
        commitChecked: on => operatorState.crossfadeEnabled = on
    }
    SettingsNumberRow {
        label: "Intro fade"
        enabled: operatorState.crossfadeEnabled
        minimumValue: 0
        maximumValue: 30
        unit: "seconds"
        currentValue: operatorState.introFadeSeconds
        commitValue: value => operatorState.introFadeSeconds = value
    }
    SettingsNumberRow {
        label: "Outro fade"
        enabled: operatorState.crossfadeEnabled
        minimumValue: 0
        maximumValue: 30
        unit: "seconds"
        currentValue: operatorState.outroFadeSeconds
        commitValue: value => operatorState.outroFadeSeconds = value
    }

    SettingsSectionHeader { text: "Equalizer" }
    SettingsOptionRow {
        label: "Link EQ bands"
        checked: operatorState.equalizerBandsLocked
        commitChecked: on => operatorState.equalizerBandsLocked = on
    }
    SettingsOptionRow {
        label: "Save EQ per singer"
        checked: operatorState.equalizerProfilesPersist
        commitChecked: on => operatorState.equalizerProfilesPersist = on
    }
    SettingsOptionRow {
        label: "Reset EQ when singer or Music changes"
        checked: operatorState.equalizerResetOnProfileChange
        commitChecked: on => operatorState.equalizerResetOnProfileChange = on
    }
}
