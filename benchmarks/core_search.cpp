// A key press in the search field over 500,000 songs, and the worst search of a phone, against a plain look at every
// song.
#include "benchmarks/sample_songs.h"
#include "core/src/api/core_handle.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <functional>

using namespace kest::core;

namespace {

constexpr std::size_t songCount = 500000;

/// Of the processor, so that other programs on the machine do not count.
double milliseconds(const std::function<void()> &work)
{
    const std::clock_t start = std::clock();
    work();
    return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

void print(const char *name, std::vector<double> times, double baseline)
{
    std::ranges::sort(times);
    const double of95 = times[times.size() * 95 / 100];
    std::printf("%-34s %7.2f ms for 95 of 100 key presses, %.2f of a plain look (aim: under 10 ms)\n", name, of95,
                of95 / baseline);
}

} // namespace

int main()
{
    const std::vector<std::string> names = sampleFileNames(songCount);
    kest_core *core = kest_core_create();
    std::vector<Song> songs;
    for (const std::string &name : names) {
        const std::size_t title = name.rfind(" - ");
        const std::size_t artist = name.find(" - ") + 3;
        songs.push_back({0, "/media/karaoke/" + name.substr(0, 5) + '/' + name,
                         name.substr(title + 3, name.size() - title - 7), name.substr(artist, title - artist), "mp3",
                         "", "SC"});
    }
    changeLibrary(*core, std::move(songs), LibraryChange::replace);

    std::size_t found = 0;
    const double baseline = milliseconds([&] {
        for (const Song &song : core->state.songList())
            found += strcasestr(song.path.c_str(), "lover") != nullptr;
    });

    std::vector<double> browse;
    std::vector<double> search;
    std::vector<double> anyWord;
    for (std::size_t i = 0; i < 60; ++i) {
        const std::string &name = names[i * 7919 % names.size()];
        const std::string typed = name.substr(name.find(" - ") + 3, 14);
        for (std::size_t letters = 1; letters <= typed.size(); ++letters) {
            const std::string query = typed.substr(0, letters);
            browse.push_back(
                milliseconds([&] { kest_core_library_page_search(core, query.c_str(), 0, 250, 0, 0, 0, 0, nullptr); }));
            search.push_back(
                milliseconds([&] { kest_core_search_filtered(core, query.c_str(), 250, 0, 0, 0, 0, nullptr); }));
            anyWord.push_back(
                milliseconds([&] { kest_core_library_page_search(core, query.c_str(), 0, 250, 0, 1, 1, 0, "sc"); }));
        }
    }
    print("library browser", std::move(browse), baseline);
    print("song search in all fields", std::move(search), baseline);
    print("browser, any word, all filters on", std::move(anyWord), baseline);

    // The worst that were found of what a phone may send: each song is asked for every word, with its punctuation and
    // without.
    double worst = 0;
    for (const char *query : {"e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e e qq.m",
                              "t p c mp 3 m sc mp3 p3 .m .mp3 o a i n -1 ee d zz e.m qq.m"})
        worst = std::max(worst, milliseconds([&] { kest_core_search(core, query, 25); }));
    std::printf("%-34s %7.2f ms, %.2f of a plain look\n", "the worst search of a phone", worst, worst / baseline);
    kest_core_destroy(core);
    return found == songCount;
}
