// The rotation and the queues, worked as the window works them.
#include "EventFixture.h"

#include "audience/AudienceDisplay.h"
#include "audience/TonightBar.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "reports/HistoryPanel.h"
#include "rotation/DuplicateGuard.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"
#include "rotation/RemovedSingers.h"
#include "rotation/WaitTimes.h"

#include <QSet>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include <random>

using namespace kest::qtquick;

namespace {

struct Night : kest::test::Event
{
    int ann = sing("Ann");
    int bob = sing("Bob");

    /// Loads the next song and sings it to its end.
    void singNext()
    {
        ASSERT_TRUE(state.nextPerformance->advanceRotation());
        ASSERT_TRUE(state.transport->startSong());
        state.refreshPublishedState();
        state.nextPerformance->completeCurrentPerformance("Playback finished");
    }
    QVariantList ids(std::initializer_list<int> rows) const
    {
        QVariantList result;
        for (const int row : rows)
            result.append(kest_core_queue_id(core, row));
        return result;
    }
};

/// Twelve singers who never run out of songs, and hands that slip.
struct LongNight : kest::test::Event
{
    QTemporaryDir folder; // a restart looks for the files
    Transport &transport = *state.transport;
    QStringList made;          ///< Every song that anybody has queued.
    QHash<QString, int> heard; ///< Seconds of the songs that have had their turn.
    QSet<QString> calledSoFar; ///< The singers who were on stage in this round.
    std::mt19937 dice{37};

    LongNight()
    {
        for (const char *name : {"Ann", "Bob", "Cid", "Dee", "Eve", "Fay", "Gus", "Hal", "Ida", "Jim", "Kay", "Lou"})
            sing(name);
        queueMore();
    }
    void queueMore()
    {
        const EventReader event(core);
        for (const Singer &singer : event.singers()) {
            while (event.queueOf(singer.id).size() < 2) {
                made.append(u"Song %1"_s.arg(made.size()));
                const QString path = folder.filePath(made.last() + u".mp3"_s);
                ASSERT_TRUE(QFile(path).open(QIODevice::WriteOnly));
                const int song = kest_core_add_song(core, path.toUtf8(), made.last().toUtf8(), "", "mp3");
                state.queueing->queueSongIdsForSinger({{song}, singer.id}, false);
            }
        }
    }
    QString onStage() const
    {
        const auto loaded = EventReader(core).loaded();
        return loaded ? loaded->singer.name + u" - "_s + loaded->song.title : QString();
    }
    /// What all buttons, chips and screens say comes next.
    QString named() const
    {
        const auto next = state.nextPerformance->songToStart().value_or(QueueEntry());
        const QString &singer = next.singer.name, &title = next.song.title;
        const QString both = singer + u" - "_s + title;
        if (state.transport->playbackStatus() == "stopped")
            EXPECT_EQ(state.transport->primaryPlaybackButtonTitle(), u"Start "_s + both);
        EXPECT_EQ(state.audience->audienceUpNextLine(), u"Up next: "_s + both);
        EXPECT_TRUE(state.audience->audienceMarqueeText().contains(u"Up next: %1: %2"_s.arg(singer, title)));
        const QString chip = state.currentSong->hasLoadedPerformance()
                                 ? state.currentSong->currentSinger() + u" - "_s + state.transport->playbackStatus()
                                 : singer + u" ready"_s;
        EXPECT_EQ(state.tonightBar->tonightBarRows().last().toMap()["value"], chip);
        QStringList marked;
        for (const QVariant &row : state.rotation->singerRows()) {
            if (row.toMap()["badge"] == "NEXT")
                marked.append(row.toMap()["name"].toString());
        }
        EXPECT_EQ(marked, QStringList{singer});
        return both;
    }
    void start()
    {
        if (!EventReader(core).isStopped())
            return;
        const QString before = loaded(), promised = named();
        transport.playPause();
        ASSERT_EQ(onStage(), promised);
        ASSERT_TRUE(EventReader(core).isPlaying());
        if (loaded() != before)
            checkTurn();
    }
    void listen(int seconds)
    {
        hear(seconds);
        heard[loaded()] += seconds;
    }
    void breakOff()
    {
        transport.reportPlaybackError("broken");
        if (heard.value(loaded()) < 60)
            heard.remove(loaded());
    }
    void next()
    {
        const QString before = onStage(), promised = named();
        transport.nextPerformance();
        ASSERT_NE(onStage(), before);
        ASSERT_TRUE(promised == before || promised == onStage()); // a song that waits is passed over
        checkTurn();
    }
    /// What had its turn before is sung again, and the song on stage waits for another turn.
    void previous()
    {
        const QString before = loaded();
        do
            state.nextPerformance->previousPerformance();
        while (status().startsWith("Restarted"));
        if (status() != "Returned to previous performance") // nobody has sung since the restart
            return;
        if (queued().contains(before))
            heard.remove(before);
        heard.remove(loaded());
        calledSoFar.clear();
    }
    void restart()
    {
        state.recovery->saveEventRecovery();
        ASSERT_TRUE(state.recovery->flushRecoveryWriter(true));
        state.recovery->restoreEventRecovery();
        ASSERT_TRUE(QTest::qWaitFor([&] { return !state.recovery->isPreparingRestore(); }, 60000));
        ASSERT_TRUE(status().startsWith("Restored 12 singers")) << status().toStdString();
    }
    /// Whoever comes on stage for the second time must have waited for all others.
    void checkTurn()
    {
        const QString singer = EventReader(core).loaded()->singer.name;
        if (calledSoFar.contains(singer)) {
            EXPECT_EQ(calledSoFar.size(), 12);
            calledSoFar.clear();
        }
        calledSoFar.insert(singer);
    }
};

} // namespace

