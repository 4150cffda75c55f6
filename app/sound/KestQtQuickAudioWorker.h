#pragma once
#include "kest_pcm.h"
#include "platform/AudioOutputWatch.h"
#include "sound/AudioHandoff.h"
#include "sound/LevelMeter.h"
#include "sound/OutputFigures.h"
#include "sound/PendingAudio.h"
#include "sound/VolumeRamp.h"

#include <QAudioDevice>
#include <QAudioFormat>
#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QObject>
#include <QTimer>
#include <QVariantMap>

#include <atomic>
#include <memory>
#include <optional>

class QAudioSink;
class QIODevice;

namespace kest::qtquick {

/// Makes sound of what its hand-off holds, on the audio output thread of one path. Speaks to the outside only through
/// its signals; each names the generation it belongs to.
class KestQtQuickAudioWorker : public QObject
{
    Q_OBJECT
public:
    explicit KestQtQuickAudioWorker(std::shared_ptr<AudioHandoff> handoff);
    ~KestQtQuickAudioWorker() override;

    /// Takes one item of work out of the hand-off and does it.
    void runStep();

    Q_INVOKABLE void reset();
    /// Empty for the system default, which is followed when it changes.
    Q_INVOKABLE void setOutputDeviceId(const QString &deviceId);
    Q_INVOKABLE void setTransportState(const QString &state);
    Q_INVOKABLE void setVolume(double volume);
    Q_INVOKABLE void finishStream();

    /// Frames given to the device since construction. Any thread may ask.
    quint64 renderedFrames() const { return m_renderedFrames; }
    /// The time in the media of what leaves the device now; nothing while no stream is open. Any thread may ask.
    std::optional<double> heardMilliseconds() const;

Q_SIGNALS:
    void meterSnapshotChanged(const QVariantList &levels, double peakAmplitude, quint64 generation,
                              quint64 meterRevision);
    void bufferSnapshotChanged(const QVariantMap &snapshot);
    void routeError(const QString &message, quint64 generation);
    void drained(quint64 generation);

private:
    void applyControl(const AudioWorkItem &item);
    void giveSettingsToProcessor();
    void processBuffer(const QAudioBuffer &buffer);
    bool ensureOutput(const QAudioFormat &decoded);
    bool openOutput(const QAudioFormat &format);
    void giveDecoderAHeadStart();
    const QAudioDevice &wantedDevice();
    void releaseOutput();
    void letGoOfEndedOutput();
    bool resumeOutput();
    void appendProcessed();
    void pumpOutput();
    bool writePending();
    void noteWhatIsHeard();
    void sinkStateChanged();
    void fail(const QString &message);
    void clearMeters();
    void emitMeters();
    void publishBufferSnapshot(bool force = false);
    QVariantMap bufferSnapshot() const;
    void traceBacklog() const;

    const std::shared_ptr<AudioHandoff> m_handoff;
    quint64 m_generation = 1;

    // As the last item of work said
    AudioControlBlock m_control;
    quint64 m_meterRevision = 0;
    HandoffFigures m_figures;

    // The output, open from the first buffer of a stream to its end.
    AudioOutputWatch m_outputs{this};
    std::optional<QAudioDevice> m_wantedDevice; ///< Looked up anew after the devices or the choice changed.
    QString m_deviceId;
    std::unique_ptr<QAudioSink> m_sink;
    QIODevice *m_pushDevice = nullptr;
    QAudioFormat m_outputFormat;
    QByteArray m_sinkDeviceId;
    QTimer m_pumpTimer{this};
    std::optional<QDeadlineTimer> m_headStart; ///< While the device waits for its first sound.

    // The sound on its way.
    kest::core::PcmProcessor m_processor;
    std::vector<float> m_floatScratch;
    std::vector<float> m_processed;
    PendingAudio m_pending;
    VolumeRamp m_volume;
    LevelMeter m_meter;
    std::atomic<quint64> m_renderedFrames = 0;
    qint64 m_processedUntilUs = -1; ///< In the time of the media; negative when the buffers carry none.
    std::atomic<double> m_heardMilliseconds = 0;
    std::atomic<quint64> m_heardGeneration = 0; ///< Whose time that is; 0 for nobody's.
    qint64 m_silentBytes = 0;                   ///< Written since the volume reached zero.
    quint64 m_idleTransitions = 0;
    bool m_hadBuffers = false;
    bool m_finishing = false;
    bool m_toppedUp = false;
    QDeadlineTimer m_playedOutBy{QDeadlineTimer::Forever};
    bool m_paused = false;
    bool m_stopped = false;
    bool m_metersActive = true;

    QElapsedTimer m_snapshotClock;
    QVariantMap m_lastSnapshot;
};

} // namespace kest::qtquick
