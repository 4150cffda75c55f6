#include "reports/Statistics.h"

#include "base/Clock.h"
#include "base/SessionTrace.h"
#include "base/Tokens.h"
#include "base/Version.h"
#include "platform/DataLocations.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "reports/PerformanceSyncDocument.h"
#include "reports/StatisticsSummary.h"

#include <QDateTime>
#include <QJsonArray>
#include <QLocale>
#include <QTimer>

#include <cmath>
#include <utility>

namespace kest::qtquick {

namespace {

constexpr auto retryDelay = 1s; ///< After a job that the work queue had no room for.

} // namespace

void Statistics::start()
{
    m_writer = std::make_shared<StatisticsWriter>(statisticsDirectory());
}

void Statistics::continueLastNight()
{
    rebuildStatisticsRows();
    loadStatisticsSnapshots();
}

/// A save that still waited for its turn was dropped with the work queue.
void Statistics::shutdown()
{
    m_writer->write();
}

// --- Settings --------------------------------------------------------------------------------------------------------

void Statistics::setStatisticsPersistenceEnabled(bool value)
{
    if (change(settings.statisticsPersistenceEnabled, value, &OperatorSignals::changed,
               value ? u"Statistics persistence enabled"_s : u"Statistics persistence disabled"_s))
        saveStatisticsSnapshots();
}

void Statistics::setStatisticsSaveSingers(bool value)
{
    change(settings.statisticsSaveSingers, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSaveSongs(bool value)
{
    change(settings.statisticsSaveSongs, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSaveArtists(bool value)
{
    change(settings.statisticsSaveArtists, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSnapshotLimit(int value)
{
    const int limit = kest_settings_clamp_statistics_snapshot_limit(value);
    if (std::exchange(settings.statisticsSnapshotLimit, limit) == limit)
        return;
    snapshotsChanged();
    saveStatisticsSnapshots();
    rebuildStatisticsRows();
    saveSoon();
    tell(u"Statistics snapshot limit set to %1"_s.arg(limit));
}

// --- The window ------------------------------------------------------------------------------------------------------

void Statistics::showStatisticsDialog()
{
    rebuildStatisticsRows();
    m_statisticsDialogVisible = true;
    tell(u"Statistics visible"_s);
}

void Statistics::hideStatisticsDialog()
{
    m_statisticsDialogVisible = false;
    tell(u"Statistics hidden"_s);
}

// --- The summary of tonight ------------------------------------------------------------------------------------------

QJsonObject Statistics::statisticsDocument(bool applySaveSettings)
{
    if (!summaryIsCurrent()) {
        m_statisticsDocumentCache = buildStatisticsSummary(historyEntries());
        m_summaryMark = historyMark();
    }
    QJsonObject document = m_statisticsDocumentCache;
    document[u"id"] = newUuid();
    document[u"createdAt"] = utcStamp();
    if (applySaveSettings && !settings.statisticsSaveSingers)
        document[u"topSingers"] = QJsonArray();
    if (applySaveSettings && !settings.statisticsSaveSongs)
        document[u"topSongs"] = QJsonArray();
    if (applySaveSettings && !settings.statisticsSaveArtists)
        document[u"topArtists"] = QJsonArray();
    return document;
}

QJsonObject Statistics::performanceSyncPayload() const
{
    const KestRemoteSingerScope scope = m_features.remoteSingers->remoteSingerScope();
    return buildPerformanceSyncDocument(
        historyEntries(), {scope.profileId, scope.profileName, scope.venueId, scope.venueName, appVersion()});
}

void Statistics::rebuildStatisticsRows()
{
    if (!summaryIsCurrent()) {
        summarizeInBackground();
        m_shownMark = {};
        show({{u"historyCount"_s, m_features.history->performanceCount()}});
    } else if (std::exchange(m_shownMark, m_summaryMark) != m_summaryMark) {
        show(m_statisticsDocumentCache);
    }
}

void Statistics::clearEvent()
{
    ++m_event;
}

Statistics::HistoryMark Statistics::historyMark() const
{
    const HistoryPanel &history = *m_features.history;
    const int count = history.performanceCount();
    const HistoryEntry first = history.performanceAt(0).value_or(HistoryEntry());
    const HistoryEntry last = history.performanceAt(count - 1).value_or(HistoryEntry());
    return {m_event, count, first.id, last.id, last.playedAt};
}

/// Without the paths, which would double the cost of the copy.
HistoryEntryList Statistics::historyEntries() const
{
    kest_core *core = m_features.core.get();
    const int filed = event().historyCount(), count = m_features.history->performanceCount();
    HistoryEntryList entries;
    entries.reserve(count);
    for (int index = 0; index < filed; ++index) {
        entries.append({coreText(kest_core_history_singer_name(core, index)),
                        coreText(kest_core_history_artist(core, index)), coreText(kest_core_history_title(core, index)),
                        kest_core_history_played_at(core, index)});
    }
    if (count > filed) {
        const HistoryEntry ended = *m_features.history->performanceAt(filed);
        entries.append({ended.singer.name, ended.song.artist, ended.song.title, ended.playedAt});
    }
    return entries;
}

void Statistics::summarizeInBackground()
{
    if (std::exchange(m_statisticsRebuildInFlight, true))
        return;
    inBackground<QJsonObject>(
        [entries = historyEntries()] { return buildStatisticsSummary(entries); },
        [this, mark = historyMark()](const QJsonObject &summary) {
            m_statisticsRebuildInFlight = false;
            if (mark == historyMark()) {
                m_statisticsDocumentCache = summary;
                m_summaryMark = mark;
                recordStatisticsSnapshotIfChanged();
            }
            rebuildStatisticsRows(); // counts again when a song was sung meanwhile: it may have been the last one
            Q_EMIT m_notify.changed();
        },
        [this](const QString &) {
            QTimer::singleShot(retryDelay, &m_notify, [this] {
                m_statisticsRebuildInFlight = false;
                summarizeInBackground();
            });
        });
}

void Statistics::show(const QJsonObject &summary)
{
    ++m_statisticsRevision;
    m_statisticsPlayCount = summary[u"historyCount"].toInt();
    m_statisticsUniqueSingerCount = summary[u"uniqueSingers"].toInt();
    m_statisticsUniqueSongCount = summary[u"uniqueSongs"].toInt();
    m_statisticsUniqueArtistCount = summary[u"uniqueArtists"].toInt();
    m_statisticsTopSingerRows = summary[u"topSingers"].toArray().toVariantList();
    m_statisticsTopSongRows = summary[u"topSongs"].toArray().toVariantList();
    m_statisticsTopArtistRows = summary[u"topArtists"].toArray().toVariantList();
    m_statisticsPerformanceCalendar = summary[u"performanceCalendar"].toObject().toVariantMap();
}

// --- Snapshots -------------------------------------------------------------------------------------------------------

void Statistics::recordStatisticsSnapshotIfChanged()
{
    if (!settings.statisticsPersistenceEnabled || !m_snapshotsLoaded || !summaryIsCurrent() || m_summaryMark.count == 0)
        return;
    if (!m_statisticsSnapshots.isEmpty()) {
        const StatisticsSnapshot &newest = m_statisticsSnapshots.constLast();
        const double lastPlayedAt = m_statisticsDocumentCache.value(u"lastPlayedAt").toDouble();
        if (newest.historyCount == m_summaryMark.count && std::abs(newest.lastPlayedAt - lastPlayedAt) < 0.001)
            return;
    }
    takeSnapshot();
}

void Statistics::recordWholeEvent()
{
    if (settings.statisticsPersistenceEnabled)
        statisticsDocument(false); // counts at once
    recordStatisticsSnapshotIfChanged();
}

void Statistics::captureStatisticsSnapshotNow()
{
    if (!settings.statisticsPersistenceEnabled)
        return tell(u"Statistics persistence is disabled"_s);
    if (m_features.history->performanceCount() == 0)
        return tell(u"No history to capture"_s);
    m_captureUnsaved = true;
    takeSnapshot();
    rebuildStatisticsRows();
    tell(u"Statistics snapshot saved"_s);
}

QString Statistics::statisticsSnapshotMonths() const
{
    QStringList months;
    for (const StatisticsSnapshot &snapshot : m_statisticsSnapshots) {
        const QDate month = QDate::fromString(snapshot.month, u"yyyy-MM"_s);
        months.append(month.isValid() ? QLocale::c().toString(month, u"MMMM yyyy"_s) : u"an unknown month"_s);
    }
    months.removeDuplicates();
    return months.join(u", "_s);
}

void Statistics::clearStatisticsSnapshots()
{
    m_statisticsSnapshots.clear();
    m_snapshotsLoaded = true; // what a load still brings is no longer wanted
    m_captureUnsaved = false;
    snapshotsChanged();
    const bool cleared = m_writer->clear();
    if (m_saveInFlight)
        writeInBackground(); // takes away what a running save still puts there
    rebuildStatisticsRows();
    tell(cleared ? u"Statistics snapshots cleared"_s : u"Statistics snapshots could not be cleared"_s);
}

void Statistics::loadStatisticsSnapshots()
{
    inBackground<StatisticsSnapshotList>(
        [folder = statisticsDirectory(), limit = settings.statisticsSnapshotLimit] {
            return readStatisticsSnapshots(folder, limit);
        },
        [this](const StatisticsSnapshotList &stored) {
            if (std::exchange(m_snapshotsLoaded, true))
                return;
            m_statisticsSnapshots = stored + m_statisticsSnapshots;
            snapshotsChanged();
            if (m_saveAfterLoad)
                saveStatisticsSnapshots();
            recordStatisticsSnapshotIfChanged();
            rebuildStatisticsRows();
            Q_EMIT m_notify.changed();
        },
        [this](const QString &) { QTimer::singleShot(retryDelay, &m_notify, [this] { loadStatisticsSnapshots(); }); });
}

void Statistics::takeSnapshot()
{
    m_statisticsSnapshots.append(StatisticsSnapshot::of(statisticsDocument(true)));
    snapshotsChanged();
    saveStatisticsSnapshots();
}

void Statistics::snapshotsChanged()
{
    keepNewestSnapshots(m_statisticsSnapshots, settings.statisticsSnapshotLimit);
    m_statisticsSnapshotRows = buildStatisticsSnapshotRows(m_statisticsSnapshots);
    ++m_statisticsRevision;
}

void Statistics::saveStatisticsSnapshots()
{
    if (!settings.statisticsPersistenceEnabled)
        return;
    m_saveAfterLoad = !m_snapshotsLoaded;
    if (m_saveAfterLoad)
        return;
    m_writer->want(m_statisticsSnapshots);
    writeInBackground();
}

/// One at a time: a second save would only wait for the first, on another of the lane's threads.
void Statistics::writeInBackground()
{
    m_saveAgain = std::exchange(m_saveInFlight, true);
    if (m_saveAgain)
        return;
    inBackground<bool>([writer = m_writer] { return writer->write(); }, [this](bool stored) { written(stored); },
                       [this](const QString &) {
                           QTimer::singleShot(retryDelay, &m_notify, [this] {
                               m_saveInFlight = false;
                               writeInBackground();
                           });
                       });
}

void Statistics::written(bool stored)
{
    m_saveInFlight = false;
    if (m_saveAgain)
        return writeInBackground();
    const bool captured = std::exchange(m_captureUnsaved, false);
    if (stored)
        return;
    writeSessionTrace(u"statistics.save.failed"_s);
    if (captured)
        tell(u"Statistics snapshot could not be saved"_s);
}

} // namespace kest::qtquick
