pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Controls.Basic
import QtQuick.Layouts

/// The title of the Music window, with the view, the options and the order in its middle.
DialogHeader {
    id: header

    required property MusicOptions options
    required property bool audible

    signal settingsRequested()

    readonly property string optionLabelMode: width < 820 ? "icon" : operatorState.fillerCommandLabelMode

    component Option: OperatorButton {
        property int wordedWidth: 42

        Layout.preferredWidth: commandLabelMode === "icon" ? 42 : Math.max(wordedWidth, implicitWidth)
        Layout.preferredHeight: 34
        commandLabelMode: header.optionLabelMode
    }

    objectName: "fillerDialogHeader"
    title: "Music"
    subtitle: operatorState.fillerTrackCount + " tracks  |  " + (audible ? "playing" : "paused")
    centerActions: true

    actions: [
        Option {
            objectName: "fillerDialogDeckModeSelector"
            wordedWidth: 120
            commandText: "Deck view: " + header.options.deckViewModeLabel
            commandIcon: "D"
            onClicked: operatorState.cycleFillerDeckView()
        },
        Option {
            objectName: "fillerDialogActions"
            commandText: "Music options"
            commandIcon: "..."
            commandLabelMode: "icon"
            hoverEnabled: !optionsMenu.visible // its tooltip would cover the first entry
            onClicked: optionsMenu.popup(0, height)

            OperatorContextMenu {
                id: optionsMenu

                MenuItem { text: "View: " + header.options.deckViewModeLabel; onTriggered: operatorState.cycleFillerDeckView() }
                MenuItem { text: "Mode: " + header.options.modeLabel; onTriggered: header.options.cycleFillerMode() }
                MenuItem { text: "Playlist order: " + header.options.orderLabel; onTriggered: header.options.toggleOrder() }
                MenuItem {
                    text: "Played songs: " + header.options.trackBehaviorLabel
                    onTriggered: header.options.cycleTrackBehavior()
                }
                MenuItem {
                    text: "Auto-transition: " + header.options.transitionLabel
                    enabled: header.options.dual
                    onTriggered: header.options.toggleTransition()
                }
                MenuSeparator {}
                MenuItem { text: "Settings"; onTriggered: header.settingsRequested() }
            }
        },
        Option {
            objectName: "fillerDialogOrderSelector"
            wordedWidth: 142
            commandText: "Playlist order: " + header.options.orderLabel
            commandIcon: "S"
            onClicked: header.options.toggleOrder()
        }
    ]
}
