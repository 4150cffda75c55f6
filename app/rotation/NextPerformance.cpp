#include "rotation/NextPerformance.h"

#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/QueueActivation.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"

namespace kest::qtquick {

namespace {

constexpr double restartAfterMilliseconds = 1000;
constexpr auto restartWindow = 3s;

/// The ids of the queued songs, for each singer who has any.
QHash<int, QList<int>> queuedSongs(kest_core *core)
{
    QHash<int, QList<int>> ids;
    for (int index = 0, count = kest_core_queue_count(core); index < count; ++index)
        ids[kest_core_queue_singer_id(core, index)].append(kest_core_queue_id(core, index));
    return ids;
}

} // namespace

// --- Who comes next --------------------------------------------------------------------------------------------------

QList<WalkRow> NextPerformance::rotationRows(const QHash<int, QList<int>> &songs) const
{
    QList<WalkRow> rows;
    for (const int id : event().singerIds())
        rows.append({id, int(songs.value(id).size()), m_features.rotation->singerState(id)});
    return rows;
}

NextPerformanceCandidate NextPerformance::nextCandidate() const
{
    return chooseNextPerformance(rotationRows(queuedSongs(m_features.core.get())), event().loadedSingerId());
}

/// The song that waits for Start: the loaded one, as 0, or the queued one that was moved before it. Nothing when its
/// singer is not there and somebody else can sing.
std::optional<int> NextPerformance::waitingEntryId(const QList<WalkRow> &rotation) const
{
    const CurrentSong::Performance &performance = m_features.currentSong->performance();
    const int singerId = event().loadedSingerId();
    if (singerId <= 0 || !performance.loadedPerformancePending)
        return std::nullopt;
    if (!m_features.rotation->isReady(singerId) && chooseNextPerformance(rotation, singerId).singerId > 0)
        return std::nullopt;
    const std::optional<QueueEntry> movedUp = event().queueEntry(performance.pendingLoadedEntryId);
    return movedUp && movedUp->singer.id == singerId ? movedUp->id : 0;
}

QList<QueueEntry> NextPerformance::comingUp(int performances) const
{
    const std::optional<LoadedPerformance> loaded = event().loaded();
    const int singerOnStage = event().loadedSingerId();
    QHash<int, QList<int>> songs = queuedSongs(m_features.core.get());
    QList<int> entryIds;
    const std::optional<int> waiting = waitingEntryId(rotationRows(songs));
    if (waiting) {
        entryIds.append(*waiting);
        songs[singerOnStage].removeOne(*waiting);
    }
    if (loaded && waiting != 0 && m_features.currentSong->performance().loadedPerformancePending)
        songs[singerOnStage].prepend(0); // the loaded song makes room
    const int more = performances - int(entryIds.size());
    for (const int singerId : upcomingSingers(rotationRows(songs), singerOnStage, more))
        entryIds.append(songs[singerId].takeFirst());

    QList<QueueEntry> entries;
    for (const int id : std::as_const(entryIds))
        entries.append(id > 0 ? *event().queueEntry(id) : QueueEntry{0, loaded->singer, loaded->song});
    return entries;
}

std::optional<QueueEntry> NextPerformance::songToStart() const
{
    const QList<QueueEntry> next = comingUp(1);
    return next.isEmpty() ? std::nullopt : std::optional(next.first());
}

// --- The advance -----------------------------------------------------------------------------------------------------

bool NextPerformance::loadSongToStart()
{
    const std::optional<int> waiting = waitingEntryId(rotationRows(queuedSongs(m_features.core.get())));
    if (!waiting)
        return advanceRotation();
    return *waiting == 0 || m_features.activation->load(*waiting);
}

bool NextPerformance::advanceRotation()
{
    const auto [singerId, skipped] = nextCandidate();
    if (singerId > 0) {
        passTurn();
        const bool singsAgain = event().loadedSingerId() == singerId;
        if (!m_features.activation->load(event().firstQueueEntryId(singerId)))
            return false;
        if (singsAgain) // Behind the other songs, or the two first ones would take turns for ever.
            kest_core_move_queued_entry_to_singer_before(m_features.core.get(), event().firstQueueEntryId(singerId),
                                                         singerId, 0);
        endSkippedTurns(skipped);
        return true;
    }
    if (!skipped.isEmpty()) {
        m_features.timeline->edit(u"Skip singer turn"_s, [&] {
            endSkippedTurns(skipped);
            return true;
        });
    }
    return false;
}

/// The singer on stage makes room for the next one. Who is away keeps a turn that was not used.
void NextPerformance::passTurn()
{
    CurrentSong &song = *m_features.currentSong;
    const int singerId = event().loadedSingerId();
    const QString state = m_features.rotation->singerState(singerId);
    song.completeIfSung();
    if (song.performance().currentPerformanceCompleted || state == u"Ready")
        moveLiveSingerToEnd(u"Complete singer rotation"_s);
    else if (state == u"Skipped")
        endSkippedTurns({singerId});
    song.fileCompletedPerformance();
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
    if (m_features.currentSong->performance().currentPerformanceCompleted)
        moveLiveSingerToEnd(u"Complete singer rotation"_s);
    refreshPublishedState();
}

void NextPerformance::moveLiveSingerToEnd(const QString &label)
{
    const int singerId = event().loadedSingerId();
    if (singerId <= 0 || m_features.currentSong->performance().singerMoved)
        return;
    m_features.currentSong->noteSingerMoved();
    if (event().singerIdAt(event().singerCount() - 1) != singerId)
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
