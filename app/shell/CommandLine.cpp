#include "shell/CommandLine.h"

#include "base/Literals.h"
#include "updates/UpdateEnvironment.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QQuickWindow>
#include <QSettings>

#include <algorithm>
#include <cstdio>

namespace kest::qtquick {

namespace {

enum class Read { AsIs, Trimmed, LowerCased, Absolute };

struct TextOption
{
    const char *prefix;
    Read read;
    QString StartupOptions::*member;
};

constexpr TextOption textOptions[] = {
    {"--theme-smoke-mode=", Read::AsIs, &StartupOptions::themeMode},
    {"--theme-smoke=", Read::AsIs, &StartupOptions::themePreset},
    {"--window-mode-smoke=", Read::AsIs, &StartupOptions::windowMode},
    {"--command-label-smoke=", Read::Trimmed, &StartupOptions::commandLabelMode},
    {"--workflow-smoke=", Read::Absolute, &StartupOptions::workflowReport},
    {"--workflow-scenario=", Read::AsIs, &StartupOptions::workflowScenario},
    {"--media-smoke=", Read::Absolute, &StartupOptions::mediaReport},
    {"--media-smoke-cdg=", Read::Absolute, &StartupOptions::mediaCdgFile},
    {"--ui-smoke=", Read::Absolute, &StartupOptions::uiReport},
    {"--audience-smoke=", Read::Absolute, &StartupOptions::audienceReport},
    {"--settings-smoke-set=", Read::Trimmed, &StartupOptions::settingsSet},
    {"--settings-smoke-expect=", Read::Trimmed, &StartupOptions::settingsExpect},
    {"--settings-search-smoke=", Read::Trimmed, &StartupOptions::settingsSearch},
    {"--settings-search-expected-pane=", Read::Trimmed, &StartupOptions::settingsSearchPane},
    {"--settings-search-expected-anchor=", Read::Trimmed, &StartupOptions::settingsSearchAnchor},
    {"--show-surface=", Read::LowerCased, &StartupOptions::surface},
    {"--recording-smoke=", Read::Absolute, &StartupOptions::recordingFile},
    {"--update-canary-smoke=", Read::Absolute, &StartupOptions::updateCanaryReport},
};

struct NumberOption
{
    const char *prefix;
    int minimum, maximum;
    int StartupOptions::*member;
};

constexpr NumberOption numberOptions[] = {
    {"--ui-smoke-delay=", 250, 15000, &StartupOptions::uiReportDelay},
    {"--recording-smoke-duration-seconds=", 1, 3600, &StartupOptions::recordingSeconds},
};

struct MediaOption
{
    const char *name; ///< Ends in "=" when it takes a value; a plain flag sets "1".
    Read read;
    const char *variable;
};

constexpr MediaOption mediaOptions[] = {
    {"--media-smoke-audio=", Read::Absolute, "KEST_MEDIA_SMOKE_AUDIO"},
    {"--media-smoke-secondary-audio=", Read::Absolute, "KEST_MEDIA_SMOKE_SECONDARY_AUDIO"},
    {"--media-smoke-sync-stress=", Read::Trimmed, "KEST_MEDIA_SMOKE_SYNC_STRESS_ROUNDS"},
    {"--media-smoke-rotation-count=", Read::Trimmed, "KEST_MEDIA_SMOKE_ROTATION_COUNT"},
    {"--media-smoke-duration-seconds=", Read::Trimmed, "KEST_MEDIA_SMOKE_DURATION_SECONDS"},
    {"--media-smoke-singer-count=", Read::Trimmed, "KEST_MEDIA_SMOKE_SINGER_COUNT"},
    {"--media-smoke-adjustment-stress", Read::AsIs, "KEST_MEDIA_SMOKE_ADJUSTMENT_STRESS"},
    {"--media-smoke-filler-folder=", Read::Absolute, "KEST_MEDIA_SMOKE_FILLER_FOLDER"},
    {"--media-smoke-filler-count=", Read::Trimmed, "KEST_MEDIA_SMOKE_FILLER_COUNT"},
    {"--media-smoke-filler-between-seconds=", Read::Trimmed, "KEST_MEDIA_SMOKE_FILLER_BETWEEN_SECONDS"},
    {"--media-smoke-singer=", Read::Trimmed, "KEST_MEDIA_SMOKE_SINGER"},
    {"--media-smoke-full-performance", Read::AsIs, "KEST_MEDIA_SMOKE_FULL_PERFORMANCE"},
    {"--media-smoke-resume-existing", Read::AsIs, "KEST_MEDIA_SMOKE_RESUME_EXISTING"},
};

QString readAs(Read read, const QString &value)
{
    switch (read) {
    case Read::AsIs:
        return value;
    case Read::Trimmed:
        return value.trimmed();
    case Read::LowerCased:
        return value.trimmed().toLower();
    case Read::Absolute:
        return value.isEmpty() ? value : QFileInfo(value).absoluteFilePath();
    }
    return value;
}

bool readMediaOption(StartupOptions &options, const QString &argument)
{
    for (const MediaOption &option : mediaOptions) {
        const QLatin1StringView name(option.name);
        const bool takesValue = name.endsWith('=');
        if (takesValue ? !argument.startsWith(name) : argument != name)
            continue;
        const QString value = takesValue ? readAs(option.read, argument.sliced(name.size())) : u"1"_s;
        if (value.isEmpty())
            options.mediaVariables.remove(option.variable);
        else
            options.mediaVariables.insert(option.variable, value);
        options.resumeExistingMedia |= name == QLatin1StringView("--media-smoke-resume-existing");
        return true;
    }
    return false;
}

bool readFlag(StartupOptions &options, const QString &argument)
{
    if (argument == u"--remote-loopback") {
        qputenv("KEST_REMOTE_LOOPBACK", "1");
    } else if (argument == u"--remote-lan") {
        qunsetenv("KEST_REMOTE_LOOPBACK");
        qputenv("KEST_REMOTE_LAN", "1");
    } else if (argument == u"--diagnostic-stream" || argument == u"--diagnostics-stdout") {
        options.traceToOutput = true;
    } else if (argument == u"--diagnostic-stream-only" || argument == u"--diagnostics-stdout-only") {
        options.traceToOutput = options.traceOnlyToOutput = true;
    } else if (argument == u"--show-theme-editor") {
        options.surface = u"theme-editor"_s;
        options.showThemeEditor = true;
    } else {
        return false;
    }
    return true;
}

void readOption(StartupOptions &options, const QString &argument)
{
    for (const TextOption &option : textOptions) {
        if (!argument.startsWith(QLatin1StringView(option.prefix)))
            continue;
        const QString value = argument.sliced(qsizetype(qstrlen(option.prefix)));
        options.*option.member = readAs(option.read, value);
        return;
    }
    for (const NumberOption &option : numberOptions) {
        if (!argument.startsWith(QLatin1StringView(option.prefix)))
            continue;
        const int number = argument.sliced(qsizetype(qstrlen(option.prefix))).toInt();
        options.*option.member = std::clamp(number, option.minimum, option.maximum);
        return;
    }
    if (!readMediaOption(options, argument))
        readFlag(options, argument);
}

bool playsRealMedia(const StartupOptions &options)
{
    const QString &scenario = options.workflowScenario;
    return !options.mediaReport.isEmpty() || scenario == u"mock-show" || scenario == u"music-eq-isolation" ||
           scenario == u"soundboard-editor" || scenario.startsWith(u"restart-") || scenario.startsWith(u"crash-");
}

bool keepsSettings(const StartupOptions &options)
{
    const QString &scenario = options.workflowScenario;
    return options.resumeExistingMedia || scenario.startsWith(u"restart-") ||
           scenario.startsWith(u"startup-window-verify-") ||
           (!options.settingsExpect.isEmpty() && options.settingsSet.isEmpty()) ||
           (!options.windowMode.isEmpty() && QFileInfo(options.uiReport).completeBaseName() == u"restart");
}

void useIniSettings(const QString &folder, const QString &applicationName)
{
    QCoreApplication::setApplicationName(applicationName);
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, folder);
}

void setVariable(const char *name, const QString &value)
{
    qputenv(name, value.toUtf8());
}

} // namespace

