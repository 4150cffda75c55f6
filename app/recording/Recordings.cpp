#include "recording/Recordings.h"

#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "platform/AudioInputWatch.h"
#include "platform/DataLocations.h"
#include "platform/FileReveal.h"
#include "platform/LocalPaths.h"
#include "recording/KestMultitrackRecorder.h"
#include "recording/KestRecordingController.h"
#include "recording/RecordingBundle.h"
#include "recording/RecordingCapabilities.h"

#include <QDateTime>
#include <QDir>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

namespace {

QString fileName(const QString &path)
{
    return QFileInfo(path).fileName();
}

} // namespace

void Recordings::start()
{
    m_usualFolder = usualRecordingFolder();
    m_formatOptions = recordingFormatOptionRows();
    m_controller = new KestRecordingController(*this, m_notify);
    m_recorder = new KestMultitrackRecorder(&m_notify);
    QObject::connect(m_recorder, &KestMultitrackRecorder::writeFailed, m_recorder, &KestMultitrackRecorder::stop);
    QObject::connect(m_recorder, &KestMultitrackRecorder::stopped, &m_notify,
                     [this](const QString &, bool, const QString &error) { handleRecorderStopped(error); });
    QObject::connect(m_recorder, &KestMultitrackRecorder::inputLost, &m_notify, [this](const QString &device) {
        writeSessionTrace(u"recording.input.lost"_s, {{u"device"_s, device}});
        warn(u"Recording input lost: %1. Its track is silent from now on."_s.arg(device));
    });
    QObject::connect(&m_notify, &OperatorSignals::currentMediaSourceChanged, &m_notify, [this] { followSong(); });
    QObject::connect(new AudioInputWatch(&m_notify), &AudioInputWatch::changed, &m_notify,
                     [this] { refreshCapabilities(); });
    m_capabilities = qtquick::recordingCapabilities().toVariantMap();
}

void Recordings::shutdown()
{
    m_recorder->stop();
}

QObject *Recordings::controller() const
{
    return m_controller;
}

void Recordings::refreshCapabilities()
{
    const QVariantMap now = qtquick::recordingCapabilities().toVariantMap();
    if (std::exchange(m_capabilities, now) == now)
        return;
    Q_EMIT m_notify.changed();
}

void Recordings::setStatus(const QString &status)
{
    m_status = status;
    Q_EMIT m_controller->statusChanged(status);
    if (!m_features.shuttingDown)
        tell(status);
}

/// The status line may show something else a moment later, and a take cannot be sung again.
void Recordings::warn(const QString &status)
{
    setStatus(status);
    if (!m_features.shuttingDown)
        m_features.feedback->showToast(status);
}

void Recordings::reportFailure(const QString &status)
{
    writeSessionTrace(u"recording.error"_s, {{u"reason"_s, status}});
    warn(status);
}

void Recordings::reportBundleFailure(const QString &why)
{
    reportFailure(u"Recording bundle failed: %1"_s.arg(why));
}

void Recordings::showRecordingDialog()
{
    m_dialogVisible = true;
    setStatus(u"Recording visible"_s);
}

void Recordings::hideRecordingDialog()
{
    m_dialogVisible = false;
    setStatus(u"Recording hidden"_s);
}

// --- Options ---------------------------------------------------------------------------------------------------------

QString Recordings::recordingDestinationFolder() const
{
    return settings.recordingDestinationFolder.isEmpty() ? m_usualFolder : settings.recordingDestinationFolder;
}

bool Recordings::setRecordingDestinationFolder(const QString &value)
{
    const QString folder = QDir::cleanPath(localPathFromUrlText(value));
    if (!folder.isEmpty() && !isLocalAbsolutePath(folder)) {
        setStatus(u"Recording folder must be an absolute path"_s);
        return false;
    }
    if (std::exchange(settings.recordingDestinationFolder, folder) == folder)
        return false;
    setStatus(u"Recording destination updated"_s);
    saveOptions();
    return true;
}

