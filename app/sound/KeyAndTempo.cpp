#include "sound/KeyAndTempo.h"

namespace kest::qtquick {

void KeyAndTempo::setPlaybackTempo(double value)
{
    change(settings.playbackTempo, value, &OperatorSignals::playbackControlsChanged);
}

void KeyAndTempo::setPlaybackKeySemitones(int value)
{
    change(settings.playbackKeySemitones, value, &OperatorSignals::playbackControlsChanged);
}

void KeyAndTempo::resetPlaybackAdjustments() {}

} // namespace kest::qtquick
