#include "playback/Transport.h"

#include "base/CoreAccess.h"
#include "base/SessionTrace.h"
#include "music/MusicDecks.h"
#include "operator/OperatorWindows.h"
#include "operator/PublishedState.h"
#include "playback/CurrentSong.h"
#include "playback/PlaybackRules.h"
#include "playback/QueuedPreview.h"
#include "playback/Seeking.h"
#include "recovery/EventRecovery.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/WaitTimes.h"

#include <QDateTime>
#include <QGuiApplication>
#include <QStyleHints>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

QString normalizeStartStopProtection(const QString &value)
{
    const QString mode = value.trimmed();
    return mode == u"confirmation" || mode == u"doubleClick" ? mode : u"none"_s;
}

void Transport::start()
{
    m_playbackSafetyTimer = new QTimer(&m_notify);
    m_playbackSafetyTimer->setSingleShot(true);
    m_playbackSafetyTimer->setInterval(std::max(250, QGuiApplication::styleHints()->mouseDoubleClickInterval()));
    QObject::connect(m_playbackSafetyTimer, &QTimer::timeout, &m_notify, [this] {
        if (!m_primaryPlaybackArmed)
            return;
        m_primaryPlaybackArmed = false;
        say(u"Playback safety reset"_s);
        Q_EMIT m_notify.changed();
    });
}

void Transport::traceCommand(const QString &event) const
{
    writeSessionTrace(event, {{u"playback"_s, m_playbackStatus},
                              {u"queue"_s, m_features.queue->queueRows().size()},
                              {u"selected"_s, m_features.rotation->selectedSingerIndex()}});
}

void Transport::readStatusFromCore()
{
    const QString status = coreText(kest_core_playback_status(m_features.core.get()));
    if (status == m_playbackStatus)
        return;
    writeSessionTrace(u"playback.state"_s, {{u"from"_s, m_playbackStatus}, {u"to"_s, status}});
    m_playbackStatus = status;
}

// --- Play and pause --------------------------------------------------------------------------------------------------

void Transport::playPause()
{
    traceCommand(u"operator.playPause"_s);
    kest_core *core = m_features.core.get();
    if (!core || togglePause() || !m_features.timeline->ensureEventEditable() || !prepareSongToStart())
        return;
    CurrentSong::Performance &performance = m_features.currentSong->performance;
    const bool fromStop = qstrcmp(kest_core_playback_status(core), "stopped") == 0;
    if (fromStop)
        m_features.seeking->rewindToSongStart();
    if (!kest_core_play(core)) {
        say(u"Queue a song before playback"_s);
        Q_EMIT m_notify.changed();
        return;
    }
    if (fromStop)
        m_playbackStartedAt = QDateTime::currentMSecsSinceEpoch();
    const bool firstStart = !performance.currentPerformanceStarted;
    performance.loadedPerformancePending = false;
    performance.currentPerformanceStarted = true;
    performance.currentPerformanceCompleted = false;
    if (firstStart && m_features.rotation->moveSingerToBottomWhenLive())
        moveLiveSingerToBottom();
    m_features.music->fadeOutForKaraoke();
    say(u"Playback started"_s);
    publishTransport();
    m_features.published->refreshPublishedState();
}

/// Pauses the playing song or resumes the paused one; false when there is neither and a song must be started.
bool Transport::togglePause()
{
    kest_core *core = m_features.core.get();
    const CurrentSong::Performance &performance = m_features.currentSong->performance;
    const QString status = coreText(kest_core_playback_status(core));
    const bool resumes =
        status == u"paused" && performance.currentPerformanceStarted && !performance.currentPerformanceCompleted;
    if (status != u"playing" && !resumes)
        return false;
    if (resumes) {
        if (!kest_core_play(core))
            return true;
        m_features.music->fadeOutForKaraoke();
    } else {
        kest_core_pause(core);
    }
    publishTransport();
    say(m_playbackStatus == u"playing" ? u"Playback resumed"_s : u"Playback paused"_s);
    m_features.published->publishDerivedState();
    m_features.rotation->rebuildSingerRows();
    m_features.waitTimes->rotationProjectionTick();
    return true;
}

