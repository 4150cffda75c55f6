pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Under a deck in the Music window: the choice of the playlist, its actions, and the deck's end fade.
Item {
    id: strip

    required property MusicDeck deck

    signal actionsRequested()

    // A text changes only when the names do. A new list with every notification would rebuild the open picker.
    readonly property string joinedNames: operatorState.fillerPlaylistNames.join("\n")
    readonly property var names: joinedNames.split("\n")

    Layout.fillWidth: true
    implicitHeight: operatorState.interfaceControlHeight + 18

    RowLayout {
        anchors { fill: parent; margins: 8 }
        spacing: 8

        OperatorComboBox {
            id: stripPlaylistPicker

            function followPlaylist() {
                currentIndex = Qt.binding(() => Math.max(0, strip.names.indexOf(operatorState.fillerPlaylistName)))
            }

            Layout.fillWidth: true
            Layout.preferredHeight: operatorState.interfaceControlHeight
            model: strip.names
            Accessible.name: "Music playlist"
            onActivated: index => {
                operatorState.selectFillerPlaylist(strip.names[index])
                followPlaylist()
            }
            onModelChanged: followPlaylist()
            Component.onCompleted: followPlaylist()
        }
        MusicButton {
            objectName: "playlistToolsButton"
            baseWidth: 44
            bottomRuleOnly: true
            commandText: "Playlist actions"
            commandIcon: "..."
            onClicked: strip.actionsRequested()
        }
        MusicButton {
            objectName: strip.deck.deckA ? "fillerAutoFadeA" : "fillerAutoFadeB"
            visible: operatorState.fillerDeckMode === "dual"
            baseWidth: 44
            bottomRuleOnly: true
            selected: strip.deck.autoFade
            commandText: strip.deck.autoFadeCommand
            commandIcon: "A"
            onClicked: operatorState.toggleFillerDeckAutoFade(strip.deck.deckA)
        }
    }
}
