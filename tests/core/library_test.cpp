#include "kest_absent_song.h"
#include "kest_media_folders.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <memory>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

using Core = std::unique_ptr<kest_core, decltype(&kest_core_destroy)>;

/// A core and a folder of its own for media and index files.
class CoreLibrary : public testing::Test
{
protected:
    CoreLibrary()
        : core(kest_core_create(), kest_core_destroy)
        , folder(fs::canonical(fs::temp_directory_path()) /
                 ("kest-library-" + std::to_string(getpid()) +
                  testing::UnitTest::GetInstance()->current_test_info()->name()))
    {
        fs::create_directories(folder);
    }
    ~CoreLibrary() override { fs::remove_all(folder); }

    void write(const std::string &name, const std::string &text) { std::ofstream(folder / name) << text; }
    std::string path(const std::string &name) const { return (folder / name).string(); }

    void writeIndex(const std::string &rows, const std::string &mediaRoot = "/music")
    {
        write("manifest.json", "{\n  \"mediaRoots\": [\"/x\"],\n  \"mediaRoot\": \"" + mediaRoot + "\"\n}\n");
        write("tracks.tsv", "ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n" + rows);
    }
    int import() { return kest_core_import_media_index(core.get(), folder.c_str()); }
    std::string error() const { return kest_core_last_error(core.get()); }

    Core core;
    fs::path folder;
};

TEST_F(CoreLibrary, ATitleFromTheCallerGoesBeforeTheFileName)
{
    write("Ann - Harbour.mp3", "");
    write("Ann - Harbour.cdg", "");
    const std::string song = path("Ann - Harbour.mp3");
    const int id = kest_core_add_song(core.get(), song.c_str(), " ", "ignored", "MP3");
    ASSERT_GT(id, 0);
    EXPECT_STREQ(kest_core_song_title(core.get(), 0), "Harbour");
    EXPECT_STREQ(kest_core_song_artist(core.get(), 0), "Ann");
    EXPECT_STREQ(kest_core_song_format(core.get(), 0), "MP3");
    EXPECT_EQ(kest_core_song_cdg_path(core.get(), 0), path("Ann - Harbour.cdg"));

    EXPECT_EQ(kest_core_add_song_with_metadata(core.get(), song.c_str(), "X\n", nullptr, nullptr, "sc"), id);
    EXPECT_STREQ(kest_core_song_title(core.get(), 0), "X");
    EXPECT_STREQ(kest_core_song_artist(core.get(), 0), "");
    EXPECT_STREQ(kest_core_song_karaoke_provider(core.get(), 0), "SC");
    EXPECT_EQ(kest_core_add_song_with_metadata(core.get(), song.c_str(), "Y", "", "", "not a code"), 0);
    EXPECT_STREQ(kest_core_song_title(core.get(), 0), "X");
    EXPECT_EQ(kest_core_song_id_for_path(core.get(), song.c_str()), id);
    EXPECT_EQ(kest_core_library_generation(core.get()), 3u);
}

TEST_F(CoreLibrary, InputsHaveTheirLimits)
{
    const std::string longest(32768, 'a');
    const std::string tooLong = longest + 'a';
    EXPECT_EQ(kest_core_add_singer(core.get(), tooLong.c_str()), 0);
    EXPECT_EQ(error(), "Text input is unterminated or longer than 32 KiB");
    EXPECT_GT(kest_core_add_singer(core.get(), longest.c_str()), 0);
    EXPECT_EQ(error(), "Text input is unterminated or longer than 32 KiB") << "a success clears nothing";

    for (const char *bad : {"/\xC0\x80", "/\xED\xA0\x80", "/\xF4\x90\x80\x80", "/\x80", tooLong.c_str()}) {
        EXPECT_EQ(kest_core_add_song(core.get(), bad, "T", "", ""), 0);
        EXPECT_EQ(error(), "Path is missing, unterminated, or longer than 32 KiB");
    }
    EXPECT_GT(kest_core_add_song(core.get(), "/\xF0\x9F\x8E\xA4.mp3", "T", "", ""), 0);
    EXPECT_EQ(kest_core_add_song(core.get(), nullptr, "T", "", ""), 0);

    EXPECT_EQ(kest_core_restore_history_entry_with_song(core.get(), "/gone/B.mp3", "", "Ben", 7, "", 12), 1);
    EXPECT_EQ(kest_core_restore_history_entry_with_song(core.get(), "/gone/B.mp3", "", "", 7, "", NAN), 0);
    EXPECT_EQ(kest_core_restore_history_entry_with_song_alt(core.get(), "/gone/B.mp3", "", "", 7, "", 1, "x-y"), 0);
    EXPECT_EQ(kest_core_history_count(core.get()), 1);
    EXPECT_STREQ(kest_core_history_title(core.get(), 0), "B");
    EXPECT_STREQ(kest_core_history_artist(core.get(), 0), "Ben");
    EXPECT_EQ(kest_core_song_count(core.get()), 1);
}

