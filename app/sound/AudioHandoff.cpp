#include "sound/AudioHandoff.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace kest::qtquick {

namespace {

// After a standstill, as of a laptop that was closed, the decoder delivers at once what it has missed.
constexpr std::size_t maximumBuffers = 1024;
constexpr qint64 maximumBytes = 16 * 1024 * 1024;
constexpr qint64 maximumDurationUs = 6'000'000;

double bounded(double value, double fallback, double low, double high)
{
    return std::clamp(std::isfinite(value) ? value : fallback, low, high);
}

double millisecondsSince(std::chrono::steady_clock::time_point then)
{
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - then).count();
}

} // namespace

PlaybackStatus transportStatus(QStringView state)
{
    if (state == u"stopped" || state == u"idle")
        return PlaybackStatus::Stopped;
    return state == u"paused" ? PlaybackStatus::Paused : PlaybackStatus::Playing;
}

void AudioHandoff::setWake(std::function<void()> wake)
{
    const std::lock_guard lock(m_mutex);
    m_wake = std::move(wake);
}

template <typename Change>
void AudioHandoff::changeControl(Change change)
{
    const std::lock_guard lock(m_mutex);
    if (m_closed)
        return;
    const AudioControlBlock before = m_control;
    change(m_control);
    if (m_control == before)
        return;
    if (m_control.spectralMeterEnabled != before.spectralMeterEnabled)
        ++m_meterRevision;
    markControlChanged();
    scheduleWake();
}

void AudioHandoff::setEqualizerGains(const QVariantList &gains)
{
    changeControl([&](AudioControlBlock &control) {
        for (qsizetype i = 0; i < qsizetype(control.equalizerGains.size()); ++i)
            control.equalizerGains[size_t(i)] = bounded(i < gains.size() ? gains[i].toDouble() : 0, 0, -12, 12);
    });
}

void AudioHandoff::setTempoAndKey(double tempo, qint32 keySemitones)
{
    changeControl([&](AudioControlBlock &control) {
        control.tempo = bounded(tempo, 1, 0.5, 1.5);
        control.keySemitones = std::clamp(keySemitones, -6, 6);
    });
}

void AudioHandoff::setEffects(const EffectParameters &effects)
{
    changeControl([&](AudioControlBlock &control) { control.effects = effects; });
}

void AudioHandoff::setVolume(double volume)
{
    changeControl([&](AudioControlBlock &control) { control.volume = bounded(volume, 0, 0, 1); });
}

void AudioHandoff::setSpectralMeterEnabled(bool enabled)
{
    changeControl([&](AudioControlBlock &control) { control.spectralMeterEnabled = enabled; });
}

void AudioHandoff::setTransportState(const QString &state)
{
    const std::lock_guard lock(m_mutex);
    if (m_closed || state == m_control.transportState)
        return;
    m_control.transportState = state;
    ++m_meterRevision;
    if (transportStopped())
        startGeneration();
    m_accepting = !transportStopped();
    markControlChanged();
    scheduleWake();
}

void AudioHandoff::reset()
{
    const std::lock_guard lock(m_mutex);
    if (m_closed)
        return;
    startGeneration();
    m_accepting = !transportStopped();
    markControlChanged();
    scheduleWake();
}

void AudioHandoff::finishStream()
{
    const std::lock_guard lock(m_mutex);
    if (m_closed || m_finishRequested || !m_accepting)
        return;
    m_finishRequested = true;
    m_accepting = false;
    scheduleWake();
}

void AudioHandoff::close()
{
    const std::lock_guard lock(m_mutex);
    m_closed = true;
    m_wake = nullptr;
    dropQueue();
}

void AudioHandoff::pushBuffer(const QAudioBuffer &buffer)
{
    if (!buffer.isValid() || buffer.frameCount() < 1)
        return;
    const std::lock_guard lock(m_mutex);
    if (m_closed || !m_accepting)
        return;
    if (hasRoomFor(buffer)) {
        m_ingress.push_back({buffer, Clock::now()});
        m_ingressBytes += buffer.byteCount();
        m_ingressDurationUs += buffer.duration();
    } else {
        startGeneration();
        m_overflowed = true;
        m_accepting = false;
        markControlChanged();
    }
    m_receivedSound = true;
    scheduleWake();
}

AudioWorkItem AudioHandoff::takeWork()
{
    const std::lock_guard lock(m_mutex);
    AudioWorkItem item;
    item.control = m_control;
    item.generation = m_generation;
    item.controlSequence = m_controlSequence;
    item.meterRevision = m_meterRevision;
    item.coalescedControls = m_coalescedControls;
    item.controlChanged = std::exchange(m_controlDirty, false);
    item.resetRequested = std::exchange(m_resetRequested, false);
    item.overflowed = std::exchange(m_overflowed, false);
    item.controlChangedAt = m_lastControlChangeAt;
    item.controlQueueDelayMs = millisecondsSince(m_lastControlChangeAt);
    if (!m_ingress.empty()) {
        item.buffer = std::move(m_ingress.front().buffer);
        item.ingressAgeMs = millisecondsSince(m_ingress.front().arrivedAt);
        m_ingress.pop_front();
        m_ingressBytes -= item.buffer.byteCount();
        m_ingressDurationUs -= item.buffer.duration();
    } else {
        item.finish = std::exchange(m_finishRequested, false);
    }
    item.ingressBuffers = qint64(m_ingress.size());
    item.ingressBytes = m_ingressBytes;
    item.ingressDurationUs = m_ingressDurationUs;
    return item;
}

void AudioHandoff::completeStep()
{
    const std::lock_guard lock(m_mutex);
    m_wakeScheduled = false;
    const bool waiting = m_resetRequested || m_controlDirty || m_overflowed || m_finishRequested || !m_ingress.empty();
    if (!m_closed && waiting)
        scheduleWake();
}

bool AudioHandoff::hasReceivedSound() const
{
    const std::lock_guard lock(m_mutex);
    return m_receivedSound;
}

bool AudioHandoff::isCurrentGeneration(quint64 generation) const
{
    const std::lock_guard lock(m_mutex);
    return !m_closed && generation == m_generation;
}

bool AudioHandoff::isCurrentMeter(quint64 generation, quint64 revision) const
{
    const std::lock_guard lock(m_mutex);
    return !m_closed && generation == m_generation && revision == m_meterRevision;
}

bool AudioHandoff::hasRoomFor(const QAudioBuffer &buffer) const
{
    return m_ingress.size() < maximumBuffers && buffer.byteCount() <= maximumBytes - m_ingressBytes &&
           buffer.duration() <= maximumDurationUs - m_ingressDurationUs;
}

bool AudioHandoff::transportStopped() const
{
    return transportStatus(m_control.transportState) == PlaybackStatus::Stopped;
}

void AudioHandoff::markControlChanged()
{
    m_coalescedControls += m_controlDirty;
    ++m_controlSequence;
    m_controlDirty = true;
    m_lastControlChangeAt = Clock::now();
}

void AudioHandoff::scheduleWake()
{
    if (std::exchange(m_wakeScheduled, true))
        return;
    if (m_wake)
        m_wake();
}

void AudioHandoff::startGeneration()
{
    ++m_generation;
    dropQueue();
    m_resetRequested = true;
    m_finishRequested = false;
    m_overflowed = false;
    m_receivedSound = false;
}

void AudioHandoff::dropQueue()
{
    m_ingress.clear();
    m_ingressBytes = 0;
    m_ingressDurationUs = 0;
}

} // namespace kest::qtquick
