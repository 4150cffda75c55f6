#pragma once
// The searches that the operator's list and the library browser make in a core. They run under its lock and leave with
// it what they found, as positions in the library.

#include "search/song_search.h"

#include <string>

struct kest_core;

namespace kest::core {

/// Which songs the operator wants to see, and where the query is looked for.
struct SongChoice
{
    SearchField field = SearchField::all;
    WordMode words = WordMode::allWords;
    std::string provider; ///< a code, "?" for songs without one, empty for all songs
    bool hideRecent = false;

    /// Every song may match, by all words of the query.
    bool isPlain() const { return provider.empty() && !hideRecent && words == WordMode::allWords; }
};

struct PageRequest
{
    std::size_t offset;
    std::size_t size;
};

/// Fills the search results, which are empty.
void runSongSearch(kest_core &core, const SearchQuery &query, std::size_t most, const SongChoice &choice);

// Both fill the library page, which is empty, and answer how many songs there are in all.
/// Goes by file name and keeps what it found, so that the next page or letter needs no new search.
std::size_t runLibraryPageQuery(kest_core &core, const SearchQuery &query, PageRequest page);
std::size_t runFilteredLibraryPageQuery(kest_core &core, const SearchQuery &query, PageRequest page,
                                        const SongChoice &choice);
/// Drops what the first of them kept.
void forgetBrowserResults(kest_core &core);

} // namespace kest::core
