#include "rotation/NextPerformance.h"

#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"

#include <QSet>

namespace kest::qtquick {

namespace {

constexpr double restartAfterMilliseconds = 1000;
constexpr auto restartWindow = 3s;

} // namespace

NextPerformanceCandidate NextPerformance::nextPerformanceCandidate() const
{
    const QSet<int> withSong = event().singersWithSongs();
    QList<WalkRow> rows;
    for (const int id : event().singerIds())
        rows.append({id, withSong.contains(id), m_features.rotation->singerState(id)});
    const bool goesLast = !event().isStopped() || liveSingerMustMove();
    return chooseNextPerformance(rows, goesLast ? event().loadedSingerId() : 0);
}

std::optional<QueueEntry> NextPerformance::songToStart() const
{
    const CurrentSong &song = *m_features.currentSong;
    const std::optional<LoadedPerformance> loaded = event().loaded();
    if (!loaded || !song.performance().loadedPerformancePending)
        return event().queueEntry(event().firstQueueEntryId(nextPerformanceCandidate().singerId));
    // The loaded song waits for Play. When its singer is not there, the operator may pick the first one who is.
    const int selected = m_features.rotation->selectedSingerId();
    if (!m_features.rotation->isReady(loaded->singer.id) && selected > 0 && selected == firstReadySinger())
        return event().queueEntry(event().firstQueueEntryId(selected));
    const std::optional<QueueEntry> movedUp = event().queueEntry(song.performance().pendingLoadedEntryId);
    return movedUp && movedUp->singer.id == loaded->singer.id ? movedUp : QueueEntry{0, loaded->singer, loaded->song};
}

int NextPerformance::selectedSingerReadyForPlaybackImpl() const
{
    const int singerId = songToStart().value_or(QueueEntry()).singer.id;
    return m_features.rotation->isReady(singerId) ? singerId : 0;
}

int NextPerformance::firstReadySinger() const
{
    const QSet<int> withSong = event().singersWithSongs();
    for (const int id : event().singerIds()) {
        if (withSong.contains(id) && m_features.rotation->isReady(id))
            return id;
    }
    return 0;
}

bool NextPerformance::advanceRotation()
{
    const NextPerformanceCandidate candidate = nextPerformanceCandidate();
    if (candidate.singerId > 0) {
        moveLiveSingerToEnd(u"Complete singer rotation"_s);
        if (m_features.currentSong->performance().failed)
            m_features.transport->endSong(Transport::Ending::Dropped); // or the advance would file it as sung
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
    for (const int id : singerIds) {
        rotation.moveInCore(id, 0);
        rotation.marks.singerStates[id] = u"Ready"_s;
    }
    saveNow();
}

void NextPerformance::completeCurrentPerformance(const QString &message)
{
    say(message);
    m_features.transport->endSong(Transport::Ending::Finished);
    moveLiveSingerToEnd(u"Complete singer rotation"_s);
    refreshPublishedState();
}

bool NextPerformance::liveSingerMustMove() const
{
    const CurrentSong::Performance &performance = m_features.currentSong->performance();
    return performance.currentPerformanceStarted && !performance.failed && !performance.singerMoved;
}

void NextPerformance::moveLiveSingerToEnd(const QString &label)
{
    if (!liveSingerMustMove())
        return;
    m_features.currentSong->noteSingerMoved();
    const int singerId = event().loadedSingerId();
    if (singerId <= 0 || event().singerIdAt(event().singerCount() - 1) == singerId)
        return;
    m_features.timeline->edit(label, [&] { return m_features.rotation->moveInCore(singerId, 0); });
}

void NextPerformance::previousPerformance()
{
    if (!m_features.currentSong->currentPath().isEmpty() &&
        m_features.seeking->playbackPositionMilliseconds() > restartAfterMilliseconds && m_restartWindow.hasExpired()) {
        m_restartWindow.setRemainingTime(restartWindow);
        m_features.seeking->seekPlayback(0);
        return tell(u"Restarted current song; press Previous again for history"_s);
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
    refreshPublishedState();
}

} // namespace kest::qtquick
