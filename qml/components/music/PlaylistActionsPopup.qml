pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// Adding to the playlist, stopping and ejecting a deck, and making, renaming and deleting playlists.
MusicPopup {
    id: popup

    required property MusicDeck deck

    signal folderRequested()
    signal tracksRequested()

    component Command: OperatorButton {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
        Layout.preferredHeight: operatorState.interfaceControlHeight
        commandLabelMode: "text"
        onClicked: popup.close()
    }
    component Rule: Rectangle {
        Layout.fillWidth: true
        implicitHeight: 1
        color: operatorState.borderColor
    }

    function takeName(): string {
        const name = nameDraft.text
        nameDraft.clear()
        return name
    }

    title: "Playlist Actions"
    width: Math.min(460, parent.width - 32)
    padding: 14

    RowLayout {
        Command { commandText: "Add Folder"; commandIcon: "+F"; onClicked: popup.folderRequested() }
        Command { commandText: "Add Tracks"; commandIcon: "+"; onClicked: popup.tracksRequested() }
    }
    Rule {}
    RowLayout {
        Command { commandText: "Stop Deck"; commandIcon: "[]"; onClicked: operatorState.stopFillerDeck(popup.deck.deckA) }
        Command { commandText: "Eject Deck"; commandIcon: "^"; onClicked: operatorState.ejectFillerDeck(popup.deck.deckA) }
    }
    Command {
        visible: operatorState.fillerDeckMode === "dual"
        commandText: popup.deck.autoFadeCommand
        commandIcon: "A"
        onClicked: operatorState.toggleFillerDeckAutoFade(popup.deck.deckA)
    }
    Rule {}
    OperatorTextField {
        id: nameDraft

        objectName: "stripPlaylistNameDraft"
        Layout.fillWidth: true
        Layout.preferredHeight: operatorState.interfaceControlHeight
        placeholderText: "Playlist name"
        selectByMouse: true
    }
    RowLayout {
        Command { commandText: "New"; commandIcon: "+"; onClicked: operatorState.createFillerPlaylist(popup.takeName()) }
        Command {
            enabled: nameDraft.text.trim() !== ""
            commandText: "Rename"
            commandIcon: "R"
            onClicked: operatorState.renameFillerPlaylist(popup.takeName())
        }
    }
    Command {
        enabled: popup.visible && (operatorState.fillerPlaylistNames.length > 1 || operatorState.fillerTrackCount > 0)
        destructive: true
        commandText: "Delete Playlist"
        commandIcon: "x"
        onClicked: operatorState.deleteFillerPlaylist()
    }
}