TEST_F(CoreLibrary, TextsStayUntilTheThreadAsksForTheNext)
{
    kest_core_add_singer(core.get(), "Ann");
    kest_core_add_singer(core.get(), "Ben");
    const char *name = kest_core_singer_name(core.get(), 0);
    EXPECT_STREQ(kest_core_singer_name(core.get(), 2), "");
    EXPECT_STREQ(kest_core_singer_name(core.get(), -1), "");
    std::thread([&] { EXPECT_STREQ(kest_core_singer_name(core.get(), 1), "Ben"); }).join();
    EXPECT_STREQ(name, "Ann");
    EXPECT_EQ(kest_core_singer_name(core.get(), 1), name);

    EXPECT_STREQ(kest_core_last_error(nullptr), "Invalid Kest core");
    EXPECT_STREQ(kest_core_playback_status(nullptr), "stopped");
    EXPECT_EQ(kest_core_history_commit(nullptr), -1);
    EXPECT_EQ(kest_core_song_index_for_id(nullptr, 1), -1);
}

TEST_F(CoreLibrary, AnIndexBecomesTheLibrary)
{
    writeIndex("0\tPop/A - B.mp3\tPop/./A - B.cdg\tA\\tB\tLine\\tOne\\\tabc\n"
               "1\t/other/x.mp4\t\tcut\n"
               "2\t/other/x.mp4\t\t\xff"
               "Ann\tX\tABCD\r\n"
               "3\tPop/[SC] Old.MP3\t\tAnn\tOld\n"
               "4\ta\tb\tc\td\te\tf\n");
    ASSERT_EQ(import(), 3);
    const struct
    {
        const char *path, *title, *artist, *format, *cdg, *provider;
    } songs[] = {
        {"/music/Pop/A - B.mp3", "Line\tOne\\", "A\tB", "MP3", "/music/Pop/A - B.cdg", "ABC"},
        {"/other/x.mp4", "X", " Ann", "MP4", "", ""},
        {"/music/Pop/[SC] Old.MP3", "Old", "Ann", "MP3", "", "SC"},
    };
    for (int i = 0; i < 3; ++i) {
        EXPECT_STREQ(kest_core_song_path(core.get(), i), songs[i].path);
        EXPECT_STREQ(kest_core_song_title(core.get(), i), songs[i].title);
        EXPECT_STREQ(kest_core_song_artist(core.get(), i), songs[i].artist);
        EXPECT_STREQ(kest_core_song_format(core.get(), i), songs[i].format);
        EXPECT_STREQ(kest_core_song_cdg_path(core.get(), i), songs[i].cdg);
        EXPECT_STREQ(kest_core_song_karaoke_provider(core.get(), i), songs[i].provider);
    }
    EXPECT_EQ(kest_core_search_result_count(core.get()), 3);
    const int id = kest_core_song_id(core.get(), 2);
    EXPECT_EQ(import(), 3);
    EXPECT_EQ(kest_core_song_id(core.get(), 2), id);

    writeIndex("0\tA.mp3\t\t\t\t\n", R"(/m\\n \"q\" \/)");
    import();
    EXPECT_STREQ(kest_core_song_path(core.get(), 0), "/m\\n \"q\" /A.mp3");
}

TEST_F(CoreLibrary, SongsStayWhileTheirDriveIsAwayWhateverTheirNames)
{
    writeIndex("0\t/stick/Beyonc\uFFFD - Halo.mp3\t\t\t\t\n1\t/stick/Harbour.mp3\t\t\t\t\n");
    EXPECT_EQ(import(), 2);
}

TEST_F(CoreLibrary, APerformedSongIsKnownByItsLibraryPath)
{
    write("real.mp3", "");
    fs::create_symlink("real.mp3", folder / "linked.mp3");
    writeIndex("0\t" + path("linked.mp3") + "\t\tAnn\tHarbour\t\n");
    ASSERT_EQ(import(), 1);
    ASSERT_EQ(kest_core_restore_history_entry_with_song(core.get(), path("linked.mp3").c_str(), "x", "", 0, "", 1), 1);
    EXPECT_EQ(kest_core_history_song_id(core.get(), 0), kest_core_song_id(core.get(), 0));
    EXPECT_STREQ(kest_core_history_title(core.get(), 0), "Harbour");
}

