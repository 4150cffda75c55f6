#include "diagnostics/Diagnostics.h"
#include "EventFixture.h"
#include "diagnostics/DiagnosticDump.h"
#include "diagnostics/PerformanceProbe.h"
#include "library/MediaFolders.h"
#include "platform/SafeFiles.h"
#include "platform/SystemInventory.h"

#include <QJsonDocument>
#include <QProcessEnvironment>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>

using namespace kest::qtquick;

namespace {

struct Bonnet : kest::test::Event
{
    Diagnostics &diagnostics = *state.diagnostics;
    PerformanceProbe &probe = *state.probe;
    QTemporaryDir media;

    Bonnet()
    {
        diagnostics.settings = {};
        state.mediaFolders->settings.mediaFolder = media.path();
    }
    ~Bonnet() override { state.mediaFolders->settings.mediaFolder.clear(); }

    std::string row(const QString &name) const
    {
        return diagnostics.diagnosticsRows().filter(name + ": ").value(0).toStdString();
    }
    bool comesToRest()
    {
        return QTest::qWaitFor([&] { return !state.isBusy(); }, 20000);
    }
};

std::string textOf(const DiagnosticsRows &rows, const char *name)
{
    const auto row = std::ranges::find(rows, QString(name), &DiagnosticsRow::name);
    return row == rows.end() ? "" : (row->value + " | " + row->detail).toStdString();
}

} // namespace

TEST(DiagnosticsTable, AveragesAndNamesStandAsTheyAre)
{
    DiagnosticsSnapshot snapshot;
    snapshot.lyrics = {.frames = 1, .totalRender = 2};
    DiagnosticsRows rows = computeDiagnosticsRows(snapshot);
    EXPECT_EQ(textOf(rows, "CDG Frames"), "1 rendered | 0.0 ms avg gap, 0 ms max gap");
    EXPECT_EQ(textOf(rows, "Audio Outputs"), "Missing | No default output; playback cannot start");
    EXPECT_TRUE(textOf(rows, "Filler B Buffer").starts_with("No sink | 0 "));

    snapshot.lyrics = {.frames = 3, .totalRender = 2, .largestRender = 1.5, .gapSum = 67, .largestGap = 34};
    snapshot.buffers[2] = {.pendingBytes = 1, .bytesFree = 2, .bufferBytes = 3, .sampleRate = 48000, .channels = 2};
    snapshot.hardware["audio"] = QJsonObject{{"outputCount", 2}, {"defaultOutput", "%2"}, {"decodedSinkFormat", "PCM"}};
    rows = computeDiagnosticsRows(snapshot);
    EXPECT_EQ(textOf(rows, "CDG Frames"), "3 rendered | 33.5 ms avg gap, 34 ms max gap");
    EXPECT_EQ(textOf(rows, "CDG Render Cost"), "0.67 ms avg | 1.50 ms max, 0 sync changes");
    EXPECT_EQ(textOf(rows, "Audio Outputs"), "2 detected | default %2; output route PCM");
    EXPECT_EQ(textOf(rows, "Filler B Buffer"), "1 bytes pending, 2 bytes free | 3 bytes buffer, 0 idle, 48000 Hz/2 ch");
}

TEST(TimingTable, SumsUpEachLabelAndListsTheSlowestFirst)
{
    TimingTable table;
    table.add("B.Step", 5, QString(300, 'd'));
    table.add("B.Step", 8, {});
    table.add("B.Step", 2, {});
    for (const double nonsense : {-1.0, qInf(), qQNaN()})
        table.add("B.Step", nonsense, "dropped");
    table.add("", 1, {});
    table.add("A.Quick", 0, {});
    table.add("C.Slow", 9, {});
    table.add("A.Same", 8, {});
    QStringList names;
    for (const QVariant &row : table.rows())
        names.append(row.toMap()["name"].toString());
    ASSERT_EQ(names, (QStringList{"C.Slow", "A.Same", "B.Step", "A.Quick"}));
    EXPECT_EQ(table.rows()[2].toMap(), (QVariantMap{{"name", "B.Step"},
                                                    {"count", 3},
                                                    {"total", 15},
                                                    {"average", 5},
                                                    {"minimum", 2},
                                                    {"maximum", 8},
                                                    {"last", 2},
                                                    {"detail", QString(240, 'd')}}));
}

