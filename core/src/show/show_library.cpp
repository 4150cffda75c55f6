#include "library/media_scan.h"
#include "show/show_state.h"
#include "support/text.h"

#include <utility>

namespace kest::core {
namespace {

/// The library's song for a copy that a queue or history entry carries, or null when it has left.
const Song *counterpart(const SongLibrary &library, const Song &copy)
{
    const Song *sameId = library.findById(copy.id);
    return sameId && sameId->path == copy.path ? sameId : library.findByPath(copy.path);
}

struct Refresh
{
    Song *copy;
    Song song;
};

} // namespace

SongLibrary &ShowState::editableLibrary()
{
    if (m_library.use_count() > 1)
        m_library = std::make_shared<SongLibrary>(*m_library);
    return *m_library;
}

std::int32_t ShowState::addSong(Song song)
{
    return editableLibrary().put(std::move(song));
}

std::int32_t ShowState::addAbsentSong(Song song)
{
    return editableLibrary().putAbsent(std::move(song));
}

std::int32_t ShowState::addSongOperation(const std::string &path, std::string title, std::string artist,
                                         std::string format)
{
    if (path.empty())
        return 0;
    Song song = songFromPath(path);
    title = trimmedText(std::move(title));
    format = trimmedText(std::move(format));
    if (!title.empty()) {
        song.path = path;
        song.title = std::move(title);
        song.artist = trimmedText(std::move(artist));
        song.format = std::move(format);
        song.cdgPath = resolveSongMedia(path);
    } else if (!format.empty()) {
        song.format = std::move(format);
    }
    return addSong(std::move(song));
}

void ShowState::changeLibrary(std::vector<Song> songs, LibraryChange change)
{
    installLibrary(std::make_shared<SongLibrary>(m_library->changedBy(songs, change)), change);
}

std::vector<Song> ShowState::queuedSongsMissingIn(const SongLibrary &next) const
{
    std::vector<Song> missing;
    const auto collect = [&](const QueueEntry &entry) {
        const Song *song = counterpart(next, entry.song) ? nullptr : counterpart(*m_library, entry.song);
        if (song)
            missing.push_back(*song);
    };
    for (const QueueEntry &entry : m_queue)
        collect(entry);
    if (m_current)
        collect(*m_current);
    return missing;
}

std::shared_ptr<const SongLibrary> ShowState::installLibrary(std::shared_ptr<SongLibrary> next, LibraryChange change)
{
    if (change == LibraryChange::replaceKeepingQueue)
        next->keep(queuedSongsMissingIn(*next), *m_library);

    // Everything that may run out of memory comes first; from then on nothing can fail half-way.
    std::vector<Refresh> refreshed;
    std::vector<QueueEntry *> gone;
    const auto follow = [&](Song &copy) {
        const Song *song = counterpart(*next, copy);
        if (song && copy != *song)
            refreshed.push_back({&copy, *song});
        return song != nullptr;
    };
    for (QueueEntry &entry : m_queue) {
        if (!follow(entry.song))
            gone.push_back(&entry);
    }
    const bool currentGone = m_current && !follow(m_current->song);
    for (HistoryEntry &entry : m_history) {
        if (follow(entry.song) || (entry.song.id == 0 && !entry.song.title.empty()))
            continue;
        Song lost = entry.song;
        lost.id = 0;
        if (lost.title.empty())
            lost.title = titleFromPath(lost.path);
        refreshed.push_back({&entry.song, std::move(lost)});
    }

    for (Refresh &refresh : refreshed)
        *refresh.copy = std::move(refresh.song);
    for (QueueEntry *entry : gone)
        entry->song.path.clear();
    std::erase_if(m_queue, [](const QueueEntry &entry) { return entry.song.path.empty(); });
    if (currentGone)
        clearCurrent();
    return std::exchange(m_library, std::move(next));
}

} // namespace kest::core
