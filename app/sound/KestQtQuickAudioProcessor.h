#pragma once
#include "sound/AudioHandoff.h"

#include <QAudioBufferOutput>
#include <QDeadlineTimer>
#include <QObject>
#include <QThread>
#include <QVariantMap>

#include <memory>
#include <optional>

namespace kest::qtquick {

class KestQtQuickAudioWorker;

/// One audio path as the GUI sees it. A media player decodes into audioBufferOutput(); the sound leaves on a thread of
/// its own. Reports of a stream that was reset or stopped meanwhile never arrive.
class KestQtQuickAudioProcessor : public QObject
{
    Q_OBJECT
    Q_PROPERTY(double peakAmplitude READ peakAmplitude NOTIFY meterLevelsChanged)
    Q_PROPERTY(quint64 renderedFrames READ renderedFrames NOTIFY meterLevelsChanged)
    Q_PROPERTY(QVariantMap bufferSnapshot READ bufferSnapshot NOTIFY bufferSnapshotChanged)
    Q_PROPERTY(double decodingPace READ decodingPace NOTIFY bufferSnapshotChanged)
public:
    explicit KestQtQuickAudioProcessor(QObject *parent = nullptr);
    ~KestQtQuickAudioProcessor() override;

    QAudioBufferOutput *audioBufferOutput() { return &m_bufferOutput; }
    void setEqualizerGains(const QVariantList &gains);
    void setTempoAndKey(double tempo, qint32 keySemitones);
    void setEffects(const EffectParameters &effects);

    const QVariantList &meterLevels() const { return m_meterLevels; }
    double peakAmplitude() const { return m_peakAmplitude; }
    quint64 renderedFrames() const;
    QVariantMap bufferSnapshot() const { return m_bufferSnapshot; }
    /// The player's rate is to be multiplied by this. It is below 1 while the output makes up for a stall.
    double decodingPace() const { return m_decodingPace; }
    /// Closes the output. False when its thread has not done so by then, as while the sound server hangs; then this
    /// object must not be destroyed.
    bool closesOutput(QDeadlineTimer patience);
    /// The time in the media of what the room hears now; nothing while no sound is on its way.
    std::optional<double> heardMilliseconds() const;

Q_SIGNALS:
    void meterLevelsChanged();
    void bufferSnapshotChanged();
    void routeError(const QString &message);
    void drained();

public:
    Q_INVOKABLE void setVolume(double volume);
    Q_INVOKABLE void setOutputDeviceId(const QString &deviceId);
    Q_INVOKABLE void setSpectralMeterEnabled(bool enabled);
    Q_INVOKABLE void reset();
    Q_INVOKABLE void setTransportState(const QString &state);
    Q_INVOKABLE void finishStream();
    /// Whether the player has decoded anything since the last reset.
    Q_INVOKABLE bool hasReceivedSound() const { return m_handoff->hasReceivedSound(); }
    /// The same while the decoder is at the given place, which stands in when no sound is on its way.
    Q_INVOKABLE double heardPosition(double decodedPosition) const;

private:
    void connectWorker();
    void takeMeters(const QVariantList &levels, double peak, quint64 generation, quint64 revision);
    void clearMeters();
    bool isTransportRunning() const;

    QAudioBufferOutput m_bufferOutput{this};
    QThread m_thread;
    const std::shared_ptr<AudioHandoff> m_handoff = std::make_shared<AudioHandoff>();
    KestQtQuickAudioWorker *const m_worker; ///< Lives and dies on m_thread.
    QVariantList m_meterLevels;
    QVariantMap m_bufferSnapshot;
    double m_decodingPace = 1;
    double m_peakAmplitude = 0;
    bool m_spectralMeterEnabled = true;
    QString m_transportState;
};

} // namespace kest::qtquick
