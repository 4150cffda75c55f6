#include "selftest/startup/LifecycleChecks.h"

#include "platform/AudioInputWatch.h"
#include "platform/AudioOutputWatch.h"
#include "recording/KestMultitrackRecorder.h"
#include "selftest/SelfTestSupport.h"
#include "shell/CommandLine.h"

#include <QCoreApplication>

namespace kest::qtquick {

namespace {

int finishRecordingSmoke(const QString &path, bool ok, const QString &error)
{
    if (ok)
        qInfo().noquote() << "Recording smoke passed:" << path;
    else
        qCritical().noquote() << "Recording smoke failed:" << error;
    return ok ? 0 : selfTestFailed;
}

} // namespace

int runRecordingSmoke(const StartupOptions &options)
{
    RecordingOptions take{.outputPath = options.recordingFile,
                          .tracks = KestMultitrackRecorder::planTracks(true, true)};
    take.maximumFrames = qint64(options.recordingSeconds) * take.sampleRate;
    clearOutput(take.outputPath);
    // The recorder would write its silence just the same.
    if (AudioOutputWatch::outputs().isEmpty() && AudioInputWatch::inputs().isEmpty())
        return finishRecordingSmoke({}, false, "no sound device was found");
    KestMultitrackRecorder recorder;
    if (!recorder.start(take))
        return finishRecordingSmoke({}, false, recorder.errorString());

    int code = selfTestFailed; // also for a run that is quit
    const auto listening = QObject::connect(&recorder, &KestMultitrackRecorder::stopped,
                                            [&code](const QString &path, bool ok, const QString &error) {
                                                code = finishRecordingSmoke(path, ok, error);
                                                QCoreApplication::exit();
                                            });
    QObject::connect(&recorder, &KestMultitrackRecorder::writeFailed, &recorder, &KestMultitrackRecorder::stop,
                     Qt::QueuedConnection);
    QTimer::singleShot(std::chrono::seconds(options.recordingSeconds), Qt::PreciseTimer, &recorder,
                       &KestMultitrackRecorder::stop);
    QCoreApplication::exec();
    QObject::disconnect(listening);
    return code;
}

} // namespace kest::qtquick
