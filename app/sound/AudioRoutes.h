#pragma once
#include "operator/Feature.h"

class QAudioBufferOutput;
class QObject;

namespace kest::qtquick {

/// The three audio processors and what reaches them.
class AudioRoutes : public Feature
{
public:
    using Feature::Feature;

    QObject *mainAudioPipeline() const { return m_mainAudioPipeline; }
    QObject *fillerAudioPipelineA() const { return m_fillerAudioPipelineA; }
    QObject *fillerAudioPipelineB() const { return m_fillerAudioPipelineB; }
    QAudioBufferOutput *mainAudioBufferOutput() const { return m_mainAudioBufferOutput; }
    QAudioBufferOutput *fillerDeckAAudioBufferOutput() const { return m_fillerDeckAAudioBufferOutput; }
    QAudioBufferOutput *fillerDeckBAudioBufferOutput() const { return m_fillerDeckBAudioBufferOutput; }

    /// Applies the equalizer of the live singer, or of the Music.
    void activateEqualizerContext();

private:
    QObject *m_mainAudioPipeline = nullptr;
    QObject *m_fillerAudioPipelineA = nullptr;
    QObject *m_fillerAudioPipelineB = nullptr;
    QAudioBufferOutput *m_mainAudioBufferOutput = nullptr;
    QAudioBufferOutput *m_fillerDeckAAudioBufferOutput = nullptr;
    QAudioBufferOutput *m_fillerDeckBAudioBufferOutput = nullptr;
};

} // namespace kest::qtquick
