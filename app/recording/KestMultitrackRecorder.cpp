#include "recording/KestMultitrackRecorder.h"

#include "base/Clock.h"
#include "platform/AudioInputWatch.h"
#include "platform/SafeFiles.h"
#include "recording/CaptureTrack.h"
#include "recording/TakeFile.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QTemporaryFile>

namespace kest::qtquick {

namespace {

constexpr auto wavFormat = "wav-pcm"_L1;
/// The file stays so far behind the clock, so that sound which arrives late leaves no hole.
constexpr auto writeDelay = 500ms;

RecordingOptions normalized(RecordingOptions options)
{
    options.outputPath = QFileInfo(options.outputPath).absoluteFilePath();
    options.sampleRate = std::clamp(options.sampleRate, 8000, 192000);
    options.maximumFrames = std::max<qint64>(options.maximumFrames, 0);
    if (options.format != wavFormat)
        options.format = u"flac"_s;
    if (options.tracks.isEmpty())
        options.tracks = {appAudioSources().last().track()};
    return options;
}

/// Room beside the take for the documents that say how it ended, which it would fill like any other. The file has no
/// name where the system allows that, so a crash leaves nothing of it.
std::unique_ptr<QTemporaryFile> reserveRoom(const QString &takePath)
{
    auto reserve = std::make_unique<QTemporaryFile>(takePath);
    if (reserve->open())
        reserve->write(QByteArray(256 << 10, 'K'));
    reserve->flush();
    return reserve;
}

} // namespace

KestMultitrackRecorder::KestMultitrackRecorder(QObject *parent) : QObject(parent)
{
    m_captureTimer.setInterval(20ms);
    connect(&m_captureTimer, &QTimer::timeout, this, &KestMultitrackRecorder::captureTick);
}

KestMultitrackRecorder::~KestMultitrackRecorder() = default;

QList<RecordingTrack> KestMultitrackRecorder::planTracks(bool includeDeviceInputs, bool includeAppSources)
{
    QList<RecordingTrack> tracks;
    if (includeDeviceInputs) {
        AudioInputWatch::catchUp();
        for (const QAudioDevice &input : AudioInputWatch::inputs())
            tracks.append(deviceTrack(input, int(tracks.size())));
    }
    if (includeAppSources) {
        for (const AppAudioSource &source : appAudioSources())
            tracks.append(source.track());
    }
    return tracks;
}

bool KestMultitrackRecorder::start(const RecordingOptions &options)
{
    stop();
    m_take = normalized(options);
    m_framesWritten = 0;
    m_error.clear();
    if (m_take.outputPath.isEmpty()) {
        m_error = u"Recording output path is empty"_s;
        return false;
    }
    if (std::ranges::any_of(m_take.tracks, &RecordingTrack::deviceInput) && !AudioInputWatch::catchUp()) {
        m_error = u"The sound system does not answer"_s;
        return false;
    }
    auto file = m_take.format == wavFormat ? TakeFile::wav() : TakeFile::flac();
    if (!file->open(m_take.outputPath, trackCount(), sampleRate())) {
        m_error = file->error();
        return false;
    }
    m_file = std::move(file);
    m_reserve = reserveRoom(m_take.outputPath);
    for (RecordingTrack &track : m_take.tracks) {
        const bool hasInput = track.deviceInput && !track.device.isNull();
        m_inputs.push_back(hasInput ? CaptureTrack::open(track.device, sampleRate()) : nullptr);
        track.captured = m_inputs.back() != nullptr;
    }
    m_clock.start();
    m_captureTimer.start();
    return true;
}

void KestMultitrackRecorder::stop()
{
    if (!isRecording())
        return;
    m_captureTimer.stop();
    const qint64 end = framesAt(m_clock.durationElapsed());
    readInputs();
    while (writeTowards(end)) {
    }
    writeTowards(m_take.maximumFrames);
    m_inputs.clear();
    m_file->finish();
    m_framesWritten = m_file->framesStored();
    m_error = m_file->error();
    m_file.reset();
    m_reserve.reset();
    if (QFileInfo::exists(m_take.outputPath))
        writeSummary();
    else if (m_error.isEmpty()) // A file that was deleted while it was open takes every write without complaint.
        m_error = u"The take's file is gone"_s;
    // Copies: whoever hears this may start the next take.
    Q_EMIT stopped(QString(m_take.outputPath), m_error.isEmpty(), QString(m_error));
}

void KestMultitrackRecorder::captureTick()
{
    const qint64 due = framesAt(m_clock.durationElapsed() - writeDelay);
    readInputs();
    writeTowards(due);
    if (m_error.isEmpty())
        return;
    m_captureTimer.stop();
    Q_EMIT writeFailed();
}

void KestMultitrackRecorder::readInputs()
{
    const qint64 unwritten = framesAt(m_clock.durationElapsed()) - m_framesWritten;
    for (const auto &input : m_inputs) {
        if (input && !input->appendCapturedAudio(unwritten))
            Q_EMIT inputLost(input->deviceName());
    }
}

qint64 KestMultitrackRecorder::framesAt(std::chrono::nanoseconds time) const
{
    const qint64 frames = sampleRate() * (time / 1ms) / 1000;
    return m_take.maximumFrames > 0 ? std::min(frames, m_take.maximumFrames) : frames;
}

bool KestMultitrackRecorder::writeTowards(qint64 frames)
{
    const qint64 count = std::min<qint64>(frames - m_framesWritten, sampleRate());
    if (count < 1 || !m_error.isEmpty())
        return false;
    const std::size_t channels = m_inputs.size();
    m_chunk.assign(std::size_t(count) * channels, 0);
    for (std::size_t channel = 0; channel < channels; ++channel) {
        if (m_inputs[channel])
            m_inputs[channel]->take(std::span(m_chunk).subspan(channel), channels);
    }
    if (!m_file->write(m_chunk)) {
        m_error = m_file->error();
        return false;
    }
    m_framesWritten += count;
    return true;
}

/// The take is whole without it, so a summary that cannot be written is no failure.
void KestMultitrackRecorder::writeSummary() const
{
    const QJsonObject summary{{u"channels"_s, trackCount()},
                              {u"durationSeconds"_s, double(m_framesWritten) / sampleRate()},
                              {u"error"_s, m_error},
                              {u"format"_s, m_take.format},
                              {u"framesWritten"_s, m_framesWritten},
                              {u"generatedAt"_s, utcStamp()},
                              {u"ok"_s, m_error.isEmpty()},
                              {u"outputPath"_s, m_take.outputPath},
                              {u"sampleRate"_s, sampleRate()},
                              {u"tracks"_s, recordingTracksJson(m_take.tracks)}};
    std::ignore = replaceWholeFile(m_take.outputPath + u".json"_s, QJsonDocument(summary).toJson());
}

} // namespace kest::qtquick
