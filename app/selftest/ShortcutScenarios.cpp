// Every key and shortcut of the operator's window, and the keys of a real keyboard.
#include "base/Literals.h"
#include "music/MusicDecks.h"
#include "playback/LyricsDisplay.h"
#include "profiles/DjProfiles.h"
#include "remote/RemoteSingers.h"
#include "reports/SessionHistory.h"
#include "rotation/SingerRotation.h"
#include "selftest/DemoEvent.h"
#include "selftest/Scenarios.h"
#include "selftest/SyntheticInput.h"
#include "selftest/Workflow.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

using Action = std::function<void()>;

constexpr Qt::KeyboardModifiers controlShift = Qt::ControlModifier | Qt::ShiftModifier;

/// Wherever the focus is.
Action sending(Workflow &night, QKeyCombination keys)
{
    return [&night, keys] { night.sendKey(keys.key(), {}, keys.keyboardModifiers()); };
}

Action sendingToWorkspace(Workflow &night, QKeyCombination keys)
{
    return [&night, send = sending(night, keys)] {
        night.focusWorkspace();
        send();
    };
}

Action sendingTo(Workflow &night, const QString &title, QKeyCombination keys)
{
    return [&night, title, keys] {
        night.bringToFront(title);
        night.sendKeyToWindow(title, keys.key(), {}, keys.keyboardModifiers());
    };
}

Action clearing(Workflow &night, const QList<const char *> &windowFlags)
{
    return [&night, windowFlags] {
        for (const char *flag : windowFlags)
            night.window()->setProperty(flag, false);
    };
}

void focusWindow(Workflow &night)
{
    night.activate(night.window());
    night.window()->contentItem()->forceActiveFocus();
}

struct WindowShortcut
{
    const char *opens;
    QKeyCombination keys;
    const char *flag;
    const char *closes;
    const char *hide;
};

void openAndClose(Workflow &night, std::initializer_list<WindowShortcut> shortcuts)
{
    for (const WindowShortcut &shortcut : shortcuts) {
        night.addStep(shortcut.opens, {{shortcut.flag, true}}, sendingToWorkspace(night, shortcut.keys));
        night.addStep(shortcut.closes, {{shortcut.flag, false}}, night.calling(shortcut.hide));
    }
}

QJsonObject observeManagedSinger(Workflow &night)
{
    const QVariantMap row = night.valueOf("remoteSingerManagementDialog", "selectedRow").toMap();
    return {{"managedSingerName", row.value("name").toString()}};
}

QJsonObject managing(int demoSinger)
{
    return {{"remoteSingerManagementVisible", true}, {"managedSingerName", mediaSmokeDemoSingerNames().at(demoSinger)}};
}

QJsonObject observeHighlight(Workflow &night)
{
    const auto *row = night.valueOf("singerList", "currentItem").value<QObject *>();
    return {{"highlightedSinger", row ? row->property("dragSourceIndex").toInt() : -1},
            {"singerHighlightVisible", row && row->property("selected").toBool()}};
}

void moveTheHighlight(Workflow &night)
{
    const auto highlighted = [](int row) {
        return QJsonObject{{"selected", row}, {"highlightedSinger", row}, {"singerHighlightVisible", true}};
    };
    night.addStep("Focus operator workspace", {{"settingsDialogVisible", false}}, [&night] { focusWindow(night); });
    night.addStep("Select the first singer and open its keyboard context menu", highlighted(0), [&night] {
        night.operatorState.rotation->setSelectedSingerIndex(0);
        if (QObject *panel = night.object("singersPanel")) {
            QMetaObject::invokeMethod(panel, "openFocusedSingerContextMenu");
            QMetaObject::invokeMethod(panel, "closeContextMenu");
        }
    });
    night.addStep("F2 moves the visible singer highlight down", highlighted(1), sending(night, Qt::Key_F2));
    night.addStep("F1 moves the visible singer highlight up", highlighted(0), sending(night, Qt::Key_F1));
    night.addStep(
        "Function hotbar labels match layout",
        {{"hotbarLabels", QJsonArray{"F1 ^^ Singer", "F2 vv Singer", "F3 ^^ Queue", "F4 vv Queue", "F5 Themes",
                                     "F6 Play/EQ/Remote", "F7 Music", "F8 Library", "F9 SB / History", "F10 Statistics",
                                     "F11 Fullscreen", "F12 Settings"}}});
}