bool Recordings::setRecordingDefaultFormat(const QString &value)
{
    const QString id = normalizeRecordingFormatId(value);
    if (std::exchange(settings.recordingDefaultFormat, id) == id)
        return false;
    setStatus(u"Recording format updated"_s);
    saveOptions();
    return true;
}

bool Recordings::setRecordingAutoStartWithPerformance(bool value)
{
    return setOption(settings.recordingAutoStartWithPerformance, value);
}

bool Recordings::setOption(bool &option, bool value)
{
    if (std::exchange(option, value) == value)
        return false;
    Q_EMIT m_notify.changed();
    saveOptions();
    return true;
}

void Recordings::saveOptions()
{
    saveSoon();
    Q_EMIT m_controller->settingsChanged();
}

bool Recordings::makeDestinationFolder()
{
    if (QDir().mkpath(recordingDestinationFolder()))
        return true;
    reportFailure(u"Could not create recording folder"_s);
    return false;
}

void Recordings::showFolder(const QString &folder, const QString &opened)
{
    showFolderInFileManager(folder, &m_notify, [this, folder, opened](bool shown) {
        if (!shown)
            setStatus(u"No file manager could open %1"_s.arg(folder));
        else if (!opened.isEmpty())
            setStatus(opened);
    });
}

bool Recordings::openDestinationFolderPath()
{
    if (!makeDestinationFolder())
        return false;
    showFolder(recordingDestinationFolder());
    return true;
}

void Recordings::openRecordingDestinationFolder()
{
    if (makeDestinationFolder())
        showFolder(recordingDestinationFolder(), u"Recording folder opened"_s);
}

// --- Takes -----------------------------------------------------------------------------------------------------------

bool Recordings::recordingArmed() const
{
    return m_recorder && m_recorder->isRecording();
}

void Recordings::setCurrentKaraokeAssets(const QString &karaokePath, const QString &cdgPath)
{
    const auto absolute = [](const QString &path) {
        return path.trimmed().isEmpty() ? QString() : QFileInfo(path).absoluteFilePath();
    };
    const QString karaoke = absolute(karaokePath), cdg = absolute(cdgPath);
    if (karaoke == m_karaokePath && cdg == m_cdgPath)
        return;
    m_karaokePath = karaoke;
    m_cdgPath = cdg;
    Q_EMIT m_controller->changed();
}

void Recordings::followSong()
{
    const Song song = event().loaded().value_or(LoadedPerformance()).song;
    setCurrentKaraokeAssets(song.path, song.cdgPath);
}

void Recordings::startRecording()
{
    followSong();
    startTake();
}

void Recordings::startTake()
{
    if (recordingArmed() || m_features.shuttingDown)
        return;
    if (!isRecordableFormat(settings.recordingDefaultFormat))
        return reportFailure(u"Recording currently supports Kest bundles and FLAC only"_s);
    if (!makeDestinationFolder())
        return;
    const bool isBundle = settings.recordingDefaultFormat == bundleFormatId;
    const QString folder = recordingDestinationFolder();
    const QString stamp = QDateTime::currentDateTime().toString(u"yyyyMMdd-HHmmss"_s);
    const QString path = isBundle ? recordingBundlePath(folder, stamp) : unusedTakePath(folder, stamp, flacFormatId);
    const RecordingOptions take{.outputPath = isBundle ? bundleCapturePath(path) : path,
                                .tracks = KestMultitrackRecorder::planTracks(settings.recordingIncludeDeviceInputs,
                                                                             settings.recordingIncludeAppSources)};
    if (isBundle) {
        if (const QString why = createRecordingBundle({path, take.tracks, take.sampleRate}); !why.isEmpty())
            return reportBundleFailure(why);
        m_bundlePath = path;
    }
    if (!m_recorder->start(take)) {
        finalizeBundle(m_recorder->errorString());
        return reportFailure(u"Recording failed: %1"_s.arg(m_recorder->errorString()));
    }
    m_lastFilePath = path;
    m_trackRows = m_recorder->trackRows();
    if (isBundle)
        copySongInto(path);
    QString started = (isBundle ? u"Recording Kest bundle: %1"_s : u"Recording FLAC: %1"_s).arg(fileName(path));
    if (std::ranges::none_of(take.tracks, &RecordingTrack::deviceInput))
        started += settings.recordingIncludeDeviceInputs ? u" (silent: no microphone or line input is connected)"_s
                                                         : u" (silent: Device inputs is switched off)"_s;
    setStatus(started);
    tellSilentInputs();
}

