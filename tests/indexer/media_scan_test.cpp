#include "tests/core/temporary_folder.h"
#include "tools/kest-indexer/src/media_scan.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <thread>
#include <unistd.h>

using namespace kest::indexer;
namespace fs = std::filesystem;

namespace {

/// An ID3v2.4 tag that names the provider.
std::string tagged_with(const std::string &provider)
{
    const std::string body = std::string("\3KARAOKE_PROVIDER") + '\0' + provider;
    const auto size = [](std::size_t bytes) { return std::string("\0\0\0", 3) + static_cast<char>(bytes); };
    return std::string("ID3\4\0\0", 6) + size(body.size() + 10) + "TXXX" + size(body.size()) + std::string(2, '\0') +
           body;
}

class MediaScan : public testing::Test
{
protected:
    std::vector<std::string> paths(const std::vector<std::string> &roots, const ScanLimits &limits = {})
    {
        error.clear();
        const auto canonical = canonical_roots(roots);
        const auto found = canonical ? find_media_files(*canonical, limits) : canonical.failure();
        std::vector<std::string> paths;
        if (!found) {
            error = found.error();
            return paths;
        }
        for (const MediaFile &file : found->files)
            paths.push_back(file.path.substr(folder.text().size() + 1));
        unlisted = found->unlisted;
        return paths;
    }

    TemporaryFolder folder;
    std::string error;
    std::vector<std::string> unlisted;
};

using Paths = std::vector<std::string>;

} // namespace

TEST_F(MediaScan, NamesSongsAfterTheirFilesAndTags)
{
    const struct
    {
        const char *name;
        std::string bytes;
        const char *artist, *title, *provider, *cdg;
    } cases[] = {
        {"Artist - Title [SC].mp3", "", "Artist", "Title", "SC", ""},
        {"[sf] Artist - A - B.flac", "", "Artist", "A - B", "SF", ""},
        {"Tagged [SC].mp3", tagged_with("xyz"), "", "Tagged", "XYZ", ""},
        {"Unusable [SC].mp3", tagged_with("long"), "", "Unusable", "", ""},
        {"Unknown [XYZ].mp3", "", "", "Unknown [XYZ]", "", ""},
        {"- Title.wav", "", "", "- Title", "", ""},
        {"SC8123-05 - Artist - Title.mp3", "", "Artist", "Title", "", ""},
        {"10-4 - Title.mp3", "", "10-4", "Title", "", ""},
        {"Artist - .wav", "", "", "Artist -", "", ""},
        {"Song.MP3", "", "", "Song", "", "Song.cdg"},
        {"Loud.mp4", "", "", "Loud", "", "Loud.CDG"},
    };
    folder.write("Song.cdg", "");
    folder.write("Loud.CDG", "");
    fs::create_directory(folder / "Artist - Title [SC].cdg");
    for (const auto &c : cases)
        folder.write(c.name, c.bytes);
    auto files = find_media_files({folder})->files;
    inspect_media_files(files, nullptr);
    ASSERT_EQ(files.size(), std::size(cases));
    for (const auto &c : cases) {
        const auto file = std::ranges::find(files, folder / c.name, &MediaFile::path);
        ASSERT_NE(file, files.end()) << c.name;
        const IndexTrack track = name_track(*file);
        EXPECT_EQ(track.artist, c.artist) << c.name;
        EXPECT_EQ(track.title, c.title) << c.name;
        EXPECT_EQ(track.provider, c.provider) << c.name;
        EXPECT_EQ(track.cdg_rel, *c.cdg ? folder / c.cdg : "") << c.name;
    }
}

