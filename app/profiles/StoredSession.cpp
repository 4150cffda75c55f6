#include "profiles/StoredSession.h"

#include "base/Literals.h"
#include "recovery/SongFinder.h"

#include <QJsonArray>

namespace kest::qtquick {

namespace {

/// From the stored singers' ids to those of the event. A stored singer who did not come back has 0.
using SingerIds = QHash<int, int>;

/// The session may come from a stranger's file.
bool isSound(const QJsonValue &entry)
{
    constexpr qsizetype longestText = 4096;
    const QJsonObject members = entry.toObject();
    for (const char *key : {"name", "singer", "path", "cdgPath", "title", "artist", "karaokeProvider"}) {
        const QJsonValue text = members[QLatin1StringView(key)];
        if (!text.isUndefined() && (!text.isString() || text.toString().size() > longestText))
            return false;
    }
    const QJsonValue playedAt = members[u"playedAt"];
    return entry.isObject() && (playedAt.isUndefined() || playedAt.isDouble());
}

SingerIds restoreSingers(kest_core *core, const QJsonArray &singers)
{
    SingerIds ids;
    for (const QJsonValue &singer : singers) {
        const QString name = singer[u"name"].toString().trimmed();
        const int id = isSound(singer) && !name.isEmpty() ? kest_core_add_singer(core, name.toUtf8()) : 0;
        if (const int storedId = singer[u"id"].toInt(); storedId > 0 && (id > 0 || !ids.contains(storedId)))
            ids[storedId] = std::max(id, 0);
    }
    return ids;
}

/// `put` queues or loads a song for a singer.
void restoreSong(kest_core *core, const QJsonValue &entry, const SingerIds &ids, SongFinder &songs,
                 int (*put)(kest_core *, int songId, int singerId))
{
    const int singerId = ids.value(entry[u"singerId"].toInt());
    if (singerId <= 0 || !isSound(entry))
        return;
    if (const int songId = songs.find(entry.toObject()); songId > 0)
        put(core, songId, singerId);
}

/// The performances of singers who have left stay, and belong to nobody in the rotation.
void restorePerformance(kest_core *core, const QJsonValue &entry, const SingerIds &ids)
{
    const int storedId = entry[u"singerId"].toInt(), singerId = ids.value(storedId);
    const QString singer = entry[u"singer"].toString(), path = entry[u"path"].toString();
    if (!isSound(entry) || (singerId == 0 && (ids.contains(storedId) || singer.trimmed().isEmpty())))
        return;
    const double playedAt = entry[u"playedAt"].toDouble();
    if (path.isEmpty()) {
        kest_core_restore_history_entry(core, entry[u"songId"].toInt(), singerId, singer.toUtf8(), playedAt);
        return;
    }
    const QJsonValue provider = entry[u"karaokeProvider"];
    const QByteArray code = provider.toString().toUtf8();
    kest_core_restore_history_entry_with_song_alt(core, path.toUtf8(), entry[u"title"].toString().toUtf8(),
                                                  entry[u"artist"].toString().toUtf8(), singerId, singer.toUtf8(),
                                                  playedAt, provider.isUndefined() ? nullptr : code.constData());
}

} // namespace

int restoreStoredSession(kest_core *core, const QJsonObject &session, int selectedSingerId)
{
    if (!core)
        return 0;
    kest_core_reset_event(core);
    const SingerIds ids = restoreSingers(core, session[u"singers"].toArray());
    SongFinder songs(core, SongFinder::Adding::MediaOnly);
    const QJsonArray queue = session[u"queue"].toArray(), history = session[u"history"].toArray();
    for (const QJsonValue &entry : queue)
        restoreSong(core, entry, ids, songs, kest_core_enqueue);
    restoreSong(core, session[u"current"], ids, songs, kest_core_restore_current);
    for (const QJsonValue &entry : history)
        restorePerformance(core, entry, ids);
    return ids.value(selectedSingerId);
}

} // namespace kest::qtquick