TEST_F(LongNight, LosesNoSongAndPassesNobodyOver)
{
    const std::pair<const char *, std::function<void()>> steps[] = {
        {"sing", [&] { start(), listen(180), transport.finishCurrentPlayback(); }},
        {"sing", [&] { start(), listen(180), transport.finishCurrentPlayback(); }},
        {"next", [&] { next(); }},
        {"cut", [&] { start(), listen(20), next(); }},
        {"stop", [&] { start(), listen(20), transport.stopPlayback(); }},
        {"missing file", [&] { start(), breakOff(), next(); }},
        {"missing file, tried again", [&] { start(), breakOff(); }},
        {"output dies", [&] { start(), listen(180), breakOff(), next(); }},
        {"select the named singer",
         [&] {
             const int singer = state.nextPerformance->songToStart()->singer.id;
             state.rotation->setSelectedSingerIndex(EventReader(core).singerIndex(singer));
             start();
         }},
        {"select anybody", [&] { state.rotation->setSelectedSingerIndex(int(dice() % 12)), start(); }},
        {"restart in mid-song", [&] { start(), listen(30), restart(); }},
        {"previous", [&] { previous(); }},
        {"previous in mid-song", [&] { start(), listen(20), previous(); }},
    };
    for (const bool moveWhenLive : {false, true}) {
        state.rotation->setMoveSingerToBottomWhenLive(moveWhenLive);
        for (int step = 0; step < 300 && !HasFailure(); ++step) {
            const auto &[name, act] = steps[dice() % std::size(steps)];
            SCOPED_TRACE(u"%1: %2"_s.arg(step).arg(name).toStdString());
            act();
            QStringList everywhere = queued() + sung() + QStringList(loaded()), expected = made;
            everywhere.removeAll(QString());
            EXPECT_EQ((everywhere.sort(), everywhere), (expected.sort(), expected));
            for (const QString &title : sung())
                EXPECT_TRUE(heard.contains(title)) << title.toStdString();
            for (const QString &title : queued())
                EXPECT_FALSE(heard.contains(title)) << title.toStdString();
            queueMore();
        }
    }
    EXPECT_GT(sung().size(), 100);

    state.queue->setQueueRemovesLoadedSongs(false);
    state.activation->load(kest_core_queue_id(core, 0)); // from here on, each song is kept in its queue
    state.refreshPublishedState();
    calledSoFar.clear();
    QStringList kept = queued();
    for (int step = 0; step < 300 && !HasFailure(); ++step) {
        const auto &[name, act] = steps[dice() % std::size(steps)];
        SCOPED_TRACE(u"kept, %1: %2"_s.arg(step).arg(name).toStdString());
        act();
        const QStringList before = std::exchange(kept, queued()); // Previous may bring one back from the first part
        EXPECT_EQ(kept.removeDuplicates(), 0);
        for (const QString &title : before)
            EXPECT_TRUE(kept.contains(title)) << title.toStdString();
    }
    state.queue->setQueueRemovesLoadedSongs(true);
}

