#include "diagnostics/DiagnosticReports.h"

#include "base/Literals.h"
#include "diagnostics/HardwareInventory.h"
#include "kest_core.h"
#include "platform/CrashHandler.h"
#include "platform/SafeFiles.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSettings>
#include <QStandardPaths>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

/// In the order of the core's table of names.
enum Option { Capabilities, Debugging, DiagnosticDump, CrashDumps, NoCrashDumps, OptionCount };

DiagnosticFlags runFlags;

QString optionName(int option)
{
    return QString::fromUtf8(kest_capabilities_option_name(option));
}

QJsonObject capabilitiesJson(const QString &folder, const QJsonObject &hardware)
{
    QJsonArray options;
    for (int option = 0; option < OptionCount; ++option)
        options.append(optionName(option));
    return {{u"activeWindowsShell"_s, u"Qt Quick"_s},
            {u"capabilitiesAtStartup"_s, runFlags.startupCapabilities},
            {u"commandLine"_s, options},
            {u"crashDumps"_s, runFlags.startupCrashDumps},
            {u"debuggingMode"_s, runFlags.startupDebugging},
            {u"hardware"_s, hardware},
            {u"juce"_s, false},
            {u"logsDirectory"_s, folder},
            {u"winUI"_s, false}};
}

/// All of a report but "exceptionCode" and "generatedAt".
QJsonObject reportJson(const QString &kind, const QString &reason, const QJsonObject &capabilities)
{
    return {{u"arguments"_s, QJsonArray::fromStringList(QCoreApplication::arguments())},
            {u"capabilities"_s, capabilities},
            {u"kind"_s, kind},
            {u"platform"_s, QSysInfo::prettyProductName()},
            {u"processId"_s, QCoreApplication::applicationPid()},
            {u"reason"_s, reason},
            {u"shell"_s, u"Qt Quick"_s}};
}

int answerReportCommand(const QString &kind)
{
    const QString path = writeDiagnosticReport(kind, u"command-line"_s);
    if (path.isEmpty())
        return 1;
    qInfo().noquote() << path;
    return 0;
}

} // namespace

DiagnosticFlags resolveDiagnosticFlags(const QSettings &store, const QStringList &arguments)
{
    const auto given = [&](Option option) { return arguments.contains(optionName(option)); };
    const auto on = [&](const char *key, bool standard) {
        return given(Debugging) || store.value(key, standard).toBool();
    };
    return {.startupCrashDumps =
                !given(NoCrashDumps) && (given(CrashDumps) || on("diagnostics/crashDumpsEnabled", true)),
            .startupDebugging = on("diagnostics/debuggingMode", false),
            .startupCapabilities = on("diagnostics/capabilitiesAtStartup", false)};
}

void beginDiagnosticReports(const DiagnosticFlags &flags, const QJsonObject &hardware)
{
    runFlags = flags;
    updateCrashReport(hardware);
}

void updateCrashReport(const QJsonObject &hardware)
{
    if (!runFlags.startupCrashDumps)
        return;
    const QString folder = reportLogsDirectory();
    const QByteArray text =
        QJsonDocument(reportJson(u"crash"_s, u"unhandled-exception"_s, capabilitiesJson(folder, hardware))).toJson();
    // The two missing members sort before "kind". No value can look like this: a line break in one is escaped.
    const qsizetype gap = text.indexOf("\n    \"kind\": ");
    writeOnCrash({.pathBeforeTime = QFile::encodeName(QDir(folder).filePath(u"kest-crash-"_s)),
                  .pathAfterTime = ".json",
                  .beforeCode = text.first(gap) + "\n    \"exceptionCode\": ",
                  .beforeTime = ",\n    \"generatedAt\": \"",
                  .afterTime = "\"," + text.sliced(gap)});
}

std::optional<int> writeStartupReports(const QStringList &arguments)
{
    const QString capabilities = u"capabilities"_s;
    const QString diagnostics = u"diagnostics"_s;
    if (arguments.contains(optionName(Capabilities)))
        return answerReportCommand(capabilities);
    if (arguments.contains(optionName(DiagnosticDump)))
        return answerReportCommand(diagnostics);
    const QString reason = runFlags.startupDebugging ? u"debugging-startup"_s : u"configured-startup"_s;
    if (runFlags.startupDebugging)
        writeDiagnosticReport(diagnostics, reason);
    if (runFlags.startupCapabilities)
        writeDiagnosticReport(capabilities, reason);
    return std::nullopt;
}

QString writeDiagnosticReport(const QString &kind, const QString &reason, quint32 exceptionCode)
{
    const QString folder = reportLogsDirectory();
    QJsonObject report = reportJson(kind, reason, capabilitiesJson(folder, buildHardwareInventory()));
    const QDateTime now = QDateTime::currentDateTimeUtc();
    report.insert(u"exceptionCode", qint64(exceptionCode));
    report.insert(u"generatedAt", now.toString(Qt::ISODateWithMs));
    const QString path = QDir(folder).filePath(u"kest-%1-%2.json"_s.arg(kind, now.toString(u"yyyyMMdd-HHmmss-zzz")));
    // The temporary folder is everybody's.
    return replaceWholeFile(path, QJsonDocument(report).toJson(), FileReaders::OwnerOnly) ? path : QString();
}

QString reportLogsDirectory()
{
    const QString base = QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
    const QString own = base.isEmpty() ? base : QDir(base).filePath(u"logs"_s);
    if (!own.isEmpty() && QDir().mkpath(own) && QFileInfo(own).isWritable())
        return own;
    const QString spare = QDir::temp().filePath(u"Kest/logs"_s);
    QDir().mkpath(spare);
    return spare;
}

} // namespace kest::qtquick
