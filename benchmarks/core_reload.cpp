// How long the window waits for the core while half a million songs are loaded anew.
// The baseline is the same change made while the core is locked. And what accents in every tenth name cost.

#include "benchmarks/timing.h"
#include "core/src/show/show_state.h"
#include "kest_core.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <thread>

using namespace kest::core;

namespace {

constexpr int songs = 500000;

std::string pathOf(int song)
{
    return "/music/Folder " + std::to_string(song % 1000) + "/Artist - Title " + std::to_string(song) + ".mp3";
}

/// In seconds of the processor, with this artist in every tenth name.
double changeTime(const std::string &tenth)
{
    std::vector<Song> list;
    for (int i = 0; i < songs; ++i) {
        const std::string artist = i % 10 == 0 ? tenth : "Artist";
        std::string path = pathOf(i);
        path.replace(path.find("Artist"), 6, artist);
        list.push_back({0, std::move(path), "Title " + std::to_string(i), artist, "MP3", "", "SC"});
    }
    ShowState state;
    const std::clock_t start = std::clock();
    state.changeLibrary(std::move(list), LibraryChange::replace);
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

std::filesystem::path writeIndex()
{
    const auto folder = std::filesystem::temp_directory_path() / "kest-bench-reload";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "manifest.json") << R"({"mediaRoot": "/music"})";
    std::ofstream tracks(folder / "tracks.tsv");
    tracks << "ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n";
    for (int i = 0; i < songs; ++i)
        tracks << i << '\t' << pathOf(i) << "\t\tArtist\tTitle " << i << "\tSC\n";
    return folder;
}

} // namespace

int main()
{
    ShowState locked;
    std::vector<Song> list;
    for (int i = 0; i < songs; ++i)
        list.push_back({0, pathOf(i), "Title " + std::to_string(i), "Artist", "MP3", "", "SC"});
    locked.changeLibrary(list, LibraryChange::replace);
    const double baseline = milliseconds([&] { locked.changeLibrary(std::move(list), LibraryChange::replace); });

    const auto folder = writeIndex();
    kest_core *core = kest_core_create();
    kest_core_import_media_index(core, folder.c_str());
    const int ann = kest_core_add_singer(core, "Ann");
    for (int i = 0; i < 1000; ++i) {
        kest_core_enqueue(core, kest_core_song_id(core, i * 400), ann);
        kest_core_restore_history_entry(core, kest_core_song_id(core, i * 300), ann, "", 1);
    }

    double longestWait = 0;
    std::atomic<bool> done = false;
    std::thread window([&] {
        while (!done) {
            longestWait = std::max(longestWait, milliseconds([&] { kest_core_song_title(core, 1000); }));
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    });
    const double import =
        typicalMilliseconds(5, [&] { kest_core_import_media_index_keeping_queue(core, folder.c_str()); });
    done = true;
    window.join();
    std::printf("%d songs: import %.0f ms; longest wait of the window %.2f ms, %.3f of the locked change (%.0f ms)\n",
                songs, import, longestWait, longestWait / baseline, baseline);
    double plain = 1e9, accented = 1e9; // the best of several in turn, since other programs are at work, too
    for (int run = 0; run < 7; ++run) {
        plain = std::min(plain, changeTime("Celine Dion"));
        accented = std::min(accented, changeTime("Céline Dión"));
    }
    std::printf("accents in every tenth name: %.2f of the time without (aim: under 1.10)\n", accented / plain);
    kest_core_destroy(core);
    std::filesystem::remove_all(folder);
}
