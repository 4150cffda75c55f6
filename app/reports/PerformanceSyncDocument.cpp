#include "reports/PerformanceSyncDocument.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "base/SingerNames.h"
#include "reports/SessionHistoryTimeline.h"

#include <QHash>
#include <QJsonArray>
#include <QMap>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int singerDayLimit = 5000;
constexpr int shortText = 120;
constexpr int longText = 160;

struct SingerDayRecord
{
    QString singer;
    QString singerKey;
    QDate date;
    int count = 0;
    double lastPlayedAt = 0;
};

struct Tally
{
    double firstPlayedAt = 0;
    double lastPlayedAt = 0;
    int trailingYearCount = 0;
    QMap<QDate, int> venueDays;
    QHash<std::pair<QString, QDate>, SingerDayRecord> singerDays;

    void count(const StatisticsHistoryEntry &entry, QDate day)
    {
        ++trailingYearCount;
        ++venueDays[day];
        const QString name = entry.singer.simplified(), singer = name.isEmpty() ? u"Unknown"_s : name;
        const QString folded = normalizedSingerKey(singer), key = folded.isEmpty() ? u"unknown"_s : folded;
        SingerDayRecord &record = singerDays[{key, day}];
        if (record.count == 0)
            record = {singer.left(shortText), key.left(longText), day};
        ++record.count;
        record.lastPlayedAt = std::max(record.lastPlayedAt, entry.playedAt);
    }
};

Tally tallyOf(const HistoryEntryList &entries, QDate firstDay, QDate lastDay)
{
    Tally tally;
    for (const StatisticsHistoryEntry &entry : entries) {
        const QDate day = recordedSeconds(entry.playedAt).date();
        if (!day.isValid())
            continue;
        tally.firstPlayedAt = tally.firstPlayedAt > 0 ? std::min(tally.firstPlayedAt, entry.playedAt) : entry.playedAt;
        tally.lastPlayedAt = std::max(tally.lastPlayedAt, entry.playedAt);
        if (day >= firstDay && day <= lastDay)
            tally.count(entry, day);
    }
    return tally;
}

QJsonArray venueDaysJson(const QMap<QDate, int> &days)
{
    QJsonArray list;
    for (const auto &[day, count] : days.asKeyValueRange())
        list.append(QJsonObject{{u"date"_s, day.toString(Qt::ISODate)}, {u"count"_s, count}});
    return list;
}

QJsonArray singerDaysJson(QList<SingerDayRecord> records)
{
    std::ranges::sort(records, [](const SingerDayRecord &a, const SingerDayRecord &b) {
        return a.date != b.date ? a.date < b.date : a.singerKey.compare(b.singerKey, Qt::CaseInsensitive) < 0;
    });
    QJsonArray list;
    for (const SingerDayRecord &record : records.mid(0, singerDayLimit)) {
        list.append(QJsonObject{{u"singer"_s, record.singer},
                                {u"singerKey"_s, record.singerKey},
                                {u"date"_s, record.date.toString(Qt::ISODate)},
                                {u"count"_s, record.count},
                                {u"lastPlayedAt"_s, record.lastPlayedAt}});
    }
    return list;
}

} // namespace

QJsonObject buildPerformanceSyncDocument(const HistoryEntryList &entries, const PerformanceSyncContext &context,
                                         QDate today)
{
    const QDate firstDay = today.addDays(-364);
    const Tally tally = tallyOf(entries, firstDay, today);
    const QString profileId = context.profileId.left(shortText), venueId = context.venueId.left(shortText);
    return {{u"schema"_s, u"kest-performance-sync-v1"_s},
            {u"generatedAt"_s, utcStamp()},
            {u"appVersion"_s, context.appVersion},
            {u"profileId"_s, profileId},
            {u"profileName"_s, context.profileName.left(shortText)},
            {u"venueId"_s, venueId},
            {u"venueName"_s, context.venueName.left(longText)},
            {u"venueKey"_s, u"%1:%2"_s.arg(profileId, venueId)},
            {u"historyCount"_s, context.historyCount > 0 ? context.historyCount : int(entries.size())},
            {u"trailingYearCount"_s, tally.trailingYearCount},
            {u"firstPlayedAt"_s, context.firstPlayedAt > 0 ? context.firstPlayedAt : tally.firstPlayedAt},
            {u"lastPlayedAt"_s, context.lastPlayedAt > 0 ? context.lastPlayedAt : tally.lastPlayedAt},
            {u"startDate"_s, firstDay.toString(Qt::ISODate)},
            {u"endDate"_s, today.toString(Qt::ISODate)},
            {u"venueDays"_s, venueDaysJson(tally.venueDays)},
            {u"singerDays"_s, singerDaysJson(tally.singerDays.values())},
            {u"singerDayLimit"_s, singerDayLimit},
            {u"singerDaysTruncated"_s, tally.singerDays.size() > singerDayLimit}};
}

} // namespace kest::qtquick
