#include "api/core_handle.h"
#include "library/media_scan.h"

using namespace kest::core;

namespace {

/// Runs an operation of the show state and answers it as a C number.
template <typename... Arguments, typename... Values>
int run(kest_core *core, bool (ShowState::*operation)(Arguments...), Values... values)
{
    return answer(core, 0, [=] { return int((core->state.*operation)(values...)); });
}

} // namespace

int kest_core_enqueue(kest_core *core, int song_id, int singer_id)
{
    return answer(core, 0, [=] { return core->state.enqueue(song_id, singer_id); });
}

int kest_core_remove_queued_entry(kest_core *core, int queue_entry_id)
{
    return run(core, &ShowState::removeQueuedEntry, queue_entry_id);
}

int kest_core_move_queued_entry(kest_core *core, int queue_entry_id, int direction)
{
    return run(core, &ShowState::moveQueuedEntry, queue_entry_id, direction);
}

int kest_core_move_queued_entry_to_top(kest_core *core, int queue_entry_id)
{
    return run(core, &ShowState::moveQueuedEntryToTop, queue_entry_id);
}

int kest_core_move_queued_entry_to_singer_before(kest_core *core, int queue_entry_id, int singer_id,
                                                 int before_queue_entry_id)
{
    return run(core, &ShowState::moveQueuedEntryToSingerBefore, queue_entry_id, singer_id, before_queue_entry_id);
}

int kest_core_move_singer_before(kest_core *core, int singer_id, int before_singer_id)
{
    return run(core, &ShowState::moveSingerBefore, singer_id, before_singer_id);
}

int kest_core_activate_queued_entry(kest_core *core, int queue_entry_id)
{
    return run(core, &ShowState::activateQueuedEntry, queue_entry_id);
}

int kest_core_advance_for_singer(kest_core *core, int singer_id)
{
    return run(core, &ShowState::advanceForSinger, singer_id);
}

int kest_core_previous(kest_core *core)
{
    return run(core, &ShowState::previous);
}

int kest_core_replay_history_entry(kest_core *core, int history_entry_id, int singer_id)
{
    return run(core, &ShowState::replayHistoryEntry, history_entry_id, singer_id);
}

int kest_core_restore_current(kest_core *core, int song_id, int singer_id)
{
    return run(core, &ShowState::restoreCurrent, song_id, singer_id);
}

int kest_core_restore_history_entry(kest_core *core, int song_id, int singer_id, const char *singer_name,
                                    double played_at)
{
    return answer(core, 0, [=] {
        std::optional<std::string> name = readTextOrRecord(*core, singer_name);
        return name && core->state.restoreHistoryEntry(song_id, singer_id, std::move(*name), played_at) ? 1 : 0;
    });
}

int kest_core_restore_history_entry_with_song(kest_core *core, const char *media_path, const char *title,
                                              const char *artist, int singer_id, const char *singer_name,
                                              double played_at)
{
    return kest_core_restore_history_entry_with_song_alt(core, media_path, title, artist, singer_id, singer_name,
                                                         played_at, nullptr);
}

int kest_core_restore_history_entry_with_song_alt(kest_core *core, const char *media_path, const char *title,
                                                  const char *artist, int singer_id, const char *singer_name,
                                                  double played_at, const char *karaoke_provider)
{
    return answer(core, 0, [=] {
        const auto path = readPathText(media_path);
        if (!path) {
            core->lastError = pathRefused;
            return 0;
        }
        auto givenTitle = readTextOrRecord(*core, title);
        auto givenArtist = readTextOrRecord(*core, artist);
        auto name = readTextOrRecord(*core, singer_name);
        auto provider = readProvider(karaoke_provider);
        if (!givenTitle || !givenArtist || !name || !provider || path->empty())
            return 0;

        const Song *known = core->state.findSongByPath(*path);
        Song song = known ? *known : songFromPath(*path); // only an unknown song is worth waiting for a slow drive
        if (!givenTitle->empty())
            song.title = std::move(*givenTitle);
        if (!givenArtist->empty())
            song.artist = std::move(*givenArtist);
        if (karaoke_provider)
            song.karaokeProvider = std::move(*provider);
        return int(core->state.restoreHistoryEntryForPath(std::move(song), singer_id, std::move(*name), played_at));
    });
}
