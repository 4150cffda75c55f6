#include "core/src/show/show_state.h"

#include "core/src/show/history_step.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace kest::core;

namespace {

std::vector<std::int32_t> idsOf(const auto &records)
{
    std::vector<std::int32_t> ids;
    for (const auto &record : records)
        ids.push_back(record.id);
    return ids;
}

using Ids = std::vector<std::int32_t>;

Song songAt(std::string path, std::string title = "")
{
    return {0, std::move(path), std::move(title)};
}

/// Singers Ann (1) and Ben (2), three songs, and the queue Ann, Ben, Ann, Ben, Ann with the entries 1 to 5.
class Show : public testing::Test
{
protected:
    Show()
    {
        ann = state.addSinger("Ann");
        ben = state.addSinger("Ben");
        for (const char *path : {"/m/one.mp3", "/m/two.mp3", "/m/three.mp3"})
            songs.push_back(state.addSong(songAt(path, path + 3)));
        for (int i = 0; i < 5; ++i)
            state.enqueue(songs[i % 3], i % 2 == 0 ? ann : ben);
    }

    std::int32_t currentId() const { return state.currentEntry() ? state.currentEntry()->id : 0; }

    ShowState state;
    std::int32_t ann = 0;
    std::int32_t ben = 0;
    Ids songs;
};

TEST_F(Show, SingersKeepTheirSongsInStep)
{
    EXPECT_EQ(state.addSinger("  Cleo\t"), 3);
    EXPECT_EQ(state.singerList().back().name, "Cleo");
    state.addSinger(" \n ");
    EXPECT_EQ(state.singerList().back().name, "Singer");

    state.activateQueuedEntry(1);
    EXPECT_FALSE(state.renameSinger(ann, "   "));
    ASSERT_TRUE(state.renameSinger(ann, "Anna"));
    EXPECT_EQ(state.currentEntry()->singerName, "Anna");
    EXPECT_EQ(state.queueList()[1].singerName, "Anna");

    state.advanceForSinger(ann);
    state.renameSinger(ann, "Ann");
    EXPECT_EQ(state.historyList().front().singerName, "Anna") << "the past keeps its names";

    state.play();
    ASSERT_TRUE(state.deleteSinger(ann));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{2, 4}));
    EXPECT_FALSE(state.currentEntry());
    EXPECT_EQ(state.playbackStatus(), PlaybackStatus::stopped);
    EXPECT_EQ(state.historyList().size(), 1u);
}

TEST_F(Show, SingersMoveWithinTheRotation)
{
    state.addSinger("Cleo");
    const struct
    {
        std::int32_t singer, before;
        bool moved;
        Ids order;
    } cases[] = {
        {1, 3, true, {2, 1, 3}}, {3, 2, true, {3, 2, 1}},  {3, 0, true, {2, 1, 3}},
        {5, 5, true, {2, 1, 3}}, {1, 9, false, {2, 1, 3}}, {9, 1, false, {2, 1, 3}},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(state.moveSingerBefore(c.singer, c.before), c.moved);
        EXPECT_EQ(idsOf(state.singerList()), c.order) << c.singer << " before " << c.before;
    }
}

TEST_F(Show, EntriesMoveAmongTheirSingersPlaces)
{
    EXPECT_TRUE(state.moveQueuedEntry(1, 5));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{3, 2, 1, 4, 5}));
    EXPECT_FALSE(state.moveQueuedEntry(2, -1)) << "another singer's entry stands before it";
    EXPECT_FALSE(state.moveQueuedEntry(3, 0));

    EXPECT_TRUE(state.moveQueuedEntryToTop(5));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{5, 2, 3, 4, 1}));
    EXPECT_FALSE(state.moveQueuedEntryToTop(5));

    EXPECT_TRUE(state.moveQueuedEntryToSingerBefore(5, ben, 4));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{2, 3, 5, 4, 1}));
    EXPECT_EQ(state.queueList()[2].singerName, "Ben");
    EXPECT_TRUE(state.moveQueuedEntryToSingerBefore(3, ben, 0));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{2, 5, 4, 3, 1}));
    EXPECT_FALSE(state.moveQueuedEntryToSingerBefore(2, ann, 4)) << "the anchor belongs to somebody else";
    EXPECT_TRUE(state.moveQueuedEntryToSingerBefore(99, ann, 99));
    EXPECT_FALSE(state.moveQueuedEntryToSingerBefore(2, 99, 0));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{2, 5, 4, 3, 1}));
}

