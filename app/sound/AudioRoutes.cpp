#include "sound/AudioRoutes.h"

#include "music/MusicDecks.h"
#include "playback/Transport.h"
#include "sound/Equalizer.h"
#include "sound/KeyAndTempo.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

/// The decks' sliders work at half strength: background music is to be shaped, not bent.
QVariantList fillerDeckProcessorGains(const QVariantList &gains)
{
    QVariantList result;
    for (const QVariant &gain : gains)
        result.append(std::clamp(gain.toDouble() / 2, -12.0, 12.0));
    return result;
}

} // namespace

void AudioRoutes::start()
{
    QObject::connect(m_karaoke, &KestQtQuickAudioProcessor::routeError, &m_notify,
                     [this](const QString &message) { m_features.transport->reportPlaybackError(message); });
    QObject::connect(m_deckA, &KestQtQuickAudioProcessor::routeError, &m_notify,
                     [this](const QString &message) { m_features.music->reportOutputError(DeckId::A, message); });
    QObject::connect(m_deckB, &KestQtQuickAudioProcessor::routeError, &m_notify,
                     [this](const QString &message) { m_features.music->reportOutputError(DeckId::B, message); });
    applyAudioProcessorSettings();
}

void AudioRoutes::applyAudioProcessorSettings()
{
    const KeyAndTempo &adjustments = *m_features.keyAndTempo;
    m_karaoke->setTempoAndKey(adjustments.playbackTempo(), adjustments.playbackKeySemitones());
    m_karaoke->setEqualizerGains(m_features.equalizer->equalizerGains());
    applyDeckEqualizers();
}

void AudioRoutes::applyDeckEqualizers()
{
    const Equalizer &equalizer = *m_features.equalizer;
    m_deckA->setEqualizerGains(fillerDeckProcessorGains(equalizer.fillerDeckAEqualizerGains()));
    m_deckB->setEqualizerGains(fillerDeckProcessorGains(equalizer.fillerDeckBEqualizerGains()));
}

void AudioRoutes::setFillerAudioRouteVolume(bool deckA, double volume)
{
    (deckA ? m_deckA : m_deckB)->setVolume(volume);
}

} // namespace kest::qtquick