void openTheThemeEditor(Workflow &night)
{
    const Action close = clearing(night, {"themeEditorVisible", "themeEditorFullscreen"});
    night.addStep("F5 opens theme editor", {{"themeEditorVisible", true}}, sending(night, Qt::Key_F5));
    night.addStep("Close theme editor after F5", {{"themeEditorVisible", false}}, close);
    night.addStep("Shift+F5 opens theme editor fullscreen",
                  {{"themeEditorVisible", true}, {"themeEditorFullscreen", true}},
                  sending(night, Qt::ShiftModifier | Qt::Key_F5));
    night.addStep("Close fullscreen theme editor", {{"themeEditorVisible", false}, {"themeEditorFullscreen", false}},
                  close);
}

void cycleTheKaraokePanel(Workflow &night)
{
    const auto panel = [](bool equalizer, bool requests) {
        return QJsonObject{{"equalizerVisible", equalizer}, {"remoteRequestsVisible", requests}};
    };
    night.addStep("F6 opens equalizer", panel(true, false), sending(night, Qt::Key_F6));
    night.addStep("F6 cycles to remote requests", panel(false, true), sending(night, Qt::Key_F6));
    night.addStep("Shift+F6 opens management on the selected singer by name", managing(0),
                  sending(night, Qt::ShiftModifier | Qt::Key_F6));
    night.addStep("Close singer management", {{"remoteSingerManagementVisible", false}}, [&night] {
        night.savePicture(night.shownObject("remoteSingerManagementDialog"), ".singers");
        night.operatorState.remoteSingers->hideRemoteSingerManagement();
    });
    night.addStep("Return to preview", panel(false, false), [&night] {
        night.operatorState.lyrics->showLyrics();
        focusWindow(night);
    });
}

void openTheDrawers(Workflow &night)
{
    const Action singerDrawer = sendingToWorkspace(night, Qt::ControlModifier | Qt::Key_S);
    night.addStep("Cmd+S opens singer drawer",
                  {{"venueSingerDrawerOpen", true}, {"venueSingerDrawerPushesWorkspace", true}}, singerDrawer);
    night.addStep("Cmd+S closes singer drawer", {{"venueSingerDrawerOpen", false}}, singerDrawer);
    night.addStep("Ctrl/Cmd+Shift+T opens theme editor only",
                  {{"themeEditorVisible", true}, {"venueSingerDrawerOpen", false}},
                  sendingToWorkspace(night, controlShift | Qt::Key_T));
    night.addStep("Close theme editor", {{"themeEditorVisible", false}}, clearing(night, {"themeEditorVisible"}));
}

void cycleTheDeckEqualizers(Workflow &night)
{
    const auto equalizers = [](bool deckA, bool deckB) {
        return QJsonObject{{"fillerDeckMode", "dual"},
                           {"showFillerDeckEqualizer", deckA || deckB},
                           {"fillerDeckAEqualizerVisible", deckA},
                           {"fillerDeckBEqualizerVisible", deckB}};
    };
    const Action cycle = sendingToWorkspace(night, Qt::Key_F7);
    night.addStep("F7 shows deck A EQ", equalizers(true, false), cycle);
    night.addStep("F7 shows deck B EQ", equalizers(false, true), cycle);
    night.addStep("F7 returns to both decks", equalizers(false, false), cycle);
}

/// These are closed by the keys that opened them, pressed in the new window.
void toggleTheScreens(Workflow &night)
{
    const QString audience = u"Kest Audience"_s;
    const auto audienceIs = [](bool visible, bool fullscreen) {
        return QJsonObject{{"audienceVisible", visible}, {"audienceFullscreen", fullscreen}};
    };
    night.addStep("Ctrl/Cmd+Shift+E opens Preview / Equalizer",
                  {{"previewEqualizerSeparateWindowVisible", true}, {"previewPopoutTabsVisible", true}},
                  sendingToWorkspace(night, controlShift | Qt::Key_E));
    night.addStep("Close Preview / Equalizer", {{"previewEqualizerSeparateWindowVisible", false}},
                  sendingTo(night, u"Kest Preview"_s, controlShift | Qt::Key_E));
    night.addStep("Ctrl/Cmd+Shift+A toggles Audience on", {{"audienceVisible", true}},
                  sendingToWorkspace(night, controlShift | Qt::Key_A));
    night.addStep("Ctrl/Cmd+Shift+A toggles Audience off", audienceIs(false, false),
                  sendingTo(night, audience, controlShift | Qt::Key_A));
    night.addStep("Ctrl/Cmd+Shift+F toggles Audience fullscreen", audienceIs(true, true),
                  sendingToWorkspace(night, controlShift | Qt::Key_F));
    night.addStep("Ctrl/Cmd+Shift+F exits Audience fullscreen", audienceIs(true, false),
                  sendingTo(night, audience, controlShift | Qt::Key_F));
}