/// Loads what Play means now: a song moved to the front, the selected singer's song, or the next performance.
bool Transport::prepareSongToStart()
{
    kest_core *core = m_features.core.get();
    CurrentSong::Performance &performance = m_features.currentSong->performance;
    const auto stopped = [core] { return qstrcmp(kest_core_playback_status(core), "stopped") == 0; };
    if (stopped() && performance.pendingLoadedEntryId > 0)
        loadQueueEntry(std::exchange(performance.pendingLoadedEntryId, 0));
    if (stopped() && m_features.queuedPreview->selectedSingerReadyForPlayback()) {
        const int entryId = m_features.queuedPreview->selectedSingerPreviewEntry()->id;
        if (entryId == 0) {
            performance.loadedPerformancePending = true;
            performance.currentPerformanceCompleted = false;
        }
        if (entryId > 0 && entryId != loadedPerformanceQueueEntryId(kest_core_current_singer_id(core)))
            loadQueueEntry(entryId);
    }
    const bool advance = kest_core_current_song_id(core) < 1 || performance.currentPerformanceCompleted ||
                         (stopped() && !performance.loadedPerformancePending);
    if (!advance)
        return true;
    if (!m_features.nextPerformance->advanceRotation()) {
        say(u"No eligible singer has a queued song"_s);
        Q_EMIT m_notify.changed();
        return false;
    }
    // The player must know the new song before it is told where to begin.
    m_features.currentSong->refreshCurrentPlayback();
    return true;
}

void Transport::loadQueueEntry(int entryId)
{
    kest_core *core = m_features.core.get();
    if (const int index = queueIndexForEntryId(core, entryId); index >= 0)
        m_features.activation->activateQueueEntryNow(entryId, kest_core_queue_singer_id(core, index),
                                                     kest_core_queue_song_id(core, index), false);
}

void Transport::moveLiveSingerToBottom()
{
    kest_core *core = m_features.core.get();
    const int singerId = kest_core_current_singer_id(core);
    const int count = kest_core_singer_count(core);
    if (singerId <= 0 || count <= 1 || kest_core_singer_id(core, count - 1) == singerId)
        return;
    const int selected = m_features.rotation->selectedSingerId();
    m_features.timeline->edit(u"Move live singer to bottom"_s, [&] {
        const bool moved = kest_core_move_singer_before(core, singerId, 0) != 0;
        m_features.rotation->selectSingerById(selected);
        return moved;
    });
}

void Transport::publishTransport()
{
    readStatusFromCore();
    m_features.recovery->autosaveSoon();
    m_features.published->publishDerivedState();
}

// --- Stop, next, end -------------------------------------------------------------------------------------------------

void Transport::stopPlayback()
{
    traceCommand(u"operator.stopPlayback"_s);
    kest_core *core = m_features.core.get();
    if (!core)
        return;
    m_features.rotation->selectSingerById(kest_core_current_singer_id(core));
    kest_core_stop(core);
    CurrentSong::Performance &performance = m_features.currentSong->performance;
    performance.loadedPerformancePending = true;
    performance.currentPerformanceCompleted = false;
    m_playbackStartedAt = -1;
    m_features.seeking->rewindToSongStart();
    say(u"Playback stopped"_s);
    publishTransport();
    m_features.published->refreshPublishedState();
    m_features.music->startBetweenSingers();
}

void Transport::nextPerformance()
{
    traceCommand(u"operator.nextPerformance"_s);
    if (!m_features.timeline->ensureEventEditable())
        return;
    kest_core *core = m_features.core.get();
    const bool wasPlaying = qstrcmp(kest_core_playback_status(core), "playing") == 0;
    if (m_features.nextPerformance->advanceRotation()) {
        if (wasPlaying && kest_core_play(core))
            m_features.currentSong->performance.currentPerformanceStarted = true;
        say(u"Advanced to next performance"_s);
    } else {
        say(u"No next performance"_s);
    }
    m_features.published->refreshPublishedState();
}

void Transport::playQueueEntryNow(int index)
{
    m_features.activation->requestQueueEntryActivation(index, true);
}

void Transport::finishCurrentPlayback()
{
    m_features.nextPerformance->completeCurrentPerformance(
        kest_core_current_song_id(m_features.core.get()) < 1 ? u"No current playback"_s : u"Playback finished"_s);
}

void Transport::reportPlaybackError(const QString &message)
{
    writeSessionTrace(u"playback.error"_s);
    kest_core_stop(m_features.core.get());
    const QString reason = message.trimmed();
    say(reason.isEmpty() ? u"Could not play the selected media"_s : u"Playback error: %1"_s.arg(reason));
    m_features.published->refreshPublishedState();
}

