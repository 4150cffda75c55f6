// The program from its first argument to its exit code.
#include "base/Literals.h"
#include "base/SessionTrace.h"
#include "diagnostics/DiagnosticReports.h"
#include "diagnostics/HardwareInventory.h"
#include "platform/EndRequests.h"
#include "platform/SettingsLock.h"
#include "selftest/RepairGateCheck.h"
#include "selftest/startup/LifecycleChecks.h"
#include "selftest/startup/StartupSelfTests.h"
#include "shell/CommandLine.h"
#include "shell/DataCommand.h"
#include "shell/IdentityMigration.h"
#include "shell/KestQtQuickApp.h"
#include "shell/SettingsFileRepair.h"
#include "shell/StartupSplash.h"
#include "shell/UpdateRepairStartup.h"

#include "appearance/Appearance.h"
#include "playback/MediaFile.h"
#include "remote/RemoteService.h"

#include <QGuiApplication>
#include <QIcon>
#include <QSettings>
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

bool prepareSettings()
{
    const bool isolated = !qEnvironmentVariableIsEmpty("KEST_UI_SMOKE_DATA_ROOT") ||
                          !qEnvironmentVariableIsEmpty("KEST_PORTABLE_SETTINGS_PATH");
    const QString file = nativeSettingsFile();
    if (!isolated)
        repairSettingsFile(file);
    const auto canSave = [&] { return isolated || freeSettingsLock(file); };
    QString error;
    if (canSave() && migrateSettingsIdentity({}, isolated, error) && canSave())
        return true;
    if (error.isEmpty())
        error = u"Kest cannot save its settings. Delete this, then start it again: %1.lock"_s.arg(file);
    std::fprintf(stderr, "%s\n", qPrintable(error));
    return false;
}

void traceSessionStart(const QJsonObject &inventory)
{
    const QJsonObject audio = inventory[u"audio"].toObject();
    const QJsonObject video = inventory[u"video"].toObject();
    writeSessionTrace(u"session.start"_s, {{u"qtVersion"_s, QString::fromLatin1(qVersion())},
                                           {u"platform"_s, QSysInfo::productType()},
                                           {u"architecture"_s, QSysInfo::currentCpuArchitecture()},
                                           {u"pid"_s, QCoreApplication::applicationPid()},
                                           {u"backend"_s, u"ffmpeg"_s},
                                           {u"audioOutputs"_s, audio[u"outputCount"].toInt()},
                                           {u"audioInputs"_s, audio[u"inputCount"].toInt()},
                                           {u"videoDisplays"_s, video[u"displayCount"].toInt()},
                                           {u"videoInputs"_s, video[u"videoInputCount"].toInt()}});
    const QJsonObject startup{{u"route"_s, u"startup"_s}};
    if (audio[u"outputCount"].toInt() < 1)
        writeSessionTrace(u"hardware.audio.missing"_s, startup);
    if (video[u"displayCount"].toInt() < 1)
        writeSessionTrace(u"hardware.video.missing"_s, startup);
}

/// The port is set before the service starts, whatever the order of the two options.
void startRequestedServices(KestQtQuickOperatorState &state, const QStringList &arguments)
{
    const QLatin1StringView port("--remote-port=");
    for (const QString &argument : arguments) {
        if (argument.startsWith(port))
            state.remote->holdPort(argument.sliced(port.size()).toInt());
    }
    if (!arguments.contains(u"--remote-queue"_s))
        return;
    state.remote->holdOpen();
    qInfo().noquote() << state.remote->remoteQueueStatus();
}

int runProgram(const QStringList &arguments, const StartupOptions &options)
{
    deferEndRequests();
    StartupSplash splash;
    splash.show(u"Loading operator settings and recovery"_s, 0.38);
    KestQtQuickApp program;
    KestQtQuickOperatorState &state = program.operatorState();
    splash.setAnimationMode(state.appearance->animationMode());
    StartupSelfTests selfTests(program, options, arguments);
    selfTests.checkOperatorState();
    splash.show(u"Starting media and operator services"_s, 0.72);
    startRequestedServices(state, arguments);
    splash.show(u"Opening operator workspace"_s, 0.92);
    selfTests.prepareWindow();
    if (!program.load())
        return 1;
    onEndRequest(&program, [&program] { program.finishQuit(); });
    selfTests.showSurfaces();
    splash.show(u"Ready"_s, 1.0);
    splash.finish();
    if (program.earlyExitCode() < 0)
        selfTests.start();
    // Whoever quit while the splash was open has been heard already; the loop would wait for a second quit.
    return program.end(program.earlyExitCode() >= 0 ? program.earlyExitCode() : QCoreApplication::exec());
}

} // namespace

int main(int argc, char **argv)
{
    if (const auto exitCode = runDataCommand(argc, argv, "Kest", KEST_VERSION))
        return *exitCode;
    if (const auto exitCode = runUpdateRepairInspection(argc, argv))
        return *exitCode;
    if (answerInTerminal(argc, argv))
        return 0;
    preparePlayers();
    // Beside each picture Qt would look for one of twice the size, on the window's own thread, and its drive may hang.
    qputenv("QT_HIGHDPI_DISABLE_2X_IMAGE_LOADING", "1");
    QGuiApplication application(argc, argv);
    setProgramIdentity();
    QGuiApplication::setDesktopFileName(u"kest-karaoke"_s);
    // Qt Quick waits without end for the lock of its own cache, at the start and at the end. Graphics drivers have one.
    QCoreApplication::setAttribute(Qt::AA_DisableShaderDiskCache);
    QGuiApplication::setWindowIcon(QIcon(u":/kest-karaoke.svg"_s));
    qml_register_types_KestQtQuick();

    const QStringList arguments = QCoreApplication::arguments();
    if (!prepareUpdateTests(arguments))
        return refusedStart;
    const StartupOptions options = readStartupOptions(arguments);
    isolateSelfTest(options);
    if (!prepareSettings())
        return refusedStart;
    if (arguments.contains(u"--migrate-tallow-identity"_s))
        return migrateProfileSecurity();
    if (const auto exitCode = runUpdateRepairGate(startRepairGateCheck))
        return *exitCode;

    const QJsonObject inventory = buildHardwareInventory();
    traceSessionStart(inventory);
    QObject::connect(&application, &QCoreApplication::aboutToQuit, &application,
                     [] { writeSessionTrace(u"session.quit"_s); });
    beginDiagnosticReports(resolveDiagnosticFlags(QSettings(), arguments), inventory);
    if (const auto exitCode = writeStartupReports(arguments))
        return *exitCode;
    return options.recordingFile.isEmpty() ? runProgram(arguments, options) : runRecordingSmoke(options);
}
