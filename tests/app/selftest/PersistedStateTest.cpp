#include "selftest/PersistedState.h"
#include "profiles/DjProfiles.h"

#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "rotation/SingerRotation.h"
#include "selftest/DemoEvent.h"
#include "selftest/Workflow.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDir>
#include <QJsonDocument>
#include <QTemporaryDir>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;

namespace {

struct Restart : testing::Test
{
    QTemporaryDir folder;
    const QString reportPath = folder.filePath("report.json");
    const QString expectations = QDir(isolatedDataRoot()).filePath("workflow-expected.json");

    ~Restart() override
    {
        QFile::remove(expectations);
        QDir(expectations).removeRecursively();
    }

    /// One life of the program, window and all; the answer is its exit code.
    int run(const std::function<void(Workflow &)> &script) const
    {
        qml_register_types_KestQtQuick();
        KestQtQuickApp app;
        app.operatorState().profiles->completeStartupProfileSelection();
        EXPECT_TRUE(app.load());
        auto &night = *new Workflow(app, reportPath, "restart");
        script(night);
        night.start();
        return QCoreApplication::exec();
    }
    QJsonObject report() const { return QJsonDocument::fromJson(readWholeFile(reportPath, 1 << 24).bytes).object(); }
};

void leaveExpectationsAndQuit(Workflow &night)
{
    night.onFinished = [&night] {
        if (night.leaveExpectedState())
            QCoreApplication::exit(0);
    };
}

void playHalfAnEvening(Workflow &night)
{
    auto &show = night.operatorState;
    prepareUiSmokeFixture(show);
    show.session->confirmSessionReady();
    show.music->setFillerMode("off");
    show.music->setFillerShuffle(true);
    show.music->setFillerVolume(0.04);
    show.volumes->setMasterVolumeAtStartup(0.03);
    show.volumes->setMusicVolume(0.05);
    show.windows->setOperatorWindowOpenMode("maximized");
    night.addStep("One song is sung and the next one loaded", {{"history", 1}, {"totalQueue", 2}}, [&show] {
        show.transport->nextPerformance();
        show.transport->playPause();
        show.transport->finishCurrentPlayback();
        show.transport->nextPerformance();
        show.rotation->setSelectedSingerIndex(2);
    });
    leaveExpectationsAndQuit(night);
}

WorkflowStep &expectTheRunBefore(Workflow &night)
{
    night.extraObserver = [&night] { return QJsonObject{{"session", night.persistedStateSnapshot()}}; };
    return night.addStep("As it was left", {{"session", readExpectedState()}, {"recoveryProtected", false}});
}

} // namespace

TEST_F(Restart, FindsWhatTheRunBeforeLeftAndNoticesAnyDifference)
{
    ASSERT_EQ(run(playHalfAnEvening), 0) << QJsonDocument(report()).toJson().constData();
    const QJsonObject left = readExpectedState();
    EXPECT_EQ(left.size(), 26);
    for (auto it = left.begin(); it != left.end(); ++it)
        EXPECT_FALSE(it->isNull()) << qPrintable(it.key());
    EXPECT_EQ(left["musicVolume"], 0.03);
    EXPECT_TRUE(left["singers"].toArray().contains(QJsonObject{{"name", "Rosa Delgado"}, {"state", "Away"}}));
    EXPECT_EQ(left["history"][0]["singer"], "Maya Brooks");
    EXPECT_EQ(left["history"][0]["title"], "Northern Lights");
    EXPECT_TRUE(QFile::exists(left["queue"][0]["path"].toString()));
    EXPECT_EQ(left["currentSinger"].toString().toStdString(), "Theo Lindqvist");
    EXPECT_EQ(left["backgroundTracks"].toArray().size(), 3);

    EXPECT_EQ(run(expectTheRunBefore), 0) << QJsonDocument(report()).toJson().constData();

    const auto withAnotherName = [](Workflow &night) {
        expectTheRunBefore(night);
        WorkflowStep &renamed = expectTheRunBefore(night);
        renamed.action = [&night] { night.operatorState.rotation->renameSinger(2, "Somebody Else"); };
        renamed.timeoutMs = 100;
    };
    EXPECT_EQ(run(withAnotherName), 2);
    EXPECT_EQ(report()["steps"].toArray().size(), 2);
}

TEST_F(Restart, FailsWhenItCannotLeaveItsExpectations)
{
    QDir().mkpath(expectations);
    EXPECT_EQ(run(leaveExpectationsAndQuit), 2);
    EXPECT_EQ(report()["status"], "failed");
    EXPECT_EQ(report()["ok"], false);
}

TEST_F(Restart, ExpectsNothingOfAFileThatItCannotRead)
{
    EXPECT_TRUE(readExpectedState().isEmpty());
    for (const char *content : {"{broken", "[1]"}) {
        ASSERT_TRUE(replaceWholeFile(expectations, content));
        EXPECT_TRUE(readExpectedState().isEmpty()) << content;
    }
}
