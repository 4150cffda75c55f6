#include "core/src/library/media_scan.h"
#include "core/src/library/media_types.h"
#include "core/src/library/sidecar.h"
#include "core/src/library/song_names.h"
#include "core/src/support/files.h"
#include "tests/core/temporary_folder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <sys/stat.h>
#include <unistd.h>

using namespace kest::core;
namespace fs = std::filesystem;

namespace {

class MediaScan : public testing::Test
{
protected:
    std::vector<std::string> scannedPaths()
    {
        std::vector<std::string> paths;
        for (const Song &song : scanMediaFolder(folder))
            paths.push_back(song.path.substr(folder.text().size() + 1));
        return paths;
    }

    std::string failure(const std::string &path, const ScanLimits &limits = {})
    {
        try {
            scanMediaFolder(path, limits);
        } catch (const std::runtime_error &error) {
            return error.what();
        }
        return {};
    }

    TemporaryFolder folder;
};

std::string graphicsBytes(int packets)
{
    std::string packet(24, '\0');
    packet[0] = 9;
    packet[1] = 6;
    std::string bytes;
    for (int i = 0; i < packets; ++i)
        bytes += packet;
    return bytes;
}

std::string audioFrames(int count)
{
    std::string frame(417, '\0'); // version 1 layer III, 128 kbit/s at 44100 Hz
    frame.replace(0, 4, "\xFF\xFB\x90\x00", 4);
    std::string bytes;
    for (int i = 0; i < count; ++i)
        bytes += frame;
    return bytes;
}

} // namespace

TEST_F(MediaScan, SongsComeInPathOrderWithTheirGraphics)
{
    for (const char *name : {"c.mp3", "a.mp3", "B.mp3", "a/z.mp3", "a-b/y.MP4", "a/z.CDG", "a/z.cdg", "a/notes.txt"})
        folder.write(name, "x");
    const std::vector<Song> songs = scanMediaFolder(folder);
    ASSERT_EQ(songs.size(), 5u);
    const char *expected[] = {"B.mp3", "a/z.mp3", "a-b/y.MP4", "a.mp3", "c.mp3"};
    for (std::size_t i = 0; i < songs.size(); ++i) {
        EXPECT_EQ(songs[i].path, folder / expected[i]);
        EXPECT_EQ(songs[i].id, static_cast<int>(i) + 1);
    }
    EXPECT_EQ(songs[1].cdgPath, folder / "a/z.cdg");
    EXPECT_EQ(songs[2].format, "mp4");
    EXPECT_EQ(songs[2].cdgPath, "");
}

TEST_F(MediaScan, LinksPipesAndNamesOutsideUtf8AreSkipped)
{
    TemporaryFolder elsewhere;
    elsewhere.write("secret.mp3", "x");
    folder.write("real/song.mp3", "x");
    folder.write("\xFFwrong/lost.mp3", "x");
    folder.write("wrong\xFF.mp3", "x");
    fs::create_directory_symlink(elsewhere.path(), folder.path() / "tree");
    fs::create_symlink(elsewhere / "secret.mp3", folder.path() / "link.mp3");
    fs::create_directory_symlink(folder.path(), folder.path() / "real/loop");
    ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
    ASSERT_EQ(mkfifo((folder / "real/song.json").c_str(), 0600), 0);
    ASSERT_EQ(mkfifo((folder / "pipe.mp3").c_str(), 0600), 0);
    EXPECT_EQ(scannedPaths(), std::vector<std::string>{"real/song.mp3"});

    fs::create_directory_symlink(folder.path(), elsewhere.path() / "library");
    EXPECT_EQ(scanMediaFolder(elsewhere / "library").at(0).path, folder / "real/song.mp3")
        << "the chosen folder itself may be a link";
}

TEST_F(MediaScan, FilesWithoutATellingNameAreRecognisedByContent)
{
    folder.write("video", std::string("\0\0\0\x08"
                                      "free\0\0\0\x14"
                                      "ftypisom\0\0\0\0mp42",
                                      28));
    folder.write("sound.dat", audioFrames(3));
    folder.write("tagged.dat", std::string("ID3\x04\0\0\0\0\x7F\x7F", 10) + std::string(5000, ' '));
    folder.write("sound.bin", graphicsBytes(300));
    folder.write("sound.Cdg", "not a multiple of a packet");
    folder.write("text.txt", "Songs for Friday");
    const std::vector<Song> songs = scanMediaFolder(folder);
    ASSERT_EQ(songs.size(), 3u);
    EXPECT_EQ(songs[0].format, "mp3");
    EXPECT_EQ(songs[0].cdgPath, folder / "sound.Cdg") << "equal rank: the smaller name wins";
    EXPECT_EQ(songs[1].format, "mp3");
    EXPECT_EQ(songs[2].format, "mp4");
}

TEST_F(MediaScan, RandomBytesAreNoMusic)
{
    std::mt19937 random(7);
    int accepted = 0;
    for (int i = 0; i < 2000; ++i) {
        std::string bytes(4096, '\0');
        std::ranges::generate(bytes, [&] { return static_cast<char>(random()); });
        accepted += sniffMp3({std::move(bytes), 100000});
    }
    EXPECT_LE(accepted, 2);
    EXPECT_TRUE(sniffMp3({audioFrames(1), 417})) << "a single frame at the end of a short file";
}

