// Four minutes of CD+G at 30 pictures a second, against FFmpeg's decoder on the same file. That one draws a picture
// for each packet, so what counts is the time for one picture. Both must draw the same.
#include "tests/core/cdg_song.h"

#include <chrono>
#include <cstdio>
#include <regex>

namespace {

template <class Work>
double microseconds(Work work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

/// Processor time of an ffmpeg run as it reports it itself.
double ffmpegMicroseconds(const std::string &song, const std::string &options)
{
    const std::string command = "ffmpeg -nostdin -benchmark -f cdg -i '" + song + "' " + options + " -f null - 2>&1";
    std::FILE *output = popen(command.c_str(), "r");
    std::string text;
    for (int c; (c = std::fgetc(output)) != EOF;)
        text += static_cast<char>(c);
    pclose(output);
    std::smatch found;
    if (!std::regex_search(text, found, std::regex("utime=([0-9.]+)s stime=([0-9.]+)s")))
        return 0;
    return 1e6 * (std::stod(found[1]) + std::stod(found[2]));
}

} // namespace

int main()
{
    constexpr int packets = 4 * 60 * 300;
    const auto file = std::filesystem::temp_directory_path() / "kest-bench.cdg";
    cdg_song::write(file, cdg_song::typicalSong(packets));

    kest::core::CdgRenderer renderer;
    constexpr int pictures = packets / 10;
    double ours = 1e12, theirs = 1e12, seek = 0;
    for (int run = 0; run < 3; ++run) {
        renderer.loadFile(file);
        ours = std::min(ours, microseconds([&] {
                            for (int i = 0; i < pictures; ++i)
                                renderer.renderTo(i / 30.0);
                        }));
        const double reading = ffmpegMicroseconds(file.string(), "-c copy");
        theirs = std::min(theirs, ffmpegMicroseconds(file.string(), "-fps_mode passthrough") - reading);
    }
    for (int i = 0; i < 240; ++i) {
        const auto jump = [&] {
            renderer.renderTo(0);
            return microseconds([&] { renderer.renderTo(i); });
        };
        seek = std::max(seek, std::min({jump(), jump(), jump()}));
    }
    const int agreed = cdg_song::picturesLikeFfmpeg(file, 300);
    std::filesystem::remove(file);

    std::printf("ffmpeg          %7.1f us per picture\n", theirs / packets);
    std::printf("ours            %7.1f us per picture, %.2f x ffmpeg\n", ours / pictures,
                ours / pictures / (theirs / packets));
    std::printf("slowest seek    %7.1f us\n", seek);
    std::printf("same pictures   %d of %d\n", agreed, packets / 300);
    return agreed == packets / 300 ? 0 : 1;
}
