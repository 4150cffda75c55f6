// A media folder of 100,000 files against `find` on the same tree, and single songs of one large folder.
#include "benchmarks/sample_songs.h"
#include "core/src/library/media_scan.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>

using namespace kest::core;
namespace fs = std::filesystem;

namespace {

double milliseconds(const std::function<void()> &work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

void touch(const fs::path &path)
{
    std::ofstream(path) << 'x';
}

void compareWithFind(const char *name, const fs::path &tree)
{
    const std::string find = "find '" + tree.string() + "' -type f -printf '%p\\n' | sort > /dev/null";
    int failed = std::system(find.c_str());
    const double baseline = milliseconds([&] { failed |= std::system(find.c_str()); });
    std::size_t songs = 0;
    const double scan = milliseconds([&] { songs = scanMediaFolder(tree.string()).size(); });
    std::printf("%-38s %6zu songs, scan %5.0f ms, find and sort %4.0f ms: %.1f times%s\n", name, songs, scan, baseline,
                scan / baseline, failed ? " (find failed)" : "");
}

void addOneByOne(const fs::path &folder, const std::vector<std::string> &names, std::size_t count)
{
    fs::create_directories(folder);
    for (std::size_t i = 0; i < count; ++i)
        touch(folder / names[i]);
    fs::last_write_time(folder, fs::file_time_type::clock::now() - std::chrono::hours(1));
    const double time = milliseconds([&] {
        for (std::size_t i = 0; i < count; ++i)
            songFromPath((folder / names[i]).string());
    });
    std::printf("songFromPath, folder of %6zu songs: %.1f microseconds a song\n", count, 1000 * time / count);
}

} // namespace

int main()
{
    const std::vector<std::string> names = sampleFileNames(100000);
    const fs::path root = fs::temp_directory_path() / "kest-scan-benchmark";
    fs::remove_all(root);
    const fs::path videos = root / "videos";
    const fs::path pairs = root / "pairs";
    for (std::size_t i = 0; i < names.size(); ++i) {
        const std::string folder = std::to_string(i / 200);
        if (i % 200 == 0) {
            fs::create_directories(videos / folder);
            fs::create_directories(pairs / folder);
        }
        touch(videos / folder / names[i]);
        const std::string &song = names[i - i % 2];
        touch(pairs / folder / (song.substr(0, song.size() - 3) + (i % 2 ? "cdg" : "mp3")));
    }
    compareWithFind("media files", videos);
    compareWithFind("pairs with graphics, sidecars written", pairs);
    compareWithFind("pairs with graphics, sidecars read", pairs);
    addOneByOne(root / "few", names, 2000);
    addOneByOne(root / "many", names, 20000);
    fs::remove_all(root);
}
