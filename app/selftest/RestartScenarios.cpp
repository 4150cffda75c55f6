// What must survive the end of the program. One run leaves it, the next one, in the same folder, looks for it.
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventRecoveryDocument.h"
#include "rotation/QueueActivation.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "selftest/PersistedState.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

const QString showName = u"Friday at the Legion"_s;
const QString startupVolumeControl = u"masterVolumeAtStartupSetting"_s;
const QString finalSinger = u"Final saved singer"_s;
constexpr int pausedAt = 4000;

void askToQuit(Workflow &night, const QString &stepName)
{
    night.addStep(stepName, {{"quitDialog", true}},
                  [&night] { QMetaObject::invokeMethod(night.window(), "requestQuit"); });
}

/// Leaves as an operator does, which saves the event.
void quitNormally(Workflow &night, const QString &stepName = u"Normal quit requests confirmation"_s)
{
    askToQuit(night, stepName);
    night.onFinished = [&night] { night.invokeQuitConfirmation("accept"); };
}

void keepTheEventForTheNextRun(KestQtQuickOperatorState &show)
{
    show.recovery->setAutomaticallyLoadLastSession(true);
    show.recovery->setSaveSessionOnQuit(true);
    show.windows->setQuitProtectionEnabled(true);
}

// --- The whole event -------------------------------------------------------------------------------------------------

void prepareMusic(KestQtQuickOperatorState &show, const NightClips &clips)
{
    const QString playlist = u"Restart Background Music"_s;
    show.music->setFillerVolume(0.04);
    show.playlists->createFillerPlaylist(playlist);
    show.playlists->selectFillerPlaylist(playlist);
    show.playlists->addFillerTrack(clips.shortClip);
    show.playlists->addFillerTrack(clips.longClip);
    show.music->setFillerMode(u"continuous"_s);
    show.music->setFillerShuffle(true);
}

void chooseStartupVolume(Workflow &night)
{
    auto &show = night.operatorState;
    night.addStep("Open Settings without changing live volume",
                  {{"settingsVisible", true}, {"musicVolume", 0.05}, {"startupVolumeControlReady", true}}, [&show] {
                      constexpr int audioPane = 3;
                      show.windows->setSettingsPaneIndex(audioPane);
                      show.windows->showSettingsDialog();
                  });
    night.addStep("Startup volume control saves the next launch level without changing live audio",
                  {{"masterVolumeAtStartup", 0.03}, {"musicVolume", 0.05}}, [&night] {
                      if (QQuickItem *control = night.quickItem(startupVolumeControl))
                          QMetaObject::invokeMethod(control, "commitSliderValue", 0.03);
                  });
    night.addStep("Live volume adjustments preserve the startup preference",
                  {{"musicVolume", 0.04}, {"masterVolumeAtStartup", 0.03}, {"settingsVisible", false}}, [&show] {
                      show.volumes->setMusicVolume(0.04);
                      show.windows->hideSettingsDialog();
                  });
}

void singOneSongAndPauseTheNext(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    night.addStep("Play a completed performance before saving the event",
                  {{"playerState", 1}, {"outputProduced", true}}, [&show] {
                      show.activation->activateQueueEntry(1);
                      show.transport->playPause();
                  });
    night.addStep("Allow the performance to end naturally", {{"playback", "stopped"}, {"playerError", 0}});
    night.addStep("Record the completed performance in history", {{"history", 1}}, [&show] {
        show.transport->nextPerformance();
        const EventReader event(show.core.get());
        if (const std::optional<Singer> singer = event.singerNamed(u"Workflow Singer"_s))
            show.rotation->setSelectedSingerIndex(event.singerIndex(singer->id));
    });
    night.addStep(
        "Queue a real song for the new singer", {{"selectedQueue", 1}, {"durationSeconds", 31.893}},
        [&show, clips] { show.queueing->addSongsToSinger({clips.longClip}, show.rotation->selectedSingerIndex()); });
    night.addStep("Start real playback", {{"playback", "playing"}, {"playerState", 1}, {"outputProduced", true}},
                  [&show] {
                      show.activation->activateQueueEntry(int(show.queue->queueRows().size()) - 1);
                      show.activation->confirmQueueActivation();
                      show.transport->playPause();
                  });
    const QJsonObject paused{{"playerState", 2}, {"positionMs", pausedAt}};
    night.addStep("Pause and seek to a recoverable position", paused + QJsonObject{{"playback", "paused"}}, [&show] {
        show.transport->playPause();
        show.seeking->seekPlayback(pausedAt);
    });
    night.addStep("Allow paused position and automatic save to settle", paused).holdMs = 1200;
}

void buildAnEventWorthKeeping(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    show.transport->setKaraokeSkipSeconds(0); // or next to nothing of the short clip is left to play
    show.volumes->setMusicVolume(0.05);
    prepareMusic(show, clips);
    keepTheEventForTheNextRun(show);
    show.windows->setOperatorWindowOpenMode(u"default"_s);
    night.extraObserver = [&night] {
        return QJsonObject{{"startupVolumeControlReady", night.quickItem(startupVolumeControl) != nullptr}};
    };

    chooseStartupVolume(night);
    singOneSongAndPauseTheNext(night, clips);
    night.addStep("Closing the window asks for confirmation", {{"quitDialog", true}}, [&night] {
        if (QQuickWindow *window = night.window())
            window->close();
    });
    night.addStep("Cancel keeps the event and position intact",
                  {{"quitDialog", false}, {"singers", 4}, {"positionMs", pausedAt}},
                  [&night] { night.invokeQuitConfirmation("reject"); });
}

