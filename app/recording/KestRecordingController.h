#pragma once
#include "recording/Recordings.h"

namespace kest::qtquick {

/// Recording in the short names that the record button and the windows use. It only forwards.
class KestRecordingController : public QObject
{
    Q_OBJECT
    // clang-format off
    Q_PRIVATE_PROPERTY(m_takes, bool dialogVisible READ recordingDialogVisible NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QString destinationFolder READ recordingDestinationFolder NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QString defaultFormat READ recordingDefaultFormat NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QVariantList formatOptions READ recordingFormatOptions CONSTANT)
    Q_PRIVATE_PROPERTY(m_takes, bool splitTracks READ recordingSplitTracks NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, bool includeDeviceInputs READ recordingIncludeDeviceInputs NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, bool includeAppSources READ recordingIncludeAppSources NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, bool autoStartWithPerformance READ recordingAutoStartWithPerformance NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, bool openFolderAfterStop READ recordingOpenFolderAfterStop NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, bool armed READ recordingArmed NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QString status READ recordingStatus NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QString lastFilePath READ recordingLastFilePath NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QVariantList trackRows READ recordingTrackRows NOTIFY changed)
    Q_PRIVATE_PROPERTY(m_takes, QVariantMap capabilities READ recordingCapabilities NOTIFY changed)

public:
    KestRecordingController(Recordings &takes, OperatorSignals &notify);

    Q_INVOKABLE void showDialog() { m_takes->showRecordingDialog(); }
    Q_INVOKABLE void hideDialog() { m_takes->hideRecordingDialog(); }
    Q_INVOKABLE bool setDestinationFolder(const QString &value) { return m_takes->setRecordingDestinationFolder(value); }
    Q_INVOKABLE bool setDestinationFolderUrl(const QString &url) { return m_takes->setRecordingDestinationFolderUrl(url); }
    Q_INVOKABLE bool resetDestinationFolder() { return m_takes->resetRecordingDestinationFolder(); }
    Q_INVOKABLE void openDestinationFolder() { m_takes->openRecordingDestinationFolder(); }
    Q_INVOKABLE bool openDestinationFolderPath() { return m_takes->openDestinationFolderPath(); }
    Q_INVOKABLE bool setDefaultFormat(const QString &value) { return m_takes->setRecordingDefaultFormat(value); }
    Q_INVOKABLE bool setSplitTracks(bool value) { return m_takes->setRecordingSplitTracks(value); }
    Q_INVOKABLE bool setIncludeDeviceInputs(bool value) { return m_takes->setRecordingIncludeDeviceInputs(value); }
    Q_INVOKABLE bool setIncludeAppSources(bool value) { return m_takes->setRecordingIncludeAppSources(value); }
    Q_INVOKABLE bool setAutoStartWithPerformance(bool value) { return m_takes->setRecordingAutoStartWithPerformance(value); }
    Q_INVOKABLE bool setOpenFolderAfterStop(bool value) { return m_takes->setRecordingOpenFolderAfterStop(value); }
    Q_INVOKABLE void start() { m_takes->startTake(); }
    Q_INVOKABLE void setCurrentKaraokeAssets(const QString &karaokePath, const QString &cdgPath) { m_takes->setCurrentKaraokeAssets(karaokePath, cdgPath); }
    Q_INVOKABLE void stop() { m_takes->stopRecording(); }
    Q_INVOKABLE void openPreview() { m_takes->openRecordingPreview(); }
    // clang-format on

Q_SIGNALS:
    void changed();
    void statusChanged(const QString &status);
    /// One of the options that are stored has changed.
    void settingsChanged();

private:
    Recordings *const m_takes;
};

} // namespace kest::qtquick