TEST_F(Bonnet, WindowAndTimingsFollowTheOptions)
{
    diagnostics.resetTimingMetrics();
    diagnostics.showDiagnostics();
    sing("Ann");
    EXPECT_FALSE(diagnostics.diagnosticsVisible());
    EXPECT_TRUE(diagnostics.timingRows().isEmpty());
    EXPECT_EQ(row("Singers"), "Singers: 1 (selected 1)");

    diagnostics.setDebuggingMode(true);
    diagnostics.setDebuggingMode(false);
    EXPECT_TRUE(diagnostics.diagnosticCapabilitiesAtStartup());
    diagnostics.showDiagnostics();
    sing("Bob");
    EXPECT_TRUE(diagnostics.diagnosticsVisible());
    EXPECT_FALSE(diagnostics.timingRows().isEmpty());
    diagnostics.resetTimingMetrics();
    EXPECT_EQ(row("Diagnostics"), "Diagnostics: Enabled (0 timing points)");

    diagnostics.setDiagnosticsEnabled(false);
    diagnostics.setDiagnosticsEnabled(true);
    EXPECT_FALSE(diagnostics.diagnosticsVisible());
    const QSignalSpy changes(&state, &OperatorSignals::changed);
    diagnostics.setDiagnosticsEnabled(true);
    EXPECT_TRUE(changes.isEmpty());
}

TEST_F(Bonnet, DiskFiguresAreThoseOfThePresentMediaFolder)
{
    const std::string updating = "Disk Usage: Updating (Updating available of Updating)";
    ASSERT_TRUE(QTest::qWaitFor([&] { return diagnostics.storageSnapshot().valid; }, 20000));
    EXPECT_NE(row("Disk Usage"), updating);

    const QTemporaryDir second, third;
    state.mediaFolders->settings.mediaFolder = second.path();
    diagnostics.requestHardwareDiagnostics();
    state.mediaFolders->settings.mediaFolder = third.path();
    ASSERT_TRUE(comesToRest());
    diagnostics.refreshDiagnostics();
    EXPECT_EQ(row("Disk Usage"), updating);
    diagnostics.requestHardwareDiagnostics();
    ASSERT_TRUE(comesToRest());
    EXPECT_NE(row("Disk Usage"), updating);
}

TEST_F(Bonnet, ProbeRunsOnceAndClearsUpAfterItself)
{
    kest_operation_job_queue *jobs = state.operationJobQueue.get();
    diagnostics.setDiagnosticsEnabled(true);
    EXPECT_EQ(row("Performance Probe"), "Performance Probe: idle (Ready)");
    probe.runPerformanceProbe();
    probe.runPerformanceProbe();
    EXPECT_EQ(kest_operation_job_queue_submitted_count(jobs), 1u);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !probe.performanceProbeRunning(); }, 120000));
    ASSERT_EQ(probe.performanceProbePhase(), "completed") << qPrintable(probe.performanceProbeStatus());
    EXPECT_TRUE(probe.performanceProbeReadRate().endsWith("/s"));
    EXPECT_TRUE(QFile::exists(probe.performanceProbeExportPath()));
    EXPECT_TRUE(QDir(media.path()).isEmpty(QDir::Files | QDir::Hidden));
    EXPECT_EQ(kest_operation_job_queue_retained_count(jobs), 0u);
    EXPECT_TRUE(QJsonDocument::fromVariant(diagnostics.timingRows()).toJson().contains("PerformanceProbe.Total"));

    kest_operation_job_queue_close(jobs);
    probe.runPerformanceProbe();
    EXPECT_EQ(probe.performanceProbePhase(), "failed");
    EXPECT_TRUE(probe.performanceProbeReadRate().endsWith("/s"));
}

TEST_F(Bonnet, ProbeThatCannotWriteFails)
{
    ASSERT_TRUE(QDir(media.path()).mkpath(".kest-performance-probe.tmp/in the way"));
    probe.runPerformanceProbe();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !probe.performanceProbeRunning(); }, 120000));
    EXPECT_EQ(probe.performanceProbePhase(), "failed");
    EXPECT_NE(probe.performanceProbeStatus(), "");
    EXPECT_EQ(probe.performanceProbeWriteRate(), "");
}

TEST(PerformanceProbe, QuittingMeanwhileLeavesNoTestFile)
{
    const QTemporaryDir media;
    const auto hasFile = [&] { return !QDir(media.path()).isEmpty(QDir::Files | QDir::Hidden); };
    {
        KestQtQuickOperatorState state;
        state.mediaFolders->settings.mediaFolder = media.path();
        state.probe->runPerformanceProbe();
        state.mediaFolders->settings.mediaFolder.clear();
        while (!hasFile() && kest_operation_job_queue_waiting_count(state.operationJobQueue.get()) > 0)
            QThread::yieldCurrentThread();
        ASSERT_TRUE(state.probe->performanceProbeRunning());
    }
    EXPECT_FALSE(hasFile());
}

