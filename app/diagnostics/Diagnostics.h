#pragma once
#include "base/Feature.h"

#include <QJsonObject>
#include <QMap>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// What the program knows about itself and its machine.
class Diagnostics : public Feature
{
public:
    using Feature::Feature;

    bool diagnosticsVisible() const { return m_diagnosticsVisible; }
    QStringList diagnosticsRows() const { return m_diagnosticsRows; }
    QVariantList diagnosticsStatusRows() const { return m_diagnosticsStatusRows; }
    /// One row for each kind of work: "name", "count", "total", "minimum", "maximum", "last", "detail".
    QVariantList timingRows() const;
    bool diagnosticsEnabled() const { return settings.diagnosticsEnabled; }
    void setDiagnosticsEnabled(bool value);
    bool diagnosticCrashDumpsEnabled() const { return settings.diagnosticCrashDumpsEnabled; }
    void setDiagnosticCrashDumpsEnabled(bool value);
    bool diagnosticCapabilitiesAtStartup() const { return settings.diagnosticCapabilitiesAtStartup; }
    void setDiagnosticCapabilitiesAtStartup(bool value);
    bool debuggingMode() const { return settings.debuggingMode; }
    void setDebuggingMode(bool value);
    QString diagnosticsFolder() const { return m_diagnosticsFolder; }

    /// The machine as it was at the last refresh.
    const QJsonObject &hardwareInventory() const { return m_hardwareInventory; }
    void refreshHardwareInventory();

    void showDiagnostics();
    void hideDiagnostics();
    void refreshDiagnostics();
    void resetTimingMetrics();
    void writeDiagnosticDump();
    void openDiagnosticsFolder();

    void rebuildRows();

    /// Adds a duration to the timing table while diagnostics are on.
    void recordTimingMetric(const QString &name, double milliseconds, const QString &detail);

    /// What stays between nights.
    struct Settings
    {
        bool diagnosticsEnabled = false;
        bool diagnosticCrashDumpsEnabled = true;
        bool diagnosticCapabilitiesAtStartup = false;
        bool debuggingMode = false;
    } settings;

private:
    /// In milliseconds.
    struct Timing
    {
        qint64 count = 0;
        double total = 0;
        double minimum = 0;
        double maximum = 0;
        double last = 0;
        QString detail;
    };

    bool m_diagnosticsVisible = false;
    QStringList m_diagnosticsRows;
    QVariantList m_diagnosticsStatusRows;
    QMap<QString, Timing> m_timings;
    QString m_diagnosticsFolder;
    QJsonObject m_hardwareInventory;
};

} // namespace kest::qtquick