TEST_F(MediaScan, AFolderOfAnotherUserIsLeftOutAndNamed)
{
    for (const char *name : {"open/a.mp3", "closed/b.mp3", "lost+found/c.mp3"})
        folder.write(name, "x");
    fs::permissions(folder.path(), fs::perms(0755));
    for (const char *name : {"closed", "lost+found"})
        fs::permissions(folder / name, fs::perms::none);
    const bool isRoot = geteuid() == 0; // who may read every folder
    if (isRoot) {
        ASSERT_EQ(seteuid(65534), 0);
    }
    std::vector<std::string> unreadable;
    EXPECT_EQ(scanMediaFolder(folder, {}, &unreadable).size(), 1u);
    EXPECT_EQ(unreadable, std::vector{folder / "closed"});
    EXPECT_EQ(failure(folder / "closed"),
              "Could not open media folder: Permission denied: \"" + (folder / "closed") + '"');
    if (isRoot) {
        ASSERT_EQ(seteuid(0), 0);
    }
    for (const char *name : {"closed", "lost+found"})
        fs::permissions(folder / name, fs::perms::owner_all);
}

TEST_F(MediaScan, LimitsStopTheScanAndNameThePlace)
{
    folder.write("a/b/one.mp3", "x");
    folder.write("a/b/two.mp3", "x");
    const std::string tail = ": Value too large for defined data type: \"" + folder.text();
    EXPECT_EQ(failure(folder, {.depth = 1}), "Media folder nesting exceeded the safe depth limit" + tail + "/a/b\"");
    EXPECT_EQ(failure(folder, {.entries = 3}), "Media folder exceeded the safe entry limit" + tail + "/a/b/two.mp3\"");
    EXPECT_EQ(failure(folder, {.folders = 2}), "Media folder exceeded the safe directory limit" + tail + "/a/b\"");
    EXPECT_EQ(failure(folder, {.mediaFiles = 1}),
              "Media folder exceeded the safe song limit" + tail + "/a/b/two.mp3\"");
    EXPECT_EQ(failure(folder, {.depth = 2, .entries = 4, .folders = 3, .mediaFiles = 2}), "");

    EXPECT_EQ(failure(folder / "gone"),
              "Could not resolve media folder: No such file or directory: \"" + (folder / "gone") + '"');
    EXPECT_EQ(failure(folder / "a/b/one.mp3"),
              "Media folder is not a directory: Not a directory: \"" + (folder / "a/b/one.mp3") + '"');
}

TEST_F(MediaScan, ArtistAndTitleComeFromTheFileName)
{
    const struct
    {
        const char *name, *artist, *title, *provider;
    } cases[] = {
        {"[SC] Mira Solen - Harbour Lights.mp3", "Mira Solen", "Harbour Lights", "SC"},
        {"SC-1234 - Mira Solen - Harbour Lights.mp3", "Mira Solen", "Harbour Lights", ""},
        {"Harbour Lights by Mira Solen.mp3", "Mira Solen", "Harbour Lights", ""},
        {"Mira_Harbour.mp3", "Mira", "Harbour", ""},
        {"Mira-Harbour.mp3", "Mira", "Harbour", ""},
        {"Harbour Lights.mp3", "", "Harbour Lights", ""},
        {"A - B - C.mp3", "A", "B - C", ""},
        {"SC8125 - Song - Live.mp3", "SC8125", "Song - Live", ""},
        {" - .mp3", "", "-", ""},
        {"???.mp3", "", "???", ""},
        {"Who?  -  What: \"Now\".mp3", "Who", "What Now", ""},
    };
    for (const auto &c : cases) {
        const Song song = songFromPath(folder / c.name);
        EXPECT_EQ(song.artist, c.artist) << c.name;
        EXPECT_EQ(song.title, c.title) << c.name;
        EXPECT_EQ(song.karaokeProvider, c.provider) << c.name;
    }
}

TEST_F(MediaScan, ASinglePathFindsItsGraphicsAndItsRealPlace)
{
    for (const char *name : {"a.mp3", "a.CDG", "b.mp3", "b.cdG", "c.mp3", "c.txt", "d.mp3"})
        folder.write(name, "x");
    folder.write("d.bin", graphicsBytes(10));
    folder.write("d.dat", graphicsBytes(10));
    fs::create_directory_symlink(folder.path(), folder.path() / "link");
    fs::last_write_time(folder.path(), fs::file_time_type::clock::now() - std::chrono::hours(1));
    EXPECT_EQ(songFromPath(folder / "a.mp3").cdgPath, folder / "a.CDG");
    EXPECT_EQ(songFromPath(folder / "link/b.mp3"), songFromPath(folder / "b.mp3"));
    EXPECT_EQ(songFromPath(folder / "b.mp3").cdgPath, folder / "b.cdG");
    EXPECT_EQ(songFromPath(folder / "d.mp3").cdgPath, folder / "d.bin");
    EXPECT_EQ(songFromPath(folder / "c.mp3").cdgPath, "");
    folder.write("c.Cdg", "x");
    EXPECT_EQ(songFromPath(folder / "c.mp3").cdgPath, folder / "c.Cdg") << "a changed folder is read again";
    EXPECT_EQ(songFromPath("gone/x.MP4").format, "mp4");
}

