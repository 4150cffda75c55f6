#include "profiles/VenueSessions.h"

#include "profiles/ProfileList.h"
#include "rotation/CoreAccess.h"
#include "rotation/SingerNames.h"

#include <QSet>

#include <utility>

namespace kest::qtquick {

namespace {

const QString singersKey = QStringLiteral("singers");
const QString queueKey = QStringLiteral("queue");
const QString currentKey = QStringLiteral("current");
const QString historyKey = QStringLiteral("history");
const QString removedKey = QStringLiteral("removedSingerQueues");
const QString repositoryKey = QStringLiteral("repository");
const QString sharedKey = QStringLiteral("sharedRepositoryId");
const QString venuesKey = QStringLiteral("venues");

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
    return QStringLiteral("%1|%2|%3|%4")
        .arg(normalizedSingerKey(entry[u"singer"].toString()), QString::number(entry[u"songId"].toInt()),
             entry[u"path"].toString(), QString::number(entry[u"playedAt"].toDouble(), 'f', 3));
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
    QJsonArray singers, queue, history;
    for (int i = 0; i < kest_core_singer_count(core); ++i)
        singers.append(QJsonObject{{QStringLiteral("id"), kest_core_singer_id(core, i)},
                                   {QStringLiteral("name"), coreText(kest_core_singer_name(core, i))}});
    for (int i = 0; i < kest_core_queue_count(core); ++i)
        queue.append(QJsonObject{{QStringLiteral("singerId"), kest_core_queue_singer_id(core, i)},
                                 {QStringLiteral("songId"), kest_core_queue_song_id(core, i)},
                                 {QStringLiteral("singer"), coreText(kest_core_queue_singer_name(core, i))}});
    for (int i = 0; i < kest_core_history_count(core); ++i)
        history.append(QJsonObject{{QStringLiteral("singerId"), kest_core_history_singer_id(core, i)},
                                   {QStringLiteral("songId"), kest_core_history_song_id(core, i)},
                                   {QStringLiteral("singer"), coreText(kest_core_history_singer_name(core, i))},
                                   {QStringLiteral("title"), coreText(kest_core_history_title(core, i))},
                                   {QStringLiteral("artist"), coreText(kest_core_history_artist(core, i))},
                                   {QStringLiteral("path"), coreText(kest_core_history_path(core, i))},
                                   {QStringLiteral("playedAt"), kest_core_history_played_at(core, i)}});
    QJsonObject current;
    const int singerId = kest_core_current_singer_id(core), songId = kest_core_current_song_id(core);
    if (singerId > 0 && songId > 0)
        current = {{QStringLiteral("singerId"), singerId}, {QStringLiteral("songId"), songId}};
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
