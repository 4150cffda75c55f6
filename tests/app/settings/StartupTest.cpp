// What the settings decide about the start of a run.
#include "SettingsFixture.h"

#include "desk/OperatorWindows.h"
#include "library/MediaIndexing.h"
#include "profiles/DjProfiles.h"
#include "settings/StartupRules.h"

#include <QWindow>

using namespace kest::qtquick;
using namespace kest::test;

TEST(StartupWindows, OnlyKnownNamesCount)
{
    const QVariantMap stored{{"music", "true"}, {"Library", true}, {"library", 0}};
    EXPECT_EQ(normalizeStartupOpenWindows(stored), (QVariantMap{{"library", false}, {"music", true}}));
    EXPECT_TRUE(isStartupOpenWindowEnabled(stored, "music"));
    EXPECT_FALSE(isStartupOpenWindowEnabled(stored, "Library"));
    EXPECT_FALSE(isStartupOpenWindowEnabled(stored, "equalizer"));
}

TEST(StartupMediaIndexPlan, SkipsOnlyWhatWasNeverIndexed)
{
    const struct
    {
        const char *name;
        bool hasFolder, restoring, skip, hasIndex;
        bool run;
        const char *message;
    } cases[] = {
        {"usual", true, false, false, false, true, ""},
        {"no folder", false, false, true, false, false, ""},
        {"an event comes back", true, true, true, false, false, ""},
        {"skipped", true, false, true, false, false, "Startup media indexing skipped"},
        {"skipped, but indexed", true, false, true, true, true, ""},
    };
    for (const auto &c : cases) {
        const StartupMediaIndexPlan plan = startupMediaIndexPlan(c.hasFolder, c.restoring, c.skip, c.hasIndex);
        EXPECT_EQ(plan.run, c.run) << c.name;
        EXPECT_EQ(plan.message.toStdString(), c.message) << c.name;
    }
}

TEST_F(SettingsTest, SkippedIndexIsAnnouncedAtTheStart)
{
    QSettings().setValue("library/mediaFolder", "/nowhere");
    QSettings().setValue("library/skipStartupIndex", true);
    start();
    EXPECT_EQ(state->mediaIndex->mediaIndexProgressText(), "Startup media indexing skipped");
}

TEST_F(SettingsTest, ProfileChoiceOpensAtTheStartAndNeverAgain)
{
    enum Step { Nothing, Complete, SwitchOff, SwitchOn, SwitchOffAndOn };
    const struct
    {
        const char *name;
        bool locked, chooser;
        Step step;
        bool open;
    } cases[] = {
        {"asked for", false, true, Nothing, true},
        {"not asked for", false, false, Nothing, false},
        {"answered", false, true, Complete, false},
        {"switched off", false, true, SwitchOff, false},
        {"switched on", false, false, SwitchOn, false},
        {"switched off and on", false, true, SwitchOffAndOn, false},
        {"locked", true, false, Nothing, true},
        {"locked and answered", true, true, Complete, false},
        {"locked and switched off", true, true, SwitchOff, true},
    };
    for (const auto &c : cases) {
        QSettings().setValue("application/showProfileChooserAtStartup", c.chooser);
        if (c.locked)
            write(profileSecurityStorePath({}), "damaged");
        start();
        if (c.step == Complete)
            state->profiles->completeStartupProfileSelection();
        if (c.step == SwitchOff || c.step == SwitchOffAndOn)
            set("showProfileChooserAtStartup", false);
        if (c.step == SwitchOn || c.step == SwitchOffAndOn)
            set("showProfileChooserAtStartup", true);
        EXPECT_EQ(read("startupProfileSelectionRequired"), c.open) << c.name;
        stop();
    }
}

TEST_F(SettingsTest, TheProfileChoiceComesBackWhenHiddenButNotOnceItIsAnswered)
{
    start();
    QWindow choice;
    choice.setObjectName("profileLoginPanel");
    for (const bool answered : {false, true}) {
        choice.show();
        choice.hide();
        if (answered)
            state->profiles->completeStartupProfileSelection();
        QCoreApplication::processEvents();
        EXPECT_EQ(choice.isVisible(), !answered);
    }
}

TEST_F(SettingsTest, StartupWindowsOpenOnceTheProfileIsChosenAndOnlyOnce)
{
    start();
    state->windows->setStartupOpenWindow("library", true);
    restart();
    state->profiles->completeStartupProfileSelection();
    EXPECT_EQ(read("libraryDialogVisible"), false);
    QCoreApplication::processEvents();
    EXPECT_EQ(read("libraryDialogVisible"), true);
    ASSERT_TRUE(QMetaObject::invokeMethod(state.get(), "hideLibraryDialog"));
    state->windows->openStartupWindows();
    EXPECT_EQ(read("libraryDialogVisible"), false);
}