bool answerInTerminal(int argc, const char *const *argv)
{
    for (int i = 1; i < argc; ++i) {
        const std::string_view argument(argv[i]);
        if (argument == "--version") {
            std::puts("Kest Karaoke " KEST_VERSION);
            return true;
        }
        if (argument == "--help" || argument == "-h") {
            std::puts("Kest Karaoke hosts a karaoke night.\n"
                      "  --remote-queue       singers may ask for songs with their phones\n"
                      "  --remote-lan         phones on the same network reach it, not only this computer\n"
                      "  --remote-port=8090   the port that they open\n"
                      "  --diagnostic-dump    describe program and machine in a file, and end\n"
                      "  --version, --help    print the version or this page, and end");
            return true;
        }
    }
    return false;
}

StartupOptions readStartupOptions(const QStringList &arguments)
{
    StartupOptions options;
    if (qgetenv("KEST_UPDATE_TEST_READY_ONLY") == "1")
        options.surface = u"updates"_s;
    for (const QString &argument : arguments.mid(1))
        readOption(options, argument);
    if (options.traceToOutput)
        qputenv("KEST_SESSION_TRACE_STDOUT", "1");
    if (options.traceOnlyToOutput)
        qputenv("KEST_SESSION_TRACE_STDOUT_ONLY", "1");
    return options;
}

