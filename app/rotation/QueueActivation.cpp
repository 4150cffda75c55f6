#include "rotation/QueueActivation.h"

#include "base/SessionTrace.h"
#include "playback/CurrentSong.h"
#include "playback/PlaybackRules.h"
#include "playback/Transport.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/WaitTimes.h"
#include "sound/Equalizer.h"

#include <utility>

namespace kest::qtquick {

namespace {

const QString loadedSongGivesWay =
    u"The current performance will return to the front of the queue and will not be marked completed."_s;

} // namespace

void QueueActivation::requestQueueEntryActivation(int index, bool autoplay)
{
    const std::optional<QueueEntry> entry = event().queueEntryAt(index);
    if (!m_features.timeline->ensureEventEditable() || !entry)
        return;
    const auto load = [=, this] { activateQueueEntryNow(entry->id, entry->singer.id, entry->song.id, autoplay); };
    if (replacesLoadedSong())
        ask(u"Confirm loading queued song"_s, entry->singer.name, entry->song.title, load);
    else
        load();
}

void QueueActivation::askToPlay(const QueueRequest &request)
{
    ask(u"Confirm playing selected song"_s, event().singer(request.singerId).value_or(Singer()).name,
        event().song(request.songIds.first()).value_or(Song()).title,
        [this, request] { m_features.queueing->queueSongIdsForSinger(request, true); });
}

void QueueActivation::ask(const QString &status, const QString &singer, const QString &title,
                          std::function<void()> whenConfirmed)
{
    m_pendingQueueActivation = {std::move(whenConfirmed), m_features.currentSong->currentPath(),
                                event().loadedSingerId()};
    say(status);
    Q_EMIT m_notify.queueActivationConfirmationRequested(joinedSingerAndTitle(singer, title) + u" comes on stage. "_s +
                                                         loadedSongGivesWay);
    Q_EMIT m_notify.changed();
}

void QueueActivation::confirmQueueActivation()
{
    const Pending pending = std::exchange(m_pendingQueueActivation, {});
    if (pending.action && pending.currentPath == m_features.currentSong->currentPath() &&
        pending.currentSingerId == event().loadedSingerId()) {
        pending.action();
    } else {
        cancelQueueActivation();
        say(u"The queue or current performance changed. Nothing was loaded."_s);
    }
    Q_EMIT m_notify.changed();
}

void QueueActivation::cancelQueueActivation()
{
    m_pendingQueueActivation = {};
    tell(u"Load queued song cancelled"_s);
}

bool QueueActivation::activateQueueEntryNow(int queueEntryId, int singerId, int songId, bool autoplay)
{
    writeSessionTrace(u"playback.load"_s,
                      {{u"queueId"_s, queueEntryId}, {u"singerId"_s, singerId}, {u"autoplay"_s, autoplay}});
    if (!m_features.timeline->ensureEventEditable())
        return false;
    const std::optional<QueueEntry> entry = event().queueEntry(queueEntryId);
    if (!entry || entry->singer.id != singerId || entry->song.id != songId || !load(queueEntryId)) {
        say(u"The queue changed. Nothing was loaded."_s);
        refreshPublishedState();
        return false;
    }
    m_features.equalizer->activateEqualizerContext();
    if (!autoplay) {
        say(u"Loaded queued song"_s);
    } else if (m_features.transport->startSong()) {
        say(u"Playing queued song"_s);
    } else {
        say(u"Loaded queued song but could not start playback"_s);
    }
    m_features.waitTimes->refreshRotationProjection();
    return true;
}

void QueueActivation::replay(int historyEntryId, int singerId)
{
    const bool playing = loadFromHistory(historyEntryId, singerId) && m_features.transport->startSong();
    say(playing ? u"Replayed history entry"_s : u"Could not replay history entry"_s);
    refreshPublishedState();
}

bool QueueActivation::loadFromHistory(int historyEntryId, int singerId)
{
    m_features.currentSong->fileCompletedPerformance();
    return loadAgain(
        [&] { return kest_core_replay_history_entry(m_features.core.get(), historyEntryId, singerId) != 0; });
}

bool QueueActivation::loadPrevious()
{
    return loadAgain([this] { return m_features.currentSong->previousFromHistory(); });
}

/// Loads a song that was sung before. The loaded one returns to the front of the queue, and stands there once.
bool QueueActivation::loadAgain(const std::function<bool()> &takeFromHistory)
{
    const int standIn = standInOfLoadedSong();
    const int waiting = event().queueCount();
    if (!takeFromHistory())
        return false;
    if (standIn > 0 && event().queueCount() > waiting) // The song itself is back.
        kest_core_remove_queued_entry(m_features.core.get(), standIn);
    m_features.timeline->resetTimelineHistory();
    m_features.currentSong->performanceLoaded();
    m_features.equalizer->activateEqualizerContext();
    return true;
}

/// When loaded songs stay queued, the one in the queue that stands for the loaded one; else 0.
int QueueActivation::standInOfLoadedSong() const
{
    return m_features.queue->queueRemovesLoadedSongs()
               ? 0
               : m_features.transport->loadedPerformanceQueueEntryId(event().loadedSingerId());
}

bool QueueActivation::load(int queueEntryId)
{
    kest_core *core = m_features.core.get();
    m_features.currentSong->fileCompletedPerformance();
    const int standIn = standInOfLoadedSong();
    if (!kest_core_activate_queued_entry(core, queueEntryId))
        return false;
    if (standIn > 0) // The song itself is back, at the front.
        kest_core_remove_queued_entry(core, standIn == queueEntryId ? kest_core_queue_id(core, 0) : standIn);
    if (!m_features.queue->queueRemovesLoadedSongs())
        kest_core_enqueue(core, event().loadedSongId(), event().loadedSingerId());
    m_features.timeline->resetTimelineHistory();
    m_features.currentSong->performanceLoaded();
    return true;
}

bool QueueActivation::replacesLoadedSong() const
{
    return !m_features.currentSong->currentPath().isEmpty() &&
           !m_features.currentSong->performance().currentPerformanceCompleted;
}

} // namespace kest::qtquick
