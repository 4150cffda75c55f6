#include "reports/StatisticsSummary.h"

#include "rotation/SingerNames.h"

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
const QString unknown = QStringLiteral("Unknown");

using Counts = QHash<QString, int>;

QString trimmedOrUnknown(const QString &text)
{
    const QString trimmed = text.trimmed();
    return trimmed.isEmpty() ? unknown : trimmed;
}

bool isKnownTime(double playedAt)
{
    return std::isfinite(playedAt) && playedAt > 0;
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
        QJsonObject row{{QStringLiteral("name"), singerNames.value(key, key)}, {QStringLiteral("count"), count}};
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
    return {{QStringLiteral("date"), day.toString(Qt::ISODate)},
            {QStringLiteral("label"), label},
            {QStringLiteral("count"), count},
            {QStringLiteral("level"), level},
            {QStringLiteral("week"), gridIndex / 7},
            {QStringLiteral("weekday"), gridIndex % 7},
            {QStringLiteral("inRange"), inRange},
            {QStringLiteral("title"), count == 1 ? QStringLiteral("1 performance on %1").arg(label)
                                                 : QStringLiteral("%1 performances on %2").arg(count).arg(label)}};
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
            key = QStringLiteral("unknown");
        if (++singers[key] == 1)
            singerNames.insert(key, singer);
        const QString artist = trimmedOrUnknown(entry.artist);
        const QString title = trimmedOrUnknown(entry.title);
        ++songs[artist == unknown ? title : QStringLiteral("%1 - %2").arg(artist, title)];
        ++artists[artist];
        if (isKnownTime(entry.playedAt)) {
            first = first > 0 ? std::min(first, entry.playedAt) : entry.playedAt;
            last = std::max(last, entry.playedAt);
        }
    }
    return {{QStringLiteral("historyCount"), entries.size()},
            {QStringLiteral("uniqueSingers"), singers.size()},
            {QStringLiteral("uniqueSongs"), songs.size()},
            {QStringLiteral("uniqueArtists"), artists.size() - artists.count(unknown)},
            {QStringLiteral("firstPlayedAt"), first},
            {QStringLiteral("lastPlayedAt"), last},
            {QStringLiteral("topSingers"), buildTopList(singers, singerNames)},
            {QStringLiteral("topSongs"), buildTopList(songs)},
            {QStringLiteral("topArtists"), buildTopList(artists)},
            {QStringLiteral("performanceCalendar"), buildPerformanceCalendar(entries, {})}};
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
    return {{QStringLiteral("startDate"), rangeStart.toString(Qt::ISODate)},
            {QStringLiteral("endDate"), today.toString(Qt::ISODate)},
            {QStringLiteral("total"), total},
            {QStringLiteral("maxDayCount"), busiest},
            {QStringLiteral("weeks"), calendarWeeks},
            {QStringLiteral("days"), days}};
}

} // namespace kest::qtquick
