// What an undo step costs in a very long night: 10,000 singers and 100,000 queued songs.
// The baseline is the least any step must do: copy names and ids twice, before the edit and after it.

#include "benchmarks/timing.h"
#include "core/src/show/operator_history.h"
#include "core/src/show/show_state.h"

#include <cstdio>

using namespace kest::core;

int main()
{
    ShowState state;
    const std::int32_t song = state.addSong({0, "/music/Artist - Title of a usual length.mp3", "Title", "Artist"});
    for (int i = 1; i <= 10000; ++i)
        state.addSinger("Singer number " + std::to_string(i));
    for (int i = 0; i < 99000; ++i)
        state.enqueue(song, i % 10000 + 1);

    const double baseline = typicalMilliseconds(51, [&] {
        for (int copy = 0; copy < 2; ++copy) {
            const std::vector<Singer> singers = state.singerList();
            std::vector<QueueEntryRef> queue;
            queue.reserve(state.queueList().size());
            for (const QueueEntry &entry : state.queueList())
                queue.push_back({entry.id, entry.singerId, entry.song.id});
        }
    });
    std::printf("bare copies %.2f ms\n", baseline);

    OperatorHistory history;
    int number = 0;
    const auto report = [&](const char *name, auto edit) {
        double editing = 0;
        const double time = typicalMilliseconds(51, [&] {
            history.begin(state);
            editing = milliseconds(edit);
            history.commit(state);
        });
        std::printf("%-20s begin and commit %.2f ms, %.1f times the copies (edit %.2f ms)\n", name, time - editing,
                    (time - editing) / baseline, editing);
    };
    report("queue a song", [&] { state.enqueue(song, 5); });
    report("rename a singer", [&] { state.renameSinger(5000, "Name " + std::to_string(++number)); });
    report("move a song", [&] { state.moveQueuedEntry(50005, ++number % 2 ? 1 : -1); });
    report("move a singer", [&] { state.moveSingerBefore(9000, ++number % 2 ? 10 : 0); });
    report("remove a song", [&] { state.removeQueuedEntry(++number); });
    const double undo = typicalMilliseconds(21, [&] { history.undo(state); });
    std::printf("%-20s %.2f ms, %.1f times the copies\n", "undo", undo, undo / baseline);
}
