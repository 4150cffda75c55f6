// Files and folders on their way into the playlist. One job at a time works through them, however many were chosen.
#include "music/MusicPlaylists.h"

#include "music/MusicDecks.h"
#include "platform/LocalPaths.h"

#include <QFileInfo>
#include <QTimer>

namespace kest::qtquick {

void MusicPlaylists::addFillerTrack(const QString &path)
{
    requestImport(localPathFromUrlText(path), false, std::nullopt);
}

void MusicPlaylists::addFillerFolder(const QString &path)
{
    requestImport(localPathFromUrlText(path), true, std::nullopt);
}

void MusicPlaylists::addFillerPath(const QString &path)
{
    const QString local = localPathFromUrlText(path);
    requestImport(local, QFileInfo(local).isDir(), std::nullopt);
}

void MusicPlaylists::addFillerPathToDeck(const QString &path, bool deckA)
{
    const QString local = localPathFromUrlText(path);
    requestImport(local, QFileInfo(local).isDir(), deckFromFlag(deckA));
}

void MusicPlaylists::requestImport(const QString &path, bool isFolder, std::optional<DeckId> deck)
{
    if (m_features.shuttingDown)
        return;
    m_imports.append({path, isFolder, deck, settings.fillerPlaylistName, m_edits});
    if (isFolder)
        tell(u"Scanning Music folder..."_s);
    startImports();
}

void MusicPlaylists::startImports()
{
    if (m_importJob.isRunning() || m_imports.isEmpty())
        return;
    inBackground<QList<FoundTracks>>(
        m_importJob,
        [imports = m_imports](const std::atomic_bool &cancel) {
            QList<FoundTracks> found;
            for (const Import &import : imports)
                found.append(import.isFolder ? scanFillerFolder(import.path, cancel) : checkFillerTrack(import.path));
            return found;
        },
        [this](const QList<FoundTracks> &found) { finishImports(found); },
        [this](const QString &why) {
            tell(why);
            QTimer::singleShot(500ms, &m_notify, [this] { startImports(); });
        });
}

void MusicPlaylists::finishImports(const QList<FoundTracks> &found)
{
    Imported outcome;
    for (const FoundTracks &tracks : found)
        takeImport(m_imports.takeFirst(), tracks, outcome);
    if (outcome.added)
        commit(outcome.report);
    else if (!outcome.report.isEmpty())
        tell(outcome.report);
    for (const DeckId id : bothDecks)
        m_features.music->loadFillerTrackToDeck(outcome.toLoad[id], id == DeckId::A);
    if (!outcome.refusal.isEmpty()) // last, or what did get in would hide it
        tell(outcome.refusal);
    startImports();
}

void MusicPlaylists::takeImport(const Import &import, const FoundTracks &found, Imported &outcome)
{
    const bool samePlaylist = import.playlistName == settings.fillerPlaylistName;
    const bool isPlainFile = !import.isFolder && !import.deck;
    if (isPlainFile && !samePlaylist)
        return;
    if (!found.error.isEmpty())
        outcome.refusal = found.error;
    else if (!isPlainFile && (!samePlaylist || import.edits != m_edits))
        outcome.refusal = import.isFolder ? u"Playlist changed; folder import cancelled"_s
                                          : u"Playlist changed; deck import cancelled"_s;
    else if (import.isFolder)
        takeFolder(import, found.tracks, outcome);
    else
        takeFile(import, found.tracks.first(), outcome);
}

void MusicPlaylists::takeFolder(const Import &import, const QStringList &paths, Imported &outcome)
{
    const QStringList added = newFillerTracks(settings.fillerTracks, paths);
    if (import.deck && added.isEmpty()) {
        outcome.refusal = u"No new Music tracks found"_s;
        return;
    }
    if (import.deck)
        outcome.toLoad[*import.deck] = fillerTrackCount();
    append(added, outcome);
    const int unplayed = bringBack(paths, outcome);
    if (!import.deck)
        m_features.music->cueFillerDeckB();
    outcome.report = u"Added %1 Music tracks"_s.arg(added.size() + unplayed);
}

void MusicPlaylists::takeFile(const Import &import, const QString &path, Imported &outcome)
{
    const int known =
        int(settings.fillerTracks.indexOf(path, 0, import.deck ? Qt::CaseSensitive : Qt::CaseInsensitive));
    if (known >= 0 && import.deck) {
        outcome.toLoad[*import.deck] = known;
    } else if (known >= 0 && bringBack({settings.fillerTracks[known]}, outcome) > 0) {
        outcome.report = u"Added Music track"_s;
        m_features.music->cueFillerDeckB();
    } else if (known >= 0) {
        outcome.refusal = u"Music track is already in the playlist"_s;
    } else if (isPlaylistFull(settings.fillerTracks)) {
        outcome.refusal = u"Music playlist is full"_s;
    } else {
        append({path}, outcome);
        outcome.report = u"Added Music track"_s;
        if (import.deck)
            outcome.toLoad[*import.deck] = fillerTrackCount() - 1;
        else
            m_features.music->cueFillerDeckB();
    }
}

void MusicPlaylists::append(const QStringList &paths, Imported &outcome)
{
    if (paths.isEmpty())
        return;
    MusicDecks &decks = *m_features.music;
    const bool wasEmpty = settings.fillerTracks.isEmpty();
    if (wasEmpty)
        decks.cueTracks(0, -1);
    settings.fillerTracks.append(paths);
    bringBack(paths, outcome);
    decks.switchOn(wasEmpty);
    outcome.added = true;
}

/// A track that is added anew is no longer used up. Tells how many were.
int MusicPlaylists::bringBack(const QStringList &paths, Imported &outcome)
{
    int unplayed = 0;
    for (const QString &path : paths) {
        const bool byA = settings.deckAConsumedTracks.remove(path), byB = settings.deckBConsumedTracks.remove(path);
        unplayed += byA || byB;
    }
    outcome.added |= unplayed > 0;
    return unplayed;
}

} // namespace kest::qtquick
