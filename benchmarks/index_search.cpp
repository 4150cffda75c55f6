// Searching 500,000 songs while somebody types a title with an error in it, every letter a new search. The baseline is
// SQLite's trigram index over the same names, which forgives no error and so is given the title without it. And the
// worst that is searched for: eight words with two errors in them.

#include "benchmarks/song_names.h"
#include "benchmarks/timing.h"
#include "kest_index.h"
#include "tests/core/temporary_folder.h"
#include "tools/kest-indexer/src/build_index.h"

#include <cstdio>
#include <sqlite3.h>

namespace {

constexpr std::size_t songs = 500'000, most_hits = 250;

struct Query
{
    std::string text, song;
    std::uint32_t distance;
};

class TrigramIndex
{
public:
    explicit TrigramIndex(const std::vector<std::string> &names)
    {
        sqlite3_open(":memory:", &m_database);
        run("CREATE VIRTUAL TABLE songs USING fts5(name, tokenize='trigram'); BEGIN");
        sqlite3_stmt *insert = prepare("INSERT INTO songs(name) VALUES(?)");
        for (const std::string &name : names) {
            sqlite3_bind_text(insert, 1, name.data(), static_cast<int>(name.size()), SQLITE_STATIC);
            sqlite3_step(insert);
            sqlite3_reset(insert);
        }
        sqlite3_finalize(insert);
        run("COMMIT; INSERT INTO songs(songs) VALUES('optimize')");
        m_search = prepare("SELECT name FROM songs WHERE songs MATCH ? LIMIT 250");
    }
    ~TrigramIndex()
    {
        sqlite3_finalize(m_search);
        sqlite3_close(m_database);
    }

    /// Names that hold every word of the text; it cannot look for words of less than three letters.
    bool finds(const Query &query)
    {
        std::string words;
        for (std::size_t at = 0; at < query.text.size();) {
            const std::size_t end = std::min(query.text.find(' ', at), query.text.size());
            if (end - at >= 3)
                words.append(words.empty() ? "\"" : " AND \"").append(query.text, at, end - at).append(1, '"');
            at = end + 1;
        }
        sqlite3_bind_text(m_search, 1, words.data(), static_cast<int>(words.size()), SQLITE_STATIC);
        bool found = false;
        while (sqlite3_step(m_search) == SQLITE_ROW)
            found |= query.song == reinterpret_cast<const char *>(sqlite3_column_text(m_search, 0));
        sqlite3_reset(m_search);
        return found;
    }

private:
    void run(const char *statement) { sqlite3_exec(m_database, statement, nullptr, nullptr, nullptr); }
    sqlite3_stmt *prepare(const char *text)
    {
        sqlite3_stmt *statement = nullptr;
        sqlite3_prepare_v2(m_database, text, -1, &statement, nullptr);
        return statement;
    }

    sqlite3 *m_database = nullptr;
    sqlite3_stmt *m_search = nullptr;
};

bool index_finds(kest_index *index, const Query &query)
{
    struct Search
    {
        const Query &query;
        bool found = false;
    } search{query};
    const auto compare = [](const kest_index_hit *hit, void *user) {
        Search &search = *static_cast<Search *>(user);
        search.found |= search.query.song == std::string(hit->artist) + " - " + hit->title;
    };
    kest_index_search(index, query.text.c_str(), query.distance, most_hits, compare, &search);
    return search.found;
}

struct Times
{
    std::vector<double> searches;
    std::size_t found = 0;

    void print(const char *name, std::size_t songs)
    {
        std::ranges::sort(searches);
        std::printf("%-24s half under %6.2f ms, 99 of 100 under %6.2f ms; found %zu of %zu songs\n", name,
                    searches[searches.size() / 2], searches[searches.size() * 99 / 100], found, songs);
    }
};

/// The best of three runs, since other programs are at work, too.
template <class Find>
Times search(const std::vector<Query> &queries, Find find)
{
    Times times;
    for (const Query &query : queries) {
        bool found = false;
        const auto run = [&] { return milliseconds([&] { found = find(query); }); };
        times.searches.push_back(std::min({run(), run(), run()}));
        times.found += found;
    }
    return times;
}

/// A search for the third letter and every one behind it. A song counts as found when the last search shows it.
template <class Find>
Times type_in(const std::vector<Query> &queries, Find find)
{
    Times times;
    for (const Query &query : queries) {
        std::vector<Query> typed;
        for (std::size_t length = 3; length <= query.text.size(); ++length) // the program's distances
            typed.push_back({query.text.substr(0, length), query.song, length >= 5 && length <= 16 ? 2u : 1u});
        const Times searches = search(typed, find);
        times.searches.insert(times.searches.end(), searches.searches.begin(), searches.searches.end());
        times.found += find(typed.back());
    }
    return times;
}

} // namespace

int main()
{
    const TemporaryFolder folder;
    SongNames generator;
    std::vector<std::string> names;
    std::vector<Query> titles, right_titles, long_names;
    for (std::size_t song = 0; song < songs; ++song) {
        const std::string name = names.emplace_back(generator.next());
        folder.write("media/" + std::to_string(song / 1000) + '/' + name + ".mp3", "");
        const std::string title = name.substr(name.find(" - ") + 3);
        if (song % 1000 == 0 && title.size() >= 8) {
            titles.push_back({generator.mistyped(title), name, 0});
            right_titles.push_back({title, name, 0});
        }
        if (std::ranges::count(name, ' ') == 8 && long_names.size() < 1000) {
            std::string words = name;
            words.erase(words.find(" - "), 2);
            long_names.push_back({generator.mistyped(generator.mistyped(words)), name, 2});
        }
    }
    const auto built = kest::indexer::build_index({folder / "media"}, folder / "index");
    if (!built)
        return 1;
    std::printf("%zu songs, %zu keys, keys.fst has %zu MB\n", built->tracks, built->keys, built->index_bytes >> 20);

    double open = 1e9;
    kest_index *index = nullptr;
    for (int run = 0; run < 5; ++run) {
        kest_index_close(index);
        open = std::min(open, milliseconds([&] { index = kest_index_open((folder / "index").c_str()); }));
    }
    std::printf("opened in %.1f ms (aim: under 50 ms)\n", open);

    TrigramIndex trigrams(names);
    const auto in_index = [&](const Query &query) { return index_finds(index, query); };
    const auto in_trigrams = [&](const Query &query) { return trigrams.finds(query); };
    type_in(titles, in_index).print("one error, this index", titles.size());
    type_in(right_titles, in_index).print("no error, this index", titles.size());
    type_in(right_titles, in_trigrams).print("no error, SQLite", titles.size());
    search(long_names, in_index).print("eight words", long_names.size());
    std::printf("(aims: faster than SQLite; eight words: 99 of 100 under 10 ms)\n");
    kest_index_close(index);
}
