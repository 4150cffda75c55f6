#pragma once
#include "music/MusicState.h"

#include <QList>
#include <QMap>

namespace kest::qtquick {

using Playlists = QMap<QString, QStringList>;

QString defaultFillerPlaylistName();
QString normalizedFillerPlaylistName(const QString &name);
QStringList sortedFillerPlaylistNames(const Playlists &playlists);
/// Where the tracks of a restored event belong: in the playlist that holds just these, else in the selected one if that
/// is empty, else in a new one. No saved playlist is overwritten.
QString playlistForRestoredTracks(const Playlists &playlists, const QString &selected, const QStringList &tracks);

bool isPlaylistFull(const QStringList &tracks);
/// Those of `paths` that the playlist lacks, whatever their case, and as many as it has room for.
QStringList newFillerTracks(const QStringList &tracks, const QStringList &paths);

/// Where the track of row `index` stands once the one of row `from` has moved to row `to`.
int indexAfterMove(int index, int from, int to);

struct TracksRemoval
{
    QStringList tracks;
    int removed = 0;
    PerDeck<int> deckIndex;        ///< Afterwards; -1 for a deck whose track went.
    bool deckTrackRemoved = false; ///< Of either deck.
    int deckAReplacement = -1;     ///< What stands where the removed tracks stood, for a deck A left without one.
};
/// Rows outside the list and repeats do not count.
TracksRemoval fillerTracksRemoval(const QStringList &tracks, QList<int> rows, PerDeck<int> deckIndex);

} // namespace kest::qtquick
