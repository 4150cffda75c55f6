// What the buttons promise, and whose turn it is, on a night when little goes to plan.
#include "EventFixture.h"

#include "playback/QueuedPreview.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "reports/HistoryPanel.h"
#include "rotation/DuplicateGuard.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"
#include "rotation/RemovedSingers.h"

#include <QDateTime>
#include <QTest>

#include <random>

using namespace kest::qtquick;

namespace {

struct Fairness : kest::test::Event
{
    Transport &transport = *state.transport;
    EventReader event{core};

    QString loadedName() const { return event.loaded()->singer.name + " - " + event.loaded()->song.title; }
    QStringList allSongs() const
    {
        QStringList titles = queued() + sung();
        if (event.loaded())
            titles.append(loaded());
        titles.sort();
        return titles;
    }
};

} // namespace

TEST_F(Fairness, StartPlaysTheSongThatItNames)
{
    std::mt19937 dice(7);
    const auto below = [&](int count) { return int(dice() % unsigned(std::max(count, 1))); };
    for (const char *name : {"Ann", "Bob", "Cid", "Dee"})
        sing(name);
    QStringList expected;
    int made = 0, starts = 0;
    const auto play = [&] {
        if (!event.isStopped())
            return transport.playPause();
        const QString title = transport.primaryPlaybackButtonTitle();
        const QueuedPreview &preview = *state.queuedPreview;
        const QString own = preview.selectedSingerPreviewSinger() + " - " + preview.selectedSingerPreviewTitle();
        const bool ownEnabled = preview.selectedSingerReadyForPlayback();
        transport.playPause();
        starts += event.isPlaying();
        ASSERT_EQ(title, event.isPlaying() ? "Start " + loadedName() : "Load next");
        ASSERT_TRUE(!ownEnabled || own == loadedName());
    };
    const auto add = [&] { queue(event.singerIdAt(below(4)), {u"Song %1"_s.arg(++made)}); };
    // These may take a song away on purpose; nothing else may.
    const std::function<void()> drops[] = {
        [&] { state.queue->removeQueueEntry(below(event.queueCount())); },
        [&] { state.timeline->undo(); },
        [&] { state.timeline->redo(); },
        add,
        add,
        add,
    };
    const std::function<void()> keeps[] = {
        play,
        play,
        [&] { transport.stopPlayback(); },
        [&] { transport.nextPerformance(); },
        [&] { event.isPlaying() ? transport.finishCurrentPlayback() : void(); },
        [&] { transport.reportPlaybackError("broken"); },
        [&] { state.nextPerformance->previousPerformance(); },
        [&] { state.rotation->setSelectedSingerIndex(below(4)); },
        [&] { state.rotation->moveSinger(below(4), -1); },
        [&] {
            state.rotation->updateSingerState(below(4), QStringList{"Ready", "Ready", "Away", "Skipped"}[below(4)]);
        },
        [&] { state.queue->moveQueueEntryToTop(below(event.queueCount())); },
        [&] {
            state.activation->requestQueueEntryActivation(below(event.queueCount()), below(2));
            state.activation->confirmQueueActivation();
        },
        [&] {
            const int singers = event.singerCount();
            state.removedSingers->deleteSinger(below(4));
            if (event.singerCount() < singers)
                state.timeline->undo();
        },
        // Of a song that is kept, the other singer gets one of their own.
        [&] { state.queue->moveQueueEntryToSinger(below(event.queueCount()), below(4)); },
    };
    for (const bool kept : {false, true}) {
        state.queue->setQueueRemovesLoadedSongs(!kept);
        const auto everySong = [&] {
            QStringList songs = queued();
            EXPECT_EQ(songs.removeDuplicates(), 0);
            songs = allSongs();
            EXPECT_TRUE(songs.removeDuplicates() == 0 || kept); // what is loaded or was sung waits for another turn
            return songs;
        };
        for (int step = 0; step < 3000 && !HasFailure(); ++step) {
            SCOPED_TRACE(step);
            if (below(5) == 0) {
                drops[below(std::size(drops))]();
                expected = everySong();
                continue;
            }
            keeps[below(std::size(keeps) - kept)]();
            ASSERT_EQ(everySong(), expected);
        }
    }
    state.queue->setQueueRemovesLoadedSongs(true);
    EXPECT_GT(starts, 100);
}

TEST_F(Fairness, EverybodySingsOnceBeforeAnybodySingsTwiceThoughEverySongIsCut)
{
    for (const bool moveWhenLive : {false, true}) {
        for (const bool stopFirst : {false, true}) {
            state.recovery->startNewEvent();
            state.session->confirmSessionReady();
            state.rotation->setMoveSingerToBottomWhenLive(moveWhenLive);
            for (int i = 0; i < 12; ++i)
                queue(sing(u"Singer %1"_s.arg(i)), {u"First %1"_s.arg(i), u"Second %1"_s.arg(i)});
            for (int turn = 0; turn < 24; ++turn) {
                if (!event.isPlaying())
                    transport.playPause();
                ASSERT_EQ(loaded(), (turn < 12 ? u"First %1"_s : u"Second %1"_s).arg(turn % 12))
                    << moveWhenLive << stopFirst;
                hear(1);
                if (stopFirst)
                    transport.stopPlayback();
                transport.nextPerformance();
            }
        }
    }
    state.rotation->setMoveSingerToBottomWhenLive(false);
}

