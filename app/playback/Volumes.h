#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Volumes and fades of the karaoke song.
class Volumes : public Feature
{
public:
    using Feature::Feature;

    double appVolume() const { return settings.appVolume; }
    void setAppVolume(double value);
    double musicVolume() const { return settings.musicVolume; }
    void setMusicVolume(double value);
    double effectiveMusicVolume() const { return m_effectiveMusicVolume; }
    int introFadeSeconds() const { return settings.introFadeSeconds; }
    void setIntroFadeSeconds(int value);
    int outroFadeSeconds() const { return settings.outroFadeSeconds; }
    void setOutroFadeSeconds(int value);
    double masterVolumeAtStartup() const { return settings.masterVolumeAtStartup; }
    void setMasterVolumeAtStartup(double value);
    bool crossfadeEnabled() const { return settings.crossfadeEnabled; }
    void setCrossfadeEnabled(bool value);

    void setMainAudioRouteVolume(double volume);

    void readFromCore();

    /// What stays between nights.
    struct Settings
    {
        double appVolume = 0.8;
        double musicVolume = 0.85;
        int introFadeSeconds = 0;
        int outroFadeSeconds = 0;
        double masterVolumeAtStartup = 0;
        bool crossfadeEnabled = false;
    } settings;

private:
    double m_effectiveMusicVolume = 0.85;
};

} // namespace kest::qtquick