TEST_F(LongNight, ASongWithoutItsFileIsPassedOverUntilItIsBack)
{
    const auto comesNext = [&](const char *title) {
        state.refreshPublishedState();
        const auto isNext = [&] {
            return state.nextPerformance->songToStart().value_or(QueueEntry()).song.title == title;
        };
        return QTest::qWaitFor(isNext, 60000);
    };
    const auto bringBack = [&](int song) {
        return QFile(folder.filePath(u"Song %1.mp3"_s.arg(song))).open(QIODevice::WriteOnly);
    };
    const auto isMissing = [](const QVariant &row) { return row.toMap()["issue"] == "Missing media"; };
    ASSERT_TRUE(QDir(folder.path()).removeRecursively());
    state.refreshPublishedState();
    ASSERT_TRUE(QTest::qWaitFor([&] { return std::ranges::all_of(state.queue->queueRows(), isMissing); }, 60000));
    EXPECT_EQ(named(), "Ann - Song 0") << "the whole drive is away";

    ASSERT_TRUE(QDir().mkpath(folder.path()));
    for (int song = 3; song < made.size(); ++song)
        ASSERT_TRUE(bringBack(song));
    ASSERT_TRUE(comesNext("Song 3")) << "both of Ann's songs and the first of Bob's are still away";
    start();
    EXPECT_EQ(onStage(), "Bob - Song 3");
    EXPECT_EQ(state.property("toastMessage"), "Passed over, for their files are missing: Ann - Song 0 and 2 more");
    listen(180), transport.finishCurrentPlayback();
    EXPECT_EQ(named(), "Cid - Song 4");

    ASSERT_TRUE(bringBack(0));
    ASSERT_TRUE(comesNext("Song 0")) << "Ann has kept her turn";
    start();
    EXPECT_EQ(onStage(), "Ann - Song 0");
}

TEST_F(Night, KnownNameSelectsTheSingerInsteadOfAddingAnother)
{
    EXPECT_TRUE(state.rotation->addSinger(" ANN  "));
    EXPECT_EQ(singers(), (QStringList{"Ann", "Bob"}));
    EXPECT_EQ(state.rotation->selectedSingerId(), ann);
    EXPECT_EQ(status(), "Ann is already in the singer rotation");
}

TEST_F(Night, UnconfirmedSessionAsksFirst)
{
    KestQtQuickOperatorState fresh;
    QSignalSpy asked(&fresh, &OperatorSignals::sessionConfirmationRequested);
    EXPECT_FALSE(fresh.rotation->addSinger("Ann"));
    EXPECT_EQ(asked.count(), 1);
}

TEST_F(Night, SelectionFollowsTheSingerThroughMovesAndUndo)
{
    const int cid = sing("Cid");
    state.rotation->moveSinger(2, -1);
    EXPECT_EQ(singers(), (QStringList{"Ann", "Cid", "Bob"}));
    state.rotation->moveSingerBefore(0, 9);
    EXPECT_EQ(singers(), (QStringList{"Cid", "Bob", "Ann"}));
    EXPECT_EQ(state.rotation->selectedSingerId(), cid);
    state.timeline->undo();
    EXPECT_EQ(singers(), (QStringList{"Ann", "Cid", "Bob"}));
    state.timeline->undo();
    state.timeline->redo();
    EXPECT_EQ(singers(), (QStringList{"Ann", "Cid", "Bob"}));
    EXPECT_EQ(state.rotation->selectedSingerId(), cid);
    EXPECT_EQ(status(), "Redid: Move singer");
}

TEST_F(Night, StateOfASingerIsAStepOfItsOwn)
{
    state.rotation->updateSingerState(0, " AWAY ");
    EXPECT_EQ(status(), "Ann marked away");
    state.rotation->updateSingerState(0, "away");
    EXPECT_EQ(status(), "Singer is already marked away");
    state.timeline->undo();
    EXPECT_EQ(state.rotation->singerState(ann), "Ready");
    EXPECT_EQ(status(), "Undid: Set singer state");
}

TEST_F(Night, SelectedSongsKeepTheirOrderWhereverTheyMove)
{
    queue(ann, {"a", "b", "c", "d", "e"});
    const QVariantList middle = ids({2, 1, 1});
    state.queue->moveQueueEntries(middle, 1);
    EXPECT_EQ(queued(ann).join(""), "adbce");
    state.queue->moveQueueEntriesToTop(middle);
    EXPECT_EQ(queued(ann).join(""), "bcade");
    state.queue->moveQueueEntriesToBottom(middle);
    EXPECT_EQ(queued(ann).join(""), "adebc");
    EXPECT_EQ(status(), "Moved 2 queued songs to bottom");
    state.queue->moveQueueEntriesBefore(middle, 1);
    EXPECT_EQ(queued(ann).join(""), "abcde");
    state.timeline->undo();
    EXPECT_EQ(queued(ann).join(""), "adebc");
}

