#include "api/core_handle.h"

#include <algorithm>
#include <iterator>
#include <numeric>
#include <set>

namespace kest::core {
namespace {

constexpr std::size_t firstSearchResults = 100;

void step(std::uint64_t &counter)
{
    if (++counter == 0)
        counter = 1;
}

/// The core's library while we read it without the lock. It is let go under the lock, so that the core can tell whether
/// somebody still reads it.
class BorrowedLibrary
{
public:
    explicit BorrowedLibrary(kest_core &core) : m_core(core), m_library(core.state.library()) {}
    ~BorrowedLibrary()
    {
        const std::lock_guard hold(m_core.lock);
        if (isCurrent())
            m_library.reset();
    }
    BorrowedLibrary(const BorrowedLibrary &) = delete;
    BorrowedLibrary &operator=(const BorrowedLibrary &) = delete;

    const SongLibrary *operator->() const { return m_library.get(); }
    bool isCurrent() const { return m_core.state.library() == m_library; }

private:
    kest_core &m_core;
    std::shared_ptr<const SongLibrary> m_library;
};

} // namespace

std::size_t changeLibrary(kest_core &core, std::vector<Song> songs, LibraryChange change)
{
    // A song that somebody adds in the meantime makes the work void. After two such attempts the core waits for us.
    constexpr int attemptsBesideTheCore = 2;
    std::shared_ptr<const SongLibrary> retired; // freed last, when nobody waits any more
    for (int attempt = 1;; ++attempt) {
        std::unique_lock hold(core.lock);
        const BorrowedLibrary present(core);
        if (attempt <= attemptsBesideTheCore)
            hold.unlock();
        auto next = std::make_shared<SongLibrary>(present->changedBy(songs, change));
        if (!hold)
            hold.lock();
        if (present.isCurrent()) {
            retired = core.state.installLibrary(std::move(next), change);
            resetLibraryViews(core);
            return core.state.songList().size();
        }
        hold.unlock();
        if (change != LibraryChange::extend)
            songs = std::move(*next).releaseSongs();
    }
}

std::size_t keepFolders(kest_core &core, std::vector<std::string> folders)
{
    for (std::string &folder : folders) {
        if (!folder.ends_with('/'))
            folder += '/';
    }
    std::vector<Song> songs;
    {
        std::unique_lock hold(core.lock);
        const BorrowedLibrary present(core);
        std::set<std::int32_t> needed;
        for (const QueueEntry &entry : core.state.queueList())
            needed.insert(entry.song.id);
        if (core.state.currentEntry())
            needed.insert(core.state.currentEntry()->song.id);
        hold.unlock();
        std::ranges::copy_if(present->songs(), std::back_inserter(songs), [&](const Song &song) {
            return needed.contains(song.id) || std::ranges::any_of(folders, [&](const std::string &folder) {
                       return song.path.starts_with(folder);
                   });
        });
        if (songs.size() == present->songs().size())
            return songs.size(); // and no search loses its results
    }
    return changeLibrary(core, std::move(songs), LibraryChange::replaceKeepingQueue);
}

void noteLibraryChanged(kest_core &core)
{
    core.searchResults.clear();
    core.libraryPage.clear();
    core.browserResults.clear();
    core.browserQuery = {};
    core.browserLibrarySize = core.state.songList().size();
    core.browserResultsValid = false;
    core.answeredFromCommonCache = false;
    retireCommonCache(core);
    step(core.libraryGeneration);
    step(core.snapshotSerial);
}

void resetLibraryViews(kest_core &core)
{
    noteLibraryChanged(core);
    core.searchResults.resize(std::min(core.state.songList().size(), firstSearchResults));
    std::iota(core.searchResults.begin(), core.searchResults.end(), std::uint64_t{0});
}

} // namespace kest::core
