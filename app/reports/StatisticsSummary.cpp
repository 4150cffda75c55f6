#include "reports/StatisticsSummary.h"

#include "base/Literals.h"
#include "base/SingerNames.h"
#include "reports/SessionHistoryTimeline.h"

#include <QDateTime>
#include <QHash>
#include <QJsonArray>
#include <QLocale>

#include <algorithm>
#include <cmath>
#include <vector>

namespace kest::qtquick {

namespace {

constexpr std::size_t topListLength = 10;
constexpr int calendarWeeks = 53;
const QString unknown = u"Unknown"_s;

using Counts = QHash<QString, int>;

QString trimmedOrUnknown(const QString &text)
{
    const QString trimmed = text.trimmed();
    return trimmed.isEmpty() ? unknown : trimmed;
}

bool isKnownTime(double playedAt)
{
    return recordedTime(playedAt).has_value();
}

QJsonArray buildTopList(const Counts &counts, const QHash<QString, QString> &singerNames = {})
{
    std::vector<std::pair<QString, int>> rows(counts.keyValueBegin(), counts.keyValueEnd());
    const auto end = rows.begin() + std::ptrdiff_t(std::min(rows.size(), topListLength));
    std::partial_sort(rows.begin(), end, rows.end(), [](const auto &a, const auto &b) {
        return a.second != b.second ? a.second > b.second : a.first.compare(b.first, Qt::CaseInsensitive) < 0;
    });
    rows.erase(end, rows.end());

    QJsonArray list;
    for (const auto &[key, count] : rows) {
        QJsonObject row{{u"name"_s, singerNames.value(key, key)}, {u"count"_s, count}};
        if (!singerNames.isEmpty())
            row[u"singerKey"] = key;
        list.append(row);
    }
    return list;
}

QHash<QDate, int> countDays(const HistoryEntryList &entries, const QString &singerKey, QDate first, QDate last)
{
    const double from = double(first.startOfDay().toSecsSinceEpoch());
    const double until = double(last.addDays(1).startOfDay().toSecsSinceEpoch());
    QHash<QDate, int> days;
    for (const StatisticsHistoryEntry &entry : entries) {
        if (isKnownTime(entry.playedAt) && entry.playedAt >= from && entry.playedAt < until &&
            (singerKey.isEmpty() || normalizedSingerKey(entry.singer) == singerKey))
            ++days[QDateTime::fromSecsSinceEpoch(qint64(entry.playedAt)).date()];
    }
    return days;
}

QJsonObject calendarDay(QDate day, int gridIndex, int count, int busiest, bool inRange)
{
    const QString label = QLocale().toString(day, QLocale::ShortFormat);
    const int level = count == 0 ? 0 : std::clamp(int(std::ceil(double(count) / busiest * 4)), 1, 4);
    return {{u"date"_s, day.toString(Qt::ISODate)},
            {u"label"_s, label},
            {u"count"_s, count},
            {u"level"_s, level},
            {u"week"_s, gridIndex / 7},
            {u"weekday"_s, gridIndex % 7},
            {u"inRange"_s, inRange},
            {u"title"_s,
             count == 1 ? u"1 performance on %1"_s.arg(label) : u"%1 performances on %2"_s.arg(count).arg(label)}};
}

} // namespace

QJsonObject buildStatisticsSummary(const HistoryEntryList &entries)
{
    Counts singers, songs, artists;
    QHash<QString, QString> singerNames;
    double first = 0, last = 0;
    for (const StatisticsHistoryEntry &entry : entries) {
        const QString singer = trimmedOrUnknown(entry.singer);
        QString key = normalizedSingerKey(singer);
        if (key.isEmpty())
            key = u"unknown"_s;
        if (++singers[key] == 1)
            singerNames.insert(key, singer);
        const QString artist = trimmedOrUnknown(entry.artist);
        const QString title = trimmedOrUnknown(entry.title);
        ++songs[artist == unknown ? title : u"%1 - %2"_s.arg(artist, title)];
        ++artists[artist];
        if (isKnownTime(entry.playedAt)) {
            first = first > 0 ? std::min(first, entry.playedAt) : entry.playedAt;
            last = std::max(last, entry.playedAt);
        }
    }
    return {{u"historyCount"_s, entries.size()},
            {u"uniqueSingers"_s, singers.size()},
            {u"uniqueSongs"_s, songs.size()},
            {u"uniqueArtists"_s, artists.size() - artists.count(unknown)},
            {u"firstPlayedAt"_s, first},
            {u"lastPlayedAt"_s, last},
            {u"topSingers"_s, buildTopList(singers, singerNames)},
            {u"topSongs"_s, buildTopList(songs)},
            {u"topArtists"_s, buildTopList(artists)},
            {u"performanceCalendar"_s, buildPerformanceCalendar(entries, {})}};
}

QJsonObject buildPerformanceCalendar(const HistoryEntryList &entries, const QString &singerKey, QDate today)
{
    const QDate rangeStart = today.addDays(-364);
    const QDate gridStart = rangeStart.addDays(-(rangeStart.dayOfWeek() % 7));
    const QHash<QDate, int> counts = countDays(entries, singerKey.trimmed().toCaseFolded(), rangeStart, today);
    int total = 0, busiest = 0;
    for (const int count : counts) {
        total += count;
        busiest = std::max(busiest, count);
    }
    QJsonArray days;
    for (int index = 0; index < calendarWeeks * 7; ++index) {
        const QDate day = gridStart.addDays(index);
        days.append(calendarDay(day, index, counts.value(day), busiest, day >= rangeStart && day <= today));
    }
    return {{u"startDate"_s, rangeStart.toString(Qt::ISODate)},
            {u"endDate"_s, today.toString(Qt::ISODate)},
            {u"total"_s, total},
            {u"maxDayCount"_s, busiest},
            {u"weeks"_s, calendarWeeks},
            {u"days"_s, days}};
}

} // namespace kest::qtquick
