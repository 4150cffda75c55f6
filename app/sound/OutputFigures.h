#pragma once
#include "sound/AudioHandoff.h"

#include <QVariantMap>

class QAudioFormat;
class QAudioSink;

namespace kest::qtquick {

/// For the diagnostics: how long decoded sound and changed settings were on their way to the worker.
class HandoffFigures
{
public:
    void noteWork(const AudioWorkItem &item);
    void noteAppliedControl(const AudioWorkItem &item);
    /// Sound that was processed by the newest settings goes to the device.
    void noteProcessedBlock();
    void forgetMaxima();
    QVariantMap snapshot() const;

private:
    quint64 m_appliedControlSequence = 0;
    quint64 m_coalescedControls = 0;
    qint64 m_ingressBuffers = 0;
    qint64 m_ingressBytes = 0;
    qint64 m_ingressDurationUs = 0;
    double m_ingressAgeMs = 0;
    double m_maxIngressAgeMs = 0;
    double m_controlQueueDelayMs = 0;
    double m_maxControlQueueDelayMs = 0;
    double m_controlToNextProcessedBlockMs = 0;
    std::chrono::steady_clock::time_point m_lastControlChangeAt;
    bool m_awaitingControlOutput = false;
};

/// The same for the device, and for the sound that waits for it. Without a sink there is neither.
QVariantMap deviceFigures(const QAudioSink *sink, const QAudioFormat &format, qint64 pendingBytes,
                          double processorBufferedFrames);

} // namespace kest::qtquick
