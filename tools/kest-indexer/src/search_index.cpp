#include "search_index.h"

#include "build_index.h"
#include "index/search_key.h"
#include "report_text.h"
#include "stopwatch.h"

#include <algorithm>
#include <chrono>
#include <format>
#include <iostream>

namespace kest::indexer {
namespace {

using index::KeyRange;

constexpr std::size_t labelled_matches = 25;

struct BenchQuery
{
    const char *name, *query;
    std::uint32_t distance;
};
constexpr BenchQuery bench_queries[] = {
    {"typo", "midnight trai", 2},
    {"reordered", "train silver lanterns", 1},
    {"prefix", "catalog artist 42 venue standard 4242", 1},
    {"title_artist", "venue standard 4242 catalog artist 42", 1},
    {"miss", "zzzz nonexistent karaoke", 2},
};

std::size_t key_count(const std::vector<KeyRange> &ranges)
{
    std::size_t count = 0;
    for (const KeyRange range : ranges)
        count += range.size();
    return count;
}

/// The ordinals of the songs that carry any of the keys.
Result<std::vector<std::uint32_t>> songs_of(const index::MediaIndex &index, const std::vector<KeyRange> &keys)
{
    std::vector<std::uint32_t> songs;
    for (const KeyRange range : keys)
        for (std::size_t row = range.first; row < std::min<std::size_t>(range.end, index.postings.size()); ++row) {
            const auto positions = index::parse_positions(index.postings[row]);
            if (!positions)
                return positions;
            songs.insert(songs.end(), positions->begin(), positions->end());
        }
    std::ranges::sort(songs);
    songs.erase(std::ranges::unique(songs).begin(), songs.end());
    return songs;
}

Result<std::string> label_of(const index::MediaIndex &index, std::uint32_t song)
{
    if (song >= index.tracks.size())
        return std::format("track #{}", song);
    const auto track = index::parse_track(index.tracks[song]);
    if (!track)
        return track.failure();
    return *track ? (*track)->artist + " - " + (*track)->title : std::string();
}

Result<std::string> run_bench_query(const index::KeyMap &keys, const BenchQuery &bench)
{
    const std::string query = index::normalize_index_key(bench.query);
    const Stopwatch prefix;
    std::vector<KeyRange> matches;
    for (const std::string &key : index::query_keys(query))
        matches.push_back(keys.starting_with(key));
    index::merge_ranges(matches);
    const double prefix_ms = prefix.milliseconds();
    const Stopwatch fuzzy;
    const auto similar = search_index(keys, query, bench.distance);
    if (!similar)
        return similar.failure();
    const double fuzzy_ms = fuzzy.milliseconds();
    return std::format("    {{\"name\": \"{}\", \"query\": {}, \"distance\": {}, \"prefixMatches\": {}, "
                       "\"fuzzyMatches\": {}, \"prefixMs\": {}, \"fuzzyMs\": {}}}",
                       bench.name, json_string(query), bench.distance, key_count(matches), key_count(*similar),
                       milliseconds(prefix_ms), milliseconds(fuzzy_ms));
}

Status print_bench_queries(const index::KeyMap &keys)
{
    const char *separator = "";
    for (const BenchQuery &bench : bench_queries) {
        const auto line = run_bench_query(keys, bench);
        if (!line)
            return line.failure();
        std::cout << std::exchange(separator, ",\n") << *line;
    }
    std::cout << "\n";
    return velt::Done{};
}

} // namespace

Result<std::vector<KeyRange>> search_index(const index::KeyMap &keys, const std::string &query, std::uint32_t distance)
{
    std::vector<KeyRange> found;
    for (const std::string &key : index::query_keys(query))
        if (!keys.find_similar(key, distance, found))
            return Failure{"the query is too long for its distance", std::make_error_code(std::errc::value_too_large)};
    index::merge_ranges(found);
    return found;
}

Result<std::string> search_report(const std::string &index_path, const std::string &text, std::uint32_t distance)
{
    const Stopwatch load;
    const auto folder = index::current_generation(index_path);
    if (!folder)
        return folder.failure();
    const auto index = index::load_generation(*folder);
    if (!index)
        return index.failure();
    const double load_ms = load.milliseconds();

    const std::string query = index::normalize_index_key(text);
    const Stopwatch search;
    const auto keys = search_index(index->keys, query, distance);
    if (!keys)
        return keys.failure();
    const auto songs = songs_of(*index, *keys);
    if (!songs)
        return songs.failure();
    const double search_ms = search.milliseconds();

    std::string report =
        std::format("{{\n"
                    "  \"name\": \"kest_indexer_search\",\n"
                    "  \"query\": {},\n"
                    "  \"distance\": {},\n"
                    "  \"loadMs\": {},\n"
                    "  \"searchMs\": {},\n"
                    "  \"matches\": {},\n"
                    "  \"results\": [\n",
                    json_string(query), distance, milliseconds(load_ms), milliseconds(search_ms), songs->size());
    const std::size_t count = std::min(songs->size(), labelled_matches);
    for (std::size_t i = 0; i < count; ++i) {
        const auto label = label_of(*index, (*songs)[i]);
        if (!label)
            return label;
        report += std::format("    {{\"ordinal\": {}, \"label\": {}}}{}\n", (*songs)[i], json_string(*label),
                              i + 1 < count ? "," : "");
    }
    return report + "  ],\n  \"ok\": true\n}\n";
}

Status print_bench_report(const std::string &media_root)
{
    struct TemporaryIndex
    {
        std::filesystem::path path;
        ~TemporaryIndex()
        {
            std::error_code ignored;
            std::filesystem::remove_all(path, ignored);
        }
    };
    const auto now = std::chrono::nanoseconds(std::chrono::system_clock::now().time_since_epoch()).count();
    if (now < 0)
        return Failure{"the system clock is set before 1970", std::make_error_code(std::errc::invalid_argument)};
    std::error_code error;
    const auto temporary = std::filesystem::temp_directory_path(error);
    if (error)
        return index::system_failure(error);
    const TemporaryIndex folder{temporary / std::format("kest-indexer-bench-{}", now)};

    const auto built = build_index({media_root}, folder.path);
    if (!built)
        return built.failure();
    const auto keys = index::KeyMap::open(folder.path / "keys.fst");
    if (!keys)
        return keys.failure();
    std::cout << std::format("{{\n"
                             "  \"name\": \"kest_indexer_bench\",\n"
                             "  \"tracks\": {},\n"
                             "  \"keys\": {},\n"
                             "  \"indexBytes\": {},\n"
                             "  \"scanMs\": {},\n"
                             "  \"buildMs\": {},\n"
                             "  \"queries\": [\n",
                             built->tracks, built->keys, built->index_bytes, milliseconds(built->scan_ms),
                             milliseconds(built->build_ms));
    const Status queries = print_bench_queries(*keys);
    if (queries)
        std::cout << "  ],\n  \"ok\": true\n}\n";
    return queries;
}

} // namespace kest::indexer
