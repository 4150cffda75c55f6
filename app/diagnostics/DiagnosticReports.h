#pragma once
#include <QJsonObject>
#include <QStringList>

#include <optional>

class QSettings;

namespace kest::qtquick {

/// The program describes itself and its machine: when asked to, at every start if so set, and when it crashes
/// (docs/formats/diagnostic-reports.md).

/// What was chosen for this run; a setting that changes later acts at the next start.
struct DiagnosticFlags
{
    bool startupCrashDumps = false;
    bool startupDebugging = false;
    bool startupCapabilities = false;
};
DiagnosticFlags resolveDiagnosticFlags(const QSettings &store, const QStringList &arguments);

/// Fixes the flags for the process and, when they say so, sees to it that a crash leaves a report.
void beginDiagnosticReports(const DiagnosticFlags &flags, const QJsonObject &hardware);
/// A crash report cannot look at the machine any more: it tells what was last handed in here.
void updateCrashReport(const QJsonObject &hardware);

/// Writes the reports that are due at a start. Answers the exit code when a report was all the command line asked for.
std::optional<int> writeStartupReports(const QStringList &arguments);

/// Answers the path of the file, empty when it could not be written.
QString writeDiagnosticReport(const QString &kind, const QString &reason, quint32 exceptionCode = 0);
/// Makes the folder; one below the temporary folder serves when the program's own cannot.
QString reportLogsDirectory();

} // namespace kest::qtquick
