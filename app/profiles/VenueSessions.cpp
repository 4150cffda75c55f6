#include "profiles/VenueSessions.h"

#include "base/Literals.h"
#include "base/SingerNames.h"
#include "profiles/ProfileList.h"
#include "recovery/EventRecoveryDocument.h"

#include <QSet>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

const QString singersKey = u"singers"_s;
const QString singerIdKey = u"singerId"_s;
const QString queueKey = u"queue"_s;
const QString currentKey = u"current"_s;
const QString historyKey = u"history"_s;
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
    const QJsonObject removed = session[removedQueuesKey].toObject();
    for (auto singer = removed.begin(); singer != removed.end(); ++singer)
        keys << singerKey(*singer) << normalizedSingerKey(singer.key());
    keys.remove(QString());
    return keys;
}

/// Each night numbered its singers by itself, so an id that is taken gives way to a free one.
QJsonArray withUniqueIds(QJsonArray singers)
{
    QSet<int> taken;
    QList<qsizetype> clashing;
    for (qsizetype i = 0; i < singers.size(); ++i) {
        const int id = singers.at(i)[u"id"].toInt();
        if (id <= 0 || taken.contains(id))
            clashing.append(i);
        taken.insert(id);
    }
    int free = 0;
    for (const qsizetype i : std::as_const(clashing)) {
        while (taken.contains(++free)) {
        }
        QJsonObject singer = singers.at(i).toObject();
        singer[u"id"] = free;
        singers[i] = singer;
    }
    return singers;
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
    return withUniqueIds(singers);
}

/// Points the entries of one session at the merged singers of the same names, and at nobody when the singer is gone.
QJsonObject withSingerIds(QJsonObject session, const QJsonArray &mergedSingers)
{
    QHash<QString, int> ids;
    for (const QJsonValue &singer : mergedSingers)
        ids.insert(singerKey(singer), singer[u"id"].toInt());
    QHash<int, QString> ownKeys;
    const QJsonArray ownSingers = session.value(singersKey).toArray();
    for (const QJsonValue &singer : ownSingers)
        ownKeys.insert(singer[u"id"].toInt(), singerKey(singer));
    const auto repointed = [&](const QJsonValue &value) -> QJsonValue {
        QJsonObject entry = value.toObject();
        if (!entry.contains(singerIdKey))
            return value;
        const QString named = normalizedSingerKey(value[u"singer"].toString());
        entry[singerIdKey] = ids.value(named.isEmpty() ? ownKeys.value(value[singerIdKey].toInt()) : named);
        return entry;
    };
    for (const QString &list : {queueKey, historyKey}) {
        const QJsonArray entries = session.value(list).toArray();
        QJsonArray result;
        for (const QJsonValue &entry : entries)
            result.append(repointed(entry));
        if (!result.isEmpty())
            session[list] = result;
    }
    if (session.contains(currentKey))
        session[currentKey] = repointed(session.value(currentKey));
    return session;
}

