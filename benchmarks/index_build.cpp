// An index of 100,000 songs, built anew and swept again without a change. The baseline opens every file and reads its
// first 64 KiB with 8 threads, which any program that looks into the files must do.

#include "benchmarks/song_names.h"
#include "benchmarks/timing.h"
#include "tests/core/temporary_folder.h"
#include "tools/kest-indexer/src/watch_index.h"

#include <cstdio>
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;
using namespace kest::indexer;

namespace {

constexpr std::size_t songs = 100'000, threads = 8;

/// Every second song names its provider in its tags, every fifth has a CD+G file.
std::vector<std::string> write_collection(const TemporaryFolder &folder)
{
    const std::string body = std::string("\3KARAOKE_PROVIDER\0SC", 20);
    const std::string tag = std::string("ID3\4\0\0\0\0\0\x1eTXXX\0\0\0\x14\0\0", 20) + body;
    SongNames names;
    std::vector<std::string> paths;
    for (std::size_t song = 0; song < songs; ++song) {
        const std::string base = "Disc " + std::to_string(song / 200) + '/' + names.next() + ' ' + std::to_string(song);
        folder.write(base + ".mp3", (song % 2 ? tag : std::string()) + std::string(4000, 'x'));
        if (song % 5 == 0)
            folder.write(base + ".cdg", "");
        paths.push_back(folder / (base + ".mp3"));
    }
    return paths;
}

void read_beginnings(const std::vector<std::string> &paths)
{
    std::vector<std::jthread> readers;
    for (std::size_t thread = 0; thread < threads; ++thread)
        readers.emplace_back([&paths, thread] {
            std::vector<char> buffer(64 * 1024);
            for (std::size_t i = thread; i < paths.size(); i += threads) {
                const int file = ::open(paths[i].c_str(), O_RDONLY);
                while (::read(file, buffer.data(), buffer.size()) > 0) {
                }
                ::close(file);
            }
        });
}

void check(const Result<BuildResult> &built)
{
    if (!built || built->tracks != songs) {
        std::printf("failed: %s\n", built ? "songs are missing" : built.error().c_str());
        std::exit(1);
    }
}

/// A process that builds the index as soon as it is told to. It starts before this one has used any memory itself.
class SeparateBuild
{
public:
    SeparateBuild(const std::string &media, const std::string &folder)
    {
        if (::pipe(m_signal) != 0)
            std::exit(1);
        m_process = ::fork();
        if (m_process == 0) {
            char go;
            if (::read(m_signal[0], &go, 1) == 1)
                check(build_index({media}, folder));
            ::_exit(0);
        }
    }
    double peak_bytes()
    {
        if (::write(m_signal[1], "", 1) != 1)
            std::exit(1);
        int status = 0;
        rusage usage{};
        ::wait4(m_process, &status, 0, &usage);
        return 1024.0 * static_cast<double>(usage.ru_maxrss);
    }

private:
    int m_signal[2];
    pid_t m_process;
};

} // namespace

int main()
{
    const TemporaryFolder media, root;
    SeparateBuild separate(media, root / "separate");
    const auto paths = write_collection(media);
    double baseline = 1e9, build = 1e9;
    for (int run = 0; run < 5; ++run) {
        baseline = std::min(baseline, milliseconds([&] { read_beginnings(paths); }));
        build = std::min(build, milliseconds([&] { check(build_index({media}, root / "build")); }));
    }
    IndexWatch watch({media}, root / "watched");
    check(watch.sweep());
    const double sweep = milliseconds([&] { check(watch.sweep()); });

    std::printf("reading 64 KiB of each file  %6.2f s\n", baseline / 1000);
    std::printf("build                        %6.2f s, %+.2f s (aim: at most +1.5 s)\n", build / 1000,
                (build - baseline) / 1000);
    std::printf("sweep without a change       %6.2f s (aim: under 5 s)\n", sweep / 1000);
    std::printf("memory of the build          %6.0f bytes a song (aim: under 1024)\n", separate.peak_bytes() / songs);
}
