#include "search/library_queries.h"

#include "api/core_handle.h"
#include "library/providers.h"
#include "search/word_cache.h"

#include <algorithm>

namespace kest::core {
namespace {

constexpr std::size_t mostBrowserResults = 500000;

class SongFilter
{
public:
    SongFilter(const ShowState &state, const SongChoice &choice)
        : m_library(state.library())
        , m_provider(choice.provider)
    {
        const std::vector<HistoryEntry> &history = state.historyList();
        const std::size_t window = choice.hideRecent ? kest_queue_recent_performance_window() : 0;
        for (std::size_t i = history.size() - std::min(window, history.size()); i < history.size(); ++i) {
            if (const auto position = m_library->positionOf(history[i].song.id))
                m_recent.push_back(*position);
        }
    }

    bool accepts(std::size_t position) const
    {
        if (!m_provider.empty() &&
            m_library->searchTexts().providerCode(position) != (m_provider == "?" ? std::string_view() : m_provider))
            return false;
        return std::ranges::find(m_recent, position) == m_recent.end();
    }

private:
    std::shared_ptr<const SongLibrary> m_library;
    std::string m_provider;
    std::vector<std::size_t> m_recent;
};

/// The songs of a one-word query when the filename word cache knows them.
const std::vector<std::uint32_t> *askCommonCache(const kest_core &core, const SearchQuery &query)
{
    if (!core.commonCache || core.commonCache->songCount() != core.state.songList().size() ||
        query.isReadAsTyped(WordMode::allWords))
        return nullptr;
    return core.commonCache->lookup(query.text);
}

/// Cuts the page out of a complete result and answers the result's size.
template <typename Positions>
std::size_t copyLibraryPage(kest_core &core, const Positions &all, PageRequest page)
{
    const std::size_t start = std::min(page.offset, all.size());
    const std::size_t end = start + std::min(page.size, all.size() - start);
    core.libraryPage.assign(all.begin() + start, all.begin() + end);
    return all.size();
}

void keepBrowserResults(kest_core &core, const SearchQuery &query)
{
    core.browserQuery = query;
    core.browserLibrarySize = core.state.songList().size();
    core.browserResultsValid = true;
}

void findBrowserResults(kest_core &core, const SearchQuery &query)
{
    forgetBrowserResults(core);
    core.state.library()->search(query, SearchField::fileName, WordMode::allWords, [&](std::size_t position) {
        core.browserResults.push_back(position);
        return true;
    });
    keepBrowserResults(core, query);
}

/// The operator typed on: what no longer matches goes.
void narrowBrowserResults(kest_core &core, const SearchQuery &query)
{
    // A look at every song in turn is quicker than many single looks.
    constexpr std::size_t fewerThanOneIn = 16;
    if (core.browserResults.size() > core.state.songList().size() / fewerThanOneIn) {
        findBrowserResults(core, query);
        return;
    }
    const std::shared_ptr<const SongLibrary> library = core.state.library();
    std::erase_if(core.browserResults, [&](std::size_t position) {
        return !library->matches(position, query, SearchField::fileName, WordMode::allWords);
    });
    core.browserQuery = query;
}

} // namespace

void forgetBrowserResults(kest_core &core)
{
    core.browserResultsValid = false;
    core.browserQuery = {};
    core.browserResults.clear();
}

void runSongSearch(kest_core &core, const SearchQuery &query, std::size_t most, const SongChoice &choice)
{
    if (choice.isPlain() && choice.field == SearchField::fileName) {
        if (const std::vector<std::uint32_t> *songs = askCommonCache(core, query)) {
            core.searchResults.assign(songs->begin(), songs->begin() + std::min(songs->size(), most));
            core.answeredFromCommonCache = true;
            return;
        }
    }
    const SongFilter filter(core.state, choice);
    core.state.library()->search(query, choice.field, choice.words, [&](std::size_t position) {
        if (filter.accepts(position))
            core.searchResults.push_back(position);
        return core.searchResults.size() < most;
    });
}

std::size_t runLibraryPageQuery(kest_core &core, const SearchQuery &query, PageRequest page)
{
    if (core.browserResultsValid && core.browserLibrarySize == core.state.songList().size() &&
        query.continues(core.browserQuery)) {
        if (query.typed != core.browserQuery.typed)
            narrowBrowserResults(core, query);
        return copyLibraryPage(core, core.browserResults, page);
    }
    const bool mayMeanProvider = core.state.providerCount() > 0 && queryMentionsProvider(query);
    if (const std::vector<std::uint32_t> *songs = mayMeanProvider ? nullptr : askCommonCache(core, query)) {
        core.answeredFromCommonCache = true;
        const std::size_t total = copyLibraryPage(core, *songs, page);
        forgetBrowserResults(core);
        if (songs->size() <= mostBrowserResults) {
            core.browserResults.assign(songs->begin(), songs->end());
            keepBrowserResults(core, query);
        }
        return total;
    }
    findBrowserResults(core, query);
    const std::size_t total = copyLibraryPage(core, core.browserResults, page);
    if (core.browserResults.size() > mostBrowserResults)
        forgetBrowserResults(core);
    return total;
}

std::size_t runFilteredLibraryPageQuery(kest_core &core, const SearchQuery &query, PageRequest page,
                                        const SongChoice &choice)
{
    forgetBrowserResults(core);
    const SongFilter filter(core.state, choice);
    std::size_t count = 0;
    core.state.library()->search(query, choice.field, choice.words, [&](std::size_t position) {
        if (!filter.accepts(position))
            return true;
        if (count >= page.offset && core.libraryPage.size() < page.size)
            core.libraryPage.push_back(position);
        ++count;
        return true;
    });
    return count;
}

} // namespace kest::core
