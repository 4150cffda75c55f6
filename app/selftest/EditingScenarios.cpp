// Editing singers and their songs while the program measures how long they are.
#include "desk/SessionIdentity.h"
#include "library/SongSearch.h"
#include "rotation/DuplicateGuard.h"
#include "rotation/QueueActivation.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QQuickItem>

namespace kest::qtquick {

void singerDeleteCurrent(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    night.addStep(
        "Queue a song for the test singer", {{"selectedQueue", 1}, {"totalQueue", 5}, {"queueOwnerMatches", true}},
        [&show, clips] { show.queueing->addSongsToSinger({clips.longClip}, show.rotation->selectedSingerIndex()); });
    night.addStep("Load the test singer as current",
                  {{"currentLoaded", true}, {"currentSinger", "Workflow Singer"}, {"totalQueue", 4}},
                  [&show] { show.activation->activateQueueEntry(int(show.queue->queueRows().size()) - 1); });
    night.addStep(
        "Delete the current test singer and clear their loaded song",
        {{"singers", 3}, {"currentLoaded", false}, {"currentSinger", ""}, {"playback", "stopped"}, {"totalQueue", 4}},
        [&show] { show.removedSingers->deleteSinger(show.rotation->selectedSingerIndex()); });
}

void singerQueue(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    night.addStep("Add first song and let the real decoder read its duration",
                  {{"selectedQueue", 1},
                   {"totalQueue", 5},
                   {"durationSeconds", 42.863},
                   {"queueOwnerMatches", true},
                   {"currentLoaded", false}},
                  [&show, clips] { show.queueing->addSongsToSinger({clips.shortClip}, 3); });
    night.addStep("Undo song addition",
                  {{"selectedQueue", 0}, {"totalQueue", 4}, {"durationSeconds", 39.468}, {"redo", 1}},
                  [&show] { show.timeline->undo(); });
    night.addStep("Redo song addition", {{"selectedQueue", 1}, {"durationSeconds", 42.863}, {"redo", 0}},
                  [&show] { show.timeline->redo(); });
    night.addStep("Find the imported song in search", {{"searchResults", 1}},
                  [&show] { show.songSearch->searchLibrary("workflow-short"); });
    night.addStep("Add search result and confirm duplicate",
                  {{"selectedQueue", 2}, {"durationSeconds", 46.258}, {"queueOwnerMatches", true}}, [&show] {
                      show.queueing->queueSearchResults({0}, 3);
                      show.duplicates->confirmDuplicateQueueAction();
                  });
    night.addStep("Remove one duplicate without losing the remaining duration",
                  {{"selectedQueue", 1}, {"durationSeconds", 42.863}},
                  [&show] { show.queue->removeQueueEntry(int(show.queue->queueRows().size()) - 1); });
}

void queueSwitching(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    constexpr int first = 3, second = 4, malformedEntry = 4;
    night.addStep("Queue malformed media then valid media", {{"selectedQueue", 2}, {"durationSeconds", 42.863}},
                  [&show, clips] { show.queueing->addSongsToSinger({clips.malformed, clips.shortClip}, first); });
    night.addStep("Create another singer", {{"singers", 5}, {"selected", second}, {"durationSeconds", 42.863}},
                  [&show] { show.rotation->addSinger("Second Workflow Singer"); });
    night.addStep(
        "Switch A to B to A while the longer file is loading",
        {{"selected", second}, {"selectedQueue", 1}, {"durationSeconds", 53.494}, {"queueOwnerMatches", true}},
        [&show, clips] {
            show.queueing->addSongsToSinger({clips.longClip}, second);
            for (int i = 0; i < 8; ++i) {
                show.rotation->setSelectedSingerIndex(first);
                show.rotation->setSelectedSingerIndex(second);
            }
        });
    night
        .addStep("Keep the selected total stable while cancelled timeouts expire",
                 {{"selected", second}, {"durationSeconds", 53.494}})
        .holdMs = 5300;
    night.addStep("Return to first singer and preserve its independent total",
                  {{"selected", first}, {"selectedQueue", 2}, {"durationSeconds", 53.494}},
                  [&show] { show.rotation->setSelectedSingerIndex(first); });
    night.addStep("Remove the malformed entry", {{"selectedQueue", 1}, {"durationSeconds", 53.494}},
                  [&show] { show.queue->removeQueueEntry(malformedEntry); });
}

void sessionConfirmation(Workflow &night, const NightClips &)
{
    auto &show = night.operatorState;
    const int singers = int(show.rotation->singerRows().size());
    const auto addSinger = [&show] { show.rotation->addSinger("Confirmation Workflow Singer"); };
    night.addStep("Blocked singer addition opens the centered confirmation dialog",
                  {{"singers", singers}, {"sessionConfirmed", false}, {"sessionConfirmationDialogVisible", true}},
                  addSinger);
    night.addStep("I Confirm closes the dialog and records readiness",
                  {{"singers", singers}, {"sessionConfirmed", true}, {"sessionConfirmationDialogVisible", false}},
                  [&night] {
                      if (QQuickItem *button = night.awaitItem("confirmSessionReadyButton"))
                          QMetaObject::invokeMethod(button, "clicked");
                  });
    night.addStep("Singer addition succeeds after confirmation", {{"singers", singers + 1}}, addSinger);
}

} // namespace kest::qtquick
