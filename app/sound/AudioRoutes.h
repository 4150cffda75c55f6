#pragma once
#include "base/Feature.h"
#include "sound/KestQtQuickAudioProcessor.h"

#include <array>

namespace kest::qtquick {

/// The three audio processors: the karaoke song and the two Music decks.
class AudioRoutes : public Feature
{
public:
    using Feature::Feature;

    KestQtQuickAudioProcessor &karaoke() const { return *m_karaoke; }
    KestQtQuickAudioProcessor &deckA() const { return *m_deckA; }
    KestQtQuickAudioProcessor &deckB() const { return *m_deckB; }
    std::array<KestQtQuickAudioProcessor *, 3> all() const { return {m_karaoke, m_deckA, m_deckB}; }

    QObject *mainAudioPipeline() const { return m_karaoke; }
    QObject *fillerAudioPipelineA() const { return m_deckA; }
    QObject *fillerAudioPipelineB() const { return m_deckB; }
    QAudioBufferOutput *mainAudioBufferOutput() const { return m_karaoke->audioBufferOutput(); }
    QAudioBufferOutput *fillerDeckAAudioBufferOutput() const { return m_deckA->audioBufferOutput(); }
    QAudioBufferOutput *fillerDeckBAudioBufferOutput() const { return m_deckB->audioBufferOutput(); }

    void start() override;

    /// Hands tempo, key and every equalizer to the processors at once.
    void applyAudioProcessorSettings();
    void applyDeckEqualizers();
    void setFillerAudioRouteVolume(bool deckA, double volume);

private:
    // Their media players hold on to them, so they go with the operator state, after every feature.
    KestQtQuickAudioProcessor *const m_karaoke = new KestQtQuickAudioProcessor(&m_notify);
    KestQtQuickAudioProcessor *const m_deckA = new KestQtQuickAudioProcessor(&m_notify);
    KestQtQuickAudioProcessor *const m_deckB = new KestQtQuickAudioProcessor(&m_notify);
};

} // namespace kest::qtquick