TEST_F(Night, FinishedSongGoesToTheHistoryWhateverReplacesIt)
{
    const struct
    {
        const char *name;
        std::function<void()> replace;
    } cases[] = {
        {"load another", [&] { state.activation->activateQueueEntry(0); }},
        {"remove it", [&] { state.queue->removeQueueEntries({-1}); }},
        {"delete its singer", [&] { state.removedSingers->deleteSinger(EventReader(core).singerIndex(ann)); }},
        {"advance", [&] { state.transport->nextPerformance(); }},
    };
    QStringList expected;
    QSignalSpy asked(&state, &OperatorSignals::queueActivationConfirmationRequested);
    for (const auto &c : cases) {
        kest_core_reset_event(core);
        state.timeline->resetTimelineHistory();
        state.currentSong->performanceUnloaded();
        state.refreshPublishedState();
        ann = sing("Ann");
        queue(ann, {"first", "second"});
        singNext();
        EXPECT_TRUE(sung().isEmpty()) << c.name;
        c.replace();
        EXPECT_EQ(sung(), QStringList{"first"}) << c.name;
        EXPECT_FALSE(queued().contains("first")) << c.name;
        EXPECT_EQ(state.history->history(), QStringList{"Ann - first / Artist"}) << c.name;
        EXPECT_EQ(state.property("statisticsPlayCount"), 1) << c.name;
    }
    EXPECT_EQ(asked.count(), 0);
}

TEST_F(Night, PreviousGoesBackPastTheSongJustSung)
{
    queue(ann, {"first"});
    queue(bob, {"second"});
    singNext();
    singNext();
    state.nextPerformance->previousPerformance();
    EXPECT_EQ(loaded(), "first");
    EXPECT_EQ(sung(), QStringList{"second"});
}

TEST_F(Night, HistoryRowIsSungAgainByAnybody)
{
    queue(ann, {"first", "second", "third"});
    singNext();
    singNext();
    singNext();
    ASSERT_EQ(state.history->history(),
              (QStringList{"Ann - third / Artist", "Ann - second / Artist", "Ann - first / Artist"}));
    const int bobsIndex = EventReader(core).singerIndex(bob);

    state.history->reAddHistoryEntry(0, -1);
    EXPECT_EQ(status(), "Select a singer before re-adding history");
    state.history->reAddHistoryEntry(3, bobsIndex);
    state.history->reAddHistoryEntry(1, bobsIndex);
    EXPECT_EQ(queued(), QStringList{"second"});

    // The finished third song is filed on the way.
    state.history->replayHistoryEntry(2, bobsIndex);
    EXPECT_EQ(status(), "Replayed history entry");
    EXPECT_EQ(loaded(), "first");
    EXPECT_EQ(kest_core_current_singer_id(core), bob);
    EXPECT_EQ(state.transport->playbackStatus(), "playing");
    EXPECT_EQ(sung(), (QStringList{"first", "second", "third"}));

    state.history->replayHistoryEntry(0, EventReader(core).singerIndex(ann));
    EXPECT_EQ(loaded(), "third");
    EXPECT_EQ(queued(bob), (QStringList{"first", "second"})) << "an interrupted song is first again";
    EXPECT_EQ(state.property("undoCount"), 0);
}

TEST_F(Night, HistoryRowsFollowTheNewestTwoThousand)
{
    const auto file = [&](int number) {
        kest_core_restore_history_entry(core, song(QString::number(number % 7)), ann, "Ann", number);
    };
    for (int number = 1; number < 2000; ++number)
        file(number);
    const struct
    {
        const char *name;
        std::function<void()> change;
        int kept;
    } cases[] = {
        {"first rows", [] {}, 0},
        {"past the limit", [&] { file(2000), file(2001), file(2002); }, 1997},
        {"the newest is taken back", [&] { kest_core_previous(core); }, 0},
        {"one more", [&] { file(2003); }, 1999},
    };
    for (const auto &c : cases) {
        c.change();
        state.refreshPublishedState();
        HistoryPanel fresh(state, state);
        state.made.pop_back(); // the night goes on without it
        fresh.rebuildHistoryRows();
        EXPECT_TRUE(state.history->historyRows() == fresh.historyRows()) << c.name;
        EXPECT_TRUE(state.history->history() == fresh.history()) << c.name;
        EXPECT_EQ(state.history->historyRowsKept(), c.kept) << c.name;
    }
    EXPECT_EQ(state.history->historyRows().size(), 2000);
}