TEST_F(Fairness, SkippedSingerIsCalledAgainWhoeverIsSelected)
{
    for (const bool selectFirst : {false, true}) {
        state.recovery->startNewEvent();
        state.session->confirmSessionReady();
        for (const char *name : {"A", "B", "C", "D"})
            queue(sing(name), {"One", "Two", "Three"});
        state.rotation->updateSingerState(0, "Skipped");
        QString called;
        for (int turn = 0; turn < 8; ++turn) {
            if (selectFirst)
                state.rotation->selectSingerById(state.nextPerformance->songToStart()->singer.id);
            transport.playPause();
            called += event.loaded()->singer.name;
            transport.finishCurrentPlayback();
        }
        EXPECT_EQ(called, "BCDABCDA") << selectFirst;
    }
}

TEST_F(Fairness, LateSingerIsPassedOverWhileTheirSongWaits)
{
    const int ann = sing("Ann");
    queue(ann, {"One"});
    queue(sing("Bob"), {"Two"});
    transport.nextPerformance();
    EXPECT_EQ(transport.primaryPlaybackButtonTitle(), "Start Ann - One");
    state.rotation->updateSingerState(0, "Skipped");
    EXPECT_EQ(transport.primaryPlaybackButtonTitle(), "Start Bob - Two");
    transport.playPause();
    EXPECT_EQ(loaded(), "Two");
    EXPECT_EQ(queued(ann), QStringList{"One"});
    EXPECT_EQ(singers(), (QStringList{"Bob", "Ann"}));
    EXPECT_TRUE(state.rotation->isReady(ann));
}

TEST_F(Fairness, LoadedSongStaysQueuedWhereverItIsLoadedFrom)
{
    state.queue->setQueueRemovesLoadedSongs(false);
    const int ann = sing("Ann");
    queue(ann, {"One", "Two"});
    queue(sing("Bob"), {"Three"});
    const std::pair<const char *, std::function<void()>> ways[] = {
        {"Start", [&] { transport.playPause(); }},
        {"Next", [&] { transport.nextPerformance(); }},
        {"Next again", [&] { transport.nextPerformance(); }},
        {"Load",
         [&] { state.activation->requestQueueEntryActivation(1, false), state.activation->confirmQueueActivation(); }},
    };
    for (const auto &[name, load] : ways) {
        load();
        QStringList songs = queued();
        songs.sort();
        EXPECT_EQ(songs, (QStringList{"One", "Three", "Two"})) << name;
        EXPECT_TRUE(queued(event.loadedSingerId()).contains(loaded())) << name;
    }
    state.queue->setQueueRemovesLoadedSongs(true);
}

TEST_F(Fairness, SongThatPreviousInterruptsIsQueuedOnce)
{
    state.queue->setQueueRemovesLoadedSongs(false);
    queue(sing("Ann"), {"One"});
    queue(sing("Bob"), {"Two"});
    transport.playPause();
    transport.finishCurrentPlayback();
    transport.playPause();
    ASSERT_EQ(loaded(), "Two");
    state.nextPerformance->previousPerformance();
    state.nextPerformance->previousPerformance();
    EXPECT_EQ(loaded(), "One");
    EXPECT_EQ(queued(), (QStringList{"Two", "One"}));
    state.queue->setQueueRemovesLoadedSongs(true);
}

TEST_F(Fairness, SongThatAReplayInterruptsIsQueuedOnce)
{
    state.queue->setQueueRemovesLoadedSongs(false);
    const int ann = sing("Ann"), bob = sing("Bob");
    queue(ann, {"One", "Two"});
    kest_core_restore_history_entry(core, song("Old"), bob, "Bob", 1);
    state.refreshPublishedState();
    transport.playPause();
    state.history->replayHistoryEntry(0, 1);
    EXPECT_EQ(loadedName(), "Bob - Old");
    EXPECT_EQ(queued(), (QStringList{"One", "Two"}));
    state.queue->setQueueRemovesLoadedSongs(true);
}

TEST_F(Fairness, HistoryTellsWhenASongBegan)
{
    queue(sing("Ann"), {"One"});
    queue(sing("Bob"), {"Two"});
    transport.playPause();
    const double began = state.currentSong->performance().beganAt;
    const auto now = [] { return double(QDateTime::currentMSecsSinceEpoch()) / 1000; };
    EXPECT_NEAR(began, now(), 60);
    hear(1);
    while (now() <= began) // without the event loop, which would tell that there is no such file
        QTest::qSleep(1);
    transport.playPause();
    transport.playPause();
    transport.nextPerformance();
    ASSERT_EQ(event.historyCount(), 1);
    EXPECT_EQ(event.historyEntryAt(0)->playedAt, began);
}

TEST_F(Fairness, TurnThatPlaySkipsIsShown)
{
    queue(sing("Ann"), {"One"});
    sing("Bob");
    state.rotation->updateSingerState(0, "Skipped");
    transport.playPause();
    EXPECT_EQ(status(), "No eligible singer has a queued song");
    EXPECT_EQ(state.rotation->singerRows().first().toMap()["name"], "Bob");
}

TEST_F(Fairness, UndoneMoveToTheTopIsNotPlayed)
{
    queue(sing("Ann"), {"One", "Two", "Three"});
    state.activation->activateQueueEntry(0);
    state.queue->moveQueueEntryToTop(1);
    EXPECT_EQ(transport.primaryPlaybackButtonTitle(), "Start Ann - Three");
    state.timeline->undo();
    transport.playPause();
    EXPECT_EQ(loaded(), "One");
}

TEST_F(Fairness, OpenQuestionsDoNotOutliveTheirEvent)
{
    const int ann = sing("Ann");
    queue(ann, {"One", "Two"});
    state.activation->activateQueueEntry(0);
    state.activation->activateQueueEntry(0);
    state.windows->setSafetyMode(true);
    state.queueing->request({{song("Two")}, ann});
    ASSERT_TRUE(state.duplicates->isAsking() && state.activation->queueActivationPending());
    state.recovery->startNewEvent();
    EXPECT_FALSE(state.duplicates->isAsking() || state.activation->queueActivationPending());
}
