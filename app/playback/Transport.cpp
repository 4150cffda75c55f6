#include "playback/Transport.h"

#include "base/Clock.h"
#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedPreview.h"
#include "playback/Seeking.h"
#include "recording/Recordings.h"
#include "recovery/EventRecovery.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/WaitTimes.h"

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
        tell(u"Playback safety reset"_s);
    });
}

void Transport::traceCommand(const QString &command) const
{
    writeSessionTrace(command, {{u"playback"_s, playbackStatus()},
                                {u"queue"_s, event().queueCount()},
                                {u"selected"_s, m_features.rotation->selectedSingerIndex()}});
}

void Transport::readStatusFromCore()
{
    const PlaybackStatus status = event().status();
    if (status == m_playbackStatus)
        return;
    writeSessionTrace(u"playback.state"_s, {{u"from"_s, playbackStatus()}, {u"to"_s, playbackStatusText(status)}});
    m_playbackStatus = status;
    if (status == PlaybackStatus::Stopped)
        QTimer::singleShot(0, &m_notify, [this] { fillTheStage(); }); // the next song may start at once
}

/// However a song has left the stage: Music fills the time until the next one, unless a new event has begun.
void Transport::fillTheStage()
{
    if (m_features.shuttingDown || !event().isStopped())
        return;
    m_features.recordings->songEnded();
    if (m_features.session->sessionReadyConfirmed())
        m_features.music->startBetweenSingers();
}

bool Transport::startSong()
{
    CurrentSong &song = *m_features.currentSong;
    const bool begins = event().loadedSongId() > 0 && !song.performance().isUnderWay();
    if (begins) {
        song.performanceBegins();
        m_features.seeking->beginSong();
        m_playbackStartedAt = steadyMilliseconds();
    }
    if (!kest_core_play(m_features.core.get()))
        return false;
    song.performanceStarted();
    m_features.recordings->songStarted(!begins);
    m_features.music->fadeOutForKaraoke();
    return true;
}

void Transport::endSong(Ending ending)
{
    const bool wasOn = !event().isStopped();
    kest_core_stop(m_features.core.get());
    CurrentSong &song = *m_features.currentSong;
    switch (ending) {
    case Ending::Stopped:
        song.performanceStopped();
        m_playbackStartedAt = -1;
        m_features.seeking->rewindToSongStart();
        break;
    case Ending::Finished:
        song.performanceFinished();
        m_features.seeking->returnToStart();
        break;
    case Ending::Failed:
        song.performanceFailed();
        if (wasOn) // else it failed as it was loaded, and Music has not given way to it
            m_features.music->startBetweenSingers();
        return;
    case Ending::Dropped:
        kest_core_clear_current(m_features.core.get());
        song.performanceUnloaded();
        m_features.seeking->cancelPendingSeek();
        return;
    }
    publishTransport();
    m_features.music->startBetweenSingers();
}

// --- Play and pause --------------------------------------------------------------------------------------------------

void Transport::playPause()
{
    traceCommand(u"operator.playPause"_s);
    if (!m_features.core || togglePause() || !m_features.timeline->ensureEventEditable() || !prepareSongToStart())
        return;
    if (!startSong())
        return tell(u"Queue a song before playback"_s);
    if (m_features.rotation->moveSingerToBottomWhenLive())
        m_features.nextPerformance->moveLiveSingerToEnd(u"Move live singer to bottom"_s);
    say(u"Playback started"_s);
    publishTransport();
    refreshPublishedState();
}

/// Pauses the playing song or resumes the paused one; false when there is neither and a song must be started.
bool Transport::togglePause()
{
    const CurrentSong::Performance &performance = m_features.currentSong->performance();
    const bool resumes = event().status() == PlaybackStatus::Paused && performance.currentPerformanceStarted &&
                         !performance.currentPerformanceCompleted;
    if (!event().isPlaying() && !resumes)
        return false;
    if (!resumes)
        kest_core_pause(m_features.core.get());
    else if (!startSong())
        return true;
    say(resumes ? u"Playback resumed"_s : u"Playback paused"_s);
    publishTransport();
    m_features.rotation->rebuildSingerRows();
    m_features.waitTimes->rotationProjectionTick();
    return true;
}

/// Loads the song that the buttons name.
bool Transport::prepareSongToStart()
{
    if (!m_features.nextPerformance->loadSongToStart()) {
        say(u"No eligible singer has a queued song"_s);
        refreshPublishedState(); // skipped singers have moved
        return false;
    }
    return true;
}

void Transport::publishTransport()
{
    readStatusFromCore();
    m_features.recovery->autosaveSoon();
    publishDerivedState();
}

// --- Stop, next, end -------------------------------------------------------------------------------------------------

void Transport::stopPlayback()
{
    traceCommand(u"operator.stopPlayback"_s);
    m_features.rotation->selectSingerById(event().loadedSingerId());
    say(u"Playback stopped"_s);
    endSong(Ending::Stopped);
    refreshPublishedState();
}

void Transport::nextPerformance()
{
    traceCommand(u"operator.nextPerformance"_s);
    if (!m_features.timeline->ensureEventEditable())
        return;
    const bool wasPlaying = event().isPlaying();
    const bool advanced = m_features.nextPerformance->advanceRotation();
    if (advanced && wasPlaying)
        startSong();
    say(advanced ? u"Advanced to next performance"_s : u"No next performance"_s);
    refreshPublishedState();
}

void Transport::playQueueEntryNow(int index)
{
    m_features.activation->requestQueueEntryActivation(index, true);
}

