// The real program, started as a user would start it.
#include "InterruptedUpdate.h"
#include "base/Literals.h"
#include "platform/SafeFiles.h"

#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>
#include <sys/stat.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

constexpr int patience = 120000; ///< A start takes a second, and a minute where all cores are busy.

struct Program : testing::Test
{
    QTemporaryDir home;
    QProcess process;
    QProcessEnvironment variables;

    void start(const QStringList &arguments)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        for (const char *name : {"HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "TMPDIR"})
            environment.insert(name, home.path());
        environment.remove("KEST_UI_SMOKE_DATA_ROOT");
        environment.remove("KEST_PORTABLE_SETTINGS_PATH");
        environment.insert("QT_QUICK_BACKEND", "software");
        environment.insert("QT_FORCE_STDERR_LOGGING", "1");
        environment.insert(variables);
        process.setProcessEnvironment(environment);
        process.setWorkingDirectory(home.path());
        process.start(KEST_PROGRAM, arguments);
        ASSERT_TRUE(process.waitForStarted());
    }
    /// Answers the exit code, -1 when the program does not end by itself.
    int run(const QStringList &arguments)
    {
        start(arguments);
        return process.waitForFinished(patience) && process.exitStatus() == QProcess::NormalExit ? process.exitCode()
                                                                                                 : -1;
    }

    QDir logs() const { return home.filePath("Tallow Sound/Kest Karaoke/logs"); }
    /// "kind/reason" of each report in the folder.
    static QStringList reportsIn(const QDir &folder)
    {
        QStringList reports;
        for (const QFileInfo &entry : folder.entryInfoList({"kest-*.json"})) {
            const QJsonDocument report = read(entry.filePath());
            reports.append(report["kind"].toString() + '/' + report["reason"].toString());
        }
        return reports;
    }
    static QJsonDocument read(const QString &path)
    {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()) : QJsonDocument();
    }
};

} // namespace

TEST_F(Program, WritesTheStartOfTheSessionAndKeepsRunning)
{
    start({"--diagnostic-stream"});
    QByteArray output;
    while (!output.contains("session.start") && process.waitForReadyRead(patience))
        output += process.readAll();
    EXPECT_TRUE(output.contains("session.start")) << output.constData();
    EXPECT_FALSE(process.waitForFinished(1500)) << process.readAll().constData();
    process.kill();
    process.waitForFinished();
}

TEST_F(Program, EndsInOrderWhenTheSystemAsks)
{
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        start({"--diagnostic-stream"});
        const QDir data(home.filePath("Tallow Sound/Kest Karaoke"));
        ASSERT_TRUE(QTest::qWaitFor([&] { return data.exists("event-recovery.json.lock"); }, patience));
        kill(pid_t(process.processId()), signal);
        ASSERT_TRUE(process.waitForFinished(patience));
        EXPECT_TRUE(process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0) << signal;
        EXPECT_TRUE(data.exists("event-recovery.json")) << "the last save is missing";
        EXPECT_FALSE(data.exists("event-recovery.json.lock"));
        QDir(data).removeRecursively(); // or the next start is still restoring when it is asked
    }
}

TEST_F(Program, StartsOnADamagedSettingsFileAndKeepsIt)
{
    const QDir folder(home.filePath("Tallow Sound"));
    const QString path = folder.filePath("Kest Karaoke.conf");
    const QByteArray sound = "[playback]\njogSeconds=9\n";
    const struct
    {
        QByteArray content; ///< None: a pipe.
        int jogSeconds;
    } cases[] = {
        {QByteArray(4096, '\0'), 0}, {sound + "[library]\nmediaFolder=/med", 9}, {sound + "[\xff\n", 9}, {{}, 0}};
    for (const auto &c : cases) {
        ASSERT_TRUE(QDir(folder).removeRecursively() && folder.mkpath("."));
        ASSERT_TRUE(c.content.isEmpty() ? mkfifo(qPrintable(path), 0600) == 0 : replaceWholeFile(path, c.content));
        EXPECT_EQ(run({"--capabilities"}), 0) << process.readAllStandardError().constData();
        const QFileInfoList kept = folder.entryInfoList({"*.damaged-*"}, QDir::Files | QDir::System);
        ASSERT_EQ(kept.size(), 1) << c.content.constData();
        EXPECT_EQ(readWholeFile(kept.first().filePath(), 8192).bytes, c.content);
        const QSettings repaired(path, QSettings::IniFormat);
        EXPECT_EQ(repaired.value("playback/jogSeconds").toInt(), c.jogSeconds);
        EXPECT_FALSE(repaired.contains("library/mediaFolder"));
    }
}

TEST_F(Program, LeavesWhatALinkedSettingsFileLeadsToAlone)
{
    const QString path = home.filePath("Tallow Sound/Kest Karaoke.conf"), target = home.filePath("elsewhere/settings");
    const QByteArray sound = "[playback]\njogSeconds=9\n", damaged(4096, '\0');
    for (const QByteArray &content : {sound, damaged, QByteArray()}) { // none: a pipe
        QDir(home.filePath("elsewhere")).removeRecursively();
        ASSERT_TRUE(QDir().mkpath(home.filePath("elsewhere")) && QDir().mkpath(QFileInfo(path).path()));
        ASSERT_TRUE(content.isEmpty() ? mkfifo(qPrintable(target), 0600) == 0 : replaceWholeFile(target, content));
        QFile::remove(path);
        ASSERT_TRUE(QFile::link(target, path));
        EXPECT_EQ(run({"--capabilities"}), 0) << process.readAllStandardError().constData();
        EXPECT_EQ(QDir(home.filePath("elsewhere")).entryList(QDir::Files | QDir::System), QStringList{"settings"});
        EXPECT_EQ(QFileInfo(path).isSymLink(), content == sound);
        if (content == sound)
            EXPECT_TRUE(QSettings(target, QSettings::IniFormat).contains("migration/tallowIdentityV2"))
                << "saved there";
        else
            EXPECT_EQ(readWholeFile(target, 8192).bytes, content);
    }
}

