#include "api/core_handle.h"

#include <functional>

using namespace kest::core;

namespace {

template <typename Record>
using List = const std::vector<Record> &(ShowState::*)() const;

template <typename Record>
const Record *recordAt(const kest_core &core, List<Record> list, int index)
{
    const std::vector<Record> &records = (core.state.*list)();
    return index >= 0 && static_cast<std::size_t>(index) < records.size() ? &records[index] : nullptr;
}

template <typename Record>
int countOf(kest_core *core, List<Record> list)
{
    return answer(core, 0, [=] { return static_cast<int>((core->state.*list)().size()); });
}

template <typename Record, typename Field>
auto numberAt(kest_core *core, List<Record> list, int index, Field field)
{
    using Number = std::remove_cvref_t<std::invoke_result_t<Field, const Record &>>;
    return answer(core, Number{}, [=] {
        const Record *record = recordAt(*core, list, index);
        return record ? std::invoke(field, *record) : Number{};
    });
}

template <typename Record, typename Field>
const char *textAt(kest_core *core, List<Record> list, int index, Field field)
{
    return answer(core, "", [=] {
        const Record *record = recordAt(*core, list, index);
        return record ? textResult(std::invoke(field, *record)) : "";
    });
}

template <typename Field>
int currentNumber(kest_core *core, Field field)
{
    return answer(core, 0, [=] {
        const std::optional<QueueEntry> &current = core->state.currentEntry();
        return current ? std::invoke(field, *current) : 0;
    });
}

template <typename Field>
const char *currentText(kest_core *core, Field field)
{
    return answer(core, "", [=] {
        const std::optional<QueueEntry> &current = core->state.currentEntry();
        return current ? textResult(std::invoke(field, *current)) : "";
    });
}

/// A field of the song that a queue or history entry carries.
template <auto Field>
constexpr auto ofSong = [](const auto &entry) -> const auto & { return entry.song.*Field; };

} // namespace

int kest_core_song_count(kest_core *core)
{
    return countOf(core, &ShowState::songList);
}

int kest_core_song_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::songList, index, &Song::id);
}

const char *kest_core_song_path(kest_core *core, int index)
{
    return textAt(core, &ShowState::songList, index, &Song::path);
}

const char *kest_core_song_title(kest_core *core, int index)
{
    return textAt(core, &ShowState::songList, index, &Song::title);
}

const char *kest_core_song_artist(kest_core *core, int index)
{
    return textAt(core, &ShowState::songList, index, &Song::artist);
}

const char *kest_core_song_format(kest_core *core, int index)
{
    return textAt(core, &ShowState::songList, index, &Song::format);
}

const char *kest_core_song_cdg_path(kest_core *core, int index)
{
    return textAt(core, &ShowState::songList, index, &Song::cdgPath);
}

const char *kest_core_song_karaoke_provider(kest_core *core, int index)
{
    return textAt(core, &ShowState::songList, index, &Song::karaokeProvider);
}

int kest_core_song_index_for_id(kest_core *core, int song_id)
{
    return answer(core, -1, [=] {
        const auto position = core->state.library()->positionOf(song_id);
        return position ? static_cast<int>(*position) : -1;
    });
}

int kest_core_singer_count(kest_core *core)
{
    return countOf(core, &ShowState::singerList);
}

int kest_core_singer_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::singerList, index, &Singer::id);
}

const char *kest_core_singer_name(kest_core *core, int index)
{
    return textAt(core, &ShowState::singerList, index, &Singer::name);
}

int kest_core_queue_count(kest_core *core)
{
    return countOf(core, &ShowState::queueList);
}

int kest_core_queue_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::queueList, index, &QueueEntry::id);
}

int kest_core_queue_singer_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::queueList, index, &QueueEntry::singerId);
}

const char *kest_core_queue_singer_name(kest_core *core, int index)
{
    return textAt(core, &ShowState::queueList, index, &QueueEntry::singerName);
}

int kest_core_queue_song_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::queueList, index, ofSong<&Song::id>);
}

const char *kest_core_queue_path(kest_core *core, int index)
{
    return textAt(core, &ShowState::queueList, index, ofSong<&Song::path>);
}

const char *kest_core_queue_title(kest_core *core, int index)
{
    return textAt(core, &ShowState::queueList, index, ofSong<&Song::title>);
}

const char *kest_core_queue_artist(kest_core *core, int index)
{
    return textAt(core, &ShowState::queueList, index, ofSong<&Song::artist>);
}

const char *kest_core_queue_cdg_path(kest_core *core, int index)
{
    return textAt(core, &ShowState::queueList, index, ofSong<&Song::cdgPath>);
}

