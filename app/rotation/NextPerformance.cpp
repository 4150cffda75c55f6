#include "rotation/NextPerformance.h"

#include "base/CoreAccess.h"
#include "music/MusicDecks.h"
#include "operator/PublishedState.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "settings/Settings.h"

#include <QDateTime>
#include <QSet>

namespace kest::qtquick {

namespace {

constexpr double restartAfterMilliseconds = 1000;
constexpr qint64 restartWindowMilliseconds = 3000;

} // namespace

NextPerformanceCandidate NextPerformance::nextPerformanceCandidate() const
{
    kest_core *core = m_features.core.get();
    QSet<int> withSong;
    const int queued = kest_core_queue_count(core);
    for (int index = 0; index < queued; ++index)
        withSong.insert(kest_core_queue_singer_id(core, index));
    QList<WalkRow> rows;
    const int singers = kest_core_singer_count(core);
    for (int index = 0; index < singers; ++index) {
        const int id = kest_core_singer_id(core, index);
        rows.append({id, withSong.contains(id), m_features.rotation->singerState(id)});
    }
    const bool live = qstrcmp(kest_core_playback_status(core), "stopped") != 0;
    return chooseNextPerformance(rows, live ? kest_core_current_singer_id(core) : 0);
}

bool NextPerformance::advanceRotation()
{
    const NextPerformanceCandidate candidate = nextPerformanceCandidate();
    if (candidate.singerId > 0) {
        if (!kest_core_advance_for_singer(m_features.core.get(), candidate.singerId))
            return false;
        endSkippedTurns(candidate.skippedSingerIds);
        m_features.currentSong->performanceLoaded();
        m_features.timeline->resetTimelineHistory();
        return true;
    }
    if (!candidate.skippedSingerIds.isEmpty()) {
        m_features.timeline->edit(u"Skip singer turn"_s, [&] {
            endSkippedTurns(candidate.skippedSingerIds);
            return true;
        });
    }
    return false;
}

void NextPerformance::endSkippedTurns(const QList<int> &singerIds)
{
    if (singerIds.isEmpty())
        return;
    SingerRotation &rotation = *m_features.rotation;
    const int selected = rotation.selectedSingerId();
    for (const int id : singerIds) {
        kest_core_move_singer_before(m_features.core.get(), id, 0);
        rotation.marks.singerStates[id] = u"Ready"_s;
    }
    rotation.selectSingerById(selected);
    m_features.settings->saveSettings();
}

void NextPerformance::completeCurrentPerformance(const QString &message)
{
    kest_core *core = m_features.core.get();
    if (!core)
        return;
    kest_core_stop(core);
    CurrentSong::Performance &performance = m_features.currentSong->performance;
    performance.loadedPerformancePending = false;
    if (performance.currentPerformanceStarted && !performance.currentPerformanceCompleted) {
        moveCompletedSingerToEnd();
        performance.currentPerformanceCompleted = true;
    }
    m_features.seeking->returnToStart();
    say(message);
    m_features.transport->readStatusFromCore();
    m_features.recovery->autosaveSoon();
    m_features.published->publishDerivedState();
    m_features.published->refreshPublishedState();
    m_features.music->startBetweenSingers();
}

void NextPerformance::moveCompletedSingerToEnd()
{
    kest_core *core = m_features.core.get();
    const int singerId = kest_core_current_singer_id(core);
    const int count = kest_core_singer_count(core);
    if (m_features.rotation->moveSingerToBottomWhenLive() || singerId <= 0 || count <= 1 ||
        kest_core_singer_id(core, count - 1) == singerId)
        return;
    const int selected = m_features.rotation->selectedSingerId();
    m_features.timeline->edit(u"Complete singer rotation"_s, [&] {
        const bool moved = kest_core_move_singer_before(core, singerId, 0) != 0;
        m_features.rotation->selectSingerById(selected);
        return moved;
    });
}

void NextPerformance::previousPerformance()
{
    kest_core *core = m_features.core.get();
    if (!core)
        return;
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    if (!m_features.currentSong->currentPath().isEmpty() &&
        m_features.seeking->playbackPositionMilliseconds() > restartAfterMilliseconds &&
        now - m_previousRestartPressedAt > restartWindowMilliseconds) {
        m_previousRestartPressedAt = now;
        m_features.seeking->seekPlayback(0);
        say(u"Restarted current song; press Previous again for history"_s);
        Q_EMIT m_notify.changed();
        return;
    }
    if (!m_features.timeline->ensureEventEditable())
        return;
    if (m_features.currentSong->previousFromHistory()) {
        m_features.timeline->resetTimelineHistory();
        m_features.currentSong->performanceLoaded();
        say(u"Returned to previous performance"_s);
    } else {
        say(u"No previous performance"_s);
    }
    m_features.published->refreshPublishedState();
}

int NextPerformance::selectedSingerReadyForPlaybackImpl() const
{
    const QVariantList &rows = m_features.rotation->singerRowsBase();
    for (const QVariant &value : rows) {
        const QVariantMap row = value.toMap();
        if (row.value(u"state"_s) == u"Ready"_s &&
            (row.value(u"queueCount"_s).toInt() > 0 || row.value(u"activeCurrent"_s).toBool()))
            return row.value(u"id"_s).toInt();
    }
    return 0;
}

} // namespace kest::qtquick