TEST_F(MediaScan, ASidecarIsWrittenOnceAndKeepsWhatTheOperatorEdits)
{
    folder.write("A \"B\".mp3", "x");
    folder.write("A \"B\".cdg", "x");
    folder.write("plain.mp3", "x");
    const std::string sidecar = folder / "A \"B\".json";
    scanMediaFolder(folder);
    EXPECT_EQ(folder.read("A \"B\".json"),
              "{\n  \"schema\": \"kest.song\",\n  \"version\": 1,\n  \"artist\": \"\",\n  \"songTitle\": \"A B\",\n"
              "  \"mediaPath\": \"" +
                  (folder / "A \\\"B\\\".mp3") + "\",\n  \"venueFavorite\": false,\n  \"filePairHealth\": \"OK\"\n}\n");
    EXPECT_FALSE(fs::exists(folder.path() / "plain.json"));

    std::string edited = folder.read("A \"B\".json");
    edited.replace(edited.find("\"artist\": \"\""), 12, "\"artist\": \"M\\\\i\xFFra\\t\"");
    folder.write("A \"B\".json", edited);
    const auto written = fs::last_write_time(sidecar);
    EXPECT_EQ(scanMediaFolder(folder).at(0).artist, "M i ra") << "what is no UTF-8 becomes a blank";
    EXPECT_EQ(folder.read("A \"B\".json"), edited);
    EXPECT_EQ(fs::last_write_time(sidecar), written);
}

TEST_F(MediaScan, OnlyOurOwnSidecarsAreReplaced)
{
    folder.write("s.2.mp3", "x");
    folder.write("s.2.cdg", "x");
    const std::string moved = R"({"schema": "kest.song", "version": 1, "artist": "Old", "songTitle": "Old",
        "mediaPath": "/old/s.mp3", "venueFavorite": true, "filePairHealth": "BAD"})";
    const struct
    {
        std::string text;
        bool replaced, favorite;
        const char *health;
    } cases[] = {
        {"", true, false, "OK"},
        {R"({"venueFavorite": true, "filePairHealth": " Bad"})", true, true, "BAD"},
        {moved, true, false, "OK"},
        {R"({"songTitle": "x", "chords": "Am G"})", false, false, "OK"},
        {R"({"version": {"major": 1}})", false, false, "OK"},
        {R"([1, 2])", false, false, "OK"},
        {R"({"artist": "A"} trailing)", false, false, "OK"},
        {"{\"artist\": \"A\"" + std::string(1024 * 1024, ' ') + "}", false, false, "OK"},
    };
    for (const auto &c : cases) {
        folder.write("s.2.json", c.text);
        scanMediaFolder(folder);
        EXPECT_EQ(folder.read("s.2.json") != c.text, c.replaced) << c.text.substr(0, 80);
        if (c.replaced) {
            EXPECT_EQ(readSongSidecar(folder / "s.2.mp3").venueFavorite, c.favorite) << c.text;
            EXPECT_EQ(readSongSidecar(folder / "s.2.mp3").filePairHealth, c.health) << c.text;
        }
    }
}

TEST_F(MediaScan, ASidecarOfOneMebibyteIsReadAndNotAByteMore)
{
    std::string text = R"({"artist": "A", "songTitle": "\u0041"})";
    text.resize(1024 * 1024, ' ');
    folder.write("s.json", text);
    EXPECT_EQ(readSongSidecar(folder / "s.mp3").artist, "A");
    EXPECT_EQ(readSongSidecar(folder / "s.mp3").songTitle, "") << "an escape outside our own is no text";
    folder.write("s.json", text + ' ');
    EXPECT_EQ(readSongSidecar(folder / "s.mp3").artist, "");
}

TEST_F(MediaScan, PlantedLinksNeverLeadTheWriterAway)
{
    TemporaryFolder elsewhere;
    elsewhere.write("precious", "keep");
    folder.write("s.mp3", "x");
    folder.write("s.cdg", "x");
    fs::create_symlink(elsewhere / "precious", folder.path() / "s.json.tmp");
    scanMediaFolder(folder);
    EXPECT_EQ(elsewhere.read("precious"), "keep");
    EXPECT_FALSE(fs::exists(fs::symlink_status(folder.path() / "s.json.tmp")));
    EXPECT_TRUE(fs::is_regular_file(fs::symlink_status(folder.path() / "s.json")));

    fs::remove(folder.path() / "s.json");
    fs::create_symlink(elsewhere / "new", folder.path() / "s.json");
    scanMediaFolder(folder);
    EXPECT_FALSE(elsewhere.exists("new"));
    EXPECT_TRUE(fs::is_symlink(folder.path() / "s.json"));
}
