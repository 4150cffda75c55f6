#include "recording/RecordingBundle.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "platform/SafeFiles.h"
#include "recording/RecordingCapabilities.h"

#include <QDir>
#include <QJsonDocument>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

constexpr auto captureFile = "capture/multitrack-dry.flac"_L1;
constexpr auto automationFile = "automation/effects.json"_L1;
constexpr auto manifestFile = "manifest.json"_L1;
constexpr auto emptyPath = "Recording bundle path is empty"_L1;
constexpr auto manifestFailed = "Could not write recording bundle manifest: %1"_L1;

QString writeJsonDocument(const QString &bundlePath, const QString &name, const QJsonObject &document)
{
    const QString path = QDir(bundlePath).filePath(name);
    QString why;
    return replaceWholeFile(path, QJsonDocument(document).toJson(), FileReaders::AsUsual, &why) ? QString() : why;
}

QJsonObject readManifest(const QString &bundlePath)
{
    constexpr qint64 limit = 1 << 20;
    return QJsonDocument::fromJson(readWholeFile(QDir(bundlePath).filePath(manifestFile), limit).bytes).object();
}

QJsonObject recordingAutomationDocument()
{
    const auto effect = [](const QString &type) {
        return QJsonObject{{u"events"_s, QJsonArray()}, {u"mode"_s, u"automation"_s}, {u"type"_s, type}};
    };
    const auto track = [](const QString &id, const QJsonArray &effects) {
        return QJsonObject{{u"targetTrackId"_s, id}, {u"effects"_s, effects}};
    };
    const QJsonArray notes{
        u"Store effect parameters and automation here rather than transcoding original karaoke audio."_s,
        u"A future renderer can apply these events to dry mic, original karaoke, or a derived mix."_s};
    return {{u"schema"_s, u"ca.tallowsound.kest.recording-automation"_s},
            {u"schemaVersion"_s, 1},
            {u"notes"_s, notes},
            {u"tracks"_s, QJsonArray{track(u"microphone-dry"_s, {effect(u"equalizer"_s), effect(u"gain"_s)}),
                                     track(u"karaoke-original"_s, {})}}};
}

QJsonObject newManifest(const RecordingBundleRequest &request)
{
    const QJsonObject capture{{u"format"_s, flacFormatId},
                              {u"path"_s, captureFile},
                              {u"sampleRate"_s, request.sampleRate},
                              {u"note"_s, u"Device input tracks contain dry capture; app-source channels remain "
                                          "reserved until playback taps feed the recorder."_s}};
    const QJsonObject device{{u"cpuArchitecture"_s, QSysInfo::currentCpuArchitecture()},
                             {u"kernel"_s, QSysInfo::kernelType()},
                             {u"kernelVersion"_s, QSysInfo::kernelVersion()},
                             {u"platform"_s, QSysInfo::prettyProductName()}};
    return {{u"schema"_s, u"ca.tallowsound.kest.recording-bundle"_s},
            {u"schemaVersion"_s, 1},
            {u"format"_s, bundleFormatId},
            {u"status"_s, u"recording"_s},
            {u"createdAt"_s, utcStamp()},
            {u"automation"_s, QJsonObject{{u"effectsPath"_s, automationFile}, {u"mode"_s, u"replayable-parameters"_s}}},
            {u"capture"_s, capture},
            {u"device"_s, device},
            {u"originalAssets"_s, QJsonArray()},
            {u"tracks"_s, recordingTracksJson(request.tracks)}};
}

} // namespace

QString unusedTakePath(const QString &folder, const QString &stamp, const QString &suffix)
{
    const QString base = QDir(folder).filePath(u"Kest Recording %1"_s.arg(stamp));
    QString path = u"%1.%2"_s.arg(base, suffix);
    for (int number = 2; QFileInfo::exists(path); ++number)
        path = u"%1-%2.%3"_s.arg(base, QString::number(number), suffix);
    return path;
}

QString recordingBundlePath(const QString &folder, const QString &stamp)
{
    return unusedTakePath(folder, stamp, u"kest"_s);
}

QString bundleCapturePath(const QString &bundlePath)
{
    return QDir(bundlePath).absoluteFilePath(captureFile);
}

QString createRecordingBundle(const RecordingBundleRequest &request)
{
    if (request.bundlePath.trimmed().isEmpty())
        return emptyPath;
    const QDir bundle(request.bundlePath);
    for (const QString &name :
         {QString(), QString(originalMediaFolder), u"capture"_s, u"automation"_s, u"analysis"_s, u"exports"_s}) {
        if (!QDir().mkpath(bundle.absoluteFilePath(name)))
            return u"Could not create recording bundle folder: %1"_s.arg(bundle.absoluteFilePath(name));
    }
    QString why = writeJsonDocument(request.bundlePath, automationFile, recordingAutomationDocument());
    if (!why.isEmpty())
        return u"Could not write recording automation scaffold: %1"_s.arg(why);
    why = writeJsonDocument(request.bundlePath, manifestFile, newManifest(request));
    return why.isEmpty() ? why : manifestFailed.arg(why);
}

QString listBundleAsset(const QString &bundlePath, const BundleAsset &asset)
{
    QJsonObject manifest = readManifest(bundlePath);
    QJsonArray assets = manifest.value(u"originalAssets").toArray();
    assets.append(asset.manifestEntry());
    manifest.insert(u"originalAssets"_s, assets);
    const QString why = writeJsonDocument(bundlePath, manifestFile, manifest);
    return why.isEmpty() ? why : manifestFailed.arg(why);
}

QString finalizeRecordingBundle(const RecordingBundleFinalization &take)
{
    if (take.bundlePath.trimmed().isEmpty())
        return emptyPath;
    // The sound went with the folder. Making the folder anew would call the take saved.
    if (!QFileInfo(take.bundlePath).isDir())
        return u"The recording bundle folder is gone"_s;
    QJsonObject manifest = readManifest(take.bundlePath);
    QJsonObject capture = manifest.value(u"capture").toObject();
    capture.insert(u"path"_s, captureFile);
    capture.insert(u"absolutePath"_s, bundleCapturePath(take.bundlePath));
    capture.insert(u"format"_s, flacFormatId);
    capture.insert(u"framesWritten"_s, take.framesWritten);
    capture.insert(u"sampleRate"_s, take.sampleRate);
    capture.insert(u"channelCount"_s, take.tracks.size());
    capture.insert(u"durationSeconds"_s, take.sampleRate < 1 ? 0 : double(take.framesWritten) / take.sampleRate);
    manifest.insert(u"capture"_s, capture);
    manifest.insert(u"status"_s, take.error.isEmpty() ? u"saved"_s : u"failed"_s);
    manifest.insert(u"finalizedAt"_s, utcStamp());
    manifest.insert(u"tracks"_s, recordingTracksJson(take.tracks));
    manifest.insert(u"error"_s, take.error);
    return writeJsonDocument(take.bundlePath, manifestFile, manifest);
}

} // namespace kest::qtquick