TEST_F(CoreLibrary, ABrokenIndexChangesNothing)
{
    kest_core_add_song(core.get(), "/m/a.mp3", "A", "", "");
    EXPECT_EQ(import(), 0);
    EXPECT_EQ(error(), "Media index file tracks.tsv is unavailable");
    write("tracks.tsv", "header\n0\t/m/b.mp3\t\t\t\t\n");
    EXPECT_EQ(import(), 0);
    EXPECT_EQ(error(), "Media index manifest.json is missing mediaRoot");
    write("manifest.json", R"({"mediaRoot": "/m)");
    EXPECT_EQ(import(), 0);
    writeIndex("0\t/m/b.mp3\t\t\t\t\n1\t/m/\xff.mp3\t\t\t\t\n");
    EXPECT_EQ(import(), 0);
    EXPECT_EQ(kest_core_song_count(core.get()), 1);
    EXPECT_EQ(kest_core_library_generation(core.get()), 2u);

    writeIndex("");
    EXPECT_EQ(import(), 0);
    EXPECT_EQ(error(), "");
    EXPECT_EQ(kest_core_song_count(core.get()), 0) << "an index without tracks is an empty library";
}

TEST_F(CoreLibrary, ASingersNextSongTakesThePlaceOfTheLoadedOne)
{
    const int song = kest_core_add_song(core.get(), "/m/a.mp3", "A", "", "");
    const int ann = kest_core_add_singer(core.get(), "Ann");
    const int ben = kest_core_add_singer(core.get(), "Ben");
    kest_core_enqueue(core.get(), song, ann);
    kest_core_enqueue(core.get(), song, ben);
    EXPECT_EQ(kest_core_advance_for_singer(core.get(), ben), 1);
    EXPECT_EQ(kest_core_advance_for_singer(core.get(), ben), 0);
    EXPECT_STREQ(kest_core_current_singer_name(core.get()), "Ben");
    EXPECT_EQ(kest_core_history_count(core.get()), 0) << "nothing took its place";
    EXPECT_EQ(kest_core_advance_for_singer(core.get(), ann), 1);
    EXPECT_STREQ(kest_core_history_singer_name(core.get(), 0), "Ben");
    EXPECT_EQ(kest_core_queue_count(core.get()), 0);
}

TEST_F(CoreLibrary, AReloadMayKeepQueuedSongs)
{
    const int song = kest_core_add_song(core.get(), "/gone/a.mp3", "A", "", "");
    const int ann = kest_core_add_singer(core.get(), "Ann");
    kest_core_enqueue(core.get(), song, ann);
    writeIndex("0\t/m/b.mp3\t\t\t\t\n");
    EXPECT_EQ(kest_core_import_media_index_keeping_queue(core.get(), folder.c_str()), 2);
    EXPECT_EQ(kest_core_queue_song_id(core.get(), 0), song);
    EXPECT_EQ(kest_core_song_index_for_id(core.get(), song), 1);
    EXPECT_EQ(import(), 1);
    EXPECT_EQ(kest_core_queue_count(core.get()), 0);
}

TEST_F(CoreLibrary, AnAbsentSongBelongsToItsQueueUntilItIsBack)
{
    kest_core_add_song(core.get(), "/m/a.mp3", "A", "", "");
    const char *path = "/stick/b.mp3";
    const int song = kest_core_add_absent_song(core.get(), path, "B", "Ben", "mp3", "/stick/b.cdg", "sc");
    const int ann = kest_core_add_singer(core.get(), "Ann");
    ASSERT_GT(kest_core_enqueue(core.get(), song, ann), 0);
    const auto shown = [&] {
        const std::unique_ptr<kest_library_export, void (*)(kest_library_export *)> list(
            kest_library_export_create(core.get()), kest_library_export_destroy);
        return std::vector{kest_library_export_count(list.get()), kest_core_song_count(core.get()),
                           kest_core_search(core.get(), "", 10),
                           kest_core_search_filtered(core.get(), "", 10, 0, 0, 1, 0, nullptr),
                           kest_core_library_page_search(core.get(), "", 0, 10, 0, 0, 0, 0, nullptr)};
    };
    EXPECT_EQ(shown(), std::vector(5, 1));
    EXPECT_EQ(kest_core_song_id_for_path(core.get(), path), 0);
    EXPECT_EQ(kest_core_song_index_for_id(core.get(), song), -1);

    writeIndex("0\t/m/a.mp3\t\t\t\t\n1\t/m/c.mp3\t\t\t\t\n");
    EXPECT_EQ(kest_core_import_media_index_keeping_queue(core.get(), folder.c_str()), 2);
    EXPECT_EQ(shown(), std::vector(5, 2));
    EXPECT_STREQ(kest_core_queue_title(core.get(), 0), "B");
    EXPECT_STREQ(kest_core_queue_cdg_path(core.get(), 0), "/stick/b.cdg");
    EXPECT_EQ(kest_core_add_absent_song(core.get(), path, "B", "Ben", "mp3", "", ""), song) << "one song, queued twice";

    EXPECT_EQ(kest_core_add_song(core.get(), path, "B", "Ben", ""), song);
    EXPECT_EQ(shown(), std::vector(5, 3));
    EXPECT_EQ(kest_core_song_index_for_id(core.get(), song), 2);
    EXPECT_EQ(kest_core_song_index_for_id(core.get(), kest_core_song_id(core.get(), 1)), 1);
    EXPECT_EQ(kest_core_add_absent_song(core.get(), path, "C", "", "", "", ""), song);
    EXPECT_EQ(shown(), std::vector(5, 3)) << "it is there";
}