TEST_F(Show, AnEveningRunsForwardsAndBack)
{
    ASSERT_TRUE(state.activateQueuedEntry(3));
    state.play();
    ASSERT_TRUE(state.activateQueuedEntry(2));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{3, 1, 4, 5})) << "the displaced performance waits in front";
    EXPECT_EQ(state.playbackStatus(), PlaybackStatus::stopped);

    ASSERT_TRUE(state.advanceForSinger(ben));
    EXPECT_EQ(currentId(), 4);
    EXPECT_FALSE(state.advanceForSinger(ben)) << "nothing is left for Ben";
    EXPECT_EQ(currentId(), 4) << "so the loaded performance is not recorded";

    ASSERT_TRUE(state.advance());
    EXPECT_EQ(currentId(), 3);
    EXPECT_EQ(idsOf(state.historyList()), (Ids{1, 2}));

    ASSERT_TRUE(state.previous());
    EXPECT_EQ(currentId(), 6) << "a performance that comes back is a new entry";
    EXPECT_EQ(idsOf(state.queueList()), (Ids{3, 1, 5}));
    EXPECT_EQ(idsOf(state.historyList()), (Ids{1}));

    state.play();
    ASSERT_TRUE(state.replayHistoryEntry(1, ann));
    EXPECT_EQ(idsOf(state.queueList()), (Ids{6, 3, 1, 5}));
    EXPECT_EQ(state.currentEntry()->singerName, "Ann");
    state.play();
    ASSERT_TRUE(state.replayHistoryEntry(1, ann)) << "it is loaded already";
    EXPECT_EQ(currentId(), 7);
    EXPECT_EQ(state.playbackStatus(), PlaybackStatus::stopped);
}

TEST_F(Show, TheLastSongIsRecordedThoughNothingFollows)
{
    state.activateQueuedEntry(1);
    state.clearQueue();
    state.play();
    EXPECT_FALSE(state.advance());
    EXPECT_FALSE(state.currentEntry());
    EXPECT_EQ(state.playbackStatus(), PlaybackStatus::stopped);
    ASSERT_EQ(state.historyList().size(), 1u);
    EXPECT_GT(state.historyList()[0].playedAt, 1.7e9);
}

TEST_F(Show, PreviousPassesOverWhatCannotBeSungAgain)
{
    state.activateQueuedEntry(1);
    state.activateQueuedEntry(2);
    state.advanceForSinger(ann); // Ben's song is history
    state.advanceForSinger(ann); // and Ann's
    state.clearCurrent();
    state.deleteSinger(ann);
    ASSERT_TRUE(state.previous());
    EXPECT_EQ(state.currentEntry()->singerId, ben);
    EXPECT_EQ(idsOf(state.historyList()), (Ids{2})) << "the skipped performance stays";
}

TEST_F(Show, AFullQueueRefusesWhatWouldMakeItLonger)
{
    while (state.queueList().size() < ShowState::maxQueueEntries)
        ASSERT_NE(state.enqueue(songs[0], ann), 0);
    EXPECT_EQ(state.enqueue(songs[0], ann), 0);
    EXPECT_EQ(state.enqueueForSingerName(songs[0], "Cleo"), 0);
    EXPECT_EQ(state.singerList().size(), 2u);

    state.restoreHistoryEntry(songs[1], ben, "", 5);
    state.restoreCurrent(songs[0], ann);
    EXPECT_FALSE(state.previous());
    EXPECT_FALSE(state.replayHistoryEntry(1, ben));
    EXPECT_TRUE(state.activateQueuedEntry(5)) << "one in, one out";
    EXPECT_EQ(state.queueList().size(), ShowState::maxQueueEntries);
}

