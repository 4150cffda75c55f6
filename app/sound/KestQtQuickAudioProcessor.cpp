#include "sound/KestQtQuickAudioProcessor.h"

#include "base/Literals.h"
#include "sound/KestQtQuickAudioWorker.h"

#include <QSemaphore>

#include <cmath>

namespace kest::qtquick {

namespace {

QVariantList silentLevels()
{
    return QVariantList(15, 0.0);
}

/// A decoder keeps to the clock while the output stalls. It would stay ahead by that much, and the stalls of a whole
/// song would add up until no more sound may wait. A slower decoder lets the output catch up, and no sound is lost or
/// bent. Some of the lead is left: on a busy machine it spares the room the next gap. A song that has just begun has no
/// lead yet, and gets it from a faster decoder. While the device takes nothing at all, the decoder all but waits for
/// it: the song would be given up when too much sound is waiting.
double nextDecodingPace(double pace, double leadMilliseconds)
{
    constexpr double tooLittle = 200, enough = 250, caughtUp = 400, farAhead = 650, stalled = 1100;
    constexpr double faster = 1.25, slower = 0.9, waiting = 0.02;
    if (leadMilliseconds < tooLittle)
        return faster;
    if (leadMilliseconds > stalled)
        return waiting;
    if (leadMilliseconds > farAhead)
        return slower;
    return leadMilliseconds > enough && leadMilliseconds < caughtUp ? 1 : pace;
}

} // namespace

KestQtQuickAudioProcessor::KestQtQuickAudioProcessor(QObject *parent)
    : QObject(parent)
    , m_worker(new KestQtQuickAudioWorker(m_handoff))
    , m_meterLevels(silentLevels())
{
    m_thread.setObjectName(u"Kest audio output"_s);
    m_worker->moveToThread(&m_thread);
    connect(&m_thread, &QThread::finished, m_worker, &QObject::deleteLater);
    m_handoff->setWake([worker = m_worker] {
        QMetaObject::invokeMethod(worker, &KestQtQuickAudioWorker::runStep, Qt::QueuedConnection);
    });
    // Runs on the decoder's thread, possibly while this object is being destroyed: it owns what it touches.
    connect(
        &m_bufferOutput, &QAudioBufferOutput::audioBufferReceived, m_worker,
        [handoff = m_handoff](const QAudioBuffer &buffer) { handoff->pushBuffer(buffer); }, Qt::DirectConnection);
    connectWorker();
    m_thread.start();
}

KestQtQuickAudioProcessor::~KestQtQuickAudioProcessor()
{
    m_bufferOutput.disconnect(m_worker);
    m_handoff->close();
    // The device is released on the thread that opened it.
    QMetaObject::invokeMethod(m_worker, &KestQtQuickAudioWorker::reset, Qt::BlockingQueuedConnection);
    m_thread.quit();
    m_thread.wait();
}

void KestQtQuickAudioProcessor::connectWorker()
{
    connect(m_worker, &KestQtQuickAudioWorker::routeError, this, [this](const QString &message, quint64 generation) {
        if (m_handoff->isCurrentGeneration(generation))
            Q_EMIT routeError(message);
    });
    connect(m_worker, &KestQtQuickAudioWorker::drained, this, [this](quint64 generation) {
        if (m_handoff->isCurrentGeneration(generation))
            Q_EMIT drained();
    });
    connect(m_worker, &KestQtQuickAudioWorker::bufferSnapshotChanged, this, [this](const QVariantMap &snapshot) {
        if (!m_handoff->isCurrentGeneration(snapshot.value(u"generation"_s).toULongLong()))
            return;
        m_bufferSnapshot = snapshot;
        const auto milliseconds = [&](const QString &figure) { return snapshot.value(figure).toDouble(); };
        m_decodingPace = nextDecodingPace(m_decodingPace, milliseconds(u"processorBufferedDurationMs"_s) +
                                                              milliseconds(u"pendingDurationMs"_s) +
                                                              milliseconds(u"deviceQueuedDurationMs"_s));
        Q_EMIT bufferSnapshotChanged();
    });
    connect(m_worker, &KestQtQuickAudioWorker::meterSnapshotChanged, this, &KestQtQuickAudioProcessor::takeMeters);
}

void KestQtQuickAudioProcessor::takeMeters(const QVariantList &levels, double peak, quint64 generation,
                                           quint64 revision)
{
    if (!m_handoff->isCurrentMeter(generation, revision) || !isTransportRunning())
        return;
    m_meterLevels = levels;
    m_peakAmplitude = peak;
    Q_EMIT meterLevelsChanged();
}

void KestQtQuickAudioProcessor::clearMeters()
{
    const bool showing = m_peakAmplitude != 0 || m_meterLevels != silentLevels();
    m_peakAmplitude = 0;
    m_meterLevels = silentLevels();
    if (showing)
        Q_EMIT meterLevelsChanged();
}

bool KestQtQuickAudioProcessor::isTransportRunning() const
{
    return transportStatus(m_transportState) == PlaybackStatus::Playing;
}

bool KestQtQuickAudioProcessor::closesOutput(QDeadlineTimer patience)
{
    const auto closed = std::make_shared<QSemaphore>();
    const auto close = [worker = m_worker, closed] {
        worker->reset();
        closed->release();
    };
    QMetaObject::invokeMethod(m_worker, close, Qt::QueuedConnection);
    return closed->tryAcquire(1, patience);
}

quint64 KestQtQuickAudioProcessor::renderedFrames() const
{
    return m_worker->renderedFrames();
}

void KestQtQuickAudioProcessor::setEqualizerGains(const QVariantList &gains)
{
    m_handoff->setEqualizerGains(gains);
}

void KestQtQuickAudioProcessor::setTempoAndKey(double tempo, qint32 keySemitones)
{
    m_handoff->setTempoAndKey(tempo, keySemitones);
}

void KestQtQuickAudioProcessor::setEffects(const EffectParameters &effects)
{
    m_handoff->setEffects(effects);
}

void KestQtQuickAudioProcessor::setVolume(double volume)
{
    m_handoff->setVolume(volume);
}

void KestQtQuickAudioProcessor::setOutputDeviceId(const QString &deviceId)
{
    QMetaObject::invokeMethod(
        m_worker, [worker = m_worker, deviceId] { worker->setOutputDeviceId(deviceId); }, Qt::QueuedConnection);
}

void KestQtQuickAudioProcessor::setSpectralMeterEnabled(bool enabled)
{
    if (enabled == m_spectralMeterEnabled)
        return;
    m_spectralMeterEnabled = enabled;
    m_handoff->setSpectralMeterEnabled(enabled);
    if (enabled || m_meterLevels == silentLevels())
        return;
    m_meterLevels = silentLevels();
    Q_EMIT meterLevelsChanged();
}

void KestQtQuickAudioProcessor::reset()
{
    m_handoff->reset();
    clearMeters();
}

void KestQtQuickAudioProcessor::setTransportState(const QString &state)
{
    if (state == m_transportState)
        return;
    m_transportState = state;
    m_handoff->setTransportState(state);
    if (!isTransportRunning())
        clearMeters();
}

void KestQtQuickAudioProcessor::finishStream()
{
    m_handoff->finishStream();
}

std::optional<double> KestQtQuickAudioProcessor::heardMilliseconds() const
{
    return m_worker->heardMilliseconds();
}

double KestQtQuickAudioProcessor::heardPosition(double decodedPosition) const
{
    // More than the sound's queues can hold: those buffers count their time in another way, or precede a seek.
    constexpr double unrelated = 15000;
    const double heard = heardMilliseconds().value_or(decodedPosition);
    return std::abs(heard - decodedPosition) < unrelated ? heard : decodedPosition;
}

} // namespace kest::qtquick
