#pragma once
#include <QDate>
#include <QJsonObject>
#include <QList>
#include <QString>

namespace kest::qtquick {

struct StatisticsHistoryEntry
{
    QString singer;
    QString artist;
    QString title;
    double playedAt = 0; ///< Seconds since 1970; unknown when `recordedTime` refuses it.
};
using HistoryEntryList = QList<StatisticsHistoryEntry>;

/// Counts, top lists and calendar of a history, oldest entry first (docs/formats/statistics.md).
QJsonObject buildStatisticsSummary(const HistoryEntryList &entries);

/// Performances a day over the last 365 days, in whole weeks from Sunday on. An empty key counts every singer.
QJsonObject buildPerformanceCalendar(const HistoryEntryList &entries, const QString &singerKey,
                                     QDate today = QDate::currentDate());

} // namespace kest::qtquick