void openTheRareWindows(Workflow &night)
{
    auto &show = night.operatorState;
    night.addStep("Ctrl/Cmd+Alt+Shift+Enter opens secret Admin gate",
                  {{"auditAdminGateVisible", true}, {"auditAdminVisible", false}},
                  sendingToWorkspace(night, controlShift | Qt::AltModifier | Qt::Key_Return));
    night.addStep("Unlock secret Admin", {{"auditAdminGateVisible", false}, {"auditAdminVisible", true}},
                  [&show] { show.sessionHistory->unlockAuditAdmin({}); });
    night.addStep("Close secret Admin", {{"auditAdminVisible", false}}, night.calling("hideAuditAdmin"));
    night.addStep("Ctrl/Cmd+/ opens Help", {{"helpDialogVisible", true}},
                  sendingToWorkspace(night, Qt::ControlModifier | Qt::Key_Slash));
    night.addStep("Close Help", {{"helpDialogVisible", false}}, clearing(night, {"helpDialogVisible"}));
    night.addStep("Create custom profile for venues shortcut", {{"customProfileSelected", true}},
                  [&show] { show.profiles->createDJProfile(u"Shortcut Venue Profile"_s, {}); });
    night.addStep("Ctrl/Cmd+Shift+V opens Manage Venues", {{"venuesDialogVisible", true}},
                  sendingToWorkspace(night, controlShift | Qt::Key_V));
    night.addStep("Close Manage Venues", {{"venuesDialogVisible", false}}, [] {
        if (QQuickWindow *venues = openWindowTitled(u"Kest Venues"_s))
            venues->close();
    });
}

void cycleTheUtilityPanel(Workflow &night)
{
    const auto showing = [](const char *tab) {
        return QJsonObject{
            {"utilityPanelCollapsed", false}, {"compactUtilitySelectedPanel", tab}, {"historyDialogVisible", false}};
    };
    const Action cycle = sendingToWorkspace(night, Qt::Key_F9);
    night.addStep("F9 shows Soundboard / History panel history", showing("history"), cycle);
    night.addStep("F9 toggles Soundboard / History panel back", showing("soundboard"), cycle);
}

} // namespace

void functionKeys(Workflow &night, const NightClips &)
{
    if (!night.window())
        return exitWithFailureSoon();
    MusicDecks &music = *night.operatorState.music;
    music.setShowFillerDeckEqualizer(false);
    music.setFillerDeckAEqualizerVisible(false);
    music.setFillerDeckBEqualizerVisible(false);
    night.extraObserver = [&night] { return observeHighlight(night) + observeManagedSinger(night); };

    moveTheHighlight(night);
    openTheThemeEditor(night);
    cycleTheKaraokePanel(night);
    openTheDrawers(night);
    cycleTheDeckEqualizers(night);
    openAndClose(
        night, {{"Shift+F7 opens Music", Qt::ShiftModifier | Qt::Key_F7, "fillerDialogVisible", "Close Music",
                 "hideFillerDialog"},
                {"Ctrl/Cmd+Shift+M opens Music", controlShift | Qt::Key_M, "fillerDialogVisible",
                 "Close Music after Ctrl/Cmd+Shift+M", "hideFillerDialog"},
                {"Ctrl/Cmd+Shift+S opens singer management", controlShift | Qt::Key_S, "remoteSingerManagementVisible",
                 "Close singer management after Ctrl/Cmd+Shift+S", "hideRemoteSingerManagement"},
                {"Ctrl/Cmd+Shift+P opens Profiles", controlShift | Qt::Key_P, "profilesDialogVisible", "Close Profiles",
                 "hideProfilesDialog"},
                {"Ctrl/Cmd+Shift+Q opens Remote Queue", controlShift | Qt::Key_Q, "remoteQueueVisible",
                 "Close Remote Queue", "hideRemoteQueue"}});
    toggleTheScreens(night);
    openTheRareWindows(night);
    openAndClose(night, {{"F8 opens library", Qt::Key_F8, "libraryDialogVisible", "Close library", "hideLibraryDialog"},
                         {"Shift+F8 opens library", Qt::ShiftModifier | Qt::Key_F8, "libraryDialogVisible",
                          "Close library after Shift+F8", "hideLibraryDialog"},
                         {"Cmd+L opens library", Qt::ControlModifier | Qt::Key_L, "libraryDialogVisible",
                          "Close library after Cmd+L", "hideLibraryDialog"}});
    cycleTheUtilityPanel(night);
    openAndClose(
        night,
        {{"Shift+F9 opens history dialog", Qt::ShiftModifier | Qt::Key_F9, "historyDialogVisible",
          "Close history after Shift+F9", "hideHistoryDialog"},
         {"F10 opens statistics", Qt::Key_F10, "statisticsDialogVisible", "Close statistics", "hideStatisticsDialog"},
         {"Shift+F10 opens statistics", Qt::ShiftModifier | Qt::Key_F10, "statisticsDialogVisible",
          "Close statistics after Shift+F10", "hideStatisticsDialog"},
         {"F12 opens settings", Qt::Key_F12, "settingsDialogVisible", "Close settings", "hideSettingsDialog"}});
    night.addStep("Shift+F12 opens settings", {{"settingsDialogVisible", true}},
                  sendingToWorkspace(night, Qt::ShiftModifier | Qt::Key_F12));
}

