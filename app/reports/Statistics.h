#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Counts of singers, songs and artists, and their monthly snapshots.
class Statistics : public Feature
{
public:
    using Feature::Feature;

    bool statisticsDialogVisible() const { return m_statisticsDialogVisible; }
    int statisticsPlayCount() const { return m_statisticsPlayCount; }
    int statisticsUniqueSingerCount() const { return m_statisticsUniqueSingerCount; }
    int statisticsUniqueSongCount() const { return m_statisticsUniqueSongCount; }
    int statisticsUniqueArtistCount() const { return m_statisticsUniqueArtistCount; }
    QVariantList statisticsTopSingerRows() const { return m_statisticsTopSingerRows; }
    QVariantList statisticsTopSongRows() const { return m_statisticsTopSongRows; }
    QVariantList statisticsTopArtistRows() const { return m_statisticsTopArtistRows; }
    QVariantMap statisticsPerformanceCalendar() const { return m_statisticsPerformanceCalendar; }
    QVariantList statisticsSnapshotRows() const { return m_statisticsSnapshotRows; }
    bool statisticsPersistenceEnabled() const { return settings.statisticsPersistenceEnabled; }
    void setStatisticsPersistenceEnabled(bool value);
    bool statisticsSaveSingers() const { return settings.statisticsSaveSingers; }
    void setStatisticsSaveSingers(bool value);
    bool statisticsSaveSongs() const { return settings.statisticsSaveSongs; }
    void setStatisticsSaveSongs(bool value);
    bool statisticsSaveArtists() const { return settings.statisticsSaveArtists; }
    void setStatisticsSaveArtists(bool value);
    int statisticsSnapshotLimit() const { return settings.statisticsSnapshotLimit; }
    void setStatisticsSnapshotLimit(int value);

    void showStatisticsDialog();
    void hideStatisticsDialog();
    void captureStatisticsSnapshotNow();
    void clearStatisticsSnapshots();
    void exportStatisticsText(const QString &path);
    void exportStatisticsCsv(const QString &path);
    void exportStatisticsPdf(const QString &path, bool twoColumns, bool landscape);

    void recordStatisticsSnapshotIfChanged();
    void rebuildStatisticsRows();

    /// What stays between nights.
    struct Settings
    {
        bool statisticsPersistenceEnabled = true;
        bool statisticsSaveSingers = true;
        bool statisticsSaveSongs = true;
        bool statisticsSaveArtists = true;
        int statisticsSnapshotLimit = 500;
    } settings;

private:
    bool m_statisticsDialogVisible = false;
    int m_statisticsPlayCount = 0;
    int m_statisticsUniqueSingerCount = 0;
    int m_statisticsUniqueSongCount = 0;
    int m_statisticsUniqueArtistCount = 0;
    QVariantList m_statisticsTopSingerRows;
    QVariantList m_statisticsTopSongRows;
    QVariantList m_statisticsTopArtistRows;
    QVariantMap m_statisticsPerformanceCalendar;
    QVariantList m_statisticsSnapshotRows;
};

} // namespace kest::qtquick