int Transport::loadedPerformanceQueueEntryId(int singerId) const
{
    kest_core *core = m_features.core.get();
    const CurrentSong &song = *m_features.currentSong;
    if (singerId <= 0 || singerId != kest_core_current_singer_id(core) || song.currentPath().isEmpty())
        return 0;
    const int songId = kest_core_current_song_id(core);
    const auto standsForIt = [&](int index) {
        return index >= 0 && kest_core_queue_singer_id(core, index) == singerId &&
               kest_core_queue_song_id(core, index) == songId;
    };
    const int pending = song.performance.pendingLoadedEntryId;
    if (standsForIt(queueIndexForEntryId(core, pending)))
        return pending;
    const int count = kest_core_queue_count(core);
    for (int index = 0; index < count; ++index) {
        if (standsForIt(index) && coreText(kest_core_queue_path(core, index)) == song.currentPath() &&
            coreText(kest_core_queue_cdg_path(core, index)) == song.currentCdgPath())
            return kest_core_queue_id(core, index);
    }
    return 0;
}

// --- The protected button --------------------------------------------------------------------------------------------

void Transport::activatePrimaryPlaybackControl()
{
    const PrimaryPlaybackDecision decision = decidePrimaryPlaybackAction(
        {m_playbackStatus, m_features.windows->safetyMode(), settings.startStopProtection, m_primaryPlaybackArmed,
         m_primaryPlaybackArmedForStop, m_playbackSafetyTimer->isActive()});
    m_primaryPlaybackArmedForStop = decision.stopAction;
    if (decision.needsConfirmation) {
        say(decision.statusText);
        Q_EMIT m_notify.primaryPlaybackConfirmationRequested(decision.stopAction ? u"stop"_s : u"start"_s);
        Q_EMIT m_notify.changed();
    } else if (decision.armSecondActivation) {
        m_primaryPlaybackArmed = true;
        m_playbackSafetyTimer->start();
        say(decision.statusText);
        Q_EMIT m_notify.changed();
    } else {
        performPrimaryAction(decision.stopAction);
    }
}

void Transport::confirmPrimaryPlaybackAction()
{
    performPrimaryAction(m_primaryPlaybackArmedForStop);
}

void Transport::performPrimaryAction(bool stop)
{
    disarm();
    if (stop)
        stopPlayback();
    else
        playPause();
}

void Transport::cancelPrimaryPlaybackAction()
{
    disarm();
    say(u"Playback action cancelled"_s);
    Q_EMIT m_notify.changed();
}

void Transport::disarm()
{
    m_primaryPlaybackArmed = false;
    m_playbackSafetyTimer->stop();
}

QString Transport::primaryPlaybackButtonTitle() const
{
    const bool stop = m_playbackStatus == u"playing" || m_playbackStatus == u"paused";
    const bool armed = m_primaryPlaybackArmed && m_primaryPlaybackArmedForStop == stop;
    return stop ? primaryPlaybackTitle(true, armed, m_features.currentSong->currentSinger(),
                                       m_features.currentSong->currentTitle())
                : primaryPlaybackTitle(false, armed, m_features.queuedPreview->queuedPreviewSinger(),
                                       m_features.queuedPreview->queuedPreviewTitle());
}

QString Transport::primaryPlaybackConfirmationText() const
{
    const bool stop = m_playbackStatus == u"playing" || m_playbackStatus == u"paused";
    const QString name =
        stop ? joinedSingerAndTitle(m_features.currentSong->currentSinger(), m_features.currentSong->currentTitle())
             : joinedSingerAndTitle(m_features.queuedPreview->queuedPreviewSinger(),
                                    m_features.queuedPreview->queuedPreviewTitle());
    if (name.isEmpty())
        return stop ? u"Stop the current performance?"_s : u"Load and start the next eligible singer?"_s;
    return (stop ? u"Stop %1?"_s : u"Start %1?"_s).arg(name);
}

void Transport::setStartStopProtection(const QString &value)
{
    const QString mode = normalizeStartStopProtection(value);
    if (mode == settings.startStopProtection)
        return;
    cancelPrimaryPlaybackAction();
    say(u"Start/stop protection set to %1"_s.arg(mode));
    change(settings.startStopProtection, mode, &OperatorSignals::changed);
}

void Transport::setKaraokeSkipSeconds(int value)
{
    const int seconds = std::clamp(value, 0, 10);
    if (seconds == settings.karaokeSkipSeconds)
        return;
    settings.karaokeSkipSeconds = seconds;
    say(u"Karaoke tracks start at %1 seconds"_s.arg(seconds));
    saveSoon();
    m_features.published->publishDerivedState();
}

} // namespace kest::qtquick
