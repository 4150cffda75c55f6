#include "playback/Seeking.h"

#include "playback/Transport.h"

namespace kest::qtquick {

void Seeking::setJogSeconds(int value)
{
    change(settings.jogSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void Seeking::updatePlaybackProgress(double, double) {}

void Seeking::seekPlayback(double) {}

void Seeking::requestPlaybackSeek(double, bool) {}

void Seeking::jogPlayback(double) {}

void Seeking::clearProgressWhenStopped()
{
    if (m_features.transport->playbackStatus() == u"stopped")
        m_audiencePlaybackProgress = 0;
}

void Seeking::resetProgress()
{
    m_playbackPositionMilliseconds = m_playbackDurationMilliseconds = m_audiencePlaybackProgress = 0;
}

void Seeking::cancelPendingSeek() {}

void Seeking::returnToStart()
{
    m_playbackPositionMilliseconds = m_audiencePlaybackProgress = 0;
    Q_EMIT m_notify.seekRequested(0);
    Q_EMIT m_notify.playbackProgressChanged();
}

} // namespace kest::qtquick
