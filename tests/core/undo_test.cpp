#include "core/src/show/operator_history.h"
#include "core/src/show/show_state.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace kest::core;

namespace {

constexpr auto absent = std::nullopt;

std::vector<Singer> singers(std::initializer_list<std::int32_t> ids)
{
    std::vector<Singer> list;
    for (const std::int32_t id : ids)
        list.push_back({id, "S" + std::to_string(id)});
    return list;
}

TEST(ListDelta, HoldsOnlyWhatChanged)
{
    const Singer nine{9, "S9"};
    const Singer four{4, "S4"};
    const struct
    {
        std::vector<Singer> older, newer;
        ListDelta<Singer> delta;
    } cases[] = {
        {singers({3, 5, 7}), singers({5, 7, 3}), {{{0, 3, 5}, {3, 5, 0}, {7, 0, 3}}, {}}},
        {singers({3, 5, 7}), singers({7, 3, 5}), {{{0, 3, 7}, {5, 7, 0}, {7, 0, 3}}, {}}},
        {singers({3, 5}), singers({3, 5, 9}), {{{5, 0, 9}, {9, absent, 0}}, {{9, absent, nine}}}},
        {singers({4}), {}, {{{0, 4, 0}, {4, 0, absent}}, {{4, four, absent}}}},
        {singers({3, 4}), {{3, "S3"}, {4, "Four"}}, {{}, {{4, four, Singer{4, "Four"}}}}},
        {{}, {}, {}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(diffSingers(c.older, c.newer), c.delta) << testing::PrintToString(&c - cases);
}

TEST(ListDelta, NeedsUniquePositiveIds)
{
    for (const std::vector<Singer> &bad :
         {singers({0}), singers({-4, 1}), singers({1, 2, 1}), singers({2000000, 1, 1})}) {
        EXPECT_THROW(diffSingers(bad, singers({5})), std::runtime_error);
        EXPECT_THROW(diffSingers(singers({5}), bad), std::runtime_error);
        EXPECT_NO_THROW(diffSingers(bad, bad));
    }
}

/// Whatever two states look like, the step between them leads there and back, and nowhere else.
TEST(HistoryStep, LeadsThereAndBack)
{
    std::mt19937 random(7);
    const auto below = [&](std::uint32_t limit) { return static_cast<std::int32_t>(random() % limit); };
    const auto randomSnapshot = [&] {
        HistorySnapshot snapshot;
        std::vector<std::int32_t> ids{1, 2, 3, 4, 5, 6};
        std::shuffle(ids.begin(), ids.end(), random);
        ids.resize(below(7));
        for (const std::int32_t id : ids) {
            snapshot.singers.push_back({id, below(4) ? "same" : "other"});
            snapshot.queue.push_back({id, below(2) + 1, 1});
        }
        if (below(2))
            snapshot.current = QueueEntryRef{below(3) + 10, 1, 1};
        return snapshot;
    };
    for (int i = 0; i < 2000; ++i) {
        const HistorySnapshot older = randomSnapshot();
        const HistorySnapshot newer = randomSnapshot();
        const HistoryStep step = stepBetween(older, newer);
        const auto forward = applyStep(older, step, ApplyDirection::forward);
        const auto backward = applyStep(newer, step, ApplyDirection::backward);
        ASSERT_TRUE(forward && forward->sameContent(newer));
        ASSERT_TRUE(backward && backward->sameContent(older));
        if (older.singers.size() != newer.singers.size()) {
            EXPECT_FALSE(applyStep(newer, step, ApplyDirection::forward)) << "the step was not recorded here";
        }
    }
}

class Undo : public testing::Test
{
protected:
    Undo()
    {
        song = state.addSong({0, "/m/one.mp3", "One"});
        edit([&] { ann = state.addSinger("Ann"); });
        edit([&] { entry = state.enqueue(song, ann); });
    }

    template <typename Edit>
    bool edit(Edit run)
    {
        EXPECT_TRUE(history.begin(state));
        run();
        return history.commit(state);
    }

    ShowState state;
    OperatorHistory history;
    std::int32_t song = 0;
    std::int32_t ann = 0;
    std::int32_t entry = 0;
};

TEST_F(Undo, GoesBackAndForthButNeverReusesAnId)
{
    EXPECT_EQ(history.undoCount(), 2u);
    ASSERT_TRUE(history.undo(state));
    EXPECT_TRUE(state.queueList().empty());
    state.addSong({0, "/m/one.mp3", "Uno"});
    ASSERT_TRUE(history.redo(state));
    ASSERT_EQ(state.queueList().size(), 1u);
    EXPECT_EQ(state.queueList()[0].id, entry);
    EXPECT_EQ(state.queueList()[0].song.title, "Uno") << "a rebuilt entry shows the library's present texts";
    EXPECT_FALSE(history.redo(state));

    history.undo(state);
    history.undo(state);
    EXPECT_TRUE(state.singerList().empty());
    EXPECT_EQ(state.addSinger("Ben"), ann + 1);
}

TEST_F(Undo, OnlyAChangeMakesAStep)
{
    history.undo(state);
    EXPECT_FALSE(edit([] {}));
    EXPECT_EQ(history.redoCount(), 1u);
    EXPECT_FALSE(edit([&] { state.removeQueuedEntry(state.enqueue(song, ann)); }));
    EXPECT_FALSE(history.transactionOpen());
    EXPECT_EQ(history.redoCount(), 1u) << "a used-up id is no change";
    EXPECT_TRUE(edit([&] { state.addSinger("Ben"); }));
    EXPECT_EQ(history.redoCount(), 0u);
}

TEST_F(Undo, AnEditOutsideDiscardsTheSteps)
{
    state.addSinger("Ben");
    EXPECT_FALSE(history.undo(state));
    EXPECT_EQ(history.undoCount(), 0u);

    edit([&] { state.addSinger("Cleo"); });
    history.begin(state);
    state.addSinger("Dan");
    history.cancel();
    EXPECT_EQ(history.undoCount(), 1u);
    EXPECT_TRUE(history.begin(state));
    EXPECT_EQ(history.undoCount(), 0u);
    EXPECT_FALSE(history.begin(state));
    EXPECT_FALSE(history.undo(state));
    EXPECT_TRUE(history.transactionOpen());
}

TEST_F(Undo, LeavesASongAloneWhileItPlays)
{
    edit([&] { state.activateQueuedEntry(entry); });
    state.play();
    EXPECT_FALSE(history.undo(state));
    state.pause();
    EXPECT_FALSE(history.undo(state));
    state.stop();
    EXPECT_TRUE(history.undo(state));
    EXPECT_FALSE(state.currentEntry());
    EXPECT_EQ(state.queueList().size(), 1u);
}

TEST_F(Undo, CannotBringBackASongThatLeftTheLibrary)
{
    edit([&] { state.removeQueuedEntry(entry); });
    state.changeLibrary({}, LibraryChange::replace);
    EXPECT_FALSE(history.undo(state));
    EXPECT_EQ(history.undoCount(), 3u);
    EXPECT_TRUE(state.queueList().empty());
}

TEST_F(Undo, KeepsTheNewestSteps)
{
    for (int i = 0; i < 600; ++i)
        edit([&] { state.renameSinger(ann, "Ann " + std::to_string(i)); });
    EXPECT_EQ(history.undoCount(), 512u);

    // Two names of 32 MiB a step: the third step is one too many.
    for (const char letter : {'a', 'b', 'c'})
        edit([&] { state.renameSinger(ann, std::string(32 << 20, letter)); });
    EXPECT_LE(history.deltaBytes(), OperatorHistory::maxStepBytes);
    EXPECT_EQ(history.undoCount(), 1u);

    history.clear();
    EXPECT_EQ(history.residentBytes(), 0u);
}

TEST(Snapshot, IsWrittenBackWholeOrNotAtAll)
{
    ShowState state;
    const std::int32_t song = state.addSong({0, "/m/one.mp3", "One"});
    const HistorySnapshot good{9, 9, {{5, "  Ann\tLee "}}, {{3, 5, song}}, QueueEntryRef{4, 5, song}};
    const auto broken = [&](auto damage) {
        HistorySnapshot snapshot = good;
        damage(snapshot);
        return snapshot;
    };
    for (const HistorySnapshot &bad : {
             broken([](auto &s) { s.singers[0].name = " \x01"; }),
             broken([](auto &s) { s.singers.push_back(s.singers[0]); }),
             broken([](auto &s) { s.queue[0].singerId = 6; }),
             broken([](auto &s) { s.queue[0].songId = 99; }),
             broken([](auto &s) { s.current->id = 3; }),
             broken([](auto &s) { s.nextSingerId = 5; }),
             broken([](auto &s) { s.nextQueueEntryId = 4; }),
         }) {
        EXPECT_FALSE(state.applyHistorySnapshot(bad));
        EXPECT_TRUE(state.singerList().empty() && state.queueList().empty() && !state.currentEntry());
    }
    ASSERT_TRUE(state.applyHistorySnapshot(good));
    EXPECT_EQ(state.queueList()[0].singerName, "Ann Lee");
    state.play();
    EXPECT_FALSE(state.applyHistorySnapshot(broken([](auto &s) { s.current.reset(); })));
    EXPECT_EQ(state.addSinger("Ben"), 9);
}

} // namespace
