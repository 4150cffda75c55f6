#include "reports/HistoryPanel.h"

#include "operator/PublishedState.h"
#include "platform/FileReveal.h"
#include "playback/CurrentSong.h"
#include "remote/RemoteSingers.h"
#include "rotation/CoreAccess.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerNames.h"
#include "rotation/SongQueueing.h"
#include "sound/Equalizer.h"

#include <QDateTime>
#include <QLocale>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

QString timeOfDay(double playedAt)
{
    if (!(playedAt > 0))
        return QStringLiteral("Unknown");
    return QLocale::c().toString(QDateTime::fromSecsSinceEpoch(qint64(playedAt)).time(), QStringLiteral("h:mm AP"));
}

/// Of everything the rows show. Reading it costs a tenth of building them.
size_t historyFingerprint(kest_core *core, int oldest, int total, const QSet<QString> &regulars)
{
    size_t hash = qHashMulti(0, oldest, total, regulars);
    for (int index = oldest; index < total; ++index) {
        hash = qHashMulti(hash, kest_core_history_id(core, index), kest_core_history_song_id(core, index),
                          kest_core_history_singer_id(core, index), kest_core_history_played_at(core, index));
        for (const auto text : {kest_core_history_singer_name, kest_core_history_title, kest_core_history_artist,
                                kest_core_history_karaoke_provider, kest_core_history_path})
            hash = qHash(QByteArrayView(text(core, index)), hash);
    }
    return hash;
}

} // namespace

void HistoryPanel::showHistoryDialog()
{
    m_historyDialogVisible = true;
    say(QStringLiteral("History visible"));
    Q_EMIT m_notify.changed();
}

void HistoryPanel::hideHistoryDialog()
{
    m_historyDialogVisible = false;
    say(QStringLiteral("History hidden"));
    Q_EMIT m_notify.changed();
}

void HistoryPanel::replayHistoryEntry(int historyIndex, int singerIndex)
{
    kest_core *core = m_features.core.get();
    const int singerId = kest_core_singer_id(core, singerIndex);
    if (!m_features.timeline->ensureEventEditable() || historyIndex < 0 || historyIndex >= m_historyRows.size() ||
        singerId <= 0)
        return;
    // By id: filing a completed song adds a row.
    const int historyId = kest_core_history_id(core, m_publishedHistoryOrder[historyIndex]);
    m_features.currentSong->fileCompletedPerformance();
    const bool replayed = kest_core_replay_history_entry(core, historyId, singerId) != 0;
    if (replayed) {
        m_features.timeline->resetTimelineHistory();
        m_features.currentSong->performanceLoaded();
        m_features.equalizer->activateEqualizerContext();
    }
    const bool playing = replayed && kest_core_play(core) != 0;
    m_features.currentSong->performance.currentPerformanceStarted |= playing;
    say(playing ? QStringLiteral("Replayed history entry") : QStringLiteral("Could not replay history entry"));
    m_features.published->refreshPublishedState();
}

void HistoryPanel::reAddHistoryEntry(int historyIndex, int singerIndex)
{
    kest_core *core = m_features.core.get();
    if (!m_features.timeline->ensureEventEditable() || historyIndex < 0 || historyIndex >= m_historyRows.size())
        return;
    const int singerId = kest_core_singer_id(core, singerIndex);
    if (singerId <= 0) {
        say(QStringLiteral("Select a singer before re-adding history"));
        Q_EMIT m_notify.changed();
        return;
    }
    m_features.queueing->request({{kest_core_history_song_id(core, m_publishedHistoryOrder[historyIndex])}, singerId});
}

void HistoryPanel::revealHistoryEntry(int historyIndex)
{
    if (historyIndex < 0 || historyIndex >= m_historyRows.size())
        return;
    revealMedia(coreText(kest_core_history_path(m_features.core.get(), m_publishedHistoryOrder[historyIndex])));
    say(QStringLiteral("Opened history media location"));
    Q_EMIT m_notify.changed();
}

int HistoryPanel::rebuildHistoryRows()
{
    kest_core *core = m_features.core.get();
    const int total = kest_core_history_count(core);
    const int oldest = std::max(0, total - kest_core_limit_2000());
    const QSet<QString> regulars = m_features.remoteSingers->venueRegularKeys();
    const size_t fingerprint = historyFingerprint(core, oldest, total, regulars);
    if (std::exchange(m_historyFingerprint, fingerprint) == fingerprint)
        return total;
    m_history.clear();
    m_historyRows.clear();
    m_publishedHistoryOrder.clear();
    m_performancesPerSinger.clear();
    m_lastPerformances.clear();
    for (int index = total - 1; index >= oldest; --index) {
        const int singerId = kest_core_history_singer_id(core, index);
        const QString singer = coreText(kest_core_history_singer_name(core, index));
        const QString key = normalizedSingerKey(singer);
        const QString artist = coreText(kest_core_history_artist(core, index));
        QString title = coreText(kest_core_history_title(core, index));
        if (title.isEmpty())
            title = QStringLiteral("Untitled");
        const double playedAt = kest_core_history_played_at(core, index);
        m_publishedHistoryOrder.append(index);
        ++m_performancesPerSinger[singerId];
        m_lastPerformances[singerId] = std::max(m_lastPerformances.value(singerId), playedAt);
        m_history.append(QStringLiteral("%1 - %2%3")
                             .arg(singer, title, artist.isEmpty() ? QString() : QStringLiteral(" / ") + artist));
        m_historyRows.append(
            QVariantMap{{QStringLiteral("id"), kest_core_history_id(core, index)},
                        {QStringLiteral("songId"), kest_core_history_song_id(core, index)},
                        {QStringLiteral("singerId"), singerId},
                        {QStringLiteral("singerKey"), key},
                        {QStringLiteral("venueRegular"), regulars.contains(key)},
                        {QStringLiteral("singer"), singer},
                        {QStringLiteral("title"), title},
                        {QStringLiteral("provider"), coreText(kest_core_history_karaoke_provider(core, index))},
                        {QStringLiteral("artist"), artist},
                        {QStringLiteral("path"), coreText(kest_core_history_path(core, index))},
                        {QStringLiteral("playedAt"), playedAt},
                        {QStringLiteral("played"), timeOfDay(playedAt)}});
    }
    ++m_historyRowsRevision;
    return total;
}

void HistoryPanel::exportHistoryText(const QString &) {}

void HistoryPanel::exportHistoryCsv(const QString &) {}

void HistoryPanel::exportHistoryPdf(const QString &, bool, bool) {}

} // namespace kest::qtquick
