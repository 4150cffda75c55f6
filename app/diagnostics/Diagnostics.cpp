#include "diagnostics/Diagnostics.h"

#include "diagnostics/HardwareInventory.h"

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
}

void Diagnostics::showDiagnostics() {}

void Diagnostics::hideDiagnostics() {}

void Diagnostics::refreshDiagnostics() {}

void Diagnostics::resetTimingMetrics() {}

void Diagnostics::writeDiagnosticDump() {}

void Diagnostics::openDiagnosticsFolder() {}

void Diagnostics::rebuildRows() {}

void Diagnostics::recordTimingMetric(const QString &, double, const QString &) {}

} // namespace kest::qtquick
