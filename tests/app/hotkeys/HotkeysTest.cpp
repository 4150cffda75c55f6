#include "hotkeys/Hotkeys.h"
#include "hotkeys/ActionKeys.h"
#include "operator/KestQtQuickOperatorState.h"
#include "profiles/DjProfiles.h"
#include "sound/Effects.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QSettings>
#include <QSignalSpy>

#include <gtest/gtest.h>

using namespace kest::qtquick;

namespace {

TEST(RepairedShortcuts, DamagedAndOutdatedKeysGiveWay)
{
    const struct
    {
        const char *action, *stored, *loaded;
    } cases[] = {
        {"addSinger", "", ""},
        {"showMediaSettings", "ctrl+shift+l", "Ctrl+Shift+L"},
        {"addSinger", "Foo", "Ctrl+N"},
        {"addSinger", "Ctrl+", "Ctrl+N"},
        {"addSinger", "Ctrl+J, Foo", "Ctrl+N"},
        {"showQueueTab", "Ctrl+Q", "Alt+Q"},
        {"addSinger", "Ctrl+Q", "Ctrl+Q"},
        {"showHistoryDialog", "", "Shift+F9"},
        {"showHistoryDialog", "F9", "Shift+F9"},
        {"toggleSingerDrawer", "F5", "Ctrl+S"},
        {"toggleSingerDrawer", "", ""},
        {"toggleThemeEditor", "Ctrl+T", "F5"},
    };
    for (const auto &each : cases) {
        const ShortcutMap loaded = repairedShortcuts({{each.action, each.stored}});
        EXPECT_EQ(loaded.value(each.action), QLatin1String(each.loaded)) << each.action << " stored as " << each.stored;
    }
}

TEST(RepairedShortcuts, FunctionRowOfAnEarlierVersionIsReplacedAsAWhole)
{
    const ShortcutMap loaded = repairedShortcuts({{"selectPreviousSingerAlt", "F3"},
                                                  {"showSettingsDialog", "F3"},
                                                  {"showLibraryDialog", ""},
                                                  {"addSinger", "Ins"}});
    EXPECT_EQ(loaded.value("selectPreviousSingerAlt"), "F1");
    EXPECT_EQ(loaded.value("showSettingsDialog"), "F12");
    EXPECT_EQ(loaded.value("showLibraryDialog"), "F8");
    EXPECT_EQ(loaded.value("addSinger"), "Ins");
}

struct KeyboardTest : testing::Test
{
    KeyboardTest()
    {
        QSettings().clear();
        state.profiles->completeStartupProfileSelection();
    }

    KestQtQuickOperatorState state;

