#include "selftest/Workflow.h"
#include "profiles/DjProfiles.h"

#include "selftest/Scenarios.h"
#include "selftest/SyntheticInput.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QFile>
#include <QJsonDocument>
#include <QKeyEvent>
#include <QTemporaryDir>
#include <QWindow>

using namespace kest::qtquick;

namespace {

struct ScriptedNight : testing::Test
{
    QTemporaryDir folder;
    KestQtQuickApp app;

    ScriptedNight() { app.operatorState().profiles->completeStartupProfileSelection(); }

    int play(Workflow &night)
    {
        night.start();
        return QCoreApplication::exec();
    }
    QJsonObject report(const Workflow &night) const
    {
        QFile file(night.reportPath());
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        return QJsonDocument::fromJson(file.readAll()).object();
    }
};

} // namespace

TEST_F(ScriptedNight, PlaysEveryStepAndReportsIt)
{
    auto &night = *new Workflow(app, folder.filePath("report.json"), "counting");
    int count = 0;
    night.extraObserver = [&count] { return QJsonObject{{"count", count}}; };
    night.addStep("One", {{"count", 1}, {"singers", 0}}, [&count] { ++count; });
    night.addStep("Two", {{"count", 2}}, [&count] { ++count; }).holdMs = 100;
    EXPECT_EQ(play(night), 0);

    const QJsonObject written = report(night);
    EXPECT_EQ(written["status"], "passed");
    EXPECT_EQ(written["ok"], true);
    EXPECT_EQ(written["currentStep"], "Two");
    EXPECT_EQ(written["steps"].toArray().size(), 2);
    EXPECT_GE(written["steps"][1]["elapsedMs"].toInt(), 100);
}

TEST_F(ScriptedNight, EndsAtTheFirstStepThatFails)
{
    const struct
    {
        const char *what;
        int timeoutMs, holdMs;
    } cases[] = {{"not in time", 50, 0}, {"not held", 60000, 60000}};
    for (const auto &c : cases) {
        auto &night = *new Workflow(app, folder.filePath("report.json"), c.what);
        WorkflowStep &step = night.addStep("Four singers", {{"singers", 4}});
        step.timeoutMs = c.timeoutMs;
        step.holdMs = c.holdMs;
        night.addStep("Never reached", {}, [] { ADD_FAILURE(); });
        EXPECT_EQ(play(night), 2) << c.what;

        const QJsonObject written = report(night);
        EXPECT_EQ(written["status"], "failed");
        EXPECT_EQ(written["ok"], false);
        EXPECT_EQ(written["steps"].toArray().size(), 1);
        EXPECT_EQ(written["steps"][0]["actual"]["singers"], 0);
    }
}

TEST_F(ScriptedNight, DoesNothingThatItCannotReport)
{
    QFile(folder.filePath("file")).open(QIODevice::WriteOnly);
    auto &night = *new Workflow(app, folder.filePath("file/report.json"), "unwritable");
    night.addStep("Never run", {}, [] { ADD_FAILURE(); });
    EXPECT_EQ(play(night), 2);
}

TEST_F(ScriptedNight, WritesDownEveryKey)
{
    auto &night = *new Workflow(app, folder.filePath("report.json"), "keys");
    QWindow window;
    night.captureKeyPresses();
    pressKey(window, Qt::Key_E, "", Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(report(night)["currentStep"], "setup");
    night.addStep("Seen", {{"minCapturedKeys", 1}, {"capturedSequencesInclude", QJsonArray{"Ctrl+Shift+E", "F5"}}},
                  [&window] {
                      QKeyEvent takenByAShortcut(QEvent::ShortcutOverride, Qt::Key_F5, Qt::NoModifier);
                      QCoreApplication::sendEvent(&window, &takenByAShortcut);
                  });
    EXPECT_EQ(play(night), 0);

    pressKey(window, Qt::Key_F1, "", Qt::NoModifier);
    EXPECT_EQ(report(night)["status"], "passed");
}

TEST(ScenarioCatalogue, TakesTheFirstNameOrPatternThatMatches)
{
    const Scenario unknown = scenarioNamed("no-such-night");
    const struct
    {
        const char *name;
        Scenario night;
    } cases[] = {
        {"restart-name-verify", restartNameVerify},
        {"restart-verify", eventVerify},
        {"startup-window-seed-library-verify", eventVerify},
        {"startup-window-seed-", startupWindowSeed},
        {"startup-window-verify-music", startupWindowVerify},
        {"mock-show", mockShow},
        {"Mock-Show", unknown},
        {"restart-Verify", unknown},
        {"", unknown},
    };
    for (const auto &c : cases)
        EXPECT_EQ(scenarioNamed(c.name), c.night) << c.name;
}
