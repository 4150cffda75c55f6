#pragma once
#include "recording/BundleAssets.h"
#include "recording/RecordingTracks.h"

namespace kest::qtquick {

/// A bundle is a folder with a take, copies of the song's files and a manifest; see docs/formats/recordings.md.
/// Whatever writes answers why it failed, or nothing. The manifest is changed by the GUI thread alone.

/// "Kest Recording <stamp>.<suffix>" in the folder, with "-2", "-3"… after the stamp until no such file exists.
QString unusedTakePath(const QString &folder, const QString &stamp, const QString &suffix);
QString recordingBundlePath(const QString &folder, const QString &stamp);
/// Where the recorder writes.
QString bundleCapturePath(const QString &bundlePath);

struct RecordingBundleRequest
{
    QString bundlePath;
    QList<RecordingTrack> tracks;
    int sampleRate = 0;
};
/// Makes the folders and the documents. What was made before a failure stays.
[[nodiscard]] QString createRecordingBundle(const RecordingBundleRequest &request);

/// For a copy that is complete; the take may have ended.
[[nodiscard]] QString listBundleAsset(const QString &bundlePath, const BundleAsset &asset);

struct RecordingBundleFinalization
{
    QString bundlePath;
    QList<RecordingTrack> tracks;
    qint64 framesWritten = 0;
    int sampleRate = 0;
    QString error; ///< Empty for a take that was saved.
};
/// A manifest that is missing or damaged is begun anew.
[[nodiscard]] QString finalizeRecordingBundle(const RecordingBundleFinalization &take);

} // namespace kest::qtquick
