// The program from its first argument to its exit code.
#include "diagnostics/HardwareInventory.h"
#include "reports/SessionTrace.h"
#include "selftest/Scenarios.h"
#include "shell/CommandLine.h"
#include "shell/DataCommand.h"
#include "shell/IdentityMigration.h"
#include "shell/KestQtQuickApp.h"
#include "shell/StartupSplash.h"

#include "appearance/Appearance.h"
#include "audience/AudienceDisplay.h"
#include "operator/OperatorWindows.h"
#include "remote/RemoteService.h"

#include <QGuiApplication>
#include <QSysInfo>

#include <cstdio>

using namespace kest::qtquick;

extern void qml_register_types_KestQtQuick();

namespace {

constexpr int refusedStart = 2;

bool prepareUpdateTests(const QStringList &arguments)
{
    const QLatin1StringView option("--manual-update-test=");
    for (const QString &argument : arguments) {
        if (argument.startsWith(option) && !prepareManualUpdateTest(argument.sliced(option.size())))
            return false;
    }
    return true;
}

void traceSessionStart()
{
    const QJsonObject inventory = buildHardwareInventory();
    const QJsonObject audio = inventory[u"audio"].toObject();
    const QJsonObject video = inventory[u"video"].toObject();
    writeSessionTrace(QStringLiteral("session.start"),
                      {{QStringLiteral("qtVersion"), QString::fromLatin1(qVersion())},
                       {QStringLiteral("platform"), QSysInfo::productType()},
                       {QStringLiteral("architecture"), QSysInfo::currentCpuArchitecture()},
                       {QStringLiteral("pid"), QCoreApplication::applicationPid()},
                       {QStringLiteral("backend"), QStringLiteral("ffmpeg")},
                       {QStringLiteral("audioOutputs"), audio[u"outputCount"].toInt()},
                       {QStringLiteral("audioInputs"), audio[u"inputCount"].toInt()},
                       {QStringLiteral("videoDisplays"), video[u"displayCount"].toInt()},
                       {QStringLiteral("videoInputs"), video[u"videoInputCount"].toInt()}});
    const QJsonObject startup{{QStringLiteral("route"), QStringLiteral("startup")}};
    if (audio[u"outputCount"].toInt() < 1)
        writeSessionTrace(QStringLiteral("hardware.audio.missing"), startup);
    if (video[u"displayCount"].toInt() < 1)
        writeSessionTrace(QStringLiteral("hardware.video.missing"), startup);
}

/// The port is set before the service starts, whatever the order of the two options.
void startRequestedServices(KestQtQuickOperatorState &state, const QStringList &arguments)
{
    const QLatin1StringView port("--remote-port=");
    for (const QString &argument : arguments) {
        if (argument.startsWith(port))
            state.remote->setRemoteQueuePort(argument.sliced(port.size()).toInt());
    }
    if (!arguments.contains(QStringLiteral("--remote-queue")))
        return;
    state.remote->startRemoteQueue();
    qInfo().noquote() << state.remote->remoteQueueStatus();
}

int runProgram(const QStringList &arguments, const StartupOptions &options)
{
    StartupSplash splash;
    splash.show(QStringLiteral("Loading operator settings and recovery"), 0.38);
    KestQtQuickApp program;
    KestQtQuickOperatorState &state = program.operatorState();
    splash.setAnimationMode(state.appearance->animationMode());
    splash.show(QStringLiteral("Starting media and operator services"), 0.72);
    startRequestedServices(state, arguments);
    splash.show(QStringLiteral("Opening operator workspace"), 0.92);
    if (!options.uiReport.isEmpty() && !options.windowMode.isEmpty())
        state.windows->setOperatorWindowOpenMode(options.windowMode);
    if (!program.load())
        return 1;
    if (!options.audienceReport.isEmpty())
        state.audience->showAudience();
    splash.show(QStringLiteral("Ready"), 1.0);
    splash.finish();
    if (!options.workflowReport.isEmpty())
        startWorkflowSmoke(program, options.workflowReport, options.workflowScenario);
    // Whoever quit while the splash was open has been heard already; the loop would wait for a second quit.
    return program.earlyExitCode() >= 0 ? program.earlyExitCode() : QCoreApplication::exec();
}

} // namespace

int main(int argc, char **argv)
{
    if (const auto exitCode = runDataCommand(argc, argv, "Kest", KEST_VERSION))
        return *exitCode;
    qputenv("QT_MEDIA_BACKEND", "ffmpeg");
    QGuiApplication application(argc, argv);
    setMakerIdentity();
    QCoreApplication::setApplicationName(QStringLiteral("Kest Karaoke"));
    qml_register_types_KestQtQuick();

    const QStringList arguments = QCoreApplication::arguments();
    if (!prepareUpdateTests(arguments))
        return refusedStart;
    const StartupOptions options = readStartupOptions(arguments);
    isolateSelfTest(options);
    const bool isolated = !qEnvironmentVariableIsEmpty("KEST_UI_SMOKE_DATA_ROOT") ||
                          !qEnvironmentVariableIsEmpty("KEST_PORTABLE_SETTINGS_PATH");
    if (QString error; !migrateSettingsIdentity({}, isolated, error)) {
        std::fprintf(stderr, "%s\n", qPrintable(error));
        return refusedStart;
    }
    if (arguments.contains(QStringLiteral("--migrate-tallow-identity")))
        return migrateProfileSecurity();
    traceSessionStart();
    QObject::connect(&application, &QCoreApplication::aboutToQuit, &application,
                     [] { writeSessionTrace(QStringLiteral("session.quit")); });
    return runProgram(arguments, options);
}
