#include "diagnostics/Diagnostics.h"

#include "diagnostics/DiagnosticReports.h"
#include "diagnostics/HardwareInventory.h"

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

void Diagnostics::setDiagnosticsEnabled(bool value)
{
    change(settings.diagnosticsEnabled, value, &OperatorSignals::changed);
}

void Diagnostics::setDiagnosticCrashDumpsEnabled(bool value)
{
    change(settings.diagnosticCrashDumpsEnabled, value, &OperatorSignals::changed);
}

void Diagnostics::setDiagnosticCapabilitiesAtStartup(bool value)
{
    change(settings.diagnosticCapabilitiesAtStartup, value, &OperatorSignals::changed);
}

void Diagnostics::setDebuggingMode(bool value)
{
    change(settings.debuggingMode, value, &OperatorSignals::changed);
}

void Diagnostics::refreshHardwareInventory()
{
    m_hardwareInventory = buildHardwareInventory();
    updateCrashReport(m_hardwareInventory);
}

void Diagnostics::showDiagnostics() {}

void Diagnostics::hideDiagnostics() {}

void Diagnostics::refreshDiagnostics() {}

void Diagnostics::resetTimingMetrics()
{
    m_timings.clear();
    Q_EMIT m_notify.diagnosticsChanged();
}

void Diagnostics::writeDiagnosticDump() {}

void Diagnostics::openDiagnosticsFolder() {}

void Diagnostics::rebuildRows() {}

void Diagnostics::recordTimingMetric(const QString &name, double milliseconds, const QString &detail)
{
    if (!settings.diagnosticsEnabled || name.isEmpty() || !std::isfinite(milliseconds) || milliseconds < 0)
        return;
    Timing &timing = m_timings[name];
    timing.minimum = timing.count == 0 ? milliseconds : std::min(timing.minimum, milliseconds);
    timing.maximum = std::max(timing.maximum, milliseconds);
    timing.last = milliseconds;
    timing.total += milliseconds;
    ++timing.count;
    if (!detail.isEmpty())
        timing.detail = detail.left(240);
}

QVariantList Diagnostics::timingRows() const
{
    QVariantList rows;
    for (auto timing = m_timings.cbegin(); timing != m_timings.cend(); ++timing) {
        rows.append(QVariantMap{{u"name"_s, timing.key()},
                                {u"count"_s, timing->count},
                                {u"total"_s, timing->total},
                                {u"minimum"_s, timing->minimum},
                                {u"maximum"_s, timing->maximum},
                                {u"last"_s, timing->last},
                                {u"detail"_s, timing->detail}});
    }
    return rows;
}

} // namespace kest::qtquick
