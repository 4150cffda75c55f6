#include "diagnostics/DiagnosticDump.h"

#include "base/Version.h"
#include "diagnostics/Diagnostics.h"
#include "diagnostics/DiagnosticsSnapshot.h"
#include "diagnostics/HardwareInventory.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QJsonArray>
#include <QProcessEnvironment>
#include <QRegularExpression>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

constexpr qsizetype longestVariable = 4096;

/// Proxy settings often lack the scheme, and nobody escapes the "@" or "/" in their passwords. Blanking too much of an
/// address is the smaller harm.
QString withoutUserInformation(QString value, const QString &redacted)
{
    static const QRegularExpression afterScheme(uR"((?<=://)(?:[^\s/:]*+:\S*|[^\s/]*)(?=@))"_s);
    static const QRegularExpression withoutScheme(uR"((?<![^\s=,;])[^\s/:=,;]++:(?!//)\S*(?=@))"_s);
    return value.replace(afterScheme, redacted).replace(withoutScheme, redacted);
}

QJsonObject systemJson()
{
    return {{u"product"_s, QSysInfo::prettyProductName()},
            {u"kernel"_s, u"%1 %2"_s.arg(QSysInfo::kernelType(), QSysInfo::kernelVersion())},
            {u"cpuArchitecture"_s, QSysInfo::currentCpuArchitecture()},
            {u"buildCpuArchitecture"_s, QSysInfo::buildCpuArchitecture()},
            {u"host"_s, QSysInfo::machineHostName()}};
}

} // namespace

QJsonObject redactedEnvironmentJson(const QProcessEnvironment &environment)
{
    const QString redacted = coreText(kest_diagnostics_redacted_text());
    QJsonObject variables;
    for (const QString &name : environment.keys()) {
        // Cut last: the cut could take away the "@" that tells a password.
        variables.insert(name, kest_diagnostics_key_is_sensitive(name.toUtf8().constData())
                                   ? redacted
                                   : withoutUserInformation(environment.value(name), redacted).left(longestVariable));
    }
    return variables;
}

QJsonObject diagnosticDumpJson(const Features &features, const QDateTime &createdAt)
{
    const DiagnosticsSnapshot now = takeDiagnosticsSnapshot(features);
    const QJsonObject application{{u"name"_s, QCoreApplication::applicationName()},
                                  {u"version"_s, appVersion()},
                                  {u"shell"_s, u"Qt Quick"_s},
                                  {u"profile"_s, now.configuration.profileName}};
    const QJsonObject library{{u"mediaFolder"_s, now.system.mediaFolder},
                              {u"songCount"_s, now.library.songCount},
                              {u"indexStatus"_s, now.system.indexProgress},
                              {u"preflight"_s, now.library.preflightSummary},
                              {u"commonCache"_s, now.library.cacheStatus}};
    const QJsonObject session{{u"singers"_s, now.session.singers},
                              {u"queue"_s, now.session.queue},
                              {u"history"_s, now.session.history},
                              {u"playback"_s, now.session.playbackStatus}};
    const QJsonObject remote{
        {u"enabled"_s, now.remote.enabled},
        {u"port"_s, features.remote->remoteQueuePort()},
        {u"status"_s, now.remote.status},
        {u"requests"_s, QJsonArray::fromStringList(features.remoteRequests->remoteQueueRequests())}};
    return {{u"kind"_s, u"diagnostic-dump"_s},
            {u"createdAt"_s, createdAt.toString(Qt::ISODateWithMs)},
            {u"application"_s, application},
            {u"system"_s, systemJson()},
            {u"hardware"_s, buildHardwareInventory()},
            {u"library"_s, library},
            {u"session"_s, session},
            {u"remote"_s, remote},
            {u"timings"_s, QJsonArray::fromVariantList(features.diagnostics->timingRows())},
            {u"environment"_s, redactedEnvironmentJson(QProcessEnvironment::systemEnvironment())}};
}

} // namespace kest::qtquick
