pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// A deck in the panel: its card, over its short list where there is room for one.
Item {
    id: slot

    required property MusicDeck deck

    Layout.fillWidth: true
    Layout.fillHeight: true

    FillerDeckCard {
        id: card

        objectName: slot.deck.deckA ? "fillerCardA" : "fillerCardB"
        width: slot.width
        height: Math.min(implicitHeight, slot.height)
        deck: slot.deck
        compact: true
    }
    FillerMiniPlaylist {
        anchors { fill: parent; topMargin: card.height + 8 }
        visible: height >= minimumHeight
        deck: slot.deck
    }
    DeckDropArea { anchors.fill: parent; deckA: slot.deck.deckA }
}
