#include "music/MusicPlaylists.h"

#include "music/MusicDecks.h"
#include "recovery/EventRecovery.h"

namespace kest::qtquick {

// --- Keeping everything in step --------------------------------------------------------------------------------------

void MusicPlaylists::sanitizeFillerSelection()
{
    settings.fillerPlaylists[settings.fillerPlaylistName] = settings.fillerTracks;
}

void MusicPlaylists::setTracks(const QStringList &tracks)
{
    if (tracks != settings.fillerTracks)
        ++m_edits;
    settings.fillerTracks = tracks;
}

void MusicPlaylists::showTracks()
{
    sanitizeFillerSelection();
    m_rows->show(settings.fillerTracks);
    const PerDeck<QSet<QString>> consumed = consumedTracks();
    for (const DeckId id : bothDecks)
        m_deckRows[id]->show(fillerDeckTrackList(settings.fillerTracks, consumed[id]));
}

/// Ends every edit of the operator's. The saved event holds the tracks too, and would bring the old ones back.
void MusicPlaylists::commit(const QString &status)
{
    showTracks();
    m_features.music->followTracks();
    saveSoon();
    m_features.recovery->autosaveSoon();
    tell(status);
}

void MusicPlaylists::followSettings()
{
    if (settings.fillerTracks != m_rows->tracks())
        ++m_edits;
    showTracks();
    m_features.music->followSettings();
}

PerDeck<QSet<QString>> MusicPlaylists::consumedTracks() const
{
    if (!m_features.music->consumesTracks())
        return {};
    return {settings.deckAConsumedTracks, settings.deckBConsumedTracks};
}

void MusicPlaylists::forgetConsumedTracks()
{
    settings.deckAConsumedTracks.clear();
    settings.deckBConsumedTracks.clear();
    showTracks();
}

void MusicPlaylists::setConsumedTracks(const PerDeck<QSet<QString>> &consumed)
{
    if (consumed.a == settings.deckAConsumedTracks && consumed.b == settings.deckBConsumedTracks)
        return;
    settings.deckAConsumedTracks = consumed.a;
    settings.deckBConsumedTracks = consumed.b;
    showTracks();
}

// --- Tracks ----------------------------------------------------------------------------------------------------------

void MusicPlaylists::removeFillerTrack(int index)
{
    removeRows({index}, false);
}

void MusicPlaylists::removeFillerTracks(const QVariantList &indexes)
{
    QList<int> rows;
    for (const QVariant &index : indexes) {
        bool isNumber = false;
        if (const int row = index.toInt(&isNumber); isNumber)
            rows.append(row);
    }
    removeRows(rows, true);
}

void MusicPlaylists::removeRows(const QList<int> &rows, bool cueEmptyDeckB)
{
    MusicDecks &decks = *m_features.music;
    const TracksRemoval removal =
        fillerTracksRemoval(settings.fillerTracks, rows, {decks.fillerDeckAIndex(), decks.fillerDeckBIndex()});
    if (removal.removed == 0)
        return;
    if (removal.deckTrackRemoved)
        decks.silence();
    setTracks(removal.tracks);
    const bool replaced = removal.deckAReplacement >= 0;
    decks.cueTracks(replaced ? removal.deckAReplacement : removal.deckIndex.a, removal.deckIndex.b);
    const bool sameTrack = removal.deckIndex.b == removal.deckAReplacement; // it would play twice in a row
    if (cueEmptyDeckB ? removal.deckIndex.b < 0 || sameTrack : replaced)
        decks.cueFillerDeckB();
    commit(removal.removed == 1 ? u"Removed Music track"_s : u"Removed %1 Music tracks"_s.arg(removal.removed));
}

void MusicPlaylists::moveFillerTrack(int index, int direction)
{
    if (direction != 0 && index >= 0 && index < fillerTrackCount())
        moveFillerTrackBefore(index, direction < 0 ? index - 1 : index + 2);
}

void MusicPlaylists::moveFillerTrackBefore(int index, int target)
{
    const int to = target > index ? target - 1 : target;
    if (std::min(index, to) < 0 || std::max(index, to) >= fillerTrackCount() || to == index)
        return;
    QStringList tracks = settings.fillerTracks;
    tracks.move(index, to);
    setTracks(tracks);
    MusicDecks &decks = *m_features.music;
    decks.cueTracks(indexAfterMove(decks.fillerDeckAIndex(), index, to),
                    indexAfterMove(decks.fillerDeckBIndex(), index, to));
    commit(u"Moved Music track"_s);
}

// --- Playlists -------------------------------------------------------------------------------------------------------

void MusicPlaylists::switchToPlaylist(const QString &name)
{
    if (settings.fillerPlaylists.contains(settings.fillerPlaylistName)) // unless it was just deleted
        sanitizeFillerSelection();
    MusicDecks &decks = *m_features.music;
    decks.silence();
    settings.fillerPlaylistName = name;
    setTracks(settings.fillerPlaylists.value(name));
    decks.cueTracks(settings.fillerTracks.isEmpty() ? -1 : 0, -1);
    decks.cueFillerDeckB();
    showTracks();
}

void MusicPlaylists::restoreTracks(const QStringList &tracks)
{
    if (tracks.isEmpty() || tracks == settings.fillerTracks)
        return;
    sanitizeFillerSelection();
    switchToPlaylist(playlistForRestoredTracks(settings.fillerPlaylists, settings.fillerPlaylistName, tracks));
    setTracks(tracks);
    showTracks();
}

void MusicPlaylists::addPlaylists(const Playlists &playlists)
{
    constexpr int longestStem = 70; // A name has 80 characters at most.
    const QList<QStringList> present = settings.fillerPlaylists.values();
    for (auto playlist = playlists.begin(); playlist != playlists.end(); ++playlist) {
        if (present.contains(*playlist))
            continue;
        QString name = playlist.key();
        for (int number = 2; settings.fillerPlaylists.contains(name); ++number)
            name = u"%1 %2"_s.arg(playlist.key().left(longestStem).trimmed()).arg(number);
        settings.fillerPlaylists[name] = *playlist;
    }
}

void MusicPlaylists::selectFillerPlaylist(const QString &name)
{
    const QString wanted = normalizedFillerPlaylistName(name);
    if (!settings.fillerPlaylists.contains(wanted))
        return;
    switchToPlaylist(wanted);
    commit(u"Selected Music playlist: %1"_s.arg(wanted));
}

void MusicPlaylists::createFillerPlaylist(const QString &name)
{
    const QString wanted = normalizedFillerPlaylistName(name);
    if (settings.fillerPlaylists.contains(wanted)) {
        selectFillerPlaylist(wanted);
        return;
    }
    switchToPlaylist(wanted);
    commit(u"Created Music playlist: %1"_s.arg(wanted));
}

void MusicPlaylists::renameFillerPlaylist(const QString &name)
{
    const QString wanted = normalizedFillerPlaylistName(name);
    if (wanted == settings.fillerPlaylistName)
        return;
    if (settings.fillerPlaylists.contains(wanted)) {
        tell(u"A Music playlist with that name already exists"_s);
        return;
    }
    settings.fillerPlaylists.remove(std::exchange(settings.fillerPlaylistName, wanted));
    commit(u"Renamed Music playlist: %1"_s.arg(wanted));
}

void MusicPlaylists::deleteFillerPlaylist()
{
    settings.fillerPlaylists.remove(settings.fillerPlaylistName);
    switchToPlaylist(fillerPlaylistNames().value(0, defaultFillerPlaylistName()));
    commit(u"Deleted Music playlist"_s);
}

} // namespace kest::qtquick
