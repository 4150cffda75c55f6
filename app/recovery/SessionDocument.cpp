#include "recovery/SessionDocument.h"

#include "base/Literals.h"
#include "desk/SessionIdentity.h"
#include "playback/CurrentSong.h"
#include "reports/HistoryPanel.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString singerKey = u"singer"_s;
const QString titleKey = u"title"_s;
const QString artistKey = u"artist"_s;

QJsonObject performance(const QVariantMap &row, const QString &timeKey)
{
    return {{singerKey, row[singerKey].toString()},
            {titleKey, row[titleKey].toString()},
            {artistKey, row[artistKey].toString()},
            {timeKey, row[timeKey].toDouble()}};
}

} // namespace

QJsonObject sessionDocument(const Features &features)
{
    const QString idKey = u"id"_s, nameKey = u"name"_s, stateKey = u"state"_s;
    QJsonArray singers, queue, history;
    for (const QVariant &value : features.rotation->singerRowsBase()) {
        const QVariantMap row = value.toMap();
        const int id = row[idKey].toInt();
        singers.append(QJsonObject{{idKey, id},
                                   {nameKey, row[nameKey].toString()},
                                   {stateKey, row[stateKey].toString()},
                                   {u"enteredAt"_s, double(features.rotation->marks.singerEnteredAt.value(id))}});
    }
    const QVariantList queueRows = features.queue->queueRows(), historyRows = features.history->historyRows();
    for (const QVariant &row : queueRows) {
        QJsonObject entry = performance(row.toMap(), u"queuedAt"_s);
        entry[idKey] = row.toMap()[idKey].toInt();
        queue.append(entry);
    }
    for (const QVariant &row : historyRows)
        history.append(performance(row.toMap(), u"playedAt"_s));

    const CurrentSong &song = *features.currentSong;
    QJsonObject current;
    if (!song.currentTitle().isEmpty() || !song.currentSinger().isEmpty())
        current = {
            {singerKey, song.currentSinger()}, {titleKey, song.currentTitle()}, {artistKey, song.currentArtist()}};
    return {{u"sessionStartedAt"_s, features.session->sessionStartedAtIso()},
            {u"singers"_s, singers},
            {u"queue"_s, queue},
            {u"history"_s, history},
            {u"current"_s, current}};
}

QJsonArray performancesOf(const QJsonObject &document)
{
    QJsonArray performances = document[u"history"].toArray();
    QJsonObject ended = document[u"current"].toObject();
    if (ended.isEmpty() || !document[u"currentPerformanceCompleted"].toBool())
        return performances;
    for (const QJsonValue &singer : document[u"singers"].toArray()) {
        if (singer[u"id"] == ended[u"singerId"])
            ended[singerKey] = singer[u"name"];
    }
    ended[u"playedAt"] = std::max(document[u"currentPerformanceBeganAt"].toDouble(), 0.0);
    performances.append(ended);
    return performances;
}

bool auditPerformanceStopped(const QJsonObject &entry)
{
    const QString status = entry[u"status"].toString().toLower();
    return entry[u"aborted"].toBool() || status == u"aborted" || status == u"stopped" || status == u"cancelled";
}

int countFailedPerformances(const QJsonArray &history)
{
    return int(std::count_if(history.begin(), history.end(),
                             [](const QJsonValue &entry) { return auditPerformanceStopped(entry.toObject()); }));
}

bool wasPlayedBefore(const QJsonObject &a, const QJsonObject &b)
{
    const double first = a[u"playedAt"].toDouble(), second = b[u"playedAt"].toDouble();
    return first > 0 && (second <= 0 || first < second);
}

void appendEntrySearchWords(QStringList &words, const QJsonObject &entry)
{
    words << entry[singerKey].toString() << entry[titleKey].toString() << entry[artistKey].toString();
}

QString sessionSearchIndex(const QJsonObject &document, const QString &profileName)
{
    QStringList words;
    if (!profileName.isEmpty())
        words.append(profileName);
    const QJsonArray singers = document[u"singers"].toArray();
    for (const QJsonValue &singer : singers)
        words.append(singer[u"name"].toString());
    for (const QJsonArray &entries : {document[u"queue"].toArray(), document[u"history"].toArray()}) {
        for (const QJsonValue &entry : entries)
            appendEntrySearchWords(words, entry.toObject());
    }
    appendEntrySearchWords(words, document[u"current"].toObject());
    return words.join(u' ');
}

} // namespace kest::qtquick
