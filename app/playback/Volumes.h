#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

/// Volumes and fades of the karaoke song. There is no fade timer: fades advance with the song.
class Volumes : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    double appVolume() const { return settings.appVolume; }
    void setAppVolume(double value);
    double musicVolume() const { return settings.musicVolume; }
    void setMusicVolume(double value);
    /// The volume the program begins with.
    double masterVolumeAtStartup() const { return settings.masterVolumeAtStartup; }
    void setMasterVolumeAtStartup(double value);

    /// How loud the song is now, fades included.
    double effectiveMusicVolume() const;
    /// What the window smooths out of it, for the processor.
    void setMainAudioRouteVolume(double volume);
    /// True while a fade makes the volume depend on the position.
    bool followsPosition() const;

    bool crossfadeEnabled() const { return settings.crossfadeEnabled; }
    void setCrossfadeEnabled(bool value);
    int introFadeSeconds() const { return settings.introFadeSeconds; }
    void setIntroFadeSeconds(int value);
    int outroFadeSeconds() const { return settings.outroFadeSeconds; }
    void setOutroFadeSeconds(int value);

    void readFromCore();

    /// What stays between nights.
    struct Settings
    {
        double appVolume = 0.8;
        double musicVolume = kest_core_default_music_volume();
        double masterVolumeAtStartup = kest_core_default_music_volume();
        bool crossfadeEnabled = false;
        int introFadeSeconds = 0;
        int outroFadeSeconds = 0;
    } settings;

private:
    bool deckIsFading() const;
    void applyVolume();
    void setFadeSeconds(int &setting, int value);
};

} // namespace kest::qtquick
