pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The row of Music options that stays when the panel is collapsed.
RowLayout {
    id: header

    required property MusicOptions options
    required property bool revealed

    /// A narrow row gives up the words, a wider one the icons, before any is cut off.
    readonly property string labelMode: width < longestLabels.width + 80 ? "icon"
                                        : operatorState.fillerCommandLabelMode === "both" && width < longestLabels.width + 200
                                        ? "text" : operatorState.fillerCommandLabelMode

    // The options share the row, each at least as wide as its words while there is room.
    component Selector: MusicButton {
        Layout.fillWidth: true
        Layout.minimumWidth: Math.round(42 * operatorState.interfaceControlWidthScale)
        Layout.preferredWidth: implicitWidth
        commandLabelMode: header.labelMode
    }

    Layout.fillHeight: false
    clip: true

    TextMetrics {
        id: longestLabels

        text: "A+EQ ###Between ###Transition Off ###Retain ###In Order"
        font { family: KestThemeLibrary.bodyFont; pixelSize: operatorState.interfacePanelControlFontSize }
    }
    MusicButton {
        baseWidth: 28
        borderless: true
        commandText: header.revealed ? "Collapse" : "Reveal"
        commandIcon: header.revealed ? "▾" : "▸"
        helpText: header.revealed ? "Hide Music controls" : "Show Music controls"
        onClicked: operatorState.fillerPanelCollapsed = header.revealed
    }
    Selector {
        objectName: "fillerDeckModeSelector"
        commandText: header.options.deckViewModeLabel
        commandLabelMode: "text"
        helpText: "Change the Music deck view"
        onClicked: operatorState.cycleFillerDeckView()
    }
    Selector {
        objectName: "fillerModeSelector"
        commandText: header.options.modeLabel
        commandIcon: header.options.modeIcon
        helpText: "When Music plays: " + header.options.modeLabel
        onClicked: header.options.cycleFillerMode()
    }
    Selector {
        objectName: "fillerTransitionSelector"
        visible: header.options.dual
        commandText: "Transition " + header.options.transitionLabel
        commandIcon: "A↔B"
        helpText: "Auto-switch at song end; Next hands off to the other deck's selected song"
        onClicked: header.options.toggleTransition()
    }
    Selector {
        objectName: "fillerTrackBehaviorSelector"
        commandText: header.options.trackBehaviorLabel
        commandIcon: header.options.deletes ? "×" : "↺"
        helpText: "Played songs: " + header.options.trackBehaviorLabel
        onClicked: header.options.cycleTrackBehavior()
    }
    Selector {
        objectName: "fillerOrderSelector"
        commandText: header.options.orderLabel
        commandIcon: operatorState.fillerShuffle ? "⤨" : "123"
        helpText: "Playlist order: " + header.options.orderLabel
        onClicked: header.options.toggleOrder()
    }
    MusicButton {
        baseWidth: 34
        borderless: true
        commandText: "Open"
        commandIcon: "⌜⌟"
        onClicked: operatorState.showFillerDialog()
    }
}
