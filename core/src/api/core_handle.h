#pragma once
#include "api/c_input.h"
#include "kest_core.h"
#include "show/operator_history.h"
#include "show/show_state.h"

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace kest::core {
class CommonFilenameWordCache;
}

/// One core: the show state and what the entries keep beside it.
struct kest_core
{
    std::recursive_mutex lock;  ///< held by every entry that reads or changes what follows
    std::mutex importLock;      ///< one library load at a time; taken before `lock`, never while holding it
    const std::uint64_t serial; ///< names this core in the threads' own maps; an address may come again, this does not

    kest::core::ShowState state;
    kest::core::OperatorHistory history;
    std::string lastError;

    // What searches left behind, as positions in the library
    std::vector<std::uint64_t> searchResults;
    std::vector<std::uint64_t> libraryPage;
    std::vector<std::uint64_t> browserResults;
    kest::core::SearchQuery browserQuery;
    std::uint64_t browserLibrarySize = 0;
    bool browserResultsValid = false;
    bool answeredFromCommonCache = false;

    std::shared_ptr<kest::core::CommonFilenameWordCache> commonCache;
    std::shared_ptr<kest::core::CommonFilenameWordCache> retiredCommonCache;
    std::uint64_t commonCacheHits = 0;
    std::uint64_t commonCacheMisses = 0;

    std::uint64_t libraryGeneration = 1;
    std::uint64_t snapshotSerial = 1;

    kest_core();
};

namespace kest::core {

inline constexpr std::size_t maxNameBytes = 128; ///< operation names and parameter keys
inline constexpr char textRefused[] = "Text input is unterminated or longer than 32 KiB";
inline constexpr char pathRefused[] = "Path is missing, unterminated, or longer than 32 KiB";

/// Runs an entry's body under the core's lock. Without a core, and when the body throws, the answer is `neutral`.
template <typename Answer, typename Body>
Answer answer(kest_core *core, Answer neutral, Body body)
{
    if (!core)
        return neutral;
    return guarded(neutral, [&]() -> Answer {
        const std::lock_guard hold(core->lock);
        return body();
    });
}

template <typename Body>
void change(kest_core *core, Body body)
{
    answer(core, 0, [&] {
        body();
        return 0;
    });
}

/// Hands a text out through the calling thread's buffer. The next text replaces it.
const char *textResult(std::string_view text);

/// A caller's text, null being empty; nothing when it does not end within the limit.
std::optional<std::string> readText(const char *text, std::size_t limit = maxInputBytes);
/// The same; a refusal goes into the core's last error.
std::optional<std::string> readTextOrRecord(kest_core &core, const char *text);
/// A path text, which must be UTF-8 as well.
std::optional<std::string> readPathText(const char *text);
/// A karaoke provider's code, empty for none; nothing when it is no code.
std::optional<std::string> readProvider(const char *text);

/// Puts a library made by `changedBy` in place while other threads go on reading the core: the work is done beside the
/// old library and the lock is held for the swap only. The caller holds the import lock, not the core's. Answers the
/// number of songs in the library.
std::size_t changeLibrary(kest_core &core, std::vector<Song> songs, LibraryChange change);

/// Takes out the songs below none of these folders in the same way. Those that the queue needs stay.
std::size_t keepFolders(kest_core &core, std::vector<std::string> folders);

/// To be called under the lock after every change of the library: what searches left behind no longer holds.
void noteLibraryChanged(kest_core &core);
/// The same, then the first songs of the library are the search result.
void resetLibraryViews(kest_core &core);

/// Takes the filename word cache out of service and keeps its counts.
void retireCommonCache(kest_core &core);

/// Drops what the calling thread keeps for this core's named operations.
void forgetOperations(const kest_core &core);

} // namespace kest::core