QString lastSavedSinger()
{
    QJsonObject saved;
    readRecoveryDocumentFile(eventRecoveryPaths().recoveryFile, saved);
    const QJsonArray singers = saved[u"singers"].toArray();
    return singers.isEmpty() ? QString() : singers.last()[u"name"].toString();
}

// --- Windows that open at the start ----------------------------------------------------------------------------------

struct StartupWindow
{
    QString key;
    QJsonObject whenOpen;
};

/// The window that the night's name ends in. Without one the run has failed.
std::optional<StartupWindow> beginStartupWindowNight(Workflow &night)
{
    const StartupWindow windows[] = {
        {"library", {{"libraryDialogVisible", true}}},
        {"music", {{"fillerDialogVisible", true}}},
        {"soundboard", {{"soundboardDialogVisible", true}}},
        {"equalizer", {{"equalizerVisible", true}, {"previewEqualizerSeparateWindowVisible", true}}},
        {"profiles", {{"profilesDialogVisible", true}}},
        {"remoteQueue", {{"remoteQueueVisible", true}}},
        {"manageSingers", {{"remoteSingerManagementVisible", true}}},
    };
    auto &show = night.operatorState;
    show.profiles->completeStartupProfileSelection();
    const QString key = night.scenario().section(u'-', 3);
    const auto found = std::ranges::find(windows, key, &StartupWindow::key);
    if (found == std::end(windows)) {
        exitWithFailureSoon();
        return {};
    }
    night.extraObserver = [&show, key] {
        return QJsonObject{{"startupChoiceEnabled", show.windows->startupOpenWindowEnabled(key)}};
    };
    return *found;
}

} // namespace

void restartNameSeed(Workflow &night, const NightClips &)
{
    auto &show = night.operatorState;
    show.profiles->completeStartupProfileSelection();
    keepTheEventForTheNextRun(show);
    night.addStep("Persist a custom show name", {{"sessionCustomName", showName}},
                  [&show] { show.session->renameSession(showName); });
    quitNormally(night);
}

void restartNameVerify(Workflow &night, const NightClips &)
{
    night.addStep("Fresh process restores the custom show name",
                  {{"sessionCustomName", showName}, {"sessionDisplayName", showName}, {"recoveryProtected", false}});
    night.addStep("Finish profile selection without changing the show name", {{"sessionCustomName", showName}},
                  [&night] { night.operatorState.profiles->completeStartupProfileSelection(); });
    quitNormally(night);
}

void restartSeed(Workflow &night, const NightClips &clips)
{
    buildAnEventWorthKeeping(night, clips);
    askToQuit(night, u"Quit command opens the same confirmation"_s);
    night.onFinished = [&night] {
        night.operatorState.rotation->addSinger(finalSinger); // only the save at the very end can hold this one
        if (night.leaveExpectedState())
            night.invokeQuitConfirmation("accept");
    };
}

/// Stays open when it has passed: whoever started it kills it once the expectations are there.
void crashSeed(Workflow &night, const NightClips &clips)
{
    buildAnEventWorthKeeping(night, clips);
    night.extraObserver = [observe = night.extraObserver] {
        return observe() + QJsonObject{{"autosavedFinalSinger", lastSavedSinger() == u"Final Saved Singer"}};
    };
    night.addStep("Final edit reaches automatic recovery before interruption", {{"autosavedFinalSinger", true}},
                  [&night] { night.operatorState.rotation->addSinger(finalSinger); });
    night.onFinished = [&night] { night.leaveExpectedState(); };
}

void eventVerify(Workflow &night, const NightClips &)
{
    const QJsonObject sameEvent{{"session", readExpectedState()}};
    const QJsonObject waiting{{"positionMs", pausedAt}, {"playerState", 0}};
    night.extraObserver = [&night] { return QJsonObject{{"session", night.persistedStateSnapshot()}}; };
    night.addStep("Fresh process restores the event and applies the configured startup volume",
                  sameEvent + QJsonObject{{"recoveryProtected", false}, {"currentLoaded", true}});
    night.addStep("Restored media retains the paused seek position without autoplay",
                  waiting + QJsonObject{{"playerError", 0}});
    night.addStep("Recovered session remains idle and stable", waiting + sameEvent).holdMs = 1600;
    night.addStep("Complete recovered startup profile selection without changing the event",
                  sameEvent + QJsonObject{{"profileLoginVisible", false}, {"positionMs", pausedAt}},
                  night.calling("completeStartupProfileSelection"));
    quitNormally(night, u"Recovered app can open its normal quit confirmation"_s);
}

void startupWindowSeed(Workflow &night, const NightClips &)
{
    const std::optional<StartupWindow> window = beginStartupWindowNight(night);
    if (!window)
        return;
    night.addStep(u"Save startup choice %1"_s.arg(window->key), {{"startupChoiceEnabled", true}},
                  [&show = night.operatorState, key = window->key] {
                      show.profiles->setShowProfileChooserAtStartup(false);
                      show.windows->setStartupOpenWindow(key, true);
                  });
}

void startupWindowVerify(Workflow &night, const NightClips &)
{
    if (const std::optional<StartupWindow> window = beginStartupWindowNight(night))
        night.addStep(u"Startup reopens %1"_s.arg(window->key), window->whenOpen);
}

} // namespace kest::qtquick
