#include "diagnostics/DiagnosticReports.h"
#include "platform/SystemInventory.h"

#include <gtest/gtest.h>

#include <QDateTime>
#include <QDir>
#include <QJsonDocument>
#include <QSettings>
#include <QTemporaryDir>

#include <csignal>
#include <sys/resource.h>
#include <thread>

using namespace kest::qtquick;

namespace {

__attribute__((no_sanitize("undefined"))) void writeNowhere()
{
    static int *volatile nowhere = nullptr;
    *nowhere = 1;
}

int overflowTheStack(int depth)
{
    volatile char frame[1024] = {char(depth)};
    return depth < 0 ? 0 : overflowTheStack(depth + 1) + frame[0];
}

void failOnManyThreads()
{
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back(writeNowhere);
}

[[noreturn]] void crashWithReports(void (*fault)())
{
    const rlimit noCoreFile = {};
    ::setrlimit(RLIMIT_CORE, &noCoreFile);
    std::signal(SIGSEGV, SIG_DFL); // or the sanitiser ends the process its own way
    beginDiagnosticReports({.startupCrashDumps = true}, {{"kind", "at the start"}});
    updateCrashReport({{"kind", "\n    \"kind\": later"}});
    fault();
    std::_Exit(0);
}

} // namespace

TEST(DiagnosticFlags, CommandLineOutranksTheSettings)
{
    const struct
    {
        QVariantMap stored;
        QStringList arguments;
        bool crashDumps, debugging, capabilities;
    } cases[] = {
        {{}, {}, true, false, false},
        {{{"crashDumpsEnabled", "false"}, {"capabilitiesAtStartup", "true"}}, {}, false, false, true},
        {{{"crashDumpsEnabled", "false"}, {"debuggingMode", "true"}}, {}, false, true, false},
        {{{"crashDumpsEnabled", "false"}}, {"--crash-dumps"}, true, false, false},
        {{{"crashDumpsEnabled", "false"}}, {"--debugging"}, true, true, true},
        {{}, {"--no-crash-dumps", "--crash-dumps", "--debugging"}, false, true, true},
    };
    for (const auto &c : cases) {
        QTemporaryDir folder;
        QSettings store(folder.filePath("settings.ini"), QSettings::IniFormat);
        for (const auto &[key, value] : c.stored.asKeyValueRange())
            store.setValue("diagnostics/" + key, value);
        const DiagnosticFlags flags = resolveDiagnosticFlags(store, c.arguments);
        EXPECT_EQ(std::tie(flags.startupCrashDumps, flags.startupDebugging, flags.startupCapabilities),
                  std::tie(c.crashDumps, c.debugging, c.capabilities))
            << "case " << &c - cases;
    }
}

TEST(CrashReportDeathTest, FaultLeavesOneWholeReportAndStillEndsTheProcess)
{
    const struct
    {
        void (*fault)();
        int signalNumber;
    } cases[] = {
        {writeNowhere, SIGSEGV},
        {[] { overflowTheStack(0); }, SIGSEGV},
        {failOnManyThreads, SIGSEGV},
        {[] { std::thread([] { throw std::runtime_error("nobody catches this"); }).join(); }, SIGABRT},
    };
    const QByteArray dataHome = qgetenv("XDG_DATA_HOME");
    for (const auto &c : cases) {
        SCOPED_TRACE(&c - cases);
        QTemporaryDir home;
        qputenv("XDG_DATA_HOME", home.path().toUtf8());
        const QDateTime before = QDateTime::currentDateTimeUtc();
        EXPECT_EXIT(crashWithReports(c.fault), testing::KilledBySignal(c.signalNumber), "");

        const QFileInfoList files = QDir(reportLogsDirectory()).entryInfoList(QDir::Files);
        ASSERT_EQ(files.size(), 1);
        QFile file(files.first().filePath());
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        const QByteArray text = file.readAll();
        const QJsonDocument report = QJsonDocument::fromJson(text);
        EXPECT_EQ(report.toJson(), text);
        EXPECT_EQ(report["exceptionCode"].toInt(), c.signalNumber);
        EXPECT_TRUE(report["capabilities"]["hardware"]["kind"].toString().endsWith("later"));
        const QDateTime time = QDateTime::fromString(report["generatedAt"].toString(), Qt::ISODateWithMs);
        EXPECT_TRUE(before <= time && time <= QDateTime::currentDateTimeUtc()) << text.constData();
        EXPECT_EQ(files.first().fileName(), "kest-crash-" + time.toString("yyyyMMdd-HHmmss-zzz") + ".json");
    }
    qputenv("XDG_DATA_HOME", dataHome);
}

TEST(SystemInventory, AdapterIsNamedByItsPciIdentity)
{
    QTemporaryDir list;
    for (const char *card : {"card1", "card1-HDMI-A-1"}) {
        const QDir device(list.filePath(card) + "/device");
        ASSERT_TRUE(device.mkpath("../radeon") && QFile::link("../radeon", device.filePath("driver")));
        for (const auto &[name, value] : {std::pair{"vendor", "0x1002\n"},
                                          {"device", "0x73bf\n"},
                                          {"subsystem_vendor", "0x1043\n"},
                                          {"subsystem_device", "0x87b3\n"},
                                          {"revision", "0x01\n"},
                                          {"mem_info_vram_total", "17163091968\n"}}) {
            QFile file(device.filePath(name));
            ASSERT_TRUE(file.open(QIODevice::WriteOnly));
            file.write(value);
        }
    }
    ASSERT_TRUE(QDir(list.path()).mkpath("card0/device"));

    const QJsonArray adapters = gpuAdaptersJson(list.path());
    ASSERT_EQ(adapters.size(), 1);
    EXPECT_EQ(adapters[0]["index"].toInt(), 1);
    EXPECT_EQ(adapters[0]["description"].toString(), "radeon");
    EXPECT_EQ(adapters[0]["hardwareId"].toString(), R"(PCI\VEN_1002&DEV_73BF&SUBSYS_87B31043&REV_01)");
    EXPECT_LT(adapters[0]["subsystemId"].toInt(), 0);
    EXPECT_EQ(adapters[0]["dedicatedVideoMemoryBytes"].toString(), "17163091968");
    EXPECT_EQ(adapters[0]["sharedSystemMemoryBytes"].toString(), "0");
    EXPECT_TRUE(adapters[0]["software"].toBool());
    ASSERT_TRUE(QDir(list.path()).mkpath("card1/device/drm/renderD128"));
    EXPECT_FALSE(gpuAdaptersJson(list.path()).at(0)["software"].toBool(true));
}
