#pragma once
#include "reports/StatisticsSummary.h"

namespace kest::qtquick {

/// Whose nights a sync document describes.
struct PerformanceSyncContext
{
    QString profileId;
    QString profileName;
    QString venueId;
    QString venueName;
    QString appVersion;
    // Each is taken from the entries unless it is above 0.
    int historyCount = 0;
    double firstPlayedAt = 0;
    double lastPlayedAt = 0;
};

/// Who sang how often on which day of the last year (docs/formats/performance-sync.md). No song is named.
QJsonObject buildPerformanceSyncDocument(const HistoryEntryList &entries, const PerformanceSyncContext &context,
                                         QDate today = QDate::currentDate());

} // namespace kest::qtquick
