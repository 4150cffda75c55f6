// Whole evenings with many singers.
#include "desk/OperatorWindows.h"
#include "music/MusicDecks.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "selftest/DemoEvent.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"
#include "sound/AudioRoutes.h"

namespace kest::qtquick {

namespace {

void addPerformance(Workflow &night, const NightClips &clips, int round)
{
    auto &show = night.operatorState;
    const auto name = [round](const char *step) { return QString("Round %1: %2").arg(round).arg(step); };
    const QString singer = QString("Show Singer %1").arg(round);

    night.addStep(name("add singer and queue while keeping ownership"),
                  {{"selectedQueue", 1}, {"queueOwnerMatches", true}, {"durationSeconds", 10.631}},
                  [&show, clips, singer] {
                      show.rotation->addSinger(singer);
                      show.queueing->addSongsToSinger({clips.longClip}, show.rotation->selectedSingerIndex());
                  });
    // A performance is in the history once it has ended.
    night.addStep(name("load and produce real audio"),
                  {{"playback", "playing"},
                   {"playerState", 1},
                   {"audioHealthy", true},
                   {"playerError", 0},
                   {"history", round - 1},
                   {"totalQueue", 0},
                   {"currentSinger", singer}},
                  [&show] {
                      show.transport->nextPerformance();
                      show.transport->playPause();
                  });
    night.addStep(name("edit another singer during playback"), {{"playback", "playing"}, {"queueOwnerMatches", true}},
                  [&show, round] {
                      const int selected = show.rotation->selectedSingerIndex();
                      show.rotation->renameSinger(0, QString("Host edit %1").arg(round - 1));
                      show.rotation->setSelectedSingerIndex(0);
                      show.rotation->setSelectedSingerIndex(selected);
                  });
    night.addStep(name("pause and seek"), {{"playerState", 2}, {"positionMs", 1000}}, [&show] {
        show.transport->playPause();
        show.seeking->seekPlayback(1000);
    });
    night.addStep(name("pause remains stable"), {{"playerState", 2}, {"positionMs", 1000}}).holdMs = 400;
    night.addStep(name("resume"), {{"playback", "playing"}, {"playerState", 1}},
                  [&show] { show.transport->playPause(); });
    // When the sound output gives up, the song stops too, and the player knows of no error.
    night
        .addStep(name("finish naturally without a media error"),
                 {{"playback", "stopped"}, {"playerError", 0}, {"sungToTheEnd", true}})
        .timeoutMs = 18000;
}

} // namespace

void mockShow(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    show.windows->setSafetyMode(false); // or it would ask why everybody sings the same song
    show.volumes->setMusicVolume(0.05);
    show.music->setFillerVolume(0.05);
    show.queue->clearQueue();
    night.extraObserver = [&show] {
        return QJsonObject{{"audioHealthy", show.sound->karaoke().peakAmplitude() > 0},
                           {"sungToTheEnd", show.currentSong->performance().currentPerformanceCompleted}};
    };
    for (int round = 1; round <= 10; ++round)
        addPerformance(night, clips, round);

    const auto queueForSelected = [&show](const QString &clip) {
        return [&show, clip] { show.queueing->addSongsToSinger({clip}, show.rotation->selectedSingerIndex()); };
    };
    night.addStep("Queue the next song after the final performance",
                  {{"history", 10},
                   {"totalQueue", 1},
                   {"selectedQueue", 1},
                   {"queueOwnerMatches", true},
                   {"durationSeconds", 10.631}},
                  queueForSelected(clips.longClip));
    night.addStep("Loading the next song records the final performance in history",
                  {{"history", 10}, {"totalQueue", 0}, {"selectedQueue", 1}, {"queueOwnerMatches", true}},
                  [&show] { show.transport->nextPerformance(); });
    night.addStep("Queueing after playback still targets the selected singer",
                  {{"selectedQueue", 2}, {"totalQueue", 1}, {"queueOwnerMatches", true}, {"durationSeconds", 3.395}},
                  queueForSelected(clips.shortClip));
}

void randomRotation(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    quint32 state = 5685520; // the same "random" evening on every run
    const auto draw = [&state](quint32 below) { return (state = state * 1664525u + 1013904223u) % below; };
    const QString media[] = {clips.shortClip, clips.longClip, clips.shortClip, clips.longClip};

    int totalQueue = int(show.queue->queueRows().size());
    for (int round = 1; round <= 10; ++round) {
        QVariantList songs;
        for (quint32 count = draw(3) + 1; count > 0; --count)
            songs.append(media[draw(4)]);
        const QString singer = QString("%1 %2").arg(mediaSmokeDemoSingerNames().at(draw(12))).arg(round);
        totalQueue += int(songs.size());
        night.addStep(QString("Random round %1: add singer and random song set").arg(round),
                      {{"singers", 4 + round},
                       {"selected", 3 + round},
                       {"selectedQueue", songs.size()},
                       {"totalQueue", totalQueue},
                       {"queueOwnerMatches", true}},
                      [&show, singer, songs] {
                          show.rotation->addSinger(singer);
                          show.queueing->addSongsToSinger(songs, show.rotation->selectedSingerIndex());
                      });
    }
    night.addStep("Random rotation can load the next queued performance",
                  {{"currentLoaded", true}, {"totalQueue", totalQueue - 1}, {"queueOwnerMatches", true}},
                  [&show] { show.transport->nextPerformance(); });
}

} // namespace kest::qtquick