TEST_F(Program, RefusedStartSaysWhyAndEnds)
{
    const QString earlier = home.filePath("Marrow Lane Studio/Kest Karaoke");
    ASSERT_TRUE(QDir().mkpath(earlier) && QFile::link("/etc/hostname", earlier + "/link"));
    for (const char *command : {"--migrate-tallow-identity", "--diagnostic-dump", "--debugging"}) {
        EXPECT_EQ(run({command}), 2) << command;
        EXPECT_TRUE(process.readAllStandardError().contains("Legacy data contains links")) << command;
    }
}

TEST_F(Program, RefusesAnUpdateTestInARelativeFolder)
{
    EXPECT_EQ(run({"--manual-update-test=here"}), 2);
}

TEST_F(Program, InspectionAnswersInOneLineAndIgnoresTheOtherOptions)
{
    InterruptedUpdate update;
    update.save();
    variables.insert("QT_QPA_PLATFORM", "xcb"); // and no display, as over ssh
    variables.insert("DISPLAY", "");
    EXPECT_EQ(run({"--version", "--manual-update-test=here", "--inspect-update-repair=" + update.root,
                   "--inspect-update-repair=x"}),
              0);
    EXPECT_EQ(process.readAllStandardOutput().toStdString(),
              R"({"applicationError":"Native application repair verification is not available on this platform",)"
              R"("applicationVerified":false,"dataVerified":true,"destinationsError":"Retained portableSettings )"
              R"(location does not match the current repair destination","destinationsVerified":false,"error":"",)"
              R"("restored":false})"
              "\n");
    EXPECT_EQ(run({"--inspect-update-repair=."}), 2);
}

TEST_F(Program, PendingRepairShowsItsWindowAndLeavesTheEventAlone)
{
    QTemporaryDir data;
    write(data.filePath("update-data-repair.json"), R"({"schemaVersion":1,"state":"restoring"})");
    variables.insert("KEST_UI_SMOKE_DATA_ROOT", data.path());
    variables.insert("KEST_UPDATE_REPAIR_SMOKE_PATH", home.filePath("gate.png"));
    EXPECT_EQ(run({}), 2);
    EXPECT_TRUE(process.readAllStandardError().contains("An update repair was interrupted."));
    EXPECT_EQ(process.readAllStandardOutput().toStdString(),
              R"({"repairBlockedStartup":true,"screenshotSaved":true,"windowVisible":true})"
              "\n");
    EXPECT_EQ(QDir(data.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList{"update-data-repair.json"});
}

TEST_F(Program, FirstStartAfterAnUpdateConfirmsIt)
{
    InterruptedUpdate update;
    update.transaction["targetVersion"] = KEST_VERSION;
    update.save();
    variables.insert("KEST_UI_SMOKE_DATA_ROOT", update.root);
    start({});
    const QString record = update.root + "/update-transaction.json";
    EXPECT_TRUE(QTest::qWaitFor([&] { return read(record)["state"] == "startup-confirmed"; }, patience));
    process.kill();
    process.waitForFinished();
}

TEST_F(Program, ReportCommandNamesTheOneReportItWrote)
{
    EXPECT_EQ(run({"--diagnostic-dump", "--capabilities", "--debugging"}), 0);
    ASSERT_EQ(reportsIn(logs()), QStringList{"capabilities/command-line"});
    const QString path = logs().entryInfoList({"kest-*"}).first().filePath();
    EXPECT_TRUE(process.readAllStandardError().contains(path.toUtf8() + '\n'));
    const QJsonValue hardware = read(path)["capabilities"]["hardware"];
    EXPECT_GT(hardware["video"]["displays"][0]["availableWidth"].toInt(), 0);
    EXPECT_TRUE(hardware["audio"]["decodeAudioCodecs"].toVariant().toStringList().contains("MP3"));
    EXPECT_GT(hardware["linux"]["system"]["memory"]["totalPhysicalBytes"].toString().toULongLong(), 1u << 28);
}

TEST_F(Program, ReportGoesToTheTemporaryFolderBeforeItFails)
{
    ASSERT_TRUE(logs().mkpath(QFileInfo(logs().path()).path()));
    write(logs().path(), "a file in the folder's place");
    EXPECT_EQ(run({"--diagnostic-dump"}), 0);
    EXPECT_EQ(reportsIn(home.filePath("Kest/logs")), QStringList{"diagnostics/command-line"});
    variables.insert("TMPDIR", logs().path());
    EXPECT_EQ(run({"--diagnostic-dump"}), 1);
}

TEST_F(Program, CrashLeavesAReportUnlessThatIsSwitchedOff)
{
    const QStringList atStart{"capabilities/debugging-startup", "diagnostics/debugging-startup"};
    variables.insert("ASAN_OPTIONS", "handle_segv=0"); // or the sanitiser ends the program its own way
    for (const bool wanted : {false, true}) {
        logs().removeRecursively();
        start({"--debugging", wanted ? "--crash-dumps" : "--no-crash-dumps"});
        ASSERT_TRUE(QTest::qWaitFor([&] { return reportsIn(logs()) == atStart; }, patience));
        ::kill(pid_t(process.processId()), SIGSEGV);
        ASSERT_TRUE(process.waitForFinished(patience));
        EXPECT_EQ(process.exitStatus(), QProcess::CrashExit);
        EXPECT_EQ(reportsIn(logs()).contains("crash/unhandled-exception"), wanted);
    }
}
