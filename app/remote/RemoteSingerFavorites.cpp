#include "remote/RemoteSingerFavorites.h"

#include "base/SingerNames.h"
#include "remote/RemoteStateReplies.h"

#include <QSet>

namespace kest::qtquick {

namespace {

constexpr qsizetype mostFavorites = 25;

struct RemoteSingerFavoriteCandidate
{
    int songId = 0;
    QString path;
    QString title;
    QString artist;
    QString source;
    int plays = 0;
    double lastPlayedAt = 0;
    bool available = false;

    void takeSong(const Song &song)
    {
        songId = song.id;
        path = song.path.left(remotePathMaximumLength);
        title = sanitizeRemoteText(song.title, remoteTextMaximumLength);
        artist = sanitizeRemoteText(song.artist, remoteTextMaximumLength);
    }
    QString key() const
    {
        return songId > 0 ? u"id:%1"_s.arg(songId)
                          : u"song:%1|%2|%3"_s.arg(path, title.toCaseFolded(), artist.toCaseFolded());
    }
};
using Candidate = RemoteSingerFavoriteCandidate;

Candidate savedFavorite(const QJsonObject &saved)
{
    Candidate candidate;
    candidate.takeSong({saved[u"songId"].toInt(),
                        saved[u"path"].toString(),
                        saved[u"title"].toString(),
                        saved[u"artist"].toString(),
                        {},
                        {}});
    candidate.source = u"account"_s;
    candidate.plays = std::max(0, saved[u"plays"].toInt());
    candidate.lastPlayedAt = saved[u"lastPlayedAt"].toDouble();
    return candidate;
}

QList<Candidate> mostSungFirst(const QList<HistoryEntry> &sung)
{
    QHash<QString, Candidate> bySong;
    for (const HistoryEntry &entry : sung) {
        Candidate latest;
        latest.takeSong(entry.song);
        Candidate &kept = bySong[latest.key()];
        latest.source = u"history"_s;
        latest.plays = kept.plays + 1;
        latest.lastPlayedAt = std::max(kept.lastPlayedAt, entry.playedAt);
        kept = latest;
    }
    QList<Candidate> candidates = bySong.values();
    std::ranges::sort(candidates, std::greater(),
                      [](const Candidate &candidate) { return std::pair(candidate.plays, candidate.lastPlayedAt); });
    return candidates;
}

/// By the path: a saved favourite has the song's id of another night.
void resolve(Candidate &candidate, const EventReader &event)
{
    const std::optional<Song> song =
        event.song(candidate.path.isEmpty() ? candidate.songId : event.songIdForPath(candidate.path));
    candidate.available = song.has_value();
    if (song)
        candidate.takeSong(*song);
}

QJsonObject favoriteRow(const Candidate &candidate)
{
    return {{u"songId"_s, candidate.songId},
            {u"title"_s, candidate.title.isEmpty() ? u"Saved favorite"_s : candidate.title},
            {u"artist"_s, candidate.artist},
            {u"path"_s, candidate.path},
            {u"available"_s, candidate.available},
            {u"source"_s, candidate.source},
            {u"plays"_s, candidate.plays},
            {u"lastPlayedAt"_s, candidate.lastPlayedAt},
            {u"message"_s, candidate.available ? u"Ready to request"_s : u"Not in this venue library"_s}};
}

} // namespace

QJsonArray remoteSingerFavoriteRows(const QJsonArray &saved, const QList<HistoryEntry> &sung, const EventReader &event)
{
    QList<Candidate> candidates;
    for (const QJsonValue &favorite : saved)
        candidates.append(savedFavorite(favorite.toObject()));
    candidates += mostSungFirst(sung);

    QJsonArray rows;
    QSet<QString> seen;
    for (Candidate &candidate : candidates) {
        if (rows.size() == mostFavorites)
            break;
        resolve(candidate, event);
        if (const QString key = candidate.key(); !seen.contains(key)) {
            seen.insert(key);
            rows.append(favoriteRow(candidate));
        }
    }
    return rows;
}

} // namespace kest::qtquick
