#include "playback/Seeking.h"

#include "music/MusicDecks.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "recovery/EventRecovery.h"
#include "sound/AudioRoutes.h"

#include <QTime>
#include <QTimer>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr double unknownDurationLimit = 86400000;
constexpr auto publishInterval = 100ms;

} // namespace

void Seeking::start()
{
    m_seekTimer = new QTimer(&m_notify);
    m_seekTimer->setSingleShot(true);
    m_seekTimer->setInterval(40ms);
    QObject::connect(m_seekTimer, &QTimer::timeout, &m_notify, [this] { seekPlayback(m_pendingSeekMilliseconds); });
    QObject::connect(&m_notify, &OperatorSignals::currentMediaSourceChanged, m_seekTimer, &QTimer::stop);
}

void Seeking::updatePlaybackProgress(double positionMilliseconds, double durationMilliseconds)
{
    // The lyrics belong to what the room hears, and that is behind what the player decodes.
    m_features.cdgFeed->renderCdgFrame(m_features.sound->karaoke().heardPosition(positionMilliseconds));
    const PlaybackProgressUpdate update =
        computePlaybackProgress(m_progress, positionMilliseconds, durationMilliseconds, m_autosavePositionMilliseconds);
    m_features.currentSong->noteProgress(update.now.position - m_progress.position);
    m_progress = update.now;
    if (update.autosaveDue) {
        m_autosavePositionMilliseconds = update.now.position;
        m_features.recovery->autosaveSoon();
    }
    if (m_features.volumes->followsPosition())
        m_features.volumes->setMainAudioRouteVolume(m_features.volumes->effectiveMusicVolume());
    const bool tooSoon = event().isPlaying() && !m_nextPublication.hasExpired();
    if (!update.changed || tooSoon)
        return;
    m_nextPublication.setRemainingTime(publishInterval);
    Q_EMIT m_notify.playbackProgressChanged();
    if (m_features.volumes->followsPosition())
        publishDerivedState();
}

void Seeking::requestPlaybackSeek(double positionMilliseconds, bool finalPosition)
{
    if (!std::isfinite(positionMilliseconds))
        return;
    m_pendingSeekMilliseconds = positionMilliseconds;
    if (finalPosition)
        seekPlayback(positionMilliseconds);
    else if (!m_seekTimer->isActive())
        m_seekTimer->start();
}

void Seeking::seekPlayback(double positionMilliseconds)
{
    m_seekTimer->stop();
    if (m_features.currentSong->currentPath().isEmpty()) {
        say(u"No loaded song to seek"_s);
    } else {
        const double end = m_progress.duration > 0 ? m_progress.duration : unknownDurationLimit;
        const double wanted = std::isfinite(positionMilliseconds) ? positionMilliseconds : 0;
        m_progress.position = std::clamp(wanted, 0.0, end);
        m_progress.progress = m_progress.duration > 0 ? m_progress.position / m_progress.duration : 0;
        say(u"Playback moved to %1"_s.arg(
            QTime::fromMSecsSinceStartOfDay(int(std::fmod(m_progress.position, unknownDurationLimit)))
                .toString(u"m:ss"_s)));
        movePlayer(m_progress.position);
    }
    publishDerivedState();
}

void Seeking::movePlayer(double position)
{
    m_progress.position = position;
    m_features.cdgFeed->renderCdgFrame(position);
    m_nextPublication.setRemainingTime(publishInterval);
    Q_EMIT m_notify.seekRequested(position);
    Q_EMIT m_notify.playbackProgressChanged();
}

void Seeking::jogPlayback(double seconds)
{
    const double step = std::isfinite(seconds) ? std::clamp(seconds, -3600.0, 3600.0) : 0;
    seekPlayback(m_progress.position + step * 1000);
    if (m_features.currentSong->currentPath().isEmpty())
        return;
    say((step < 0 ? u"Jogged back %1 seconds"_s : u"Jogged forward %1 seconds"_s).arg(std::lround(std::abs(step))));
    publishDerivedState();
}

void Seeking::setJogSeconds(int value)
{
    const int seconds = kest_settings_clamp_jog_seconds(value);
    changeControl(settings.jogSeconds, seconds, u"Jog interval %1 seconds"_s.arg(seconds));
}

void Seeking::cancelPendingSeek()
{
    m_seekTimer->stop();
    m_pendingSeekMilliseconds = 0;
}

void Seeking::rewindToSongStart()
{
    cancelPendingSeek();
    m_positionRestored = false;
    m_progress.progress = 0;
    movePlayer(m_features.transport->karaokeSkipSeconds() * 1000.0);
}

void Seeking::returnToStart()
{
    cancelPendingSeek();
    m_progress.progress = 0;
    movePlayer(0);
}

void Seeking::beginSong()
{
    if (!m_positionRestored || m_progress.position <= m_features.transport->karaokeSkipSeconds() * 1000.0)
        return rewindToSongStart();
    m_positionRestored = false;
    cancelPendingSeek();
    movePlayer(m_progress.position);
}

void Seeking::resetProgress()
{
    m_progress = {};
    m_positionRestored = false;
    Q_EMIT m_notify.playbackProgressChanged();
}

void Seeking::clearProgressWhenStopped()
{
    if (event().isStopped())
        m_progress.progress = 0;
}

void Seeking::restorePosition(double positionMilliseconds)
{
    m_progress.position = positionMilliseconds;
    m_positionRestored = true;
    Q_EMIT m_notify.restorePlaybackPositionRequested(positionMilliseconds);
}

} // namespace kest::qtquick
