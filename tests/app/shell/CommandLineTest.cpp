#include "shell/CommandLine.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDir>
#include <QSettings>
#include <QTemporaryDir>

using namespace kest::qtquick;

namespace {

StartupOptions read(const QStringList &arguments)
{
    return readStartupOptions(QStringList{"kest"} + arguments);
}

/// Isolation changes the process; this puts it back.
struct Isolation : testing::Test
{
    QByteArray root = qgetenv("KEST_UI_SMOKE_DATA_ROOT");
    QByteArray portable = qgetenv("KEST_PORTABLE_SETTINGS_PATH");
    QString name = QCoreApplication::applicationName();
    QTemporaryDir folder;

    ~Isolation() override
    {
        qputenv("KEST_UI_SMOKE_DATA_ROOT", root);
        qputenv("KEST_PORTABLE_SETTINGS_PATH", portable);
        QCoreApplication::setApplicationName(name);
    }
};

} // namespace

TEST(CommandLine, NumbersStayWithinTheirBounds)
{
    const struct
    {
        const char *argument;
        int delay, seconds;
    } cases[] = {
        {"--none", 1200, 10},
        {"--ui-smoke-delay=5", 250, 10},
        {"--ui-smoke-delay=99999", 15000, 10},
        {"--ui-smoke-delay=soon", 250, 10},
        {"--recording-smoke-duration-seconds=0", 1200, 1},
        {"--recording-smoke-duration-seconds=7200", 1200, 3600},
    };
    for (const auto &c : cases) {
        const StartupOptions options = read({c.argument});
        EXPECT_EQ(options.uiReportDelay, c.delay) << c.argument;
        EXPECT_EQ(options.recordingSeconds, c.seconds) << c.argument;
    }
}

TEST(CommandLine, LastNetworkOptionDecides)
{
    const QByteArray before = qgetenv("KEST_REMOTE_LOOPBACK");
    read({"--remote-loopback", "--remote-lan"});
    EXPECT_FALSE(qEnvironmentVariableIsSet("KEST_REMOTE_LOOPBACK"));
    EXPECT_TRUE(qEnvironmentVariableIsSet("KEST_REMOTE_LAN"));
    qunsetenv("KEST_REMOTE_LAN");
    qputenv("KEST_REMOTE_LOOPBACK", before);
}

TEST(CommandLine, LaterEmptyValueTakesAnEarlierOneBack)
{
    const StartupOptions options =
        read({"--media-smoke-singer=Ann", "--media-smoke-singer= ", "--media-smoke-singer-count= 3"});
    EXPECT_EQ(options.mediaVariables, (QMap<QByteArray, QString>{{"KEST_MEDIA_SMOKE_SINGER_COUNT", "3"}}));
}

TEST(CommandLine, SurfaceIgnoresCaseAndBlanks)
{
    EXPECT_EQ(read({"--show-surface= Theme-Editor "}).surface, "theme-editor");
    EXPECT_TRUE(read({"--show-theme-editor"}).showThemeEditor);
    EXPECT_EQ(read({"--SHOW-THEME-EDITOR"}).surface, "main");
}

TEST_F(Isolation, SecondRunStartsEmptyUnlessItsSettingsAreExpected)
{
    const QString report = "--ui-smoke=" + folder.filePath("report.json");
    const QString left = folder.filePath(".kest-ui-smoke-settings/left");
    isolateSelfTest(read({report}));
    ASSERT_TRUE(QDir().mkpath(left));
    isolateSelfTest(read({report, "--settings-smoke-expect=Ann"}));
    EXPECT_TRUE(QFileInfo::exists(left));
    isolateSelfTest(read({report}));
    EXPECT_FALSE(QFileInfo::exists(left));
}

TEST_F(Isolation, CleanUpNeverFollowsALink)
{
    QTemporaryDir precious;
    ASSERT_TRUE(QDir(precious.path()).mkdir("songs"));
    ASSERT_TRUE(QFile::link(precious.path(), folder.filePath(".kest-ui-smoke-settings")));
    isolateSelfTest(read({"--ui-smoke=" + folder.filePath("report.json")}));
    EXPECT_TRUE(QFileInfo::exists(precious.filePath("songs")));
    EXPECT_EQ(QDir(precious.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot), QStringList{"songs"});
}

TEST_F(Isolation, UpdateTestRefusesFoldersItCannotOwn)
{
    ASSERT_TRUE(QFile::link(folder.path(), folder.path() + "-link"));
    EXPECT_FALSE(prepareManualUpdateTest("relative/folder"));
    EXPECT_FALSE(prepareManualUpdateTest(folder.path() + "-link"));
    EXPECT_FALSE(prepareManualUpdateTest(folder.path() + "-link/"));
    QFile::remove(folder.path() + "-link");
}
