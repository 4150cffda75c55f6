#include "reports/SessionHistoryTimeline.h"

#include "base/FoldedText.h"
#include "base/Literals.h"
#include "kest_core.h"
#include "platform/SafeFiles.h"
#include "recovery/SessionDocument.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QLocale>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr double largestNumber = 1e15; // A stored file may hold any; beyond this it is neither a time nor a duration.

QDateTime atMilliseconds(const QJsonValue &value)
{
    const std::optional<qint64> time = recordedTime(value);
    return time ? QDateTime::fromMSecsSinceEpoch(*time) : QDateTime();
}

QString titleOf(const QJsonObject &entry)
{
    return entry[u"title"].toString(u"Untitled"_s);
}

QString singerOf(const QJsonObject &entry)
{
    return entry[u"singer"].toString(u"Singer"_s);
}

struct TimelineEvent
{
    QDateTime time;
    QString event, singer, title, artist, duration, action;
};

QVariantMap sessionTimelineRow(const TimelineEvent &e)
{
    return {{u"when"_s, e.time.isValid() ? QLocale().toString(e.time, QLocale::ShortFormat) : u"—"_s},
            {u"event"_s, e.event},
            {u"singer"_s, e.singer},
            {u"title"_s, e.title},
            {u"artist"_s, e.artist},
            {u"duration"_s, e.duration},
            {u"action"_s, e.action}};
}

QVariantMap addedRow(const QString &name, const QJsonValue &enteredAt)
{
    return sessionTimelineRow(
        {.time = atMilliseconds(enteredAt), .event = u"Added"_s, .singer = name, .action = u"Added '%1'."_s.arg(name)});
}

QVariantMap loadedRow(const QJsonObject &entry)
{
    const QString singer = entry[u"singer"].toString(), song = auditSongText(entry);
    return sessionTimelineRow(
        {.event = u"Loaded"_s,
         .singer = singer,
         .title = titleOf(entry),
         .artist = entry[u"artist"].toString(),
         .action = singer.isEmpty() ? u"Loaded '%1'."_s.arg(song) : u"Loaded '%1' for %2."_s.arg(song, singer)});
}

QVariantMap queuedRow(const QJsonObject &entry)
{
    return sessionTimelineRow({.time = atMilliseconds(entry[u"queuedAt"]),
                               .event = u"Queued"_s,
                               .singer = singerOf(entry),
                               .title = titleOf(entry),
                               .artist = entry[u"artist"].toString(),
                               .action = u"Queued '%1' to %2."_s.arg(auditSongText(entry), singerOf(entry))});
}

QString performanceText(const QString &singer, const QString &song, const QString &duration, bool stopped)
{
    if (stopped && duration.isEmpty())
        return u"%1 started '%2', but the performance was stopped."_s.arg(singer, song);
    if (stopped)
        return u"%1 started '%2', but the performance was stopped after %3."_s.arg(singer, song, duration);
    if (duration.isEmpty())
        return u"%1 sang '%2' successfully."_s.arg(singer, song);
    return u"%1 sang '%2' successfully for %3."_s.arg(singer, song, duration);
}

QVariantMap performanceRow(const QJsonObject &entry)
{
    const bool stopped = auditPerformanceStopped(entry);
    const QString duration = historyDurationText(entry);
    return sessionTimelineRow({.time = recordedSeconds(entry[u"playedAt"]),
                               .event = stopped ? u"Failed"_s : u"Performed"_s,
                               .singer = singerOf(entry),
                               .title = titleOf(entry),
                               .artist = entry[u"artist"].toString(),
                               .duration = duration,
                               .action = performanceText(singerOf(entry), auditSongText(entry), duration, stopped)});
}

QVariantMap statusRow(bool live, const QDateTime &time)
{
    return sessionTimelineRow({.time = time.isValid() ? time : QDateTime::currentDateTime(),
                               .event = u"Status"_s,
                               .action = live ? u"No session activity has been recorded yet."_s
                                              : u"No session activity was recorded in this snapshot."_s});
}

QList<QJsonObject> objectsOf(const QJsonValue &value)
{
    const QJsonArray array = value.toArray();
    QList<QJsonObject> objects;
    objects.reserve(array.size());
    for (const QJsonValue &element : array)
        objects.append(element.toObject());
    return objects;
}

