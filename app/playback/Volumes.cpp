#include "playback/Volumes.h"

#include "base/Clock.h"
#include "music/MusicDecks.h"
#include "playback/PlaybackRules.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "sound/AudioRoutes.h"

#include <cmath>

namespace kest::qtquick {

void Volumes::start()
{
    settings.musicVolume = settings.masterVolumeAtStartup;
    kest_core_set_music_volume(m_features.core.get(), settings.musicVolume);
}

void Volumes::readFromCore()
{
    settings.musicVolume = kest_core_music_volume(m_features.core.get());
}

double Volumes::effectiveMusicVolume() const
{
    const qint64 startedAt = m_features.transport->playbackStartedAt();
    return effectiveVolumeFactor({.appVolume = settings.appVolume,
                                  .musicVolume = settings.musicVolume,
                                  .playing = event().isPlaying(),
                                  .singerFades = settings.crossfadeEnabled,
                                  .deckFading = deckIsFading(),
                                  .introSeconds = double(settings.introFadeSeconds),
                                  .outroSeconds = double(settings.outroFadeSeconds),
                                  .position = m_features.seeking->playbackPositionMilliseconds(),
                                  .duration = m_features.seeking->playbackDurationMilliseconds(),
                                  .sincePlay = startedAt < 0 ? -1 : double(steadyMilliseconds() - startedAt)});
}

bool Volumes::deckIsFading() const
{
    return m_features.music->deck(DeckId::A).status == DeckStatus::FadingOut ||
           m_features.music->deck(DeckId::B).status == DeckStatus::FadingOut;
}

bool Volumes::followsPosition() const
{
    return settings.crossfadeEnabled || deckIsFading();
}

void Volumes::setMainAudioRouteVolume(double volume)
{
    m_features.sound->karaoke().setVolume(volume);
}

void Volumes::applyVolume()
{
    setMainAudioRouteVolume(effectiveMusicVolume());
    saveSoon();
}

void Volumes::setAppVolume(double value)
{
    const double volume = kest_settings_clamp_volume(value, settings.appVolume);
    if (std::abs(volume - settings.appVolume) < 0.0001)
        return;
    settings.appVolume = volume;
    say(u"App volume %1%"_s.arg(std::lround(volume * 100)));
    applyVolume();
    publishDerivedState();
}

void Volumes::setMusicVolume(double value)
{
    kest_core *core = m_features.core.get();
    const double volume = kest_settings_clamp_volume(value, settings.musicVolume);
    if (!core || volume == settings.musicVolume)
        return;
    kest_core_set_music_volume(core, volume);
    readFromCore();
    say(u"Music volume %1%"_s.arg(std::lround(settings.musicVolume * 100)));
    applyVolume();
    m_features.recovery->autosaveSoon();
    publishDerivedState();
}

void Volumes::setMasterVolumeAtStartup(double value)
{
    change(settings.masterVolumeAtStartup, kest_settings_clamp_volume(value, settings.masterVolumeAtStartup),
           &OperatorSignals::changed);
}

void Volumes::setCrossfadeEnabled(bool value)
{
    change(settings.crossfadeEnabled, value, &OperatorSignals::changed,
           value ? u"Singer fades enabled"_s : u"Singer fades disabled"_s);
}

void Volumes::setFadeSeconds(int &setting, int value)
{
    changeControl(setting, int(kest_settings_clamp_intro_outro_fade_seconds(value)));
}

void Volumes::setIntroFadeSeconds(int value)
{
    setFadeSeconds(settings.introFadeSeconds, value);
}

void Volumes::setOutroFadeSeconds(int value)
{
    setFadeSeconds(settings.outroFadeSeconds, value);
}

} // namespace kest::qtquick
