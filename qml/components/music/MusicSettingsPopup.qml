pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import "MusicRules.js" as Rules

/// Mode, fades and volume of the Music.
MusicPopup {
    id: popup

    readonly property var modes: ["off", "manual", "between", "continuous"]

    component Caption: ThemeText {
        color: operatorState.textSecondaryColor
        font.pixelSize: KestThemeLibrary.scaled(13)
    }
    component FadeSlider: OperatorSlider {
        Layout.fillWidth: true
        from: 0
        to: 12
        stepSize: 0.5
    }

    title: "Music Settings"
    width: parent.width
    padding: 16

    Caption { text: "Mode" }
    OperatorComboBox {
        objectName: "fillerSettingsMode"
        Layout.fillWidth: true
        model: ["Off", "Manual", "Between Singers", "Continuous"]
        currentIndex: popup.modes.indexOf(Rules.shownMode(operatorState.fillerMode))
        onActivated: index => operatorState.fillerMode = popup.modes[index]
    }
    OperatorCheckBox {
        Layout.fillWidth: true
        text: "Shuffle"
        checked: operatorState.fillerShuffle
        onToggled: operatorState.fillerShuffle = checked
    }
    OperatorCheckBox {
        Layout.fillWidth: true
        text: "Show deck EQ"
        checked: operatorState.showFillerDeckEqualizer
        onToggled: Rules.showDeckEqualizer(operatorState, checked)
    }
    Caption { text: "Fade In  " + operatorState.fillerFadeInSeconds.toFixed(1) + "s" }
    FadeSlider { value: operatorState.fillerFadeInSeconds; onMoved: operatorState.fillerFadeInSeconds = value }
    Caption { text: "Fade Out  " + operatorState.fillerFadeOutSeconds.toFixed(1) + "s" }
    FadeSlider { value: operatorState.fillerFadeOutSeconds; onMoved: operatorState.fillerFadeOutSeconds = value }
    Caption { text: "Volume  " + Math.round(100 * operatorState.fillerVolume) + "%" }
    OperatorSlider {
        Layout.fillWidth: true
        stepSize: 0.01
        value: operatorState.fillerVolume
        onMoved: operatorState.fillerVolume = value
    }
}
