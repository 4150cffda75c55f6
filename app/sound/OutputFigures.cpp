#include "sound/OutputFigures.h"

#include "base/Literals.h"

#include <QAudioSink>

#include <algorithm>

namespace kest::qtquick {

void HandoffFigures::noteWork(const AudioWorkItem &item)
{
    m_appliedControlSequence = item.controlSequence;
    m_coalescedControls = item.coalescedControls;
    m_ingressBuffers = item.ingressBuffers;
    m_ingressBytes = item.ingressBytes;
    m_ingressDurationUs = item.ingressDurationUs;
    m_ingressAgeMs = item.ingressAgeMs;
    m_maxIngressAgeMs = std::max(m_maxIngressAgeMs, item.ingressAgeMs);
}

void HandoffFigures::noteAppliedControl(const AudioWorkItem &item)
{
    m_controlQueueDelayMs = item.controlQueueDelayMs;
    m_maxControlQueueDelayMs = std::max(m_maxControlQueueDelayMs, item.controlQueueDelayMs);
    m_lastControlChangeAt = item.controlChangedAt;
    m_awaitingControlOutput = true;
}

void HandoffFigures::noteProcessedBlock()
{
    if (!m_awaitingControlOutput)
        return;
    const auto delay = std::chrono::steady_clock::now() - m_lastControlChangeAt;
    m_controlToNextProcessedBlockMs = std::chrono::duration<double, std::milli>(delay).count();
    m_awaitingControlOutput = false;
}

void HandoffFigures::forgetMaxima()
{
    m_maxControlQueueDelayMs = 0;
    m_maxIngressAgeMs = 0;
}

QVariantMap HandoffFigures::snapshot() const
{
    return {
        {u"ingressBuffers"_s, m_ingressBuffers},
        {u"ingressBytes"_s, m_ingressBytes},
        {u"ingressDurationMs"_s, double(m_ingressDurationUs) / 1000},
        {u"ingressAgeMs"_s, m_ingressAgeMs},
        {u"maxIngressAgeMs"_s, m_maxIngressAgeMs},
        {u"controlQueueDelayMs"_s, m_controlQueueDelayMs},
        {u"maxControlQueueDelayMs"_s, m_maxControlQueueDelayMs},
        {u"controlToNextProcessedBlockMs"_s, m_controlToNextProcessedBlockMs},
        {u"awaitingControlOutput"_s, m_awaitingControlOutput},
        {u"appliedControlSequence"_s, m_appliedControlSequence},
        {u"coalescedControls"_s, m_coalescedControls},
    };
}

QVariantMap deviceFigures(const QAudioSink *sink, const QAudioFormat &format, qint64 pendingBytes,
                          double processorBufferedFrames)
{
    const qint64 size = sink ? sink->bufferSize() : 0;
    const qint64 free = sink ? sink->bytesFree() : 0;
    const int rate = format.sampleRate();
    const auto frames = [&](qint64 bytes) { return sink ? format.framesForBytes(qint32(bytes)) : 0; };
    const auto milliseconds = [&](qint64 bytes) {
        return sink ? double(format.durationForBytes(qint32(bytes))) / 1000 : 0.0;
    };
    return {
        {u"sinkState"_s, sink ? int(sink->state()) : -1},
        {u"sinkError"_s, sink ? int(sink->error()) : -1},
        {u"bufferBytes"_s, size},
        {u"bytesFree"_s, free},
        {u"bufferFrames"_s, frames(size)},
        {u"framesFree"_s, frames(free)},
        {u"sampleRate"_s, sink ? rate : 0},
        {u"channels"_s, sink ? format.channelCount() : 0},
        {u"pendingDurationMs"_s, milliseconds(pendingBytes)},
        {u"deviceQueuedDurationMs"_s, milliseconds(size - free)},
        {u"processorBufferedDurationMs"_s, sink ? processorBufferedFrames * 1000 / rate : 0.0},
    };
}

} // namespace kest::qtquick