TEST_F(Show, AFullHistoryForgetsTheOldest)
{
    for (std::size_t i = 0; i < ShowState::maxHistoryEntries; ++i)
        ASSERT_TRUE(state.restoreHistoryEntry(songs[0], ann, "", 1));
    ASSERT_TRUE(state.restoreHistoryEntry(songs[1], ann, "", 2));
    EXPECT_EQ(state.historyList().size(), ShowState::maxHistoryEntries);
    EXPECT_EQ(state.historyList().front().id, 2);
    EXPECT_EQ(state.historyList().back().id, 100001);
}

TEST_F(Show, TheSameNameTwiceIsTwoSingers)
{
    EXPECT_NE(state.enqueueForSingerName(songs[0], "Ann"), 0);
    EXPECT_EQ(state.queueList().back().singerId, 3);
    EXPECT_EQ(state.enqueueForSingerName(99, "Cleo"), 0);
    EXPECT_EQ(state.addSinger("Dan"), 4);
}

TEST_F(Show, RestoredHistoryFindsItsSongOrKeepsItsTexts)
{
    const double nan = std::numeric_limits<double>::quiet_NaN();
    const double infinity = std::numeric_limits<double>::infinity();
    EXPECT_FALSE(state.restoreHistoryEntryForPath(songAt(""), ann, "", 1));
    EXPECT_FALSE(state.restoreHistoryEntryForPath(songAt("/x"), -1, "", 1));
    for (const double playedAt : {-1.0, nan, infinity})
        EXPECT_FALSE(state.restoreHistoryEntryForPath(songAt("/x"), ann, "", playedAt));

    const struct
    {
        const char *path, *title;
        std::int32_t songId;
        const char *kept;
    } cases[] = {
        {"/m/two.mp3", "other", songs[1], "two.mp3"},
        {"D:\\Songs\\My Song.mp3", "", 0, "My Song"},
        {"/gone/", "", 0, "Unknown song"},
        {"/gone/a.mp3", "Given", 0, "Given"},
    };
    for (const auto &c : cases) {
        ASSERT_TRUE(state.restoreHistoryEntryForPath(songAt(c.path, c.title), 0, "", 1));
        EXPECT_EQ(state.historyList().back().song.id, c.songId);
        EXPECT_EQ(state.historyList().back().song.title, c.kept);
        EXPECT_EQ(state.historyList().back().singerName, "Singer");
    }
    EXPECT_EQ(state.songList().size(), 3u);
}

TEST_F(Show, OnlyFiniteVolumesCount)
{
    EXPECT_EQ(state.musicVolume(), 0.85);
    const double nan = std::numeric_limits<double>::quiet_NaN();
    const double infinity = std::numeric_limits<double>::infinity();
    for (const auto &[given, kept] : {std::pair{1.7, 1.0}, {nan, 1.0}, {-0.2, 0.0}, {infinity, 0.0}, {0.3, 0.3}}) {
        state.setMusicVolume(given);
        EXPECT_EQ(state.musicVolume(), kept);
    }
}

TEST_F(Show, AResetForgetsTheEventButNoId)
{
    state.activateQueuedEntry(1);
    state.play();
    state.resetEvent();
    EXPECT_TRUE(state.singerList().empty() && state.queueList().empty() && state.historyList().empty());
    EXPECT_FALSE(state.currentEntry());
    EXPECT_FALSE(state.play());
    EXPECT_EQ(state.songList().size(), 3u);
    EXPECT_EQ(state.addSinger("Ann"), 3);
}

TEST_F(Show, AKnownPathKeepsItsIdInANewLibrary)
{
    state.changeLibrary({songAt("/m/new.mp3"), songAt("/m/two.mp3", "first"), songAt(""), songAt("/m/two.mp3", "last")},
                        LibraryChange::replace);
    EXPECT_EQ(idsOf(state.songList()), (Ids{4, songs[1]}));
    EXPECT_EQ(state.findSongById(songs[1])->title, "last");
    EXPECT_EQ(state.findSongByPath("/m/new.mp3")->id, 4);
    EXPECT_EQ(state.findSongByPath("/m/one.mp3"), nullptr);

    state.changeLibrary({songAt("/m/one.mp3"), songAt("/m/two.mp3", "again")}, LibraryChange::extend);
    EXPECT_EQ(idsOf(state.songList()), (Ids{4, songs[1], 5})) << "a path that comes back is a new song";
    EXPECT_EQ(state.findSongById(songs[1])->title, "again");
}

