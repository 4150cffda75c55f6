// The keyboard around the singer list while a show runs.
#include "desk/OperatorWindows.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/QueueActivation.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SingerRotation.h"
#include "selftest/DemoEvent.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QCoreApplication>
#include <QQuickItem>
#include <QQuickWindow>

#include <memory>

namespace kest::qtquick {

namespace {

const QJsonObject singerList{{"singersHeader", true}, {"entryHeader", false}};
const QJsonObject readyToType{{"entryHeader", true}, {"entryFocused", true}};

struct Workspace
{
    Workflow &night;

    void closeSearch() const
    {
        if (QQuickItem *search = night.quickItem("searchOverlay"))
            QMetaObject::invokeMethod(search, "closeOverlay");
        night.focusWorkspace();
        QCoreApplication::processEvents();
    }
    void bringForward() const
    {
        if (QQuickWindow *window = night.window()) {
            window->setVisible(true);
            window->raise();
        }
    }
    void toggleEntry() const
    {
        if (QQuickItem *panel = night.quickItem("singersPanel"))
            QMetaObject::invokeMethod(panel, "toggleAddEntry");
    }
    void typeName(const QString &name) const
    {
        if (QQuickItem *entry = night.quickItem("singerNameEntry"))
            entry->setProperty("text", name);
    }
};

void searchByTyping(Workflow &night, Workspace desk)
{
    const QJsonObject searching{{"searchOverlay", true}, {"libraryDialogVisible", false}};
    const QJsonObject closed{{"searchOverlay", false}, {"libraryDialogVisible", false}};
    night.addStep("Ready workspace shows the normal singer header", singerList,
                  [desk] { desk.night.focusWorkspace(); });
    night.addStep("Number key opens song search overlay from the ready workspace", searching,
                  [&night] { night.sendKey(Qt::Key_1, "1"); });
    night.addStep("Close number-seeded song search before letter smoke", closed, [desk] { desk.closeSearch(); });
    night.addStep("Letter key opens song search overlay from the ready workspace",
                  searching + QJsonObject{{"minSearchResults", 1}}, [&night] { night.sendKey(Qt::Key_A, "a"); });
    night.addStep("Close song search before singer entry shortcuts", closed, [desk] {
        desk.bringForward();
        desk.closeSearch();
    });
}

void enterSingers(Workflow &night, Workspace desk)
{
    auto &show = night.operatorState;
    const auto toggle = [desk] { desk.toggleEntry(); };
    const auto listOf = [](int singers) { return singerList + QJsonObject{{"singers", singers}}; };

    night.addStep("Escape reveals the singer input", {{"singersHeader", false}, {"entryHeader", true}}, toggle);
    night.addStep("Escape cancels entry and restores the header", listOf(4),
                  [&night] { night.sendKey(Qt::Key_Escape); });
    night.addStep("Reveal input again and wait for keyboard focus", readyToType, toggle);
    night.addStep("Blank Enter cancels entry and restores the header", listOf(4),
                  [&night] { night.sendKey(Qt::Key_Return); });
    night.addStep("Reveal input again before submitting a singer", readyToType, toggle);
    night.addStep("Enter submits a singer through the real input", listOf(5), [&night, desk] {
        desk.typeName("Keyboard Singer");
        night.sendKey(Qt::Key_Return);
    });
    night.addStep("Reveal input before mouse-submitting a singer", readyToType, toggle);
    night.addStep("Click submits a singer through the real input", listOf(6), [&night, desk] {
        desk.typeName("Mouse Singer");
        night.clickItem("singerAddSubmitButton");
    });
    night.addStep("Remove the mouse-submit smoke singer before rotation checks", listOf(5),
                  [&show] { show.removedSingers->deleteSinger(show.rotation->selectedSingerIndex()); });
    night.addStep("Outside click cancels singer entry", listOf(5), [&night] {
        night.sendKey(Qt::Key_Escape);
        if (night.awaitItem("singerEntryHeader"))
            night.clickWindowCenter();
    });
}

/// Nothing that happens around the singer list may touch the song that plays.
void typeDuringPlayback(Workflow &night, Workspace desk, const QString &singer)
{
    auto &show = night.operatorState;
    const auto startedSource = std::make_shared<QString>();
    night.extraObserver = [&show, startedSource] {
        return QJsonObject{
            {"sameStartedSource", !startedSource->isEmpty() && *startedSource == show.currentSong->currentPath()}};
    };
    night.addStep("Start a performance before using Escape", {{"playback", "playing"}, {"currentLoaded", true}},
                  [&show] {
                      show.activation->activateQueueEntry(0);
                      show.transport->playPause();
                  });
    night.addStep("Reveal entry during playback without stopping it", {{"playback", "playing"}, {"entryHeader", true}},
                  [desk] { desk.toggleEntry(); });
    night.addStep("Cancel entry during playback without stopping it", {{"playback", "playing"}, {"entryHeader", false}},
                  [&show, desk, startedSource] {
                      desk.toggleEntry();
                      *startedSource = show.currentSong->currentPath();
                  });
    const QJsonObject samePerformance{
        {"sameStartedSource", true}, {"currentSinger", singer}, {"totalQueue", 3}, {"history", 0}};
    for (int round = 1; round <= 10; ++round) {
        night.addStep(QString("Pause retains the same performance %1/10").arg(round),
                      samePerformance + QJsonObject{{"playback", "paused"}}, [&show] { show.transport->playPause(); });
        night.addStep(QString("Resume preserves the source, queue, and history %1/10").arg(round),
                      samePerformance + QJsonObject{{"playback", "playing"}}, [&show] { show.transport->playPause(); });
    }
    night.addStep("An open settings window prevents the workspace Escape toggle",
                  {{"entryHeader", false}, {"playback", "playing"}, {"settingsVisible", true}}, [&night, &show] {
                      show.windows->showSettingsDialog();
                      night.sendKey(Qt::Key_Escape);
                  });
    night.addStep("Return to the workspace",
                  {{"entryHeader", false}, {"playback", "playing"}, {"settingsVisible", false}},
                  [&show] { show.windows->hideSettingsDialog(); });
}

/// Songs end, and Play walks on through the rotation until only a singer who is away has one left.
void walkTheRotation(Workflow &night, const QString &first, const QString &second)
{
    auto &show = night.operatorState;
    const auto stop = [&show] { show.transport->activatePrimaryPlaybackControl(); };
    const auto playNext = [&show] {
        show.transport->finishCurrentPlayback(); // a stopped song would wait for the next Play
        show.transport->activatePrimaryPlaybackControl();
    };
    const QString firstName = first.section(u' ', 0, 0), secondName = second.section(u' ', 0, 0);

    night.addStep("Jog the live performance before completion", {}, [&show] { show.seeking->jogPlayback(5); });
    night.addStep(
        QString("Primary Stop completes %1's first performance and retains its source").arg(firstName),
        {{"playback", "stopped"}, {"sameStartedSource", true}, {"totalQueue", 3}, {"history", 0}, {"positionMs", 0}},
        stop);
    night.addStep(
        "Primary Play starts the next eligible singer",
        {{"playback", "playing"}, {"currentSinger", second}, {"totalQueue", 2}, {"history", 1}, {"positionMs", 0}},
        playNext);
    night.addStep(QString("Primary Stop completes %1's performance").arg(secondName),
                  {{"playback", "stopped"}, {"currentSinger", second}, {"totalQueue", 2}, {"history", 1}}, stop);
    night.addStep(QString("Primary Play reaches %1's next queued song").arg(firstName),
                  {{"playback", "playing"}, {"currentSinger", first}, {"totalQueue", 1}, {"history", 2}}, playNext);
    night.addStep("Primary Stop completes the final eligible queued performance",
                  {{"playback", "stopped"}, {"currentLoaded", true}, {"totalQueue", 1}, {"history", 2}}, stop);
    night.addStep("Primary Play stays stopped when only an unavailable singer has a queued song",
                  {{"playback", "stopped"},
                   {"totalQueue", 1},
                   {"history", 3},
                   {"statusText", "No eligible singer has a queued song"}},
                  playNext);
}

} // namespace

void singerKeyboard(Workflow &night, const NightClips &)
{
    night.operatorState.transport->setStartStopProtection("none");
    const QString first = mediaSmokeDemoSingerNames()[0], second = mediaSmokeDemoSingerNames()[1];
    searchByTyping(night, {night});
    enterSingers(night, {night});
    typeDuringPlayback(night, {night}, first);
    walkTheRotation(night, first, second);
}

} // namespace kest::qtquick