    /// True when the program took the key before any window.
    bool press(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier, bool repeated = false)
    {
        QObject window;
        QKeyEvent event(QEvent::KeyPress, key, modifiers, QString(), repeated);
        return QCoreApplication::sendEvent(&window, &event);
    }
    QString status() const { return state.property("status").toString(); }
};

TEST_F(KeyboardTest, KeysAreCheckedBeforeTheyAreTaken)
{
    const QString before = state.hotkeys->hotkeySequence("showLibraryDialog");
    for (const char *taken : {"ctrl+n", "shift+ctrl+z"}) { // an action's and a menu's
        state.hotkeys->setHotkeySequence("showLibraryDialog", taken);
        EXPECT_EQ(state.hotkeys->hotkeySequence("showLibraryDialog"), before);
        EXPECT_EQ(status(), "Shortcut is already assigned") << taken;
    }
    state.hotkeys->setHotkeySequence("showLibraryDialog", "Ctrl+Foo");
    EXPECT_EQ(status(), "Invalid keyboard shortcut");
    EXPECT_EQ(state.hotkeys->hotkeySequence("showLibraryDialog"), before);
    state.hotkeys->setHotkeySequence("showLibraryDialog", "Ctrl+Shift+F8");
    EXPECT_EQ(state.hotkeys->hotkeySequence("showLibraryDialog"), "Ctrl+Shift+F8");
    EXPECT_EQ(status(), "Shortcut updated");
    state.hotkeys->setHotkeySequence("showLibraryDialog", "");
    EXPECT_EQ(status(), "Shortcut cleared");
    state.hotkeys->resetHotkeySequence("showLibraryDialog");
    EXPECT_EQ(state.hotkeys->hotkeySequence("showLibraryDialog"), before);
}

TEST_F(KeyboardTest, LearnsTheFunctionRowOfAMediaKeyboard)
{
    state.actionKeys->startActionKeyLearning();
    EXPECT_TRUE(press(Qt::Key_F1));
    EXPECT_TRUE(press(Qt::Key_VolumeDown)); // Stands where F2 is asked for
    EXPECT_FALSE(press(Qt::Key_A));
    EXPECT_TRUE(press(Qt::Key_F4));
    EXPECT_EQ(status(), "Press F3 to continue learning the function row");
    for (int key = Qt::Key_F3; key <= Qt::Key_F12; ++key)
        EXPECT_TRUE(press(key));
    EXPECT_EQ(status(), "Function row learned");
    EXPECT_FALSE(state.actionKeys->actionKeyLearningVisible());

    QSignalSpy activated(&state, SIGNAL(actionKeyAliasActivated(QString)));
    EXPECT_TRUE(press(Qt::Key_VolumeDown));
    ASSERT_EQ(activated.size(), 1);
    EXPECT_EQ(activated[0][0].toString(), "selectNextSingerAlt");
    EXPECT_FALSE(press(Qt::Key_VolumeDown, Qt::NoModifier, true));
}

TEST_F(KeyboardTest, AsksOnceAboutAnUnknownActionKey)
{
    EXPECT_TRUE(press(Qt::Key_VolumeUp));
    EXPECT_TRUE(state.actionKeys->actionKeyCalibrationVisible());
    state.actionKeys->dismissActionKeyCalibration();
    EXPECT_FALSE(press(Qt::Key_VolumeUp));

    EXPECT_TRUE(press(Qt::Key_WLAN));
    state.actionKeys->assignActionKeyAlias("f13", true);
    EXPECT_TRUE(state.actionKeys->actionKeyCalibrationVisible());
    QSignalSpy counted(&state, SIGNAL(actionKeyLearningChanged()));
    state.actionKeys->assignActionKeyAlias("f9", true);
    EXPECT_EQ(counted.size(), 1); // "Clear Learned" goes by it
    EXPECT_EQ(status(), "Wi-Fi will act like F9");
    EXPECT_EQ(state.hotkeys->shortcutSequences("F9"), QStringList({"F9", "Wireless"}));
}

TEST_F(KeyboardTest, VolumeUpAnswersWhereShiftMakesThePlusSign)
{
    EXPECT_EQ(state.hotkeys->shortcutSequences(state.hotkeys->hotkeySequence("increasePlaybackVolume")),
              QStringList({"Alt+Shift++", "Alt++"}));
}

TEST_F(KeyboardTest, PatternKeysBelongToThePatternOnlyWhileItIsArmed)
{
    EXPECT_FALSE(press(Qt::Key_Space));
    state.effects->armEffectPattern("echo");
    const int taps = state.effects->effectPatternTapPulse();
    EXPECT_TRUE(press(Qt::Key_Space));
    EXPECT_FALSE(press(Qt::Key_Space, Qt::NoModifier, true));
    EXPECT_FALSE(press(Qt::Key_A));
    EXPECT_EQ(state.effects->effectPatternTapPulse(), taps + 1);
    EXPECT_TRUE(press(Qt::Key_Escape));
    EXPECT_TRUE(state.effects->armedEffectPattern().isEmpty());
}

TEST(StoredHotkeys, SurviveARestart)
{
    QSettings().clear();
    QSettings().setValue("shortcuts/actionOfALaterVersion", "Ctrl+J");
    QSettings().setValue("actionKeyAliases/Volume%20Up", "f7");
    QSettings().setValue("actionKeyAliases/NoSuchKey", "F7");
    QSettings().setValue("actionKeyAliases/Toggle Media Play/Pause", "F7"); // no key of the group, but of one below it
    {
        KestQtQuickOperatorState state;
        EXPECT_EQ(state.actionKeys->actionKeyAliasCount(), 1);
        state.actionKeys->settings.persistedActionKeyAliases.insert("Volume Down", "F8");
        state.actionKeys->settings.persistedActionKeyAliases.insert("Ctrl+Volume Down", "F9");
        state.hotkeys->setHotkeySequence("addSinger", "Ctrl+Ins");
    }
    KestQtQuickOperatorState state;
    EXPECT_EQ(state.actionKeys->settings.persistedActionKeyAliases,
              (QMap<QString, QString>{{"Volume Up", "F7"}, {"Volume Down", "F8"}}));
    EXPECT_EQ(state.hotkeys->hotkeySequence("addSinger"), "Ctrl+Ins");
    EXPECT_EQ(QSettings().value("shortcuts/actionOfALaterVersion").toString(), "Ctrl+J");
    EXPECT_FALSE(QSettings().contains("actionKeyAliases/Toggle Media Play/Pause"));
}

} // namespace