TEST_F(MediaScan, FindsEverySongOnceInByteOrder)
{
    for (const char *name : {"a.mp3", "B.mp3", "sub/c.webm", "sub.x/d.OGG", "text.txt", ".mp3", "dot.", "mp3", "x.mp3x",
                             "lost+found/e.mp3", "sub/lost+found/f.mp3", "not UTF-8 \xff.mp3", "\uFFFD.mp3"})
        folder.write(name, "");
    fs::create_directory_symlink(folder.path(), folder / "sub/loop");
    fs::create_symlink("a.mp3", folder / "link.mp3");
    fs::create_directory(folder / "folder.mp3");
    ASSERT_EQ(mkfifo((folder / "pipe.mp4").c_str(), 0600), 0);
    const Paths all = {"B.mp3", "a.mp3", "sub.x/d.OGG", "sub/c.webm", "\uFFFD.mp3"};
    EXPECT_EQ(paths({folder}), all);
    EXPECT_EQ(paths({folder / "sub", folder, folder / "sub/loop"}), all);
    EXPECT_EQ(paths({folder / "sub"}), Paths{"sub/c.webm"});

    EXPECT_EQ(paths({}), Paths{});
    EXPECT_EQ(error, "at least one --media-root is required");
    EXPECT_EQ(paths({folder, folder / "missing"}), Paths{});
    EXPECT_EQ(error, "No such file or directory");
    EXPECT_EQ(paths({folder / "a.mp3"}), Paths{});
    EXPECT_EQ(error, "Not a directory");
}

TEST_F(MediaScan, StopsAtItsLimits)
{
    for (const char *name : {"a.mp3", "one/b.mp3", "two/c.txt", "two/deep/d.mp3"})
        folder.write(name, "");
    const struct
    {
        ScanLimits enough, exceeded;
        std::string message;
    } cases[] = {
        {{.depth = 2}, {.depth = 1}, "Media folder nesting exceeded the safe depth limit: " + (folder / "two/deep")},
        {{.folders = 4}, {.folders = 3}, "Media folder exceeded the safe directory limit"},
        {{.entries = 7}, {.entries = 6}, "Media folder exceeded the safe entry limit"},
        {{.songs = 3}, {.songs = 2}, "Media folder exceeded the safe song limit"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(paths({folder, folder}, c.enough).size(), 3u) << c.message << error;
        EXPECT_EQ(paths({folder}, c.exceeded), Paths{});
        EXPECT_EQ(error, c.message);
    }
    const ScanLimits usual;
    EXPECT_EQ(usual.depth, 64u);
}

TEST_F(MediaScan, AFolderThatIsRenamedMeanwhileIsLeftOutAndNamed)
{
    folder.write("a.mp3", "");
    folder.write("moving/b.mp3", "");
    for (int i = 0; i < 100; ++i)
        fs::create_directory(folder / ("other" + std::to_string(i)));
    std::atomic<bool> done = false;
    std::thread somebody([&] {
        while (!done) {
            fs::rename(folder / "moving", folder / "moved");
            fs::rename(folder / "moved", folder / "moving");
        }
    });
    bool is_left_out = false;
    for (int i = 0; i < 2000 && !is_left_out && error.empty(); ++i) {
        const Paths found = paths({folder});
        is_left_out = !unlisted.empty() && found == Paths{"a.mp3"};
    }
    done = true;
    somebody.join();
    EXPECT_TRUE(is_left_out);
    EXPECT_EQ(error, "");
}

TEST_F(MediaScan, AFolderOfAnotherUserIsLeftOutAndNamed)
{
    folder.write("open/a.mp3", "");
    folder.write("closed/b.mp3", "");
    fs::permissions(folder.path(), fs::perms(0755));
    fs::permissions(folder / "closed", fs::perms::none);
    const bool is_root = ::geteuid() == 0;
    if (is_root) { // who may read every folder
        ASSERT_EQ(::seteuid(65534), 0);
    }
    EXPECT_EQ(paths({folder}), Paths{"open/a.mp3"}) << error;
    EXPECT_EQ(unlisted, Paths{folder / "closed"});
    EXPECT_EQ(paths({folder, folder / "closed"}), Paths{});
    EXPECT_EQ(error, "Permission denied") << "a media folder itself";
    if (is_root) {
        ASSERT_EQ(::seteuid(0), 0);
    }
    fs::permissions(folder / "closed", fs::perms::owner_all);
}