TEST_F(Night, LoadedSongIsGivenUpOnlyAfterAQuestion)
{
    queue(ann, {"one", "two", "three"});
    const auto queuedAt = [&] { return state.queue->queueRows().first().toMap()["queuedAt"].toDouble(); };
    const double queuedFirst = queuedAt();
    EXPECT_GT(queuedFirst, 0);
    state.activation->activateQueueEntry(0);
    EXPECT_EQ(loaded(), "one");
    QSignalSpy asked(&state, &OperatorSignals::queueActivationConfirmationRequested);
    state.activation->activateQueueEntry(1);
    ASSERT_EQ(asked.count(), 1);
    EXPECT_EQ(loaded(), "one");
    state.activation->confirmQueueActivation();
    EXPECT_EQ(loaded(), "three");
    EXPECT_EQ(queued(), (QStringList{"one", "two"}));
    EXPECT_EQ(queuedAt(), queuedFirst);
    state.activation->confirmQueueActivation();
    EXPECT_EQ(status(), "The queue or current performance changed. Nothing was loaded.");
}

TEST_F(Night, PlaysTheFirstSongThatIsStillInTheLibrary)
{
    state.queueing->queueSongIdsForSinger({.songIds = {99, song("one"), song("two")}, .singerId = ann, .playNow = true},
                                          false);
    EXPECT_EQ(loaded(), "one");
    EXPECT_EQ(queued(), QStringList{"two"});
}

TEST_F(Night, SafetyModeAsksBeforeADuplicate)
{
    state.windows->setSafetyMode(true);
    queue(ann, {"hit"});
    QSignalSpy asked(&state, &OperatorSignals::duplicateQueueConfirmationRequested);
    state.queueing->request({{song("hit")}, bob});
    EXPECT_EQ(asked.count(), 0);
    state.queueing->request({{song("hit"), song("new")}, ann});
    ASSERT_EQ(asked.count(), 1);
    EXPECT_EQ(queued(ann).size(), 1);
    state.duplicates->confirmDuplicateQueueAction();
    state.duplicates->confirmDuplicateQueueAction();
    EXPECT_EQ(queued(ann), (QStringList{"hit", "hit", "new"}));
}

TEST_F(Night, SkippedSingerIsReadyAgainAtTheEnd)
{
    const int cid = sing("Cid");
    queue(ann, {"a"});
    queue(cid, {"c"});
    state.rotation->updateSingerState(0, "skipped");
    ASSERT_TRUE(state.nextPerformance->advanceRotation());
    EXPECT_EQ(loaded(), "c");
    EXPECT_EQ(singers(), (QStringList{"Bob", "Cid", "Ann"}));
    EXPECT_EQ(state.rotation->singerState(ann), "Ready");
    state.timeline->undo();
    EXPECT_EQ(status(), "Nothing to undo");
}

TEST_F(Night, NewSingerInheritsNoStateFromLastNight)
{
    state.rotation->marks.singerStates.insert(3, "Away");
    state.refreshPublishedState();
    EXPECT_EQ(state.rotation->singerState(kest_core_add_singer(core, "Cid")), "Ready");
}

TEST_F(Night, SongBroughtBackByUndoIsSungNotFiled)
{
    queue(ann, {"a"});
    queue(bob, {"b"});
    state.activation->activateQueueEntry(0);
    state.queue->removeQueueEntries({-1});
    EXPECT_EQ(loaded(), "");
    state.timeline->undo();
    state.rotation->setSelectedSingerIndex(1);
    state.transport->playPause();
    EXPECT_EQ(loaded(), "a");
    EXPECT_TRUE(sung().isEmpty());
}

TEST_F(Night, RowsShowTheLiveSingerFirstAndTheirQueue)
{
    queue(ann, {"a", "aa"});
    queue(bob, {"b"});
    state.activation->requestQueueEntryActivation(2, true);
    state.waitTimes->rotationProjectionTick();
    const QVariantMap first = state.rotation->singerRows().first().toMap();
    EXPECT_EQ(first["name"], "Bob");
    EXPECT_EQ(first["badge"], "LIVE");
    EXPECT_EQ(first["coreIndex"], 1);
    state.rotation->setSelectedSingerIndex(1);
    const QVariantMap playing = state.queue->selectedSingerQueueRows().first().toMap();
    EXPECT_TRUE(playing["playing"].toBool());
    EXPECT_EQ(playing["title"], "b");
}
