#include "playback/Seeking.h"

namespace kest::qtquick {

void Seeking::setJogSeconds(int value)
{
    change(settings.jogSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void Seeking::updatePlaybackProgress(double, double) {}

void Seeking::seekPlayback(double) {}

void Seeking::requestPlaybackSeek(double, bool) {}

void Seeking::jogPlayback(double) {}

void Seeking::clearProgressWhenStopped() {}

} // namespace kest::qtquick
