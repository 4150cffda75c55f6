#include "playback/Transport.h"

#include "rotation/CoreAccess.h"

namespace kest::qtquick {

void Transport::setKaraokeSkipSeconds(int value)
{
    change(settings.karaokeSkipSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void Transport::setStartStopProtection(const QString &value)
{
    change(settings.startStopProtection, value, &OperatorSignals::changed);
}

void Transport::playQueueEntryNow(int) {}

void Transport::playPause() {}

void Transport::activatePrimaryPlaybackControl() {}

void Transport::confirmPrimaryPlaybackAction() {}

void Transport::cancelPrimaryPlaybackAction() {}

void Transport::stopPlayback() {}

void Transport::finishCurrentPlayback() {}

void Transport::reportPlaybackError(const QString &) {}

void Transport::nextPerformance() {}

void Transport::readStatusFromCore()
{
    m_playbackStatus = coreText(kest_core_playback_status(m_features.core.get()));
}

int Transport::loadedPerformanceQueueEntryId(int) const
{
    return 0;
}

} // namespace kest::qtquick
