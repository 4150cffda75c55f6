#include "profiles/VenueSessions.h"

#include "base/EventReader.h"
#include "base/Literals.h"
#include "base/SingerNames.h"
#include "profiles/ProfileList.h"

#include <QSet>

#include <utility>

namespace kest::qtquick {

namespace {

const QString singersKey = u"singers"_s;
const QString queueKey = u"queue"_s;
const QString currentKey = u"current"_s;
const QString historyKey = u"history"_s;
const QString removedKey = u"removedSingerQueues"_s;
const QString repositoryKey = u"repository"_s;
const QString sharedKey = u"sharedRepositoryId"_s;
const QString venuesKey = u"venues"_s;

QString singerKey(const QJsonValue &named)
{
    return normalizedSingerKey(named.toObject()[u"name"].toString());
}

QSet<QString> removedSingers(const QJsonObject &session)
{
    QSet<QString> keys;
    const QJsonObject removed = session[removedKey].toObject();
    for (auto singer = removed.begin(); singer != removed.end(); ++singer)
        keys << singerKey(*singer) << normalizedSingerKey(singer.key());
    keys.remove(QString());
    return keys;
}

QJsonArray mergedSingers(const QJsonObject &stored, const QJsonObject &incoming)
{
    const QSet<QString> removed = removedSingers(incoming);
    const QJsonArray known = stored[singersKey].toArray(), added = incoming[singersKey].toArray();
    QSet<QString> seen;
    QJsonArray singers;
    for (const QJsonValue &singer : known) {
        const QString key = singerKey(singer);
        if (removed.contains(key))
            continue;
        singers.append(singer.toObject());
        seen.insert(key);
    }
    seen.insert(QString());
    for (const QJsonValue &singer : added) {
        const QString key = singerKey(singer);
        if (seen.contains(key))
            continue;
        singers.append(singer);
        seen.insert(key);
    }
    return singers;
}

QString performanceKey(const QJsonObject &entry)
{
    return u"%1|%2|%3|%4"_s.arg(normalizedSingerKey(entry[u"singer"].toString()),
                                QString::number(entry[u"songId"].toInt()), entry[u"path"].toString(),
                                QString::number(entry[u"playedAt"].toDouble(), 'f', 3));
}

QJsonArray mergedHistory(const QJsonObject &stored, const QJsonObject &incoming)
{
    QJsonArray history = stored[historyKey].toArray();
    const QJsonArray added = incoming[historyKey].toArray();
    QSet<QString> seen;
    for (const QJsonValue &entry : std::as_const(history))
        seen.insert(performanceKey(entry.toObject()));
    for (const QJsonValue &entry : added) {
        const QString key = performanceKey(entry.toObject());
        if (!seen.contains(key))
            history.append(entry);
        seen.insert(key);
    }
    return history;
}

} // namespace

QJsonObject eventSessionJson(kest_core *core)
{
    const EventReader event(core);
    QJsonArray singers, queue, history;
    for (const Singer &singer : event.singers())
        singers.append(QJsonObject{{u"id"_s, singer.id}, {u"name"_s, singer.name}});
    for (const QueueEntry &entry : event.queue())
        queue.append(QJsonObject{
            {u"singerId"_s, entry.singer.id}, {u"songId"_s, entry.song.id}, {u"singer"_s, entry.singer.name}});
    for (const HistoryEntry &entry : event.history())
        history.append(QJsonObject{{u"singerId"_s, entry.singer.id},
                                   {u"songId"_s, entry.song.id},
                                   {u"singer"_s, entry.singer.name},
                                   {u"title"_s, entry.song.title},
                                   {u"artist"_s, entry.song.artist},
                                   {u"path"_s, entry.song.path},
                                   {u"playedAt"_s, entry.playedAt}});
    QJsonObject current;
    if (const auto loaded = event.loaded())
        current = {{u"singerId"_s, loaded->singer.id}, {u"songId"_s, loaded->song.id}};
    return {{singersKey, singers}, {queueKey, queue}, {currentKey, current}, {historyKey, history}};
}

QJsonObject venueSessionDocument(const QJsonObject &venue, const QJsonObject &sharedRepositories)
{
    const QJsonObject shared = sharedRepositories[venue[sharedKey].toString()].toObject();
    return shared.isEmpty() ? venue[repositoryKey].toObject() : shared;
}

QJsonObject mergeVenueSession(const QJsonObject &stored, const QJsonObject &incoming)
{
    QJsonObject merged = stored;
    merged[singersKey] = mergedSingers(stored, incoming);
    merged[historyKey] = mergedHistory(stored, incoming);
    if (const QJsonObject current = incoming[currentKey].toObject(); !current.isEmpty())
        merged[currentKey] = current;
    if (incoming[queueKey].isArray())
        merged[queueKey] = incoming[queueKey];
    // An empty one counts: the last singer who left has come back.
    if (incoming[removedKey].isObject())
        merged[removedKey] = incoming[removedKey];
    return merged;
}

void storeVenueSession(QJsonObject &venue, const QJsonObject &session, QJsonObject &sharedRepositories)
{
    const QString shared = venue[sharedKey].toString();
    if (shared.isEmpty()) {
        venue[repositoryKey] = session;
        return;
    }
    sharedRepositories[shared] = mergeVenueSession(sharedRepositories[shared].toObject(), session);
    venue.remove(repositoryKey);
}

QJsonObject findVenue(const QJsonArray &profiles, const QString &profileId, const QString &venueId)
{
    const qsizetype profile = positionOfId(profiles, profileId);
    const QJsonArray venues = profile < 0 ? QJsonArray() : profiles[profile].toObject()[venuesKey].toArray();
    const qsizetype venue = positionOfId(venues, venueId);
    return venue < 0 ? QJsonObject() : venues[venue].toObject();
}

bool storeProfileVenueSession(QJsonArray &profiles, const QString &profileId, const QString &venueId,
                              const QJsonObject &session, QJsonObject &sharedRepositories)
{
    const qsizetype profileAt = positionOfId(profiles, profileId);
    if (profileAt < 0)
        return false;
    QJsonObject profile = profiles[profileAt].toObject();
    QJsonArray venues = profile[venuesKey].toArray();
    const qsizetype venueAt = positionOfId(venues, venueId);
    if (venueAt < 0)
        return false;
    QJsonObject venue = venues[venueAt].toObject();
    storeVenueSession(venue, session, sharedRepositories);
    venues[venueAt] = venue;
    profile[venuesKey] = venues;
    profiles[profileAt] = profile;
    return true;
}

} // namespace kest::qtquick