void Transport::finishCurrentPlayback()
{
    if (brokeOff())
        return giveUpSong(u"The song broke off, because its drive or file is gone"_s);
    m_features.nextPerformance->completeCurrentPerformance(event().loadedSongId() < 1 ? u"No current playback"_s
                                                                                      : u"Playback finished"_s);
}

/// To a player, a video whose drive was pulled out has simply ended.
bool Transport::brokeOff() const
{
    constexpr double shortOfTheEnd = 5000;
    const CurrentSong &song = *m_features.currentSong;
    const Seeking &seeking = *m_features.seeking;
    return song.media().hasLostItsFile() &&
           seeking.playbackPositionMilliseconds() + shortOfTheEnd < seeking.playbackDurationMilliseconds();
}

void Transport::reportPlaybackError(const QString &message)
{
    giveUpSong(playbackErrorText(message));
}

void Transport::giveUpSong(const QString &status)
{
    writeSessionTrace(u"playback.error"_s);
    endSong(Ending::Failed);
    say(status);
    m_features.feedback->showToast(status);
    refreshPublishedState();
}

int Transport::loadedPerformanceQueueEntryId(int singerId) const
{
    const std::optional<LoadedPerformance> loaded = event().loaded();
    if (!loaded || loaded->singer.id != singerId)
        return 0;
    const int pending = m_features.currentSong->performance().pendingLoadedEntryId;
    int first = 0;
    for (const QueueEntry &entry : event().queueOf(singerId)) {
        if (entry.song.id != loaded->song.id)
            continue;
        if (entry.id == pending)
            return pending;
        if (first == 0 && entry.song.path == loaded->song.path && entry.song.cdgPath == loaded->song.cdgPath)
            first = entry.id;
    }
    return first;
}

// --- The protected button --------------------------------------------------------------------------------------------

void Transport::activatePrimaryPlaybackControl()
{
    press(primaryAction());
}

void Transport::activateNextControl()
{
    if (m_playbackStatus == PlaybackStatus::Stopped) // it cuts nobody
        perform(PlaybackAction::Next);
    else
        press(PlaybackAction::Next);
}

PlaybackAction Transport::primaryAction() const
{
    return m_playbackStatus == PlaybackStatus::Stopped ? PlaybackAction::Start : PlaybackAction::Stop;
}

void Transport::press(PlaybackAction action)
{
    const PrimaryPlaybackDecision decision =
        decidePrimaryPlaybackAction({action, m_features.windows->safetyMode(), settings.startStopProtection,
                                     m_primaryPlaybackArmed ? std::optional(m_pressed) : std::nullopt});
    m_pressed = action;
    if (decision.needsConfirmation) {
        say(decision.statusText);
        Q_EMIT m_notify.playbackControlsChanged(); // the question reads there what it asks
        Q_EMIT m_notify.primaryPlaybackConfirmationRequested(action == PlaybackAction::Start  ? u"start"_s
                                                             : action == PlaybackAction::Stop ? u"stop"_s
                                                                                              : u"next"_s);
        Q_EMIT m_notify.changed();
    } else if (decision.armSecondActivation) {
        m_primaryPlaybackArmed = true;
        m_playbackSafetyTimer->start();
        tell(decision.statusText);
    } else {
        perform(action);
    }
}

void Transport::confirmPrimaryPlaybackAction()
{
    perform(m_pressed);
}

void Transport::perform(PlaybackAction action)
{
    disarm();
    if (action == PlaybackAction::Start)
        playPause();
    else if (action == PlaybackAction::Stop)
        stopPlayback();
    else
        nextPerformance();
}

void Transport::cancelPrimaryPlaybackAction()
{
    disarm();
    tell(u"Playback action cancelled"_s);
}

void Transport::disarm()
{
    m_primaryPlaybackArmed = false;
    m_playbackSafetyTimer->stop();
}

bool Transport::primaryPlaybackArmed() const
{
    return m_primaryPlaybackArmed && !nextArmed() &&
           primaryPlaybackArmedForStop() == (m_playbackStatus != PlaybackStatus::Stopped);
}

QString Transport::primaryPlaybackButtonTitle() const
{
    const bool stop = m_playbackStatus != PlaybackStatus::Stopped;
    const bool armed = primaryPlaybackArmed();
    return stop ? primaryPlaybackTitle(true, armed, m_features.currentSong->currentSinger(),
                                       m_features.currentSong->currentTitle())
                : primaryPlaybackTitle(false, armed, m_features.queuedPreview->queuedPreviewSinger(),
                                       m_features.queuedPreview->queuedPreviewTitle());
}

QString Transport::primaryPlaybackConfirmationText() const
{
    const bool stop = m_playbackStatus != PlaybackStatus::Stopped;
    const QString onStage =
        joinedSingerAndTitle(m_features.currentSong->currentSinger(), m_features.currentSong->currentTitle());
    const QString next = joinedSingerAndTitle(m_features.queuedPreview->queuedPreviewSinger(),
                                              m_features.queuedPreview->queuedPreviewTitle());
    if (stop && m_pressed == PlaybackAction::Next) {
        return next.isEmpty() ? u"End %1 and go on to the next singer?"_s.arg(onStage)
                              : u"End %1 and go on to %2?"_s.arg(onStage, next);
    }
    const QString &name = stop ? onStage : next;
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
    change(settings.startStopProtection, mode, &OperatorSignals::changed,
           u"Start/stop protection set to %1"_s.arg(mode));
}

void Transport::setKaraokeSkipSeconds(int value)
{
    const int seconds = std::clamp(value, 0, 10);
    changeControl(settings.karaokeSkipSeconds, seconds, u"Karaoke tracks start at %1 seconds"_s.arg(seconds));
}

} // namespace kest::qtquick
