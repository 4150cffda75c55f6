#pragma once
#include "reports/ExportingFeature.h"
#include "reports/StatisticsSnapshots.h"
#include "reports/StatisticsSummary.h"

#include <QJsonObject>
#include <QString>
#include <QVariant>

#include <memory>

namespace kest::qtquick {

/// Counts of singers, songs and artists, and their monthly snapshots.
class Statistics : public ExportingFeature
{
public:
    using ExportingFeature::ExportingFeature;

    void start() override;
    void shutdown() override;
    /// Called once, when the last event is back: counts it and reads the snapshots.
    void continueLastNight();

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
    /// As a question names them: "May 2026, June 2026".
    QString statisticsSnapshotMonths() const;
    /// Changes whenever one of the lists above does.
    int statisticsRevision() const { return m_statisticsRevision; }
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

    /// The summary of the running event with an id and a time of its own. Counts at once when the history has changed.
    QJsonObject statisticsDocument(bool applySaveSettings);

    /// What the performance sync sends of the running event.
    QJsonObject performanceSyncPayload() const;

    /// The two steps of a refresh. Neither counts on the GUI thread: until the summary of a changed history is there,
    /// only the number of plays is shown and no snapshot is taken.
    void recordStatisticsSnapshotIfChanged();
    void rebuildStatisticsRows();
    /// The event is about to end: what was sung last may not be counted yet.
    void recordWholeEvent();
    /// The history was emptied or replaced; its ids will be used again.
    void clearEvent();

    /// What stays between nights.
    struct Settings
    {
        bool statisticsPersistenceEnabled = true;
        bool statisticsSaveSingers = true;
        bool statisticsSaveSongs = true;
        bool statisticsSaveArtists = true;
        int statisticsSnapshotLimit = kest_core_default_value_500();
    } settings;

private:
    /// What tells one history from another without reading it.
    struct HistoryMark
    {
        int event = -1;
        int count = 0;
        int firstId = 0;
        int lastId = 0;
        double lastPlayedAt = 0;
        bool operator==(const HistoryMark &) const = default;
    };

    HistoryMark historyMark() const;
    HistoryEntryList historyEntries() const;
    bool summaryIsCurrent() const { return m_summaryMark == historyMark(); }
    void summarizeInBackground();
    void show(const QJsonObject &summary);
    /// Without a history it says so and answers nothing.
    std::optional<QJsonObject> documentToExport();

    void loadStatisticsSnapshots();
    void takeSnapshot();
    void snapshotsChanged();
    void saveStatisticsSnapshots();
    void writeInBackground();
    void written(bool stored);

    int m_event = 0;
    QJsonObject m_statisticsDocumentCache;
    HistoryMark m_summaryMark;
    HistoryMark m_shownMark; ///< Of the summary in the rows; none while only the plays are shown.
    bool m_statisticsRebuildInFlight = false;

    StatisticsSnapshotList m_statisticsSnapshots;
    std::shared_ptr<StatisticsWriter> m_writer;
    bool m_snapshotsLoaded = false; ///< A save before that would delete the files that are still to be read.
    bool m_saveAfterLoad = false;
    bool m_saveInFlight = false;
    bool m_saveAgain = false;
    bool m_captureUnsaved = false;

    bool m_statisticsDialogVisible = false;
    int m_statisticsRevision = 0;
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
