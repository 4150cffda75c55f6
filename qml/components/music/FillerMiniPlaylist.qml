pragma ComponentBehavior: Bound
import QtQuick

/// The tracks that a deck can still play, with its current one marked. A double click loads a track.
Rectangle {
    id: shortList

    required property MusicDeck deck
    readonly property int minimumHeight: 44 ///< One row.

    radius: 5
    color: operatorState.surfaceColor

    TrackList {
        id: miniPlaylist

        anchors { fill: parent; margins: 8 }
        model: shortList.deck.deckA ? operatorState.fillerDeckATrackModel : operatorState.fillerDeckBTrackModel

        delegate: TrackRow {
            compact: true
            selected: path === shortList.deck.path
            onLoadRequested: operatorState.loadFillerPlaylistTrackForDeck(index, shortList.deck.deckA)
            onCarried: active => miniPlaylist.carry(active ? mouseArea : null, trackTitle)
        }
    }
}
