// The real program, started as a user would start it.
#include <gtest/gtest.h>

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

namespace {

struct Program : testing::Test
{
    QTemporaryDir home;
    QProcess process;

    void start(const QStringList &arguments)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        for (const char *name : {"HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
            environment.insert(name, home.path());
        environment.remove("KEST_UI_SMOKE_DATA_ROOT");
        environment.remove("KEST_PORTABLE_SETTINGS_PATH");
        environment.insert("QT_QUICK_BACKEND", "software");
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::MergedChannels);
        process.start(KEST_PROGRAM, arguments);
        ASSERT_TRUE(process.waitForStarted());
    }
};

} // namespace

TEST_F(Program, WritesTheStartOfTheSessionAndKeepsRunning)
{
    start({"--diagnostic-stream"});
    QByteArray output;
    while (!output.contains("session.start") && process.waitForReadyRead(10000))
        output += process.readAll();
    EXPECT_TRUE(output.contains("session.start")) << output.constData();
    EXPECT_FALSE(process.waitForFinished(1500)) << process.readAll().constData();
    process.kill();
    process.waitForFinished();
}

TEST_F(Program, RefusesAnUpdateTestInARelativeFolder)
{
    start({"--manual-update-test=here"});
    ASSERT_TRUE(process.waitForFinished(10000));
    EXPECT_EQ(process.exitCode(), 2);
}
