pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts

/// One deck with its equalizer, and the playlist beside it: on the right of deck A, on the left of deck B.
Item {
    id: expanded

    required property MusicDeck deck
    property bool compact: false
    property TrackSelection selection: null ///< For the editor of the full form.

    signal tracksRequested()
    signal actionsRequested()

    /// A low panel has no room for the equalizer under the card. It then stands in the playlist's place.
    readonly property bool low: compact && height < card.implicitHeight + 8 + 92

    Layout.fillWidth: true
    Layout.fillHeight: true

    Item {
        id: controls

        x: expanded.deck.deckA ? 0 : expanded.width - width
        width: Math.round((expanded.width - 10) * (expanded.low ? 0.45 : 0.6))
        height: expanded.height

        ColumnLayout {
            id: transport

            width: parent.width
            spacing: 8

            FillerDeckCard {
                id: card

                Layout.maximumHeight: expanded.height
                deck: expanded.deck
                compact: expanded.compact
            }
            DeckTransportStrip { visible: !expanded.compact; deck: expanded.deck }
            DeckControlStrip {
                visible: !expanded.compact
                deck: expanded.deck
                onActionsRequested: expanded.actionsRequested()
            }
        }
    }
    Loader {
        id: playlist

        x: expanded.deck.deckA ? expanded.width - width : 0
        width: expanded.width - controls.width - 10
        height: expanded.height
        visible: !expanded.low
        sourceComponent: expanded.compact ? shortList : editor
    }
    DeckEqualizerPanel {
        x: expanded.low ? playlist.x : controls.x
        y: expanded.low ? 0 : transport.height + 8
        width: expanded.low ? playlist.width : controls.width
        height: expanded.height - y
        deck: expanded.deck
    }
    DeckDropArea { anchors.fill: parent; deckA: expanded.deck.deckA }

    Component { id: shortList; FillerMiniPlaylist { deck: expanded.deck } }
    Component {
        id: editor

        PlaylistEditor { deck: expanded.deck; selection: expanded.selection; onTracksRequested: expanded.tracksRequested() }
    }
}
