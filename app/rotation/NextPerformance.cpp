#include "rotation/NextPerformance.h"

#include "base/Feedback.h"
#include "base/TextChoice.h"
#include "library/MediaFolders.h"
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

} // namespace

// --- Who comes next --------------------------------------------------------------------------------------------------

NextPerformance::QueuedSongs NextPerformance::queuedSongs(Missing missing) const
{
    kest_core *core = m_features.core.get();
    const MediaFolders &media = *m_features.mediaFolders;
    const bool choosy = missing == Missing::LeftOut && media.missesSomeQueuedMedia();
    QueuedSongs ids;
    for (int index = 0, count = kest_core_queue_count(core); index < count; ++index) {
        if (!choosy || !media.missesQueuedMedia(coreText(kest_core_queue_path(core, index)),
                                                coreText(kest_core_queue_cdg_path(core, index))))
            ids[kest_core_queue_singer_id(core, index)].append(kest_core_queue_id(core, index));
    }
    return ids;
}

QList<WalkRow> NextPerformance::rotationRows(const QueuedSongs &songs) const
{
    QList<WalkRow> rows;
    for (const int id : event().singerIds())
        rows.append({id, int(songs.value(id).size()), m_features.rotation->singerState(id)});
    return rows;
}

NextPerformanceCandidate NextPerformance::nextCandidate(const QueuedSongs &songs) const
{
    return chooseNextPerformance(rotationRows(songs), event().loadedSingerId());
}

/// The song that waits for Start: the loaded one, as 0, or the queued one that was moved before it. Nothing when its
/// singer is not there and somebody else can sing.
std::optional<int> NextPerformance::waitingEntryId(const QueuedSongs &songs) const
{
    const CurrentSong::Performance &performance = m_features.currentSong->performance();
    const int singerId = event().loadedSingerId();
    if (singerId <= 0 || !performance.loadedPerformancePending)
        return std::nullopt;
    if (!m_features.rotation->isReady(singerId) && nextCandidate(songs).singerId > 0)
        return std::nullopt;
    const int movedUp = performance.pendingLoadedEntryId;
    return songs.value(singerId).contains(movedUp) ? movedUp : 0;
}

QList<QueueEntry> NextPerformance::comingUp(int performances) const
{
    const std::optional<LoadedPerformance> loaded = event().loaded();
    const int singerOnStage = event().loadedSingerId();
    QueuedSongs songs = queuedSongs();
    QList<int> entryIds;
    const std::optional<int> waiting = waitingEntryId(songs);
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

NextPerformanceCandidate NextPerformance::nextPerformanceCandidate() const
{
    const QueuedSongs songs = queuedSongs();
    return waitingEntryId(songs) ? NextPerformanceCandidate{event().loadedSingerId(), {}} : nextCandidate(songs);
}

int NextPerformance::selectedSingerReadyForPlaybackImpl() const
{
    return event().isStopped() ? nextPerformanceCandidate().singerId : event().loadedSingerId();
}

// --- The advance -----------------------------------------------------------------------------------------------------

bool NextPerformance::loadSongToStart()
{
    const std::optional<int> waiting = waitingEntryId(queuedSongs());
    if (!waiting)
        return advanceRotation();
    return *waiting == 0 || m_features.activation->load(*waiting);
}

bool NextPerformance::advanceRotation()
{
    const QueuedSongs songs = queuedSongs();
    const auto [singerId, skipped] = nextCandidate(songs);
    tellPassedOver(songs.value(singerId).value(0));
    if (singerId > 0) {
        if (!advanceTo(singerId))
            return false;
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

bool NextPerformance::advanceTo(int singerId)
{
    if (!queuedSongs().contains(singerId))
        return false;
    passTurn();
    const bool singsAgain = event().loadedSingerId() == singerId;
    if (!m_features.activation->load(queuedSongs().value(singerId).value(0)))
        return false;
    if (singsAgain) // Behind the other songs, or the two first ones would take turns for ever.
        kest_core_move_queued_entry_to_singer_before(m_features.core.get(), event().firstQueueEntryId(singerId),
                                                     singerId, 0);
    return true;
}

/// Names the songs that would come before this one, were their files there.
void NextPerformance::tellPassedOver(int nextEntryId) const
{
    QueuedSongs songs = queuedSongs(Missing::Included);
    QList<int> missing;
    for (int singerId; (singerId = nextCandidate(songs).singerId) > 0 && songs[singerId].first() != nextEntryId;)
        missing.append(songs[singerId].takeFirst());
    if (missing.isEmpty())
        return;
    const QueueEntry first = *event().queueEntry(missing.first());
    const QString name = first.singer.name + u" - "_s + orElse(first.song.title, u"Untitled"_s);
    m_features.feedback->showToast(missing.size() == 1
                                       ? u"Passed over, for its file is missing: "_s + name
                                       : u"Passed over, for their files are missing: %1 and %2 more"_s.arg(
                                             name, QString::number(missing.size() - 1)));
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
    saveSoon();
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
    say(m_features.activation->loadPrevious() ? u"Returned to previous performance"_s : u"No previous performance"_s);
    refreshPublishedState();
}

} // namespace kest::qtquick
