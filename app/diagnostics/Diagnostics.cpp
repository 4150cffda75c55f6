#include "diagnostics/Diagnostics.h"

#include "diagnostics/DiagnosticDump.h"
#include "diagnostics/DiagnosticReports.h"
#include "diagnostics/DiagnosticsSnapshot.h"
#include "diagnostics/HardwareInventory.h"
#include "library/MediaFolders.h"
#include "platform/DataLocations.h"
#include "platform/DriveAccess.h"
#include "platform/SafeFiles.h"
#include "sound/AudioOutputs.h"

#include <QDateTime>
#include <QDir>
#include <QJsonDocument>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QTimer>

namespace kest::qtquick {

namespace {

/// May wait long for a drive that sleeps or is gone.
StorageSnapshot measureStorage(const QString &folder)
{
    const QStorageInfo volume(folder);
    return {folder, volume.isValid(), volume.bytesAvailable(), volume.bytesTotal()};
}

} // namespace

Diagnostics::Diagnostics(Features &features, OperatorSignals &notify)
    : Feature(features, notify)
    , m_diagnosticsFolder(logsDirectory())
    , m_ownDataFolder(QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation))
{}

void Diagnostics::start()
{
    auto *refresh = new QTimer(&m_notify);
    QObject::connect(refresh, &QTimer::timeout, &m_notify, [this] { requestHardwareDiagnostics(); });
    refresh->start(10s);
    QTimer::singleShot(0ms, &m_notify, [this] { requestHardwareDiagnostics(); });
}

// --- Options ---------------------------------------------------------------------------------------------------------

void Diagnostics::setDiagnosticsEnabled(bool value)
{
    if (std::exchange(settings.diagnosticsEnabled, value) == value)
        return;
    m_diagnosticsVisible = m_diagnosticsVisible && value;
    saveSoon();
    rebuildAndTell(value ? u"Diagnostics enabled"_s : u"Diagnostics disabled"_s);
}

void Diagnostics::setDiagnosticCrashDumpsEnabled(bool value)
{
    if (std::exchange(settings.diagnosticCrashDumpsEnabled, value) == value)
        return;
    saveSoon();
    tell(value ? u"Crash dumps enabled for the next launch"_s : u"Crash dumps disabled for the next launch"_s);
}

void Diagnostics::setDiagnosticCapabilitiesAtStartup(bool value)
{
    if (std::exchange(settings.diagnosticCapabilitiesAtStartup, value) == value)
        return;
    saveSoon();
    tell(value ? u"Startup capabilities report enabled"_s : u"Startup capabilities report disabled"_s);
}

void Diagnostics::setDebuggingMode(bool value)
{
    if (std::exchange(settings.debuggingMode, value) == value)
        return;
    if (value)
        settings.diagnosticsEnabled = settings.diagnosticCrashDumpsEnabled = settings.diagnosticCapabilitiesAtStartup =
            true;
    saveSoon();
    rebuildAndTell(value ? u"Debugging mode enabled"_s : u"Debugging mode disabled"_s);
}

// --- The window and its table ----------------------------------------------------------------------------------------

void Diagnostics::showDiagnostics()
{
    if (!settings.diagnosticsEnabled) {
        tell(u"Enable diagnostics in Settings before opening diagnostics"_s);
        return;
    }
    m_diagnosticsVisible = true;
    rebuildAndTell(u"Diagnostics visible"_s);
}

void Diagnostics::hideDiagnostics()
{
    m_diagnosticsVisible = false;
    tell(u"Diagnostics hidden"_s);
}

void Diagnostics::refreshDiagnostics()
{
    rebuildAndTell(u"Diagnostics refreshed"_s);
}

void Diagnostics::rebuildAndTell(const QString &status)
{
    rebuildRows();
    tell(status);
}

void Diagnostics::rebuildRows()
{
    m_diagnosticsRows.clear();
    m_diagnosticsStatusRows.clear();
    for (const DiagnosticsRow &row : computeDiagnosticsRows(takeDiagnosticsSnapshot(m_features))) {
        m_diagnosticsRows.append(u"%1: %2 (%3)"_s.arg(row.name, row.value, row.detail));
        m_diagnosticsStatusRows.append(QVariantMap{
            {u"section"_s, row.section}, {u"name"_s, row.name}, {u"value"_s, row.value}, {u"detail"_s, row.detail}});
    }
}

// --- The machine -----------------------------------------------------------------------------------------------------

QString Diagnostics::dataFolder() const
{
    const QString media = m_features.mediaFolders->mediaFolder();
    return media.isEmpty() ? m_ownDataFolder : media;
}

void Diagnostics::refreshHardwareInventory()
{
    m_hardwareInventory = buildHardwareInventory();
    updateCrashReport(m_hardwareInventory);
}

void Diagnostics::requestHardwareDiagnostics()
{
    if (m_features.shuttingDown || m_hardwareDiagnosticsPending)
        return;
    refreshHardwareInventory();
    m_features.audioOutputs->listAudioOutputDevices();
    m_hardwareDiagnosticsPending = true;
    inBackground<StorageSnapshot>(
        askingDrive([folder = dataFolder()](const StopSign &) { return measureStorage(folder); }),
        [this](StorageSnapshot storage) { adoptStorage(std::move(storage)); },
        [this](const QString &) { m_hardwareDiagnosticsPending = false; });
}

void Diagnostics::adoptStorage(StorageSnapshot storage)
{
    m_hardwareDiagnosticsPending = false;
    if (storage.path != dataFolder())
        return;
    m_storageSnapshot = std::move(storage);
    rebuildRows();
    Q_EMIT m_notify.diagnosticsChanged();
}

// --- Timings ---------------------------------------------------------------------------------------------------------

void Diagnostics::recordTimingMetric(const QString &name, double milliseconds, const QString &detail)
{
    if (settings.diagnosticsEnabled)
        m_timingMetrics.add(name, milliseconds, detail);
}

void Diagnostics::resetTimingMetrics()
{
    m_timingMetrics.clear();
    rebuildAndTell(u"Timing metrics reset"_s);
}

// --- For support -----------------------------------------------------------------------------------------------------

void Diagnostics::writeDiagnosticDump()
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const QString name = u"kest-diagnostics-%1.json"_s.arg(now.toString(u"yyyyMMdd-HHmmss-zzz"));
    QString reason = u"there is no folder for it"_s;
    const bool written =
        !m_diagnosticsFolder.isEmpty() &&
        replaceWholeFile(QDir(m_diagnosticsFolder).filePath(name),
                         QJsonDocument(diagnosticDumpJson(m_features, now)).toJson(), FileReaders::OwnerOnly, &reason);
    tell(written ? u"Diagnostic dump written: %1"_s.arg(name) : u"Diagnostic dump failed: %1"_s.arg(reason));
}

void Diagnostics::openDiagnosticsFolder()
{
    if (!QDir().mkpath(m_diagnosticsFolder))
        return tell(u"Could not open diagnostics folder: %1"_s.arg(m_diagnosticsFolder));
    openFolder(m_diagnosticsFolder, u"Opened diagnostics folder"_s);
}

} // namespace kest::qtquick
