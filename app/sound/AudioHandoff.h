#pragma once
#include "base/EventReader.h"
#include "kest_pcm.h"

#include <QAudioBuffer>
#include <QString>
#include <QVariantList>

#include <array>
#include <chrono>
#include <deque>
#include <functional>
#include <mutex>

namespace kest::qtquick {

using kest::core::EffectParameters;

/// What the state of a player or a deck means for its audio path: whatever is neither paused nor stopped, plays.
PlaybackStatus transportStatus(QStringView state);

/// The settings of one audio path.
struct AudioControlBlock
{
    std::array<double, 20> equalizerGains{};
    EffectParameters effects;
    double volume = 1;
    double tempo = 1;
    qint32 keySemitones = 0;
    bool spectralMeterEnabled = true;
    QString transportState;

    bool operator==(const AudioControlBlock &) const = default;
};

/// What the worker takes out in one step: the settings, at most one buffer, and what happened since the last step.
struct AudioWorkItem
{
    AudioControlBlock control;
    quint64 generation = 0;
    quint64 controlSequence = 0;
    quint64 meterRevision = 0;
    quint64 coalescedControls = 0;
    bool controlChanged = false;
    bool resetRequested = false;
    bool overflowed = false;
    bool finish = false; ///< The stream has ended and its last buffer was taken.
    std::chrono::steady_clock::time_point controlChangedAt;
    double controlQueueDelayMs = 0;
    QAudioBuffer buffer;
    double ingressAgeMs = 0;
    qint64 ingressBuffers = 0;
    qint64 ingressBytes = 0;
    qint64 ingressDurationUs = 0;
};

/// The one record that the GUI, the decoder and the audio output thread of a path share. Settings and decoded buffers
/// go in here and nowhere else; whatever is older than the current generation is void.
class AudioHandoff
{
public:
    /// Called with the lock held whenever work begins to wait: it may only post a call to the worker's thread.
    void setWake(std::function<void()> wake);

    // GUI thread
    void setEqualizerGains(const QVariantList &gains);
    void setTempoAndKey(double tempo, qint32 keySemitones);
    void setEffects(const EffectParameters &effects);
    void setVolume(double volume);
    void setSpectralMeterEnabled(bool enabled);
    void setTransportState(const QString &state);
    void reset();
    void finishStream();
    void close();

    // Decoder thread
    void pushBuffer(const QAudioBuffer &buffer);

    // Audio output thread
    AudioWorkItem takeWork();
    void completeStep();

    bool isCurrentGeneration(quint64 generation) const;
    /// Whether the decoder has delivered anything since the last reset.
    bool hasReceivedSound() const;
    /// Also whether the readings were taken under the present meter and transport settings.
    bool isCurrentMeter(quint64 generation, quint64 revision) const;

private:
    using Clock = std::chrono::steady_clock;
    struct QueuedAudioBuffer
    {
        QAudioBuffer buffer;
        Clock::time_point arrivedAt;
    };

    template <typename Change>
    void changeControl(Change change);
    bool hasRoomFor(const QAudioBuffer &buffer) const;
    bool transportStopped() const;
    void markControlChanged();
    void scheduleWake();
    void startGeneration();
    void dropQueue();

    mutable std::mutex m_mutex;
    std::function<void()> m_wake;
    std::deque<QueuedAudioBuffer> m_ingress;
    AudioControlBlock m_control;
    Clock::time_point m_lastControlChangeAt = Clock::now();
    quint64 m_generation = 1;
    quint64 m_controlSequence = 0;
    quint64 m_meterRevision = 0;
    quint64 m_coalescedControls = 0;
    qint64 m_ingressBytes = 0;
    qint64 m_ingressDurationUs = 0;
    bool m_wakeScheduled = false;
    bool m_controlDirty = false;
    bool m_resetRequested = false;
    bool m_finishRequested = false;
    bool m_overflowed = false;
    bool m_closed = false;
    bool m_accepting = true;
    bool m_receivedSound = false;
};

} // namespace kest::qtquick
