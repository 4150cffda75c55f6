#include "rotation/WaitTimes.h"

#include "audience/AudienceDisplay.h"
#include "base/Clock.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "playback/CurrentSong.h"
#include "playback/MediaPreloads.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "playback/Volumes.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "rotation/DurationText.h"
#include "rotation/RotationRules.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"

#include <QDateTime>
#include <QHash>
#include <QTimer>

#include <cmath>
#include <utility>

namespace kest::qtquick {

namespace {

const QString timingNote =
    u"Estimate assumes continuous playback, one queued song per ready singer, and no breaks. Unknown song "
    "lengths are skipped until their durations are known. Last performance is the recorded history time."_s;

QString clockTime(qint64 millisecondsSinceEpoch)
{
    return millisecondsSinceEpoch < 1 ? u"—"_s
                                      : QDateTime::fromMSecsSinceEpoch(millisecondsSinceEpoch).toString(u"HH:mm"_s);
}

QVariantList withWaitsShifted(QVariantList rows, qint64 shift)
{
    const QString key = u"nextWaitMilliseconds"_s;
    for (QVariant &value : rows) {
        QVariantMap row = value.toMap();
        if (const qint64 wait = row.value(key).toLongLong(); wait >= 0) {
            row[key] = std::max<qint64>(0, wait + shift);
            value = row;
        }
    }
    return rows;
}

} // namespace

void WaitTimes::start()
{
    auto *timer = new QTimer(&m_notify);
    QObject::connect(timer, &QTimer::timeout, &m_notify, [this] { rotationProjectionTick(); });
    timer->start(1s);
}

void WaitTimes::rotationProjectionTick()
{
    const std::array<int, 5> revisions{m_features.rotation->singerRowsRevision(), m_features.queue->queueRowsRevision(),
                                       m_features.history->historyRowsRevision(),
                                       m_features.queuedMedia->queueDurationsRevision(),
                                       m_features.publishedStateRevision};
    const QVariantList signature{
        m_features.currentSong->currentPath(), m_features.currentSong->performance().currentPerformanceCompleted,
        event().loadedSingerId(), event().isStopped(), m_features.seeking->playbackDurationMilliseconds()};
    const qint64 position = std::llround(m_features.seeking->playbackPositionMilliseconds());
    const bool sameDetails = revisions == m_projectedRevisions && signature == m_projectionSignature;
    if (sameDetails && position / 1000 == m_projectedSecond)
        return;
    m_projectedRevisions = revisions;
    m_projectionSignature = signature;
    m_projectedSecond = position / 1000;
    const qint64 waitBefore = std::exchange(m_waitForNext, std::max<qint64>(0, loadedSongLength() - position));
    const QVariantList shown = m_features.rotation->singerRows();
    const QVariantList rows = sameDetails ? withWaitsShifted(shown, m_waitForNext - waitBefore) : projectSingerRows();
    if (rows == shown)
        return;
    if (!sameDetails)
        ++m_singerDetailsRevision;
    m_features.rotation->setProjectedRows(rows);
    Q_EMIT m_notify.singerRowsChanged();
}

qint64 WaitTimes::loadedSongLength() const
{
    if (!m_features.currentSong->hasLoadedPerformance())
        return 0;
    const double duration = m_features.seeking->playbackDurationMilliseconds();
    return duration > 0 ? std::llround(duration)
                        : m_features.queuedMedia->durationMilliseconds(m_features.currentSong->currentPath());
}

QVariantList WaitTimes::projectSingerRows() const
{
    const QueuedMedia &media = *m_features.queuedMedia;
    QHash<int, QString> nextPaths;
    for (const QueueEntry &entry : m_features.queue->entries()) {
        if (!nextPaths.contains(entry.singer.id))
            nextPaths.insert(entry.singer.id, entry.song.path);
    }
    const QHash<int, double> lastSung = m_features.history->lastPerformances();

    const int liveSinger = m_features.currentSong->hasLoadedPerformance() ? event().loadedSingerId() : 0;
    const QVariantList &base = m_features.rotation->singerRowsBase();
    QList<TurnRow> turns;
    for (const QVariant &value : base) {
        const int id = value.toMap().value(u"id"_s).toInt();
        const auto path = nextPaths.constFind(id);
        const bool queued = path != nextPaths.cend();
        turns.append({id, queued && m_features.rotation->isReady(id), queued ? media.durationMilliseconds(*path) : 0});
    }
    const QList<qint64> waits = waitsForTurns(turns, liveSinger, !event().isStopped(), m_waitForNext);

    QVariantList rows;
    rows.reserve(base.size());
    for (int index = 0; index < base.size(); ++index) {
        const auto &[id, ready, nextLength] = turns[index];
        const bool live = id == liveSinger;
        QVariantMap row = base[index].toMap();
        row[u"coreIndex"_s] = index;
        row[u"songLength"_s] = paddedMinutes(live ? loadedSongLength() : nextLength);
        row[u"lastPerformance"_s] = clockTime(std::llround(lastSung.value(id) * 1000));
        row[u"enteredRotation"_s] = clockTime(m_features.rotation->marks.singerEnteredAt.value(id));
        row[u"nextWaitMilliseconds"_s] = waits[index];
        row[u"timingNote"_s] = timingNote;
        rows.insert(live ? 0 : rows.size(), row);
    }
    return rows;
}

void WaitTimes::refreshRotationProjection()
{
    // An edit that replaces or drops a finished song files it.
    if (m_features.history->rowsAreBehind())
        return refreshPublishedState();
    const Stopwatch clock;
    refreshRotation();
    recordTiming(
        u"Refresh.RotationProjection"_s, clock.elapsedMilliseconds(),
        u"%1 singers, %2 queue"_s.arg(m_features.rotation->singers().size()).arg(m_features.queue->queueRows().size()));
    refreshDiagnostics();
    m_features.recovery->autosaveSoon();
    Q_EMIT m_notify.changed();
}

double WaitTimes::rotationQueueDurationSeconds() const
{
    return m_features.queuedMedia->totalDurationSeconds();
}

QString WaitTimes::rotationQueueDurationText() const
{
    return longDuration(rotationQueueDurationSeconds());
}

QString WaitTimes::queueEntryDurationText(const QString &path) const
{
    return shortDuration(m_features.queuedMedia->durationMilliseconds(path));
}

} // namespace kest::qtquick
