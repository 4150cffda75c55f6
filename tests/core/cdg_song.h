#pragma once
// Writes CD+G packets for tests and benchmarks.
#include "core/src/cdg/cdg_renderer.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <initializer_list>
#include <random>
#include <string>
#include <vector>

namespace cdg_song {

using Bytes = std::vector<std::uint8_t>;

inline void add(Bytes &song, int instruction, std::initializer_list<int> data)
{
    std::array<std::uint8_t, 24> packet{9, static_cast<std::uint8_t>(instruction)};
    std::size_t at = 4;
    for (int value : data)
        packet[at++] = static_cast<std::uint8_t>(value);
    song.insert(song.end(), packet.begin(), packet.end());
}

inline Bytes packet(int instruction, std::initializer_list<int> data)
{
    Bytes song;
    add(song, instruction, data);
    return song;
}

inline void write(const std::filesystem::path &path, const Bytes &song)
{
    std::ofstream(path, std::ios::binary)
        .write(reinterpret_cast<const char *>(song.data()), static_cast<std::streamsize>(song.size()));
}

/// A song as discs have it: mostly tiles, now and then a new page, new colours, a new border or a scroll. Scrolls go
/// one way at a time: decoders differ in what a diagonal one brings in at the corners.
inline Bytes typicalSong(std::size_t packets)
{
    std::mt19937 random(7);
    const auto below = [&random](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    const auto colours = [&](Bytes &song, int instruction) {
        const auto c = [&] { return below(64); };
        add(song, instruction, {c(), c(), c(), c(), c(), c(), c(), c(), c(), c(), c(), c(), c(), c(), c(), c()});
    };
    Bytes song;
    colours(song, 30);
    colours(song, 31);
    for (std::size_t i = 2; i < packets; ++i) {
        const auto line = [&] { return below(64); };
        const int at = static_cast<int>(i); // along the line, then the next one
        if (i % 2400 == 2)
            add(song, 1, {below(16), 0});
        else if (i % 2400 == 3)
            add(song, 2, {below(16)});
        else if (i % 1700 == 0)
            colours(song, 30 + below(2));
        else if (i % 900 == 0)
            add(song, below(2) ? 20 : 24,
                {below(16), i % 1800 ? 0x10 << below(2) : 0, i % 1800 ? 0 : 0x10 << below(2)});
        else
            add(song, below(4) ? 6 : 38,
                {below(16), below(16), at / 50 % 18, at % 50, line(), line(), line(), line(), line(), line(), line(),
                 line(), line(), line(), line(), line()});
    }
    return song;
}

/// Compares the pictures after every nth packet with those of FFmpeg's decoder. Returns how many agreed before the
/// first that did not.
inline int picturesLikeFfmpeg(const std::filesystem::path &song, int every)
{
    const std::string command = "ffmpeg -v quiet -f cdg -i '" + song.string() + "' -vf \"select='not(mod(n," +
                                std::to_string(every) + "))'\" -fps_mode passthrough -pix_fmt rgba -f rawvideo -";
    std::FILE *pictures = popen(command.c_str(), "r");
    kest::core::CdgRenderer renderer;
    renderer.loadFile(song);
    std::vector<unsigned char> theirs(renderer.frameBytes());
    int agreed = 0;
    for (; std::fread(theirs.data(), 1, theirs.size(), pictures) == theirs.size(); ++agreed) {
        renderer.renderTo((agreed * every + 0.5) / 300);
        for (std::size_t i = 3; i < theirs.size(); i += 4)
            theirs[i] = 255; // it keeps one colour transparent
        if (!std::equal(theirs.begin(), theirs.end(), renderer.framePixels()))
            break;
    }
    pclose(pictures);
    return agreed;
}

} // namespace cdg_song
