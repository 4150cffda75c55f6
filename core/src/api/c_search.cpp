#include "api/core_handle.h"
#include "library/providers.h"
#include "library/sidecar.h"
#include "search/song_search.h"
#include "search/word_cache.h"

#include <algorithm>
#include <limits>
#include <numeric>

using namespace kest::core;

namespace {

constexpr std::size_t mostBrowserResults = 500000;
constexpr int defaultRows = 100;

int countAnswer(std::size_t count)
{
    return static_cast<int>(std::min<std::size_t>(count, std::numeric_limits<int>::max()));
}

SearchField fieldFor(int code)
{
    switch (code) {
    case 1:
        return SearchField::title;
    case 2:
        return SearchField::artist;
    case 3:
        return SearchField::fileName;
    default:
        return SearchField::all;
    }
}

WordMode wordModeFor(int code)
{
    return code == 1 ? WordMode::anyWord : WordMode::allWords;
}

/// The songs that the operator's filters leave.
class SongFilter
{
public:
    SongFilter(const ShowState &state, std::string provider, bool hideRecent)
        : m_library(state.library())
        , m_provider(std::move(provider))
    {
        const std::vector<HistoryEntry> &history = state.historyList();
        const std::size_t window = hideRecent ? kest_queue_recent_performance_window() : 0;
        for (std::size_t i = history.size() - std::min(window, history.size()); i < history.size(); ++i) {
            if (const Song *song = state.findSongById(history[i].song.id))
                m_recent.push_back(static_cast<std::size_t>(song - state.songList().data()));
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

/// Empty, "?" or a code; nothing when the caller's text is none of these.
std::optional<std::string> readProviderFilter(const char *text)
{
    std::optional<std::string> filter = readText(text);
    if (!filter || filter->empty() || *filter == "?")
        return filter;
    std::string code = normalizeProviderCode(*filter);
    return code.empty() ? std::nullopt : std::optional(std::move(code));
}

/// The songs of a one-word query when the filename word cache knows them.
const std::vector<std::uint32_t> *askCommonCache(const kest_core &core, const SearchQuery &query)
{
    if (!core.commonCache || core.commonCache->songCount() != core.state.songList().size())
        return nullptr;
    return core.commonCache->lookup(query.text);
}

int runSongSearch(kest_core &core, const char *queryText, int limit, SearchField field, WordMode mode, bool hideRecent,
                  const std::string &provider)
{
    core.searchResults.clear();
    core.answeredFromCommonCache = false;
    std::optional<std::string> text = readTextOrRecord(core, queryText);
    if (!text)
        return 0;
    const SearchQuery query = SearchQuery::parse(std::move(*text));
    const std::size_t most = limit < 1 ? defaultRows : limit;
    if (provider.empty() && !hideRecent && field == SearchField::fileName && mode == WordMode::allWords) {
        if (const std::vector<std::uint32_t> *songs = askCommonCache(core, query)) {
            core.searchResults.assign(songs->begin(), songs->begin() + std::min(songs->size(), most));
            core.answeredFromCommonCache = true;
            return countAnswer(core.searchResults.size());
        }
    }
    const SongFilter filter(core.state, provider, hideRecent);
    core.state.library()->searchTexts().search(query, field, mode, [&](std::size_t position) {
        if (filter.accepts(position))
            core.searchResults.push_back(position);
        return core.searchResults.size() < most;
    });
    return countAnswer(core.searchResults.size());
}

struct PageRequest
{
    std::size_t offset;
    std::size_t size;
};

/// Cuts the page out of a complete result and answers the result's size.
template <typename Positions>
int copyLibraryPage(kest_core &core, const Positions &all, PageRequest page)
{
    const std::size_t start = std::min(page.offset, all.size());
    const std::size_t end = start + std::min(page.size, all.size() - start);
    core.libraryPage.assign(all.begin() + start, all.begin() + end);
    return countAnswer(all.size());
}

void forgetBrowserResults(kest_core &core)
{
    core.browserResultsValid = false;
    core.browserQuery.clear();
    core.browserResults.clear();
}

void keepBrowserResults(kest_core &core, const SearchQuery &query)
{
    core.browserQuery = query.text;
    core.browserLibrarySize = core.state.songList().size();
    core.browserResultsValid = true;
}

void findBrowserResults(kest_core &core, const SearchQuery &query)
{
    forgetBrowserResults(core);
    core.state.library()->searchTexts().search(query, SearchField::fileName, WordMode::allWords,
                                               [&](std::size_t position) {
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
        return !library->searchTexts().matches(position, query, SearchField::fileName, WordMode::allWords);
    });
    core.browserQuery = query.text;
}

/// Every song matches; a large library is not listed for that.
int showWholeLibrary(kest_core &core, PageRequest page)
{
    const std::size_t count = core.state.songList().size();
    const std::size_t start = std::min(page.offset, count);
    core.libraryPage.resize(std::min(page.size, count - start));
    std::iota(core.libraryPage.begin(), core.libraryPage.end(), start);
    return countAnswer(count);
}

int runLibraryPageQuery(kest_core &core, const SearchQuery &query, PageRequest page)
{
    if (query.text.empty())
        return showWholeLibrary(core, page);
    if (core.browserResultsValid && core.browserLibrarySize == core.state.songList().size() &&
        query.text.starts_with(core.browserQuery)) {
        if (query.text != core.browserQuery)
            narrowBrowserResults(core, query);
        return copyLibraryPage(core, core.browserResults, page);
    }
    const bool mayMeanProvider = core.state.providerCount() > 0 && queryMentionsProvider(query);
    if (const std::vector<std::uint32_t> *songs = mayMeanProvider ? nullptr : askCommonCache(core, query)) {
        core.answeredFromCommonCache = true;
        const int total = copyLibraryPage(core, *songs, page);
        forgetBrowserResults(core);
        if (songs->size() <= mostBrowserResults) {
            core.browserResults.assign(songs->begin(), songs->end());
            keepBrowserResults(core, query);
        }
        return total;
    }
    findBrowserResults(core, query);
    const int total = copyLibraryPage(core, core.browserResults, page);
    if (core.browserResults.size() > mostBrowserResults)
        forgetBrowserResults(core);
    return total;
}

int runFilteredLibraryPageQuery(kest_core &core, const SearchQuery &query, PageRequest page, SearchField field,
                                WordMode mode, const SongFilter &filter)
{
    forgetBrowserResults(core);
    std::size_t count = 0;
    core.state.library()->searchTexts().search(query, field, mode, [&](std::size_t position) {
        if (!filter.accepts(position))
            return true;
        if (count >= page.offset && core.libraryPage.size() < page.size)
            core.libraryPage.push_back(position);
        ++count;
        return true;
    });
    return countAnswer(count);
}

const Song *songAt(kest_core &core, const std::vector<std::uint64_t> &positions, int row)
{
    const std::vector<Song> &songs = core.state.songList();
    if (row < 0 || static_cast<std::size_t>(row) >= positions.size() || positions[row] >= songs.size())
        return nullptr;
    return &songs[positions[row]];
}

using Rows = std::vector<std::uint64_t> kest_core::*;

const char *songText(kest_core *core, Rows rows, int row, std::string Song::*field)
{
    return answer(core, "", [=] {
        const Song *song = songAt(*core, core->*rows, row);
        return song ? textResult(song->*field) : "";
    });
}

int songId(kest_core *core, Rows rows, int row)
{
    return answer(core, 0, [=] {
        const Song *song = songAt(*core, core->*rows, row);
        return song ? song->id : 0;
    });
}

} // namespace

int kest_core_search(kest_core *core, const char *query, int limit)
{
    return kest_core_search_filtered(core, query, limit, 3, 0, 0, 0, nullptr);
}

int kest_core_search_filtered(kest_core *core, const char *query, int limit, int field, int word_mode, int hide_recent,
                              int /*venue_favorites*/, const char *provider)
{
    return answer(core, 0, [=] {
        const std::optional<std::string> filter = readProviderFilter(provider);
        if (!filter)
            return 0;
        return runSongSearch(*core, query, limit, fieldFor(field), wordModeFor(word_mode), hide_recent != 0, *filter);
    });
}

int kest_core_search_result_count(kest_core *core)
{
    return answer(core, 0, [=] { return countAnswer(core->searchResults.size()); });
}

int kest_core_search_result_id(kest_core *core, int row)
{
    return songId(core, &kest_core::searchResults, row);
}

const char *kest_core_search_result_title(kest_core *core, int row)
{
    return songText(core, &kest_core::searchResults, row, &Song::title);
}

const char *kest_core_search_result_artist(kest_core *core, int row)
{
    return songText(core, &kest_core::searchResults, row, &Song::artist);
}

const char *kest_core_search_result_path(kest_core *core, int row)
{
    return songText(core, &kest_core::searchResults, row, &Song::path);
}

const char *kest_core_search_result_format(kest_core *core, int row)
{
    return songText(core, &kest_core::searchResults, row, &Song::format);
}

const char *kest_core_search_result_cdg_path(kest_core *core, int row)
{
    return songText(core, &kest_core::searchResults, row, &Song::cdgPath);
}

const char *kest_core_search_result_karaoke_provider(kest_core *core, int row)
{
    return songText(core, &kest_core::searchResults, row, &Song::karaokeProvider);
}

int kest_core_search_results_current(kest_core *core)
{
    return answer(core, 0, [=] { return core->answeredFromCommonCache ? 1 : 0; });
}

int kest_core_library_page_search(kest_core *core, const char *query_text, int offset, int page_size, int field,
                                  int word_mode, int hide_recent, int venue_favorites, const char *provider)
{
    return answer(core, 0, [=] {
        const std::optional<std::string> filter = readProviderFilter(provider);
        if (!filter)
            return 0;
        core->libraryPage.clear();
        core->answeredFromCommonCache = false;
        std::optional<std::string> text = readTextOrRecord(*core, query_text);
        if (!text) {
            forgetBrowserResults(*core);
            return 0;
        }
        const SearchQuery query = SearchQuery::parse(std::move(*text));
        const PageRequest page{static_cast<std::size_t>(std::max(offset, 0)),
                               static_cast<std::size_t>(page_size < 1 ? defaultRows : page_size)};
        const SearchField where = fieldFor(field);
        const WordMode mode = wordModeFor(word_mode);
        // Without any filter the browser goes by file name, which it can answer again without a new search.
        if (filter->empty() && !hide_recent && !venue_favorites && where == SearchField::all &&
            mode == WordMode::allWords)
            return runLibraryPageQuery(*core, query, page);
        return runFilteredLibraryPageQuery(*core, query, page, where, mode,
                                           SongFilter(core->state, *filter, hide_recent != 0));
    });
}

int kest_core_library_page_count(kest_core *core)
{
    return answer(core, 0, [=] { return countAnswer(core->libraryPage.size()); });
}

int kest_core_library_page_id(kest_core *core, int row)
{
    return songId(core, &kest_core::libraryPage, row);
}

const char *kest_core_library_page_title(kest_core *core, int row)
{
    return songText(core, &kest_core::libraryPage, row, &Song::title);
}

const char *kest_core_library_page_artist(kest_core *core, int row)
{
    return songText(core, &kest_core::libraryPage, row, &Song::artist);
}

const char *kest_core_library_page_path(kest_core *core, int row)
{
    return songText(core, &kest_core::libraryPage, row, &Song::path);
}

const char *kest_core_library_page_format(kest_core *core, int row)
{
    return songText(core, &kest_core::libraryPage, row, &Song::format);
}

const char *kest_core_library_page_cdg_path(kest_core *core, int row)
{
    return songText(core, &kest_core::libraryPage, row, &Song::cdgPath);
}

const char *kest_core_library_page_karaoke_provider(kest_core *core, int row)
{
    return songText(core, &kest_core::libraryPage, row, &Song::karaokeProvider);
}

int kest_media_extension_is_mp3(const char *extension)
{
    return extension && isMp3Extension(extension);
}
