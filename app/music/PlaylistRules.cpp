#include "music/PlaylistRules.h"

#include "base/EventReader.h"
#include "base/Literals.h"

#include <algorithm>

namespace kest::qtquick {

QString defaultFillerPlaylistName()
{
    return coreText(kest_filler_default_playlist_name());
}

QString normalizedFillerPlaylistName(const QString &name)
{
    return coreText(kest_settings_normalize_playlist_name(name.toUtf8()));
}

QStringList sortedFillerPlaylistNames(const Playlists &playlists)
{
    QStringList names = playlists.keys();
    names.sort(Qt::CaseInsensitive);
    return names;
}

QString playlistForRestoredTracks(const Playlists &playlists, const QString &selected, const QStringList &tracks)
{
    if (playlists.value(selected) == tracks)
        return selected;
    if (const QString same = playlists.key(tracks); !same.isEmpty())
        return same;
    if (playlists.value(selected).isEmpty())
        return selected;
    QString name = u"Restored"_s;
    for (int number = 2; playlists.contains(name); ++number)
        name = u"Restored %1"_s.arg(number);
    return name;
}

bool isPlaylistFull(const QStringList &tracks)
{
    return tracks.size() >= kest_core_limit_10000();
}

QStringList newFillerTracks(const QStringList &tracks, const QStringList &paths)
{
    const qsizetype room = kest_core_limit_10000() - tracks.size();
    QSet<QString> known;
    known.reserve(tracks.size() + paths.size());
    for (const QString &track : tracks)
        known.insert(track.toCaseFolded());
    QStringList added;
    for (const QString &path : paths) {
        if (added.size() >= room)
            break;
        const qsizetype before = known.size();
        known.insert(path.toCaseFolded());
        if (known.size() > before)
            added.append(path);
    }
    return added;
}

int indexAfterMove(int index, int from, int to)
{
    if (index == from)
        return to;
    if (from < index && index <= to)
        return index - 1;
    return to <= index && index < from ? index + 1 : index;
}

TracksRemoval fillerTracksRemoval(const QStringList &tracks, QList<int> rows, PerDeck<int> deckIndex)
{
    rows.removeIf([&tracks](int row) { return row < 0 || row >= tracks.size(); });
    std::ranges::sort(rows);
    const auto goes = [&rows](int row) { return std::ranges::binary_search(rows, row); };

    TracksRemoval removal;
    removal.deckIndex = {-1, -1};
    for (int row = 0; row < tracks.size(); ++row) {
        if (goes(row))
            continue;
        for (const DeckId id : bothDecks) {
            if (deckIndex[id] == row)
                removal.deckIndex[id] = int(removal.tracks.size());
        }
        removal.tracks.append(tracks[row]);
    }
    removal.removed = int(tracks.size() - removal.tracks.size());
    removal.deckTrackRemoved = goes(deckIndex.a) || goes(deckIndex.b);
    if (removal.deckTrackRemoved && removal.deckIndex.a < 0)
        removal.deckAReplacement = std::min(int(removal.tracks.size()) - 1, rows.first());
    return removal;
}

} // namespace kest::qtquick