const char *kest_core_queue_karaoke_provider(kest_core *core, int index)
{
    return textAt(core, &ShowState::queueList, index, ofSong<&Song::karaokeProvider>);
}

int kest_core_history_count(kest_core *core)
{
    return countOf(core, &ShowState::historyList);
}

int kest_core_history_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::historyList, index, &HistoryEntry::id);
}

int kest_core_history_singer_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::historyList, index, &HistoryEntry::singerId);
}

const char *kest_core_history_singer_name(kest_core *core, int index)
{
    return textAt(core, &ShowState::historyList, index, &HistoryEntry::singerName);
}

int kest_core_history_song_id(kest_core *core, int index)
{
    return numberAt(core, &ShowState::historyList, index, ofSong<&Song::id>);
}

const char *kest_core_history_path(kest_core *core, int index)
{
    return textAt(core, &ShowState::historyList, index, ofSong<&Song::path>);
}

const char *kest_core_history_title(kest_core *core, int index)
{
    return textAt(core, &ShowState::historyList, index, ofSong<&Song::title>);
}

const char *kest_core_history_artist(kest_core *core, int index)
{
    return textAt(core, &ShowState::historyList, index, ofSong<&Song::artist>);
}

const char *kest_core_history_cdg_path(kest_core *core, int index)
{
    return textAt(core, &ShowState::historyList, index, ofSong<&Song::cdgPath>);
}

const char *kest_core_history_karaoke_provider(kest_core *core, int index)
{
    return textAt(core, &ShowState::historyList, index, ofSong<&Song::karaokeProvider>);
}

double kest_core_history_played_at(kest_core *core, int index)
{
    return numberAt(core, &ShowState::historyList, index, &HistoryEntry::playedAt);
}

int kest_core_next_history_id(kest_core *core)
{
    return answer(core, 0, [=] { return core->state.nextHistoryId(); });
}

int kest_core_current_song_id(kest_core *core)
{
    return currentNumber(core, ofSong<&Song::id>);
}

int kest_core_current_singer_id(kest_core *core)
{
    return currentNumber(core, &QueueEntry::singerId);
}

const char *kest_core_current_singer_name(kest_core *core)
{
    return currentText(core, &QueueEntry::singerName);
}

const char *kest_core_current_path(kest_core *core)
{
    return currentText(core, ofSong<&Song::path>);
}

const char *kest_core_current_title(kest_core *core)
{
    return currentText(core, ofSong<&Song::title>);
}

const char *kest_core_current_artist(kest_core *core)
{
    return currentText(core, ofSong<&Song::artist>);
}

const char *kest_core_current_cdg_path(kest_core *core)
{
    return currentText(core, ofSong<&Song::cdgPath>);
}

const char *kest_core_current_karaoke_provider(kest_core *core)
{
    return currentText(core, ofSong<&Song::karaokeProvider>);
}

int kest_core_add_singer(kest_core *core, const char *name)
{
    return answer(core, 0, [=] {
        std::optional<std::string> text = readTextOrRecord(*core, name);
        return text ? core->state.addSinger(std::move(*text)) : 0;
    });
}

int kest_core_rename_singer(kest_core *core, int singer_id, const char *name)
{
    return answer(core, 0, [=] {
        std::optional<std::string> text = readTextOrRecord(*core, name);
        return text && core->state.renameSinger(singer_id, std::move(*text)) ? 1 : 0;
    });
}

int kest_core_delete_singer(kest_core *core, int singer_id)
{
    return answer(core, 0, [=] { return int(core->state.deleteSinger(singer_id)); });
}

int kest_core_play(kest_core *core)
{
    return answer(core, 0, [=] { return int(core->state.play()); });
}

void kest_core_pause(kest_core *core)
{
    change(core, [=] { core->state.pause(); });
}

void kest_core_stop(kest_core *core)
{
    change(core, [=] { core->state.stop(); });
}

const char *kest_core_playback_status(kest_core *core)
{
    return answer(core, "stopped", [=] { return nameOf(core->state.playbackStatus()); });
}

void kest_core_set_music_volume(kest_core *core, double volume)
{
    change(core, [=] { core->state.setMusicVolume(volume); });
}

double kest_core_music_volume(kest_core *core)
{
    return answer(core, 0.0, [=] { return core->state.musicVolume(); });
}

void kest_core_clear_current(kest_core *core)
{
    change(core, [=] { core->state.clearCurrent(); });
}

void kest_core_clear_queue(kest_core *core)
{
    change(core, [=] { core->state.clearQueue(); });
}

void kest_core_reset_event(kest_core *core)
{
    change(core, [=] { core->state.resetEvent(); });
}