/// As another DJ's venue brings it; the window waits.
TEST_F(CoreLibrary, AQueueOfManyAbsentSongsTakesNoTime)
{
    const int ann = kest_core_add_singer(core.get(), "Ann");
    const std::clock_t begin = std::clock();
    for (int i = 0; i < 28000; ++i) {
        const std::string song = "/stick/" + std::to_string(i) + ".mp3";
        kest_core_enqueue(core.get(), kest_core_add_absent_song(core.get(), song.c_str(), "B", "", "", "", ""), ann);
    }
    EXPECT_EQ(kest_core_queue_count(core.get()), 28000);
    EXPECT_LT(std::clock() - begin, 2 * CLOCKS_PER_SEC);
}

TEST_F(CoreLibrary, SongsLeaveWithTheirFolderUnlessTheQueueNeedsThem)
{
    for (const char *song : {"/a/one.mp3", "/a/b/two.mp3", "/ab/three.mp3", "/c/four.mp3", "/c/five.mp3"})
        kest_core_add_song(core.get(), song, "X", "", "");
    const int ann = kest_core_add_singer(core.get(), "Ann");
    const int entry = kest_core_enqueue(core.get(), kest_core_song_id(core.get(), 3), ann);
    const auto keep = [&](std::vector<const char *> folders) {
        return kest_core_keep_media_folders(core.get(), folders.data(), static_cast<int>(folders.size()));
    };
    const std::uint64_t before = kest_core_library_generation(core.get());
    EXPECT_EQ(keep({"/"}), 5);
    EXPECT_EQ(keep({"/c", ""}), 5) << "no folder's name";
    EXPECT_EQ(kest_core_library_generation(core.get()), before) << "searches keep their results";

    EXPECT_EQ(keep({"/none", "/a"}), 3);
    EXPECT_STREQ(kest_core_song_path(core.get(), 1), "/a/b/two.mp3");
    EXPECT_STREQ(kest_core_song_path(core.get(), 2), "/c/four.mp3");
    kest_core_activate_queued_entry(core.get(), entry);
    EXPECT_EQ(keep({}), 1);
    EXPECT_STREQ(kest_core_current_path(core.get()), "/c/four.mp3");
}

/// Meant for the thread sanitiser as well: everybody reads and adds while the library is loaded again and again.
TEST_F(CoreLibrary, ServesOthersDuringAnImport)
{
    std::string rows;
    for (int i = 0; i < 3000; ++i)
        rows += std::to_string(i) + "\t/m/" + std::to_string(i) + ".mp3\t\tArtist\tTitle\t\n";
    writeIndex(rows);
    const int ann = kest_core_add_singer(core.get(), "Ann");
    ASSERT_EQ(import(), 3000);
    const int queued = kest_core_song_id(core.get(), 7);
    kest_core_enqueue(core.get(), queued, ann);

    std::atomic<bool> done = false;
    std::vector<std::thread> others;
    for (int i = 0; i < 2; ++i) {
        others.emplace_back([&] {
            while (!done) {
                const int last = kest_core_song_count(core.get()) - 1;
                EXPECT_EQ(std::string(kest_core_song_path(core.get(), last / 2)).substr(0, 3), "/m/");
                EXPECT_EQ(kest_core_queue_song_id(core.get(), 0), queued);
                kest_core_search(core.get(), "7", 10);
            }
        });
    }
    others.emplace_back([&] {
        for (int i = 0; !done; ++i)
            kest_core_add_song(core.get(), ("/m/new" + std::to_string(i % 50) + ".mp3").c_str(), "New", "", "");
    });
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(import(), 3000);
    done = true;
    for (std::thread &other : others)
        other.join();
    EXPECT_EQ(kest_core_song_index_for_id(core.get(), queued), 7);
}

} // namespace
