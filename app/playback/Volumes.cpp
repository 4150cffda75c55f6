#include "playback/Volumes.h"

namespace kest::qtquick {

void Volumes::setAppVolume(double value)
{
    change(settings.appVolume, value, &OperatorSignals::playbackControlsChanged);
}

void Volumes::setMusicVolume(double value)
{
    change(settings.musicVolume, value, &OperatorSignals::playbackControlsChanged);
}

void Volumes::setIntroFadeSeconds(int value)
{
    change(settings.introFadeSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void Volumes::setOutroFadeSeconds(int value)
{
    change(settings.outroFadeSeconds, value, &OperatorSignals::playbackControlsChanged);
}

void Volumes::setMasterVolumeAtStartup(double value)
{
    change(settings.masterVolumeAtStartup, value, &OperatorSignals::changed);
}

void Volumes::setCrossfadeEnabled(bool value)
{
    change(settings.crossfadeEnabled, value, &OperatorSignals::changed);
}

void Volumes::setMainAudioRouteVolume(double) {}

void Volumes::readFromCore() {}

} // namespace kest::qtquick
