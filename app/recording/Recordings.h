#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

class KestMultitrackRecorder;
class KestRecordingController;
struct BundleAsset;

/// Takes of the performances and where they are written. A setter answers whether anything changed.
class Recordings : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    /// The same in short names, for the record button and the windows.
    QObject *controller() const;

    bool recordingDialogVisible() const { return m_dialogVisible; }
    void showRecordingDialog();
    void hideRecordingDialog();

    /// The chosen folder, or the usual one.
    QString recordingDestinationFolder() const;
    /// An absolute path or a file's URL; empty for the usual folder.
    bool setRecordingDestinationFolder(const QString &value);
    bool setRecordingDestinationFolderUrl(const QString &url) { return setRecordingDestinationFolder(url); }
    bool resetRecordingDestinationFolder() { return setRecordingDestinationFolder({}); }
    void openRecordingDestinationFolder();
    /// The same, without a word when it works.
    bool openDestinationFolderPath();

    QString recordingDefaultFormat() const { return settings.recordingDefaultFormat; }
    bool setRecordingDefaultFormat(const QString &value);
    QVariantList recordingFormatOptions() const { return m_formatOptions; }
    bool recordingSplitTracks() const { return settings.recordingSplitTracks; }
    bool setRecordingSplitTracks(bool value) { return setOption(settings.recordingSplitTracks, value); }
    bool recordingIncludeDeviceInputs() const { return settings.recordingIncludeDeviceInputs; }
    bool setRecordingIncludeDeviceInputs(bool value) { return setOption(settings.recordingIncludeDeviceInputs, value); }
    bool recordingIncludeAppSources() const { return settings.recordingIncludeAppSources; }
    bool setRecordingIncludeAppSources(bool value) { return setOption(settings.recordingIncludeAppSources, value); }
    bool recordingAutoStartWithPerformance() const { return settings.recordingAutoStartWithPerformance; }
    bool setRecordingAutoStartWithPerformance(bool value);
    bool recordingOpenFolderAfterStop() const { return settings.recordingOpenFolderAfterStop; }
    bool setRecordingOpenFolderAfterStop(bool value) { return setOption(settings.recordingOpenFolderAfterStop, value); }
    QVariantMap recordingCapabilities() const { return m_capabilities; }

    /// A bundle gets copies of the song that is loaded now.
    void startRecording();
    /// Of the song that was named last.
    void startTake();
    void setCurrentKaraokeAssets(const QString &karaokePath, const QString &cdgPath);
    void stopRecording();
    /// Every song gets a take of its own when the operator wants that, unless one of the operator's is running.
    void songStarted(bool resumes);
    void songEnded();
    bool recordingArmed() const;
    QString recordingStatus() const { return m_status; }
    /// The FLAC file or the bundle of the running take, or of the last one.
    QString recordingLastFilePath() const { return m_lastFilePath; }
    QVariantList recordingTrackRows() const { return m_trackRows; }
    void openRecordingPreview();

    /// What stays between nights.
    struct Settings
    {
        QString recordingDestinationFolder;
        QString recordingDefaultFormat = u"kest-bundle"_s;
        bool recordingSplitTracks = true;
        bool recordingIncludeDeviceInputs = true;
        bool recordingIncludeAppSources = true;
        bool recordingAutoStartWithPerformance = false;
        bool recordingOpenFolderAfterStop = true;
    } settings;

private:
    void setStatus(const QString &status);
    void warn(const QString &status);
    void reportFailure(const QString &status);
    void reportBundleFailure(const QString &why);
    bool setOption(bool &option, bool value);
    void refreshCapabilities();
    bool makeDestinationFolder();
    void showFolder(const QString &folder, const QString &opened = {});
    void handleRecorderStopped(QString error);
    QString finalizeBundle(const QString &error);
    void copySongInto(const QString &bundlePath);
    void tellSilentInputs();
    void followSong();
    void saveOptions();
    void copyAssets(const QString &bundlePath, QList<BundleAsset> assets);

    KestRecordingController *m_controller = nullptr;
    KestMultitrackRecorder *m_recorder = nullptr;
    bool m_dialogVisible = false;
    QString m_usualFolder;
    QVariantList m_formatOptions;
    QVariantMap m_capabilities;
    QString m_status = u"Ready"_s;
    QString m_lastFilePath;
    QVariantList m_trackRows;
    QString m_bundlePath; ///< Of the running take; empty for a plain FLAC file.
    QString m_karaokePath;
    QString m_cdgPath;
    bool m_endsWithSong = false; ///< The running take began with the song.
};

} // namespace kest::qtquick