void singerDoubleClick(Workflow &night, const NightClips &)
{
    const QString firstName = mediaSmokeDemoSingerNames().at(1).section(u' ', 0, 0);
    night.extraObserver = [&night] { return observeManagedSinger(night); };
    night.addStep(u"Double-click %1's name opens that singer's management"_s.arg(firstName), managing(1), [&night] {
        night.awaitItem("singerRow1");
        const auto *row = qobject_cast<QQuickItem *>(night.shownObject("singerRow1"));
        if (!row)
            return;
        QWindow &window = *row->window();
        const QPointF name = row->mapToScene({80, row->height() / 2});
        for (const QEvent::Type type :
             {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease})
            sendMouse(window, type, name);
    });
    night.addStep("Close management after singer double-click", {{"remoteSingerManagementVisible", false}},
                  night.calling("hideRemoteSingerManagement"));
}

/// Sends no key itself: it waits for somebody at the keyboard.
void keyboardInputCapture(Workflow &night, const NightClips &)
{
    const QString wanted =
        qEnvironmentVariable("KEST_KEYBOARD_CAPTURE_EXPECTED", u"F1,F2,F3,F4,F5,F6,F7,F8,F9,F10,F11,F12"_s);
    QJsonArray sequences;
    for (const QString &sequence : wanted.split(u',', Qt::SkipEmptyParts))
        sequences.append(sequence.trimmed());
    const int timeout = qEnvironmentVariableIntValue("KEST_KEYBOARD_CAPTURE_TIMEOUT_MS");

    night.captureKeyPresses();
    night.addStep("Focus Kest keyboard capture surface", {{"singersHeader", true}},
                  [&night] { night.focusWorkspace(); });
    night.addStep("Capture expected keyboard input from Windows", {{"capturedSequencesInclude", sequences}}).timeoutMs =
        timeout > 0 ? timeout : 30000;
}

void profileLoginHotkeys(Workflow &night, const NightClips &)
{
    const auto chooser = [] { return topLevelWindowNamed(u"profileLoginPanel"_s); };
    const auto atTheChooser = [&night, chooser](Action action) {
        return [&night, chooser, action] {
            night.bringToFront(u"Kest Profile Chooser"_s);
            if (!chooser())
                return;
            chooser()->contentItem()->forceActiveFocus();
            action();
        };
    };
    const QJsonObject stillAsking{{"profileLoginVisible", true}, {"profileLoginWindowVisible", true}};
    const QJsonObject nothingOpened =
        stillAsking + QJsonObject{{"settingsVisible", false}, {"remoteSingerManagementVisible", false}};

    night.addStep("Profile picker gates startup", nothingOpened + QJsonObject{{"shortcutsDialogVisible", false}},
                  atTheChooser([] {}));
    night.addStep("Settings hotkey is blocked at profile picker", nothingOpened,
                  atTheChooser(sending(night, Qt::Key_F12)));
    night.addStep("Remote singer hotkey is blocked at profile picker",
                  nothingOpened + QJsonObject{{"equalizerVisible", false}}, atTheChooser(sending(night, Qt::Key_F6)));
    night.addStep("Escape does not bypass the profile picker", nothingOpened,
                  atTheChooser(sending(night, Qt::Key_Escape)));
    night.addStep("Close does not dismiss the required profile picker", stillAsking, atTheChooser([chooser] {
                      QCloseEvent close;
                      QCoreApplication::sendEvent(chooser(), &close);
                  }));
    night.addStep("Hide does not dismiss the required profile picker", stillAsking,
                  atTheChooser([chooser] { chooser()->hide(); }));
}

} // namespace kest::qtquick
