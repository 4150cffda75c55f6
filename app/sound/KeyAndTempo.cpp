#include "sound/KeyAndTempo.h"

#include "sound/AudioRoutes.h"

#include <QTimer>

#include <cmath>

namespace kest::qtquick {

void KeyAndTempo::setPlaybackTempo(double value)
{
    const double tempo = kest_settings_clamp_tempo(value);
    if (std::abs(tempo - settings.playbackTempo) < 0.0001)
        return;
    settings.playbackTempo = tempo;
    apply(u"Playback tempo %1x"_s.arg(tempo, 0, 'f', 2));
}

void KeyAndTempo::setPlaybackKeySemitones(int value)
{
    const int key = kest_settings_clamp_key_semitones(value);
    if (key == settings.playbackKeySemitones)
        return;
    settings.playbackKeySemitones = key;
    apply(u"Playback key %1%2"_s.arg(key > 0 ? u"+"_s : QString()).arg(key));
}

void KeyAndTempo::resetPlaybackAdjustments()
{
    settings = {};
    apply(u"Playback tempo and key reset"_s);
}

void KeyAndTempo::returnToNormal()
{
    if (settings.playbackKeySemitones == 0 && std::abs(settings.playbackTempo - 1) < 0.0001)
        return;
    resetPlaybackAdjustments();
    // Whatever ended the performance says so first.
    QTimer::singleShot(0, &m_notify, [this] { tell(u"Key 0 and tempo 1.00x again for the next singer"_s); });
}

void KeyAndTempo::apply(const QString &status)
{
    m_features.sound->karaoke().setTempoAndKey(settings.playbackTempo, settings.playbackKeySemitones);
    say(status);
    saveSoon();
    publishDerivedState();
}

} // namespace kest::qtquick