QString selfTestOutput(const StartupOptions &options)
{
    for (const QString &path :
         {options.workflowReport, options.mediaReport, options.uiReport, options.updateCanaryReport}) {
        if (!path.isEmpty())
            return path;
    }
    return {};
}

void isolateSelfTest(const StartupOptions &options)
{
    const QString report = selfTestOutput(options);
    if (report.isEmpty())
        return;
    if (!options.workflowReport.isEmpty())
        qputenv("KEST_WORKFLOW_SMOKE", "1");
    if (!options.updateCanaryReport.isEmpty())
        qputenv("KEST_UPDATE_CANARY_SMOKE", "1");
    if (playsRealMedia(options))
        qputenv("KEST_REAL_MEDIA_SMOKE", "1");

    const QString folder = QFileInfo(report).absoluteDir().filePath(u".kest-ui-smoke-settings"_s);
    // A link in this place would lead the clean-up into a folder that is not ours.
    if (QFileInfo(folder).isSymLink())
        QFile::remove(folder);
    else if (!keepsSettings(options))
        QDir(folder).removeRecursively();
    QDir().mkpath(folder);
    useIniSettings(folder, u"Kest Karaoke UI Smoke"_s);
    setVariable("KEST_PORTABLE_SETTINGS_PATH", folder + u"/kest.json"_s);
    setVariable("KEST_UI_SMOKE_DATA_ROOT", folder + u"/data"_s);
    setVariable("QML_DISK_CACHE_PATH", folder + u"/qmlcache"_s);
    qputenv("KEST_REMOTE_LOOPBACK", "1");
    for (const auto &[name, value] : options.mediaVariables.asKeyValueRange())
        setVariable(name.constData(), value);
    QQuickWindow::setTextRenderType(QQuickWindow::QtTextRendering);
}

bool prepareManualUpdateTest(const QString &folder)
{
    const QFileInfo info(QDir::cleanPath(folder)); // a closing slash would hide a link
    if (!info.isAbsolute() || info.isSymLink() || !QDir().mkpath(folder))
        return false;
    const QString root = QFileInfo(folder).canonicalFilePath();
    if (root.isEmpty())
        return false;
    QFile::setPermissions(root, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    useIniSettings(root + u"/settings"_s, u"Kest Manual Update Test"_s);
    setVariable("KEST_UI_SMOKE_DATA_ROOT", root + u"/data"_s);
    setVariable("KEST_PORTABLE_SETTINGS_PATH", root + u"/settings/kest.json"_s);
    setVariable("KEST_UPDATE_TEST_ROOT", root);
    qputenv("KEST_UPDATE_TEST_READY_ONLY", "1");
    setVariable("KEST_UPDATE_MANIFEST_URL",
                u"https://%1/updates/private/kest-update-test.json"_s.arg(updateFeedHost()));
    qputenv("KEST_REMOTE_LOOPBACK", "1");
    return true;
}

} // namespace kest::qtquick