/// A song's id changes with the library, so it counts only where no path says more.
QString performanceKey(const QJsonObject &entry)
{
    const QString path = entry[u"path"].toString();
    return u"%1|%2|%3|%4"_s.arg(normalizedSingerKey(entry[u"singer"].toString()),
                                QString::number(path.isEmpty() ? entry[u"songId"].toInt() : 0), path,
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

QJsonObject sungSongJson(const Singer &singer, const Song &song)
{
    return {{singerIdKey, singer.id},
            {u"singer"_s, singer.name},
            {u"songId"_s, song.id},
            {u"path"_s, song.path},
            {u"title"_s, song.title},
            {u"artist"_s, song.artist},
            {u"karaokeProvider"_s, song.karaokeProvider}};
}

} // namespace

QJsonObject sessionSongJson(const Singer &singer, const Song &song)
{
    QJsonObject json = sungSongJson(singer, song);
    json[u"cdgPath"] = song.cdgPath;
    return json;
}

QJsonArray EventSessionWriter::historyJson(const QList<HistoryEntry> &history)
{
    const auto same = [](const HistoryEntry &a, const HistoryEntry &b) {
        return a.singer == b.singer && a.song == b.song && a.playedAt == b.playedAt;
    };
    if (!std::ranges::equal(m_history, history.mid(0, m_history.size()), same))
        m_historyJson = {};
    for (const HistoryEntry &entry : history.mid(m_historyJson.size())) {
        QJsonObject performance = sungSongJson(entry.singer, entry.song);
        performance[u"playedAt"] = entry.playedAt;
        m_historyJson.append(performance);
    }
    m_history = history;
    return m_historyJson;
}

QJsonObject EventSessionWriter::sessionJson(const EventReader &event)
{
    QJsonArray singers, queue;
    for (const Singer &singer : event.singers())
        singers.append(QJsonObject{{u"id"_s, singer.id}, {u"name"_s, singer.name}});
    for (const QueueEntry &entry : event.queue())
        queue.append(sessionSongJson(entry.singer, entry.song));
    QJsonObject current;
    if (const auto loaded = event.loaded())
        current = sessionSongJson(loaded->singer, loaded->song);
    return {
        {singersKey, singers}, {queueKey, queue}, {currentKey, current}, {historyKey, historyJson(event.history())}};
}

QJsonObject venueSessionDocument(const QJsonObject &venue, const QJsonObject &sharedRepositories)
{
    const QJsonObject shared = sharedRepositories[venue[sharedKey].toString()].toObject();
    return shared.isEmpty() ? venue[repositoryKey].toObject() : shared;
}

bool isSameNight(const QJsonObject &a, const QJsonObject &b)
{
    const auto isSame = [](const QJsonValue &one, const QJsonValue &other) {
        const auto fileName = [](const QJsonValue &entry) { return entry[u"path"].toString().section(u'/', -1); };
        return one[u"name"] == other[u"name"] && one[u"singer"] == other[u"singer"] &&
               one[u"playedAt"] == other[u"playedAt"] && fileName(one) == fileName(other);
    };
    return isSame(a[currentKey], b[currentKey]) &&
           std::ranges::all_of(QStringList{singersKey, queueKey, historyKey}, [&](const QString &list) {
               return std::ranges::equal(a[list].toArray(), b[list].toArray(), isSame);
           });
}

QJsonObject mergeVenueSession(const QJsonObject &older, const QJsonObject &newer)
{
    const QJsonArray singers = mergedSingers(older, newer);
    const QJsonObject stored = withSingerIds(older, singers), incoming = withSingerIds(newer, singers);
    QJsonObject merged = stored;
    merged[singersKey] = singers;
    merged[historyKey] = mergedHistory(stored, incoming);
    // An empty stage counts, and so does an empty queue; but not those of a place that has never had a night.
    if (hasEventContent(newer)) {
        merged[currentKey] = incoming[currentKey].toObject();
        merged[queueKey] = incoming[queueKey].toArray();
    }
    // An empty one counts: the last singer who left has come back.
    if (incoming[removedQueuesKey].isObject())
        merged[removedQueuesKey] = incoming[removedQueuesKey];
    return merged;
}

void storeVenueSession(QJsonObject &venue, const QJsonObject &session, QJsonObject &sharedRepositories)
{
    const QString shared = venue.value(sharedKey).toString();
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
    QJsonObject venue = findVenue(profiles, profileId, venueId);
    if (venue.isEmpty())
        return false;
    if (const QString shared = venue.value(sharedKey).toString(); !shared.isEmpty()) {
        sharedRepositories[shared] = session;
        return true;
    }
    venue[repositoryKey] = session;
    const qsizetype profileAt = positionOfId(profiles, profileId);
    QJsonObject profile = profiles[profileAt].toObject();
    QJsonArray venues = profile[venuesKey].toArray();
    venues[positionOfId(venues, venueId)] = venue;
    profile[venuesKey] = venues;
    profiles[profileAt] = profile;
    return true;
}

} // namespace kest::qtquick
