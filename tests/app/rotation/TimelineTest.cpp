// Every edit of the rotation and the queues can be taken back and made again.
#include "EventFixture.h"

#include "rotation/NextPerformance.h"
#include "rotation/RemovedSingers.h"

#include <random>

using namespace kest::qtquick;

namespace {

struct Timeline : kest::test::Event
{
    /// All that the operator sees of rotation and queues.
    std::string shown() const
    {
        const EventReader event(core);
        const SingerRotation &rotation = *state.rotation;
        QStringList lines{u"selected %1"_s.arg(rotation.selectedSingerId()), u"loaded "_s + loaded()};
        if (const auto next = state.nextPerformance->songToStart())
            lines.append(u"next %1: %2"_s.arg(next->singer.name, next->song.title));
        for (const Singer &singer : event.singers())
            lines.append(u"%1 %2, %3, %4"_s.arg(singer.id)
                             .arg(singer.name, rotation.singerState(singer.id))
                             .arg(rotation.marks.singerEnteredAt.value(singer.id)));
        for (const QueueEntry &entry : event.queue())
            lines.append(u"%1 %2: %3, %4"_s.arg(entry.id)
                             .arg(entry.singer.name, entry.song.title)
                             .arg(rotation.marks.queueEntryQueuedAt.value(entry.id)));
        return lines.join(u'\n').toStdString();
    }
};

} // namespace

TEST_F(Timeline, EveryStepIsTakenBackAndMadeAgain)
{
    std::mt19937 dice(11);
    const auto below = [&](int count) { return int(dice() % unsigned(std::max(count, 1))); };
    const EventReader event(core);
    SingerRotation &rotation = *state.rotation;
    SongQueue &songs = *state.queue;
    int made = 0;
    const auto anySinger = [&] { return below(event.singerCount()); };
    const auto anySong = [&] { return below(event.queueCount()); };
    const auto someSongs = [&] {
        QVariantList ids;
        for (int i = below(4); i >= 0; --i)
            ids.append(kest_core_queue_id(core, anySong()));
        return ids;
    };
    const auto addSongs = [&] {
        QStringList titles;
        for (int i = below(3); i >= 0; --i)
            titles.append(u"Song %1"_s.arg(++made));
        queue(event.singerIdAt(anySinger()), titles);
    };
    const std::function<void()> edits[] = {
        addSongs,
        addSongs,
        addSongs,
        [&] { rotation.addSinger(u"Singer %1"_s.arg(++made)); },
        [&] { rotation.renameSinger(anySinger(), u"Name %1"_s.arg(++made)); },
        [&] { rotation.moveSinger(anySinger(), below(2) ? 1 : -1); },
        [&] { rotation.moveSingerBefore(anySinger(), below(event.singerCount() + 1)); },
        [&] { rotation.updateSingerState(anySinger(), QStringList{"Ready", "Away", "Skipped"}[below(3)]); },
        [&] { rotation.setSelectedSingerIndex(below(event.singerCount() + 1) - 1); },
        [&] { event.singerCount() > 3 ? state.removedSingers->deleteSinger(anySinger()) : void(); },
        [&] { below(3) ? void() : state.removedSingers->clearSingerQueue(anySinger()); },
        [&] { songs.moveQueueEntry(anySong(), below(2) ? 1 : -1); },
        [&] { songs.moveQueueEntries(someSongs(), below(2) ? 1 : -1); },
        [&] { songs.moveQueueEntryBefore(anySong(), below(event.queueCount() + 1)); },
        [&] { songs.moveQueueEntriesBefore(someSongs(), below(event.queueCount() + 1)); },
        [&] { songs.moveQueueEntryToTop(anySong()); },
        [&] { songs.moveQueueEntriesToTop(someSongs()); },
        [&] { songs.moveQueueEntriesToBottom(someSongs()); },
        [&] { songs.moveQueueEntryToSinger(anySong(), anySinger()); },
        [&] { songs.removeQueueEntry(anySong()); },
        [&] { songs.removeQueueEntries(someSongs()); },
    };
    for (const char *name : {"Ann", "Bob", "Cid", "Dee"})
        queue(sing(name), {u"First"_s, u"Second"_s});
    ASSERT_TRUE(state.nextPerformance->advanceRotation());
    state.refreshPublishedState();

    struct Step
    {
        std::string before, after;
    };
    QList<Step> steps;
    while (steps.size() < 400) {
        const std::string before = shown();
        edits[below(std::size(edits))]();
        if (state.timeline->undoCount() == steps.size() + 1)
            steps.append({before, shown()});
        ASSERT_EQ(state.timeline->undoCount(), steps.size()) << status().toStdString();
    }
    for (qsizetype at = steps.size() - 1; at >= 0; --at) {
        state.timeline->undo();
        ASSERT_EQ(shown(), steps[at].before) << at << ' ' << status().toStdString();
    }
    EXPECT_EQ(state.timeline->undoCount(), 0);
    for (const Step &step : std::as_const(steps)) {
        state.timeline->redo();
        ASSERT_EQ(shown(), step.after) << status().toStdString();
    }
    EXPECT_EQ(state.timeline->redoCount(), 0);
}
