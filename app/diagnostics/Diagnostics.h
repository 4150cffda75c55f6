#pragma once
#include "base/Feature.h"
#include "diagnostics/DiagnosticsRows.h"
#include "diagnostics/TimingTable.h"

#include <QJsonObject>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// What the program knows about itself and its machine.
class Diagnostics : public Feature
{
public:
    Diagnostics(Features &features, OperatorSignals &notify);

    /// Looks at the machine as soon as the event loop runs, and every ten seconds from then on.
    void start() override;

    bool diagnosticsEnabled() const { return settings.diagnosticsEnabled; }
    void setDiagnosticsEnabled(bool value);
    bool diagnosticCrashDumpsEnabled() const { return settings.diagnosticCrashDumpsEnabled; }
    void setDiagnosticCrashDumpsEnabled(bool value);
    bool diagnosticCapabilitiesAtStartup() const { return settings.diagnosticCapabilitiesAtStartup; }
    void setDiagnosticCapabilitiesAtStartup(bool value);
    bool debuggingMode() const { return settings.debuggingMode; }
    /// Switches the three above on with it, but never off.
    void setDebuggingMode(bool value);

    // The window and its table
    bool diagnosticsVisible() const { return m_diagnosticsVisible; }
    QStringList diagnosticsRows() const { return m_diagnosticsRows; }
    QVariantList diagnosticsStatusRows() const { return m_diagnosticsStatusRows; }
    void showDiagnostics();
    void hideDiagnostics();
    void refreshDiagnostics();
    /// Without a word to the window.
    void rebuildRows();

    // The machine, as it was at the last refresh
    const QJsonObject &hardwareInventory() const { return m_hardwareInventory; }
    const StorageSnapshot &storageSnapshot() const { return m_storageSnapshot; }
    /// The folder whose volume is measured: the media folder, else the program's own.
    QString dataFolder() const;
    void refreshHardwareInventory();
    /// Does nothing while the last measurement of the volume is still out.
    void requestHardwareDiagnostics();

    // Timings
    QVariantList timingRows() const { return m_timingMetrics.rows(); }
    qsizetype timingPointCount() const { return m_timingMetrics.size(); }
    /// Adds a duration to the timing table while diagnostics are on.
    void recordTimingMetric(const QString &name, double milliseconds, const QString &detail);
    void resetTimingMetrics();

    // For support
    QString diagnosticsFolder() const { return m_diagnosticsFolder; }
    void writeDiagnosticDump();
    void openDiagnosticsFolder();

    /// What stays between nights.
    struct Settings
    {
        bool diagnosticsEnabled = false;
        bool diagnosticCrashDumpsEnabled = kest_core_default_one();
        bool diagnosticCapabilitiesAtStartup = false;
        bool debuggingMode = false;
    } settings;

private:
    void adoptStorage(StorageSnapshot storage);
    void rebuildAndTell(const QString &status);

    const QString m_diagnosticsFolder;
    const QString m_ownDataFolder;
    bool m_diagnosticsVisible = false;
    QStringList m_diagnosticsRows;
    QVariantList m_diagnosticsStatusRows;
    TimingTable m_timingMetrics;
    QJsonObject m_hardwareInventory;
    StorageSnapshot m_storageSnapshot;
    bool m_hardwareDiagnosticsPending = false;
};

} // namespace kest::qtquick
