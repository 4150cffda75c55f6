pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// The row of Music options that stays when the panel is collapsed.
RowLayout {
    id: header

    required property MusicOptions options
    required property bool revealed

    signal windowRequested()

    /// A narrow row gives up the icons, and a very narrow one the words, before any is cut off.
    readonly property string labelMode: width < 0.8 * longestLabels.width + 60 ? "icon"
                                        : operatorState.fillerCommandLabelMode === "both" && width < longestLabels.width + 200
                                        ? "text" : operatorState.fillerCommandLabelMode

    // The options share the row, each at least as wide as its words while there is room.
    component Selector: MusicButton {
        Layout.fillWidth: true
        Layout.minimumWidth: Math.round(42 * operatorState.interfaceControlWidthScale)
        Layout.preferredWidth: implicitWidth
        commandLabelMode: header.labelMode
        fitText: true
    }

    Layout.fillHeight: false
    clip: true

    TextMetrics {
        id: longestLabels

        text: "A+EQ ⇥  Between A↔B  Transition Off ↺  Retain 123  In Order"
        font { family: KestThemeLibrary.bodyFont; pixelSize: operatorState.interfacePanelControlFontSize }
    }
    MusicButton {
        baseWidth: 28
        borderless: true
        commandText: header.revealed ? "Collapse" : "Reveal"
        commandIcon: header.revealed ? "v" : ">"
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
        helpText: "Choose when background music plays"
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
        helpText: "Choose what happens to played songs"
        onClicked: header.options.cycleTrackBehavior()
    }
    Selector {
        objectName: "fillerOrderSelector"
        commandText: header.options.orderLabel
        commandIcon: operatorState.fillerShuffle ? "⤨" : "123"
        helpText: "Choose playlist order"
        onClicked: header.options.toggleOrder()
    }
    MusicButton {
        baseWidth: 34
        borderless: true
        commandText: "Open"
        commandIcon: "⌜⌟"
        onClicked: header.windowRequested()
    }
}