TEST_F(Bonnet, ProbeDoesNotMakeTheFolderOfAPulledDrive)
{
    ASSERT_TRUE(QDir(media.path()).removeRecursively());
    probe.runPerformanceProbe();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !probe.performanceProbeRunning(); }, 120000));
    EXPECT_EQ(probe.performanceProbePhase(), "failed");
    EXPECT_FALSE(QFileInfo::exists(media.path()));
}

TEST_F(Bonnet, DumpIsPrivateAndFailureIsSaid)
{
    sing("Ann");
    qputenv("KEST_UPDATE_ACCESS_TOKEN", "open-sesame");
    diagnostics.writeDiagnosticDump();
    qunsetenv("KEST_UPDATE_ACCESS_TOKEN");
    const QString logs = diagnostics.diagnosticsFolder();
    const QString path = logs + "/" + status().remove("Diagnostic dump written: ");
    const QByteArray dump = readWholeFile(path, 1 << 20).bytes;
    EXPECT_EQ(QJsonDocument::fromJson(dump)["session"]["singers"], 1);
    EXPECT_EQ(QJsonDocument::fromJson(dump)["application"]["version"], KEST_VERSION);
    EXPECT_TRUE(dump.contains("KEST_UPDATE_ACCESS_TOKEN") && !dump.contains("open-sesame"));
    EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther));

    ASSERT_TRUE(QDir().rename(logs, logs + ".aside") && replaceWholeFile(logs, "no folder"));
    diagnostics.writeDiagnosticDump();
    EXPECT_TRUE(status().startsWith("Diagnostic dump failed: "));
    diagnostics.openDiagnosticsFolder();
    EXPECT_EQ(status(), "Could not open diagnostics folder: " + logs);
    EXPECT_TRUE(QFile::remove(logs) && QDir().rename(logs + ".aside", logs));
}

TEST(DiagnosticDump, EnvironmentKeepsNoLogin)
{
    const struct
    {
        QString name, value, written;
    } cases[] = {
        {"PATH", "/usr/bin:/opt/node@20/bin", "/usr/bin:/opt/node@20/bin"},
        {"my_Cookie", "crumbs", "[redacted]"},
        {"https_proxy", "http://user:p@ss/word@host:3128/", "http://[redacted]@host:3128/"},
        {"http_proxy", "user:password@host:3128", "[redacted]@host:3128"},
        {"MIRRORS", "https://abc@one/x ftp://a:b@two", "https://[redacted]@one/x ftp://[redacted]@two"},
        {"PROFILE", "https://host/@dj", "https://host/@dj"},
        {"EMAIL", "dj@host", "dj@host"},
        {"LONG", QString(5000, 'x'), QString(4096, 'x')},
        {"CUT", "http://a:" + QString(5000, 'p') + "@host", "http://[redacted]@host"},
    };
    for (const auto &c : cases) {
        QProcessEnvironment environment;
        environment.insert(c.name, c.value);
        EXPECT_EQ(redactedEnvironmentJson(environment).value(c.name).toString().toStdString(), c.written.toStdString());
    }
}

TEST(SystemInventory, ConnectedSocketsAreNamedByTheirMonitors)
{
    const QTemporaryDir list;
    const auto socket = [&](const QString &name, const char *status, const QByteArray &edid) {
        EXPECT_TRUE(replaceWholeFile(list.filePath(name + "/status"), status) &&
                    replaceWholeFile(list.filePath(name + "/edid"), edid));
    };
    socket("card0-DP-1", "disconnected\n", {});
    socket("card0-HDMI-A-1", "connected\n",
           (QByteArray(90, 1) + QByteArray::fromHex("000000fc00") + "Bar TV\n").leftJustified(128));
    socket("card1-VGA-1", "connected\n", QByteArray(60, 0));
    const QJsonArray paths = activeDisplayPathsJson({{"HDMI-1", {}, 90, 59.94}}, list.path());
    ASSERT_EQ(paths.size(), 2);
    EXPECT_EQ(paths[0]["monitorFriendlyName"], "Bar TV");
    EXPECT_EQ(paths[0]["rotation"], 2);
    EXPECT_EQ(paths[0]["refreshRateNumerator"].toDouble() / paths[0]["refreshRateDenominator"].toDouble(), 59.94);
    EXPECT_EQ(paths[1]["sourceName"], "VGA-1");
    EXPECT_EQ(paths[1]["monitorFriendlyName"], "");
    EXPECT_EQ(paths[1]["rotation"], 0);
    EXPECT_EQ(activeDisplayPathsJson({}, list.filePath("missing")),
              (QJsonArray{QJsonObject{{"status", "unavailable"}, {"win32Error", ENOENT}}}));
}
