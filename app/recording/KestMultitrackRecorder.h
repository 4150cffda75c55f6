#pragma once
#include "base/Literals.h"
#include "recording/RecordingTracks.h"

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>

#include <chrono>
#include <memory>
#include <vector>

class QTemporaryFile;

namespace kest::qtquick {

class CaptureTrack;
class TakeFile;

struct RecordingOptions
{
    QString outputPath;
    QString format = u"flac"_s;   ///< "wav-pcm"; anything else is FLAC.
    QList<RecordingTrack> tracks; ///< None: one silent track.
    int sampleRate = 48000;
    qint64 maximumFrames = 0; ///< 0 for no limit.
};

/// Records one take at a time, every track as one channel of one file. The take's time is the machine's clock: a track
/// that has nothing to give is silent. It never stops by itself. GUI thread only.
class KestMultitrackRecorder : public QObject
{
    Q_OBJECT
public:
    explicit KestMultitrackRecorder(QObject *parent = nullptr);
    ~KestMultitrackRecorder() override;

    /// The inputs that are there now, then the program's own sources.
    static QList<RecordingTrack> planTracks(bool includeDeviceInputs, bool includeAppSources);

    /// Stops a running take first. False, with `errorString`, when the file cannot be made.
    [[nodiscard]] bool start(const RecordingOptions &options);
    /// Writes the rest, and a summary beside the take.
    void stop();

    // Of the running take, or the last one
    bool isRecording() const { return m_file != nullptr; }
    const QList<RecordingTrack> &tracks() const { return m_take.tracks; }
    int trackCount() const { return int(m_take.tracks.size()); }
    QVariantList trackRows() const { return recordingTracksJson(m_take.tracks).toVariantList(); }
    qint64 framesWritten() const { return m_framesWritten; }
    int sampleRate() const { return m_take.sampleRate; }
    QString errorString() const { return m_error; }

Q_SIGNALS:
    /// Nothing more can be written; the take waits to be stopped.
    void writeFailed();
    /// Its track is silent from here on; the take goes on.
    void inputLost(const QString &deviceName);
    void stopped(const QString &outputPath, bool ok, const QString &errorString);

private:
    void captureTick();
    void readInputs();
    qint64 framesAt(std::chrono::nanoseconds time) const;
    /// At most a second of what is missing; false when nothing is, or nothing can be written.
    bool writeTowards(qint64 frames);
    void writeSummary() const;

    RecordingOptions m_take;
    std::unique_ptr<TakeFile> m_file;
    std::unique_ptr<QTemporaryFile> m_reserve;
    std::vector<std::unique_ptr<CaptureTrack>> m_inputs; ///< One a track; null for a silent one.
    std::vector<qint16> m_chunk;
    qint64 m_framesWritten = 0;
    QString m_error;
    QTimer m_captureTimer;
    QElapsedTimer m_clock;
};

} // namespace kest::qtquick
