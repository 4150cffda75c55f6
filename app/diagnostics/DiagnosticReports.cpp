#include "diagnostics/DiagnosticReports.h"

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
    return {{QStringLiteral("activeWindowsShell"), QStringLiteral("Qt Quick")},
            {QStringLiteral("capabilitiesAtStartup"), runFlags.startupCapabilities},
            {QStringLiteral("commandLine"), options},
            {QStringLiteral("crashDumps"), runFlags.startupCrashDumps},
            {QStringLiteral("debuggingMode"), runFlags.startupDebugging},
            {QStringLiteral("hardware"), hardware},
            {QStringLiteral("juce"), false},
            {QStringLiteral("logsDirectory"), folder},
            {QStringLiteral("winUI"), false}};
}

/// All of a report but "exceptionCode" and "generatedAt".
QJsonObject reportJson(const QString &kind, const QString &reason, const QJsonObject &capabilities)
{
    return {{QStringLiteral("arguments"), QJsonArray::fromStringList(QCoreApplication::arguments())},
            {QStringLiteral("capabilities"), capabilities},
            {QStringLiteral("kind"), kind},
            {QStringLiteral("platform"), QSysInfo::prettyProductName()},
            {QStringLiteral("processId"), QCoreApplication::applicationPid()},
            {QStringLiteral("reason"), reason},
            {QStringLiteral("shell"), QStringLiteral("Qt Quick")}};
}

int answerReportCommand(const QString &kind)
{
    const QString path = writeDiagnosticReport(kind, QStringLiteral("command-line"));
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
    const QByteArray text = QJsonDocument(reportJson(QStringLiteral("crash"), QStringLiteral("unhandled-exception"),
                                                     capabilitiesJson(folder, hardware)))
                                .toJson();
    // The two missing members sort before "kind". No value can look like this: a line break in one is escaped.
    const qsizetype gap = text.indexOf("\n    \"kind\": ");
    writeOnCrash({.pathBeforeTime = QFile::encodeName(QDir(folder).filePath(QStringLiteral("kest-crash-"))),
                  .pathAfterTime = ".json",
                  .beforeCode = text.first(gap) + "\n    \"exceptionCode\": ",
                  .beforeTime = ",\n    \"generatedAt\": \"",
                  .afterTime = "\"," + text.sliced(gap)});
}

std::optional<int> writeStartupReports(const QStringList &arguments)
{
    const QString capabilities = QStringLiteral("capabilities");
    const QString diagnostics = QStringLiteral("diagnostics");
    if (arguments.contains(optionName(Capabilities)))
        return answerReportCommand(capabilities);
    if (arguments.contains(optionName(DiagnosticDump)))
        return answerReportCommand(diagnostics);
    const QString reason =
        runFlags.startupDebugging ? QStringLiteral("debugging-startup") : QStringLiteral("configured-startup");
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
    const QString path =
        QDir(folder).filePath(QStringLiteral("kest-%1-%2.json").arg(kind, now.toString(u"yyyyMMdd-HHmmss-zzz")));
    // The temporary folder is everybody's.
    return replaceWholeFile(path, QJsonDocument(report).toJson(), FileReaders::OwnerOnly) ? path : QString();
}

QString reportLogsDirectory()
{
    const QString base = QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
    const QString own = QDir(base).filePath(QStringLiteral("logs"));
    if (!base.isEmpty() && QDir().mkpath(own) && QFileInfo(own).isWritable())
        return own;
    const QString spare = QDir::temp().filePath(QStringLiteral("Kest/logs"));
    QDir().mkpath(spare);
    return spare;
}

} // namespace kest::qtquick