void Recordings::tellSilentInputs()
{
    QStringList silent;
    for (const RecordingTrack &track : m_recorder->tracks()) {
        if (track.deviceInput && !track.captured)
            silent.append(track.label);
    }
    if (!silent.isEmpty())
        m_features.feedback->showToast(
            u"Recording without %1: it could not be opened, and its track is silent"_s.arg(silent.join(u", "_s)));
}

void Recordings::songStarted(bool resumes)
{
    if (resumes || !settings.recordingAutoStartWithPerformance)
        return;
    songEnded(); // another song has taken the place of the one before
    if (recordingArmed())
        return;
    // The song comes first: opening the inputs takes a moment.
    QTimer::singleShot(0, &m_notify, [this] {
        if (recordingArmed() || event().isStopped())
            return;
        startRecording();
        m_endsWithSong = recordingArmed();
    });
}

void Recordings::songEnded()
{
    if (m_endsWithSong)
        m_recorder->stop();
}

void Recordings::stopRecording()
{
    m_recorder->stop();
    if (settings.recordingOpenFolderAfterStop && !m_lastFilePath.isEmpty())
        showFolder(QFileInfo(m_lastFilePath).absolutePath());
}

void Recordings::handleRecorderStopped(QString error)
{
    m_endsWithSong = false;
    if (const QString why = finalizeBundle(error); !why.isEmpty())
        error = why;
    if (error.isEmpty())
        setStatus(u"Recording saved: %1"_s.arg(fileName(m_lastFilePath)));
    else
        reportFailure(u"Recording failed: %1"_s.arg(error));
}

QString Recordings::finalizeBundle(const QString &error)
{
    if (m_bundlePath.isEmpty())
        return {};
    return finalizeRecordingBundle({std::exchange(m_bundlePath, {}), m_recorder->tracks(), m_recorder->framesWritten(),
                                    m_recorder->sampleRate(), error});
}

void Recordings::copySongInto(const QString &bundlePath)
{
    inBackground<QList<BundleAsset>>(
        [karaoke = m_karaokePath, cdg = m_cdgPath] { return collectKaraokeAssets(karaoke, cdg); },
        [this, bundlePath](QList<BundleAsset> assets) { copyAssets(bundlePath, std::move(assets)); },
        [this](const QString &why) { reportBundleFailure(why); }, Lane::Bulk);
}

/// One after the other, so that the manifest lists each as soon as it is whole.
void Recordings::copyAssets(const QString &bundlePath, QList<BundleAsset> assets)
{
    if (assets.isEmpty())
        return;
    const BundleAsset asset = assets.takeFirst();
    const QString notCopied = u"Could not copy karaoke asset into bundle: %1"_s.arg(fileName(asset.sourcePath));
    inBackground<bool>(
        [asset, bundlePath](const std::atomic_bool &cancel) { return copyBundleAsset(asset, bundlePath, cancel); },
        [this, asset, assets, bundlePath, notCopied](bool copied) {
            const QString why = copied ? listBundleAsset(bundlePath, asset) : notCopied;
            if (!why.isEmpty())
                return reportBundleFailure(why);
            copyAssets(bundlePath, assets);
        },
        [this, notCopied](const QString &) { reportBundleFailure(notCopied); }, Lane::Bulk);
}

void Recordings::openRecordingPreview()
{
    if (!QFileInfo::exists(m_lastFilePath))
        return setStatus(u"No recording take exists yet"_s);
    setStatus(openOnDesktop(m_lastFilePath) ? u"Recording preview opened"_s
                                            : u"No player could open %1"_s.arg(m_lastFilePath));
}

} // namespace kest::qtquick