TEST_F(Show, QueueAndHistoryFollowTheLibrary)
{
    state.activateQueuedEntry(1);
    state.advanceForSinger(ben);
    state.restoreHistoryEntry(songs[1], ann, "", 1);
    state.addSong(songAt("/m/one.mp3")); // clears the title: a later load must cope with a nameless history entry
    state.restoreHistoryEntry(songs[0], ann, "", 1);
    state.play();

    state.changeLibrary({songAt("/m/three.mp3", "Three")}, LibraryChange::replace);
    EXPECT_EQ(idsOf(state.queueList()), (Ids{3}));
    EXPECT_EQ(state.queueList()[0].song, *state.findSongById(songs[2]));
    EXPECT_FALSE(state.currentEntry());
    EXPECT_EQ(state.playbackStatus(), PlaybackStatus::stopped);
    ASSERT_EQ(state.historyList().size(), 3u);
    for (const auto &[index, title] : {std::pair{0, "one.mp3"}, {1, "two.mp3"}, {2, "one"}}) {
        EXPECT_EQ(state.historyList()[index].song.id, 0);
        EXPECT_EQ(state.historyList()[index].song.title, title);
    }
}

TEST_F(Show, AReloadCanKeepWhatTheQueueNeeds)
{
    state.clearQueue();
    state.enqueue(songs[0], ann);
    state.restoreCurrent(songs[2], ben);
    state.play();
    state.changeLibrary({songAt("/m/new.mp3")}, LibraryChange::replaceKeepingQueue);
    EXPECT_EQ(idsOf(state.songList()), (Ids{4, songs[0], songs[2]}));
    EXPECT_EQ(state.findSongById(songs[2])->path, "/m/three.mp3");
    EXPECT_EQ(state.queueList().size(), 1u);
    EXPECT_EQ(state.playbackStatus(), PlaybackStatus::playing);
}

TEST(SongLibrary, WithoutFreeIdsOnlyKnownPathsAreTaken)
{
    ShowState state(SongLibrary(IdCounter{IdCounter::lastId}));
    EXPECT_EQ(state.addSong(songAt("/last")), IdCounter::lastId);
    EXPECT_EQ(state.addSong(songAt("/more")), 0);
    EXPECT_EQ(state.addSong(songAt("/last", "Last")), IdCounter::lastId);
    for (const LibraryChange change : {LibraryChange::extend, LibraryChange::replace}) {
        EXPECT_THROW(state.changeLibrary({songAt("/last"), songAt("/more")}, change), std::overflow_error);
        ASSERT_EQ(state.songList().size(), 1u);
        EXPECT_EQ(state.songList()[0].title, "Last");
    }
}

TEST(SongLibrary, CountsProviderCodes)
{
    SongLibrary library;
    const struct
    {
        const char *path, *provider;
        bool taken;
        std::size_t count;
    } cases[] = {{"/a", "abc", true, 1}, {"/b", "ABCD", false, 1}, {"/b", "a-b", false, 1},
                 {"/b", "SC", true, 2},  {"/a", "", true, 1},      {"/a", "zm", true, 2}};
    for (const auto &c : cases) {
        EXPECT_EQ(library.put({.path = c.path, .karaokeProvider = c.provider}) != 0, c.taken);
        EXPECT_EQ(library.providerCount(), c.count);
    }
    EXPECT_EQ(library.findByPath("/a")->karaokeProvider, "ZM");
}

TEST(SongLibrary, AReaderKeepsTheLibraryItBorrowed)
{
    ShowState state;
    state.addSong(songAt("/a"));
    const auto borrowed = state.library();
    state.addSong(songAt("/b"));
    state.addSong(songAt("/a", "A"));
    EXPECT_EQ(borrowed->songs().size(), 1u);
    EXPECT_EQ(borrowed->songs()[0].title, "");
    EXPECT_EQ(state.songList().size(), 2u);
}

} // namespace
