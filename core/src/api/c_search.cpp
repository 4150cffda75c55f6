#include "api/core_handle.h"
#include "library/providers.h"
#include "library/sidecar.h"
#include "search/library_queries.h"

#include <algorithm>
#include <limits>

using namespace kest::core;

namespace {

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

/// Empty, "?" or a code; nothing when the caller's text is none of these.
std::optional<std::string> readProviderFilter(const char *text)
{
    std::optional<std::string> filter = readText(text);
    if (!filter || filter->empty() || *filter == "?")
        return filter;
    std::string code = normalizeProviderCode(*filter);
    return code.empty() ? std::nullopt : std::optional(std::move(code));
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
        core->searchResults.clear();
        core->answeredFromCommonCache = false;
        const std::optional<std::string> text = readTextOrRecord(*core, query);
        if (!text)
            return 0;
        runSongSearch(*core, SearchQuery::parse(*text), limit < 1 ? defaultRows : limit,
                      {fieldFor(field), wordModeFor(word_mode), *filter, hide_recent != 0});
        return countAnswer(core->searchResults.size());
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
        const std::optional<std::string> text = readTextOrRecord(*core, query_text);
        if (!text) {
            forgetBrowserResults(*core);
            return 0;
        }
        const SearchQuery query = SearchQuery::parse(*text);
        const PageRequest page{static_cast<std::size_t>(std::max(offset, 0)),
                               static_cast<std::size_t>(page_size < 1 ? defaultRows : page_size)};
        const SongChoice choice{fieldFor(field), wordModeFor(word_mode), *filter, hide_recent != 0};
        // Without any filter the browser goes by file name, which it can answer again without a new search.
        if (choice.isPlain() && choice.field == SearchField::all && !venue_favorites)
            return countAnswer(runLibraryPageQuery(*core, query, page));
        return countAnswer(runFilteredLibraryPageQuery(*core, query, page, choice));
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