QString searchedText(const QVariantMap &row)
{
    static const QStringList keys = u"action line detail event singer title artist duration"_s.split(u' ');
    QStringList texts;
    for (const QString &key : keys)
        texts.append(row[key].toString());
    return foldedText(texts.join(u' '));
}

} // namespace

std::optional<qint64> recordedTime(const QJsonValue &time)
{
    const double number = time.toDouble();
    return number > 0 && number < largestNumber ? std::optional(qint64(number)) : std::nullopt;
}

QDateTime recordedSeconds(const QJsonValue &time)
{
    const std::optional<qint64> seconds = recordedTime(time);
    return seconds ? QDateTime::fromSecsSinceEpoch(*seconds) : QDateTime();
}

QString auditSongText(const QJsonObject &entry)
{
    const QString artist = entry[u"artist"].toString();
    return artist.isEmpty() ? titleOf(entry) : u"%1 - %2"_s.arg(artist, titleOf(entry));
}

QString historyDurationText(const QJsonObject &entry)
{
    for (const QStringView key :
         {u"durationMilliseconds", u"durationMs", u"performedMilliseconds", u"playbackDurationMilliseconds"}) {
        const double milliseconds = entry[key].toDouble();
        if (milliseconds >= largestNumber)
            return {};
        if (milliseconds > 0) {
            const qint64 seconds = std::llround(milliseconds / 1000);
            return u"%1:%2"_s.arg(seconds / 60).arg(seconds % 60, 2, 10, QLatin1Char('0'));
        }
    }
    return {};
}

QVariantList buildAuditTimelineRows(const QJsonObject &document, bool live, const QDateTime &fallbackTime)
{
    QVariantList rows;
    for (const QJsonObject &singer : objectsOf(document[u"singers"])) {
        if (const QString name = singer[u"name"].toString(); !name.isEmpty())
            rows.append(addedRow(name, singer[u"enteredAt"]));
    }
    if (const QJsonObject current = document[u"current"].toObject(); !current.isEmpty())
        rows.append(loadedRow(current));
    for (const QJsonObject &entry : objectsOf(document[u"queue"]))
        rows.append(queuedRow(entry));
    QList<QJsonObject> history = objectsOf(performancesOf(document));
    std::stable_sort(history.begin(), history.end(), wasPlayedBefore);
    for (const QJsonObject &entry : std::as_const(history))
        rows.append(performanceRow(entry));
    if (rows.isEmpty())
        rows.append(statusRow(live, fallbackTime));
    return rows;
}

QVariantList readStoredSessionTimeline(const QString &folder)
{
    const QString file = QDir(folder).filePath(u"event-recovery.json"_s);
    const QJsonDocument stored = QJsonDocument::fromJson(readWholeFile(file, kest_core_max_json_file_bytes()).bytes);
    if (!stored.isObject())
        return {};
    return buildAuditTimelineRows(stored.object(), false, QFileInfo(folder).lastModified());
}

QVariantMap auditIssueRow(const QString &detail)
{
    return {{u"type"_s, u"Issue"_s},
            {u"when"_s, u"Needs attention"_s},
            {u"event"_s, u"Issue"_s},
            {u"action"_s, u"Unreadable session record"_s},
            {u"detail"_s, detail}};
}

QString normalizedAuditSearchText(const QString &text)
{
    return foldedText(text).simplified();
}

QVariantList auditReportMatchIndexes(const QVariantList &rows, const QString &searchText)
{
    const QStringList words = normalizedAuditSearchText(searchText).split(u' ', Qt::SkipEmptyParts);
    QVariantList matches;
    for (int i = 0; i < rows.size() && !words.isEmpty(); ++i) {
        const QString text = searchedText(rows[i].toMap());
        if (std::ranges::any_of(words, [&](const QString &word) { return text.contains(word); }))
            matches.append(i);
    }
    return matches;
}

QString jsonValueText(const QJsonValue &value)
{
    if (value.isString())
        return value.toString();
    if (value.isBool())
        return value.toBool() ? u"true"_s : u"false"_s;
    if (value.isDouble())
        return QString::number(value.toDouble(), 'g', 16);
    return QString::fromUtf8(QJsonDocument(value.toObject()).toJson(QJsonDocument::Compact));
}

} // namespace kest::qtquick
