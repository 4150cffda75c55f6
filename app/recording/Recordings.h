#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The id when it names a format, else that of the bundle.
QString normalizeRecordingFormatId(const QString &id);

/// Takes of the performances and where they are written.
class Recordings : public Feature
{
public:
    using Feature::Feature;

    bool recordingDialogVisible() const { return m_recordingDialogVisible; }
    QString recordingDestinationFolder() const { return settings.recordingDestinationFolder; }
    void setRecordingDestinationFolder(const QString &value);
    QString recordingDefaultFormat() const { return settings.recordingDefaultFormat; }
    void setRecordingDefaultFormat(const QString &value);
    QVariantList recordingFormatOptions() const { return m_recordingFormatOptions; }
    bool recordingSplitTracks() const { return settings.recordingSplitTracks; }
    void setRecordingSplitTracks(bool value);
    bool recordingIncludeDeviceInputs() const { return settings.recordingIncludeDeviceInputs; }
    void setRecordingIncludeDeviceInputs(bool value);
    bool recordingIncludeAppSources() const { return settings.recordingIncludeAppSources; }
    void setRecordingIncludeAppSources(bool value);
    bool recordingAutoStartWithPerformance() const { return settings.recordingAutoStartWithPerformance; }
    void setRecordingAutoStartWithPerformance(bool value);
    bool recordingOpenFolderAfterStop() const { return settings.recordingOpenFolderAfterStop; }
    void setRecordingOpenFolderAfterStop(bool value);
    bool recordingArmed() const { return m_recordingArmed; }
    QString recordingStatus() const { return m_recordingStatus; }
    QString recordingLastFilePath() const { return m_recordingLastFilePath; }
    QVariantList recordingTrackRows() const { return m_recordingTrackRows; }
    QVariantMap recordingCapabilities() const { return m_recordingCapabilities; }

    void showRecordingDialog();
    void hideRecordingDialog();
    void setRecordingDestinationFolderUrl(const QString &url);
    void resetRecordingDestinationFolder();
    void openRecordingDestinationFolder();
    void startRecording();
    void stopRecording();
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
    bool m_recordingDialogVisible = false;
    QVariantList m_recordingFormatOptions;
    bool m_recordingArmed = false;
    QString m_recordingStatus;
    QString m_recordingLastFilePath;
    QVariantList m_recordingTrackRows;
    QVariantMap m_recordingCapabilities;
};

} // namespace kest::qtquick
