#pragma once
// Media files to test with: made by ffmpeg, or byte by byte.
#include "kest_velt.h"
#include "memory_file.h"
#include "velt/json_value.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include <unistd.h>

inline std::string read_whole(const std::filesystem::path &path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

class TemporaryFolder
{
public:
    TemporaryFolder() { std::filesystem::create_directories(m_path); }
    ~TemporaryFolder() { std::filesystem::remove_all(m_path); }
    std::filesystem::path operator/(const std::string &name) const { return m_path / name; }

private:
    std::filesystem::path m_path = std::filesystem::temp_directory_path() / ("velt-tests-" + std::to_string(getpid()));
};

struct Encoding
{
    std::string name; ///< its suffix chooses the container
    std::string options;
};

/// Half a second of sound in every encoding asked for. One run of ffmpeg, as its start takes longest.
inline std::vector<MemoryFile> encoded(const std::vector<Encoding> &encodings)
{
    const TemporaryFolder folder;
    std::string command = "ffmpeg -y -loglevel error -f lavfi -i sine=duration=0.5:sample_rate=48000";
    for (const Encoding &encoding : encodings)
        command += " -map 0:a " + encoding.options + " -metadata title=Song -metadata artist=Singer " +
                   (folder / encoding.name).string();
    EXPECT_EQ(std::system(command.c_str()), 0) << command;
    std::vector<MemoryFile> files;
    for (const Encoding &encoding : encodings)
        files.emplace_back(read_whole(folder / encoding.name));
    return files;
}

inline MemoryFile encoded(const std::string &name, const std::string &options = "")
{
    return encoded({{name, options}}).front();
}

/// One version of a file whose tags were edited.
struct Version
{
    std::string name, content;
};

/// Decodes the files and gives a checksum of each one's sound.
inline std::vector<std::string> sounds_of(const std::vector<Version> &versions)
{
    const TemporaryFolder folder;
    std::string inputs, outputs;
    for (std::size_t i = 0; i < versions.size(); ++i) {
        const std::string number = std::to_string(i), path = (folder / (number + versions[i].name)).string();
        std::ofstream(path, std::ios::binary) << versions[i].content;
        inputs += " -i " + path;
        outputs += " -map " + number + ":a -f md5 " + (folder / number).string();
    }
    EXPECT_EQ(std::system(("ffmpeg -loglevel error -xerror" + inputs + outputs).c_str()), 0);
    std::vector<std::string> sounds;
    for (std::size_t i = 0; i < versions.size(); ++i)
        sounds.push_back(read_whole(folder / std::to_string(i)));
    return sounds;
}

/// The one report of the media entry.
inline kest::velt::JsonValue read_back(MemoryFile &file, std::optional<std::string> edits = std::nullopt)
{
    std::vector<std::string> reports;
    const auto keep = [](const char *json, std::uint64_t length, const std::uint8_t *, std::uint64_t, void *user) {
        static_cast<std::vector<std::string> *>(user)->emplace_back(json, length);
    };
    kest_velt_media_apply(&MemoryFile::answer, &file, edits ? edits->data() : nullptr, edits ? edits->size() : 0, keep,
                          &reports);
    EXPECT_EQ(reports.size(), 1u);
    auto report = kest::velt::parse_json(reports.front());
    EXPECT_TRUE(report) << reports.front();
    return report ? *report : kest::velt::JsonValue();
}

/// A value inside a report: `at(report, "fields", "title")`. An empty text when it is not there.
template <class... Keys>
std::string at(const kest::velt::JsonValue &value, Keys... keys)
{
    const kest::velt::JsonValue *found = &value;
    for (const std::string_view key : {std::string_view(keys)...})
        found = found ? found->find(key) : nullptr;
    return !found ? "" : found->is_string() ? std::string(found->string()) : write_json(*found);
}

/// A FLAC file without sound: stream information and the given comments.
inline MemoryFile flac_with(const std::vector<std::string> &comments, std::size_t padding = 0)
{
    std::string block = "\4" + std::string(3, '\0') + "test";
    const auto add_length = [&](std::size_t length) {
        for (int shift = 0; shift < 32; shift += 8)
            block += static_cast<char>(length >> shift);
    };
    add_length(comments.size());
    for (const std::string &comment : comments) {
        add_length(comment.size());
        block += comment;
    }
    const auto header = [](int type, std::size_t size) {
        return std::string{static_cast<char>(type), static_cast<char>(size >> 16), static_cast<char>(size >> 8),
                           static_cast<char>(size)};
    };
    return MemoryFile("fLaC" + header(0, 34) + std::string(34, '\0') + header(4, block.size()) + block +
                      header(0x81, padding) + std::string(padding, '\0') + "sound");
}
