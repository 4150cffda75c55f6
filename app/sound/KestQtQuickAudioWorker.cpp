#include "sound/KestQtQuickAudioWorker.h"

#include "base/Literals.h"
#include "base/SessionTrace.h"
#include "sound/SampleConversion.h"

#include <QAudioSink>
#include <QJsonObject>

#include <algorithm>
#include <cmath>
#include <utility>

namespace kest::qtquick {

namespace {

constexpr auto pumpInterval = 5ms;
constexpr auto snapshotInterval = 250ms;
constexpr auto idleNoticeDelay = 250ms;
constexpr auto cushion = 60ms;
constexpr qint64 deviceBufferUs = 200'000;     ///< So long may other programs keep this thread from its work.
constexpr qint64 maximumPendingUs = 8'000'000; ///< The decoder is told to wait long before.

/// A device that runs dry says "underrun". That is the natural end of every song, not a broken device.
bool hasFailed(const QAudioSink &sink)
{
    return sink.error() != QAudio::NoError && sink.error() != QAudio::UnderrunError;
}

/// The server ends a stream when no output is left or when it was restarted, and Qt does not say so. It then bears
/// neither suspend() nor resume(). A stream that is paused does not show its end.
bool hasEnded(const QAudioSink &sink)
{
    return sink.bytesFree() < 0;
}

QString failedOutputText()
{
    return u"Audio output device disconnected or failed"_s;
}

QString silentSystemText()
{
    return u"The sound system does not answer"_s;
}

QString missingOutputText(bool chosen)
{
    if (AudioOutputWatch::outputsNeedRestart())
        return u"The sound system started after Kest; restart Kest to hear it"_s;
    return chosen ? u"Selected audio output device is unavailable"_s : u"No audio output device is available"_s;
}

QVariantList asList(const BandLevels &levels)
{
    return QVariantList(levels.begin(), levels.end());
}

} // namespace

KestQtQuickAudioWorker::KestQtQuickAudioWorker(std::shared_ptr<AudioHandoff> handoff) : m_handoff(std::move(handoff))
{
    m_snapshotClock.start();
    m_pumpTimer.setInterval(pumpInterval);
    m_pumpTimer.setTimerType(Qt::PreciseTimer);
    connect(&m_pumpTimer, &QTimer::timeout, this, &KestQtQuickAudioWorker::pumpOutput);
    connect(&m_outputs, &AudioOutputWatch::changed, this, [this] {
        m_wantedDevice.reset();
        if (m_paused && m_sink &&
            std::ranges::count(AudioOutputWatch::outputs(), m_sinkDeviceId, &QAudioDevice::id) == 0)
            letGoOfEndedOutput();
    });
    connect(&m_outputs, &AudioOutputWatch::silenced, this, [this] { // another of that name may be there already
        if (m_paused && m_sink)
            letGoOfEndedOutput();
    });
}

KestQtQuickAudioWorker::~KestQtQuickAudioWorker()
{
    disconnect();
    releaseOutput();
}

void KestQtQuickAudioWorker::runStep()
{
    const AudioWorkItem item = m_handoff->takeWork();
    if (item.resetRequested || item.generation != m_generation) {
        m_generation = item.generation;
        reset();
        m_figures.forgetMaxima();
    }
    m_figures.noteWork(item);

    const bool spectralMeterWas = m_control.spectralMeterEnabled;
    if (item.controlChanged || item.resetRequested)
        applyControl(item);
    if (m_handoff->isCurrentGeneration(item.generation)) {
        if (item.overflowed)
            Q_EMIT routeError(u"Decoded audio queue exceeded its bounded capacity; playback stopped"_s, m_generation);
        else if (item.buffer.isValid())
            processBuffer(item.buffer);
        else if (item.finish)
            finishStream();
    }
    publishBufferSnapshot(m_control.spectralMeterEnabled != spectralMeterWas);
    m_handoff->completeStep();
}

void KestQtQuickAudioWorker::applyControl(const AudioWorkItem &item)
{
    m_meterRevision = item.meterRevision;
    const bool bandsGoDark = m_control.spectralMeterEnabled && !item.control.spectralMeterEnabled;
    m_control = item.control;
    if (bandsGoDark) {
        m_meter.clearBands();
        emitMeters();
    }
    giveSettingsToProcessor();
    setVolume(m_control.volume);
    setTransportState(m_control.transportState);
    m_figures.noteAppliedControl(item);
}

void KestQtQuickAudioWorker::giveSettingsToProcessor()
{
    m_processor.setControls(m_control.tempo, m_control.keySemitones, std::span(m_control.equalizerGains).first(15));
    m_processor.setEffectParameters(m_control.effects);
}

void KestQtQuickAudioWorker::processBuffer(const QAudioBuffer &buffer)
{
    if (m_finishing || m_stopped || buffer.frameCount() < 1)
        return;
    try {
        if (!ensureOutput(buffer.format()))
            return;
        m_hadBuffers = true;
        const std::span<const float> samples = floatSamples(buffer, m_floatScratch);
        pumpOutput(); // the device is fed before the heavier work
        m_processor.process(samples, m_processed);
        if (!m_sink || !m_handoff->isCurrentGeneration(m_generation))
            return;
        if (!m_processed.empty())
            m_figures.noteProcessedBlock();
        m_processedUntilUs = buffer.startTime() < 0 ? -1 : buffer.startTime() + buffer.duration();
        appendProcessed();
        pumpOutput();
        publishBufferSnapshot();
    } catch (const std::exception &error) {
        fail(QString::fromUtf8(error.what()));
    }
}

bool KestQtQuickAudioWorker::ensureOutput(const QAudioFormat &decoded)
{
    QAudioFormat format = decoded;
    format.setSampleFormat(QAudioFormat::Float);
    if (m_sink && !hasEnded(*m_sink) && format.sampleRate() == m_outputFormat.sampleRate() &&
        format.channelCount() == m_outputFormat.channelCount() && wantedDevice().id() == m_sinkDeviceId)
        return true;

    reset();
    if (!AudioOutputWatch::catchUp()) {
        Q_EMIT routeError(silentSystemText(), m_generation);
        return false;
    }
    m_wantedDevice.reset();
    const QAudioDevice &device = wantedDevice();
    if (device.isNull()) {
        const bool chosen = !m_deviceId.isEmpty();
        writeSessionTrace(u"hardware.audio.missing"_s,
                          {{u"route"_s, chosen ? u"selectedAudioOutput"_s : u"defaultAudioOutput"_s}});
        Q_EMIT routeError(missingOutputText(chosen), m_generation);
        return false;
    }
    if (!device.isFormatSupported(format)) {
        writeSessionTrace(u"hardware.audio.unsupported"_s, {{u"device"_s, device.description()},
                                                            {u"sampleRate"_s, format.sampleRate()},
                                                            {u"channels"_s, format.channelCount()},
                                                            {u"sampleFormat"_s, int(format.sampleFormat())}});
        Q_EMIT routeError(u"The audio device does not support this sample rate/channel layout"_s, m_generation);
        return false;
    }
    return openOutput(format);
}

bool KestQtQuickAudioWorker::openOutput(const QAudioFormat &format)
{
    m_processor.configure(quint32(format.sampleRate()), quint32(format.channelCount()));
    giveSettingsToProcessor();
    m_outputFormat = format;
    giveDecoderAHeadStart();
    m_sinkDeviceId = wantedDevice().id();
    m_sink = std::make_unique<QAudioSink>(wantedDevice(), format);
    m_sink->setBufferSize(format.bytesForDuration(deviceBufferUs));
    connect(m_sink.get(), &QAudioSink::stateChanged, this, &KestQtQuickAudioWorker::sinkStateChanged);
    m_volume.jumpTo(m_control.volume);
    m_pushDevice = m_sink->start();
    if (!m_pushDevice) {
        fail(u"Could not open processed audio output"_s);
        return false;
    }
    if (m_paused)
        m_sink->suspend();
    m_pumpTimer.start();
    publishBufferSnapshot(true);
    return true;
}

/// The decoder hands sound over no sooner than it is due, and the tempo engine passes it on in lumps. A device that
/// began with the first lump would run dry whenever the next one came a moment later.
void KestQtQuickAudioWorker::giveDecoderAHeadStart()
{
    const auto heldBack =
        m_outputFormat.durationForFrames(qint32(m_processor.initialLatencyFrames() / m_control.tempo));
    m_headStart.emplace(std::chrono::microseconds(heldBack) + cushion, Qt::PreciseTimer);
}

const QAudioDevice &KestQtQuickAudioWorker::wantedDevice()
{
    if (m_wantedDevice)
        return *m_wantedDevice;
    if (m_deviceId.isEmpty())
        return m_wantedDevice.emplace(AudioOutputWatch::defaultOutput());
    const QList<QAudioDevice> devices = AudioOutputWatch::outputs();
    const auto chosen =
        std::find_if(devices.begin(), devices.end(),
                     [id = m_deviceId.toUtf8()](const QAudioDevice &device) { return device.id() == id; });
    return m_wantedDevice.emplace(chosen == devices.end() ? QAudioDevice() : *chosen);
}

void KestQtQuickAudioWorker::appendProcessed()
{
    if (m_processed.empty())
        return;
    const qint64 incoming = qint64(m_processed.size() * sizeof(float));
    // The last block may ring out for two seconds by itself, and nothing follows it.
    if (!m_finishing && m_outputFormat.bytesForDuration(maximumPendingUs) < incoming + m_pending.size()) {
        traceBacklog();
        throw std::runtime_error("Audio output fell behind; playback stopped to avoid losing samples");
    }
    m_pending.append(m_processed);
    if (m_metersActive && m_meter.add(m_processed, m_outputFormat.channelCount(), m_outputFormat.sampleRate(),
                                      m_control.spectralMeterEnabled))
        emitMeters();
    publishBufferSnapshot();
}

void KestQtQuickAudioWorker::pumpOutput()
{
    if (!m_sink || !m_pushDevice || m_paused || m_stopped || !m_handoff->isCurrentGeneration(m_generation))
        return;
    if (hasFailed(*m_sink) || (m_finishing && hasEnded(*m_sink))) {
        fail(failedOutputText());
        return;
    }
    if (m_headStart && (m_finishing || m_headStart->hasExpired()))
        m_headStart.reset();
    if (!m_headStart && m_pending.size() > 0 && !writePending())
        return;
    noteWhatIsHeard();
    if (!m_finishing || m_pending.size() > 0)
        return;
    if (m_sink->state() == QAudio::IdleState || m_playedOutBy.hasExpired()) {
        reset();
        Q_EMIT drained(m_generation);
    } else if (!std::exchange(m_toppedUp, true)) {
        // A sound server starts, and later runs dry, only once its buffer was full. A short remainder needs this.
        const qint64 frameBytes = m_outputFormat.bytesPerFrame();
        m_pushDevice->write(QByteArray(m_sink->bytesFree() / frameBytes * frameBytes, 0));
    } else if (m_playedOutBy.isForever() && m_sink->bytesFree() > 0) {
        // The device is taking the rest, but not every one says "idle" when it has played it.
        const std::chrono::microseconds buffered(m_outputFormat.durationForBytes(qint32(m_sink->bufferSize())));
        m_playedOutBy.setRemainingTime(buffered + idleNoticeDelay);
    }
}

bool KestQtQuickAudioWorker::writePending()
{
    // Some backends refuse everything after a write that ended inside a frame.
    const qint64 frameBytes = m_outputFormat.bytesPerFrame();
    const bool silent = m_sink->state() == QAudio::IdleState;
    const qint64 wanted = silent ? std::min<qint64>(m_sink->bufferSize() / 2, m_pending.size()) : m_pending.size();
    const qint64 room = std::min<qint64>(m_sink->bytesFree(), wanted) / frameBytes * frameBytes;
    m_volume.apply(m_pending.takeUnfinished(room), m_outputFormat.channelCount());
    m_silentBytes = m_volume.isSilent() ? m_silentBytes + room : 0;
    const qint64 written = room > 0 ? m_pushDevice->write(m_pending.data(), room) : 0;
    if (written < 0) {
        fail(u"Failed to write processed audio"_s);
        return false;
    }
    if (silent && written > 0) {
        // By itself a sound server begins only when its buffer is nearly full. This is how Qt tells it to begin now.
        m_sink->suspend();
        if (!resumeOutput())
            return false;
    }
    m_pending.written(written);
    m_renderedFrames += quint64(written / frameBytes);
    publishBufferSnapshot();
    return true;
}

void KestQtQuickAudioWorker::noteWhatIsHeard()
{
    constexpr double deviceJitterMs = 100;
    if (m_processedUntilUs < 0 || m_finishing) // what rings out has no time in the media
        return;
    const qint64 bytes = m_pending.size() + m_sink->bufferSize() - m_sink->bytesFree();
    const double frames = m_processor.bufferedFrames() + m_outputFormat.framesForBytes(qint32(bytes));
    const double heard =
        double(m_processedUntilUs) / 1000 - frames * 1000 / m_outputFormat.sampleRate() * m_control.tempo;
    // A device reports its room in steps, and lyrics must not twitch back with them.
    if (m_heardGeneration == m_generation && heard < m_heardMilliseconds &&
        heard > m_heardMilliseconds - deviceJitterMs)
        return;
    m_heardMilliseconds = heard;
    m_heardGeneration = m_generation;
}

std::optional<double> KestQtQuickAudioWorker::heardMilliseconds() const
{
    if (!m_handoff->isCurrentGeneration(m_heardGeneration))
        return {};
    return m_heardMilliseconds;
}

void KestQtQuickAudioWorker::sinkStateChanged()
{
    if (m_sink->state() == QAudio::IdleState && m_hadBuffers && !m_finishing) {
        m_idleTransitions += !m_paused;
        m_headStart.emplace(cushion, Qt::PreciseTimer);
    }
    publishBufferSnapshot(true);
}

void KestQtQuickAudioWorker::finishStream()
{
    if (m_finishing || m_stopped || !m_handoff->isCurrentGeneration(m_generation))
        return;
    if (!m_hadBuffers) {
        // After a seek to the very end there is nothing more to play, and that is no fault of the decoder.
        if (m_renderedFrames != 0)
            Q_EMIT drained(m_generation);
        else
            Q_EMIT routeError(u"No decoded audio received. Kest requires the Qt FFmpeg media backend."_s, m_generation);
        return;
    }
    try {
        m_processor.finish(m_processed);
        m_finishing = true;
        appendProcessed();
        pumpOutput();
    } catch (const std::exception &error) {
        fail(QString::fromUtf8(error.what()));
    }
}

void KestQtQuickAudioWorker::reset()
{
    releaseOutput();
    publishBufferSnapshot(true);
    emitMeters();
}

void KestQtQuickAudioWorker::releaseOutput()
{
    m_pumpTimer.stop();
    if (m_sink) {
        m_sink->disconnect(this);
        m_sink->reset(); // stop() would play out the device's buffer and wait for it
        m_sink.reset();
    }
    m_pushDevice = nullptr;
    m_outputFormat = {};
    m_sinkDeviceId.clear();
    m_pending.clear();
    m_processor.reset();
    m_meter.clear();
    m_processedUntilUs = -1;
    m_heardGeneration = 0;
    m_finishing = false;
    m_headStart.reset();
    m_toppedUp = false;
    m_playedOutBy = QDeadlineTimer::Forever;
    m_hadBuffers = false;
    m_silentBytes = 0;
    m_idleTransitions = 0;
}

/// The next sound opens another one. At the end of a song none follows.
void KestQtQuickAudioWorker::letGoOfEndedOutput()
{
    if (m_finishing)
        fail(failedOutputText());
    else
        reset();
}

bool KestQtQuickAudioWorker::resumeOutput()
{
    const bool answers = AudioOutputWatch::catchUp();
    if (!answers || AudioOutputWatch::outputs().isEmpty()) {
        fail(answers ? missingOutputText(!m_deviceId.isEmpty()) : silentSystemText());
        return false;
    }
    m_sink->resume();
    return true;
}

void KestQtQuickAudioWorker::fail(const QString &message)
{
    reset();
    Q_EMIT routeError(message, m_generation);
}

void KestQtQuickAudioWorker::setOutputDeviceId(const QString &deviceId)
{
    const QString wanted = deviceId.trimmed();
    if (wanted == m_deviceId)
        return;
    m_deviceId = wanted;
    m_wantedDevice.reset();
    reset();
}

void KestQtQuickAudioWorker::setTransportState(const QString &state)
{
    const bool pause = transportStatus(state) == PlaybackStatus::Paused;
    m_stopped = transportStatus(state) == PlaybackStatus::Stopped;
    m_metersActive = !pause && !m_stopped;
    if (std::exchange(m_paused, pause) != pause && m_sink && !m_stopped) {
        // The silence after a fade plays out: kept, it would be heard as a hole before the sound goes on.
        if (pause && hasEnded(*m_sink))
            letGoOfEndedOutput();
        else if (pause && m_silentBytes < m_sink->bufferSize())
            m_sink->suspend();
        else if (!pause)
            resumeOutput();
        if (m_headStart) // the decoder stands still as well
            giveDecoderAHeadStart();
    }
    if (m_stopped)
        reset();
    if (!m_metersActive)
        clearMeters();
}

void KestQtQuickAudioWorker::setVolume(double volume)
{
    m_control.volume = std::clamp(std::isfinite(volume) ? volume : 0, 0.0, 1.0);
    m_volume.moveTo(m_control.volume, m_outputFormat.sampleRate());
}

void KestQtQuickAudioWorker::clearMeters()
{
    if (m_meter.clear())
        emitMeters();
}

void KestQtQuickAudioWorker::emitMeters()
{
    Q_EMIT meterSnapshotChanged(asList(m_meter.bands()), m_meter.peak(), m_generation, m_meterRevision);
}

void KestQtQuickAudioWorker::publishBufferSnapshot(bool force)
{
    if (!force && m_snapshotClock.durationElapsed() < snapshotInterval)
        return;
    m_snapshotClock.restart();
    QVariantMap snapshot = bufferSnapshot();
    if (snapshot == m_lastSnapshot)
        return;
    m_lastSnapshot = std::move(snapshot);
    Q_EMIT bufferSnapshotChanged(m_lastSnapshot);
}

QVariantMap KestQtQuickAudioWorker::bufferSnapshot() const
{
    QVariantMap snapshot{
        {u"pendingBytes"_s, m_pending.size()},
        {u"renderedFrames"_s, renderedFrames()},
        {u"idleTransitions"_s, m_idleTransitions},
        {u"paused"_s, m_paused},
        {u"finishing"_s, m_finishing},
        {u"hadBuffers"_s, m_hadBuffers},
        {u"generation"_s, m_generation},
        {u"processorBufferedFrames"_s, m_processor.bufferedFrames()},
        {u"processorInitialLatencyFrames"_s, m_processor.initialLatencyFrames()},
        {u"spectralMeterEnabled"_s, m_control.spectralMeterEnabled},
    };
    snapshot.insert(m_figures.snapshot());
    snapshot.insert(deviceFigures(m_sink.get(), m_outputFormat, m_pending.size(), m_processor.bufferedFrames()));
    return snapshot;
}

void KestQtQuickAudioWorker::traceBacklog() const
{
    writeSessionTrace(u"audio.backlog"_s, {{u"paused"_s, m_paused},
                                           {u"finishing"_s, m_finishing},
                                           {u"pendingBytes"_s, m_pending.size()},
                                           {u"incomingBytes"_s, qint64(m_processed.size() * sizeof(float))},
                                           {u"sinkState"_s, m_sink ? int(m_sink->state()) : -1},
                                           {u"pumpActive"_s, m_pumpTimer.isActive()},
                                           {u"freeBytes"_s, m_sink ? qint64(m_sink->bytesFree()) : -1},
                                           {u"rate"_s, m_outputFormat.sampleRate()},
                                           {u"elapsedUs"_s, m_sink ? m_sink->elapsedUSecs() : -1},
                                           {u"processedUs"_s, m_sink ? m_sink->processedUSecs() : -1}});
}

} // namespace kest::qtquick
