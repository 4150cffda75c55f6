pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// A deck at full size, over the playlist editor.
Item {
    id: column

    required property MusicDeck deck
    required property TrackSelection selection

    signal tracksRequested()
    signal actionsRequested()

    Layout.fillWidth: true
    Layout.fillHeight: true

    ColumnLayout {
        anchors.fill: parent
        spacing: 10

        FillerDeckCard { deck: column.deck; compact: false }
        DeckTransportStrip { deck: column.deck }
        DeckControlStrip { deck: column.deck; onActionsRequested: column.actionsRequested() }
        PlaylistEditor { deck: column.deck; selection: column.selection; onTracksRequested: column.tracksRequested() }
    }
    DeckDropArea { anchors.fill: parent; deckA: column.deck.deckA }
}
