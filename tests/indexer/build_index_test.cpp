#include "index/search_key.h"
#include "kest_index.h"
#include "tests/core/temporary_folder.h"
#include "tools/kest-indexer/src/build_index.h"
#include "tools/kest-indexer/src/report_text.h"
#include "tools/kest-indexer/src/song_keys.h"
#include "velt/json_value.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>
#include <set>

using namespace kest;
using namespace kest::indexer;

namespace {

std::vector<std::string> search(kest_index *index, const char *query)
{
    std::vector<std::string> titles;
    const auto keep = [](const kest_index_hit *hit, void *user) {
        static_cast<std::vector<std::string> *>(user)->push_back(hit->title);
    };
    kest_index_search(index, query, 0, 100, keep, &titles);
    return titles;
}

} // namespace

TEST(SongKeysTest, AreThoseOfTheTextsTakenApartByHand)
{
    std::mt19937 random(1);
    const auto phrase = [&](std::size_t most) {
        constexpr const char *words[] = {"a", "b", "The", "the", "Night-", "nigh", "2", "24", "c d", "E", "é", "zz"};
        std::string text;
        for (std::size_t count = random() % (most + 1); count > 0; --count)
            text.append(words[random() % std::size(words)]).append(1, ' ');
        return text;
    };
    SongKeys songs;
    std::map<std::string, std::set<std::uint32_t>> expected;
    for (std::uint32_t song = 0; song < 2000; ++song) {
        index::IndexTrack track;
        track.artist = phrase(3);
        track.title = phrase(7);
        track.provider = song % 5 == 0 ? "SC" : song % 7 == 0 ? "X" : "";
        const std::string stem = song % 3 ? track.artist + " - " + track.title : phrase(10);
        songs.add(track, stem);

        const auto add = [&](const std::string &key) {
            if (key.size() > 1)
                expected[key].insert(song);
        };
        const auto add_all_orders = [&](const std::string &text) {
            const std::string key = index::normalize_index_key(text);
            add(key);
            add(index::sorted_words_key(key));
            for (const std::string &pair : index::word_pair_keys(key))
                add(pair);
        };
        add(index::normalize_index_key(track.title));
        if (track.provider == "SC") {
            add("sc");
            add("sound choice");
        }
        if (!track.artist.empty()) {
            add_all_orders(track.artist + ' ' + track.title);
            add(index::normalize_index_key(track.title + ' ' + track.artist));
        }
        add_all_orders(stem);
    }
    songs.sort_words();
    auto next = expected.begin();
    songs.visit([&](auto words, auto ordinals) {
        std::string key;
        for (const std::uint32_t word : words)
            key += (key.empty() ? "" : " ") + songs.words()[word];
        ASSERT_NE(next, expected.end());
        ASSERT_EQ(key, next->first);
        ASSERT_EQ(std::set(ordinals.begin(), ordinals.end()), next->second) << key;
        ASSERT_EQ(ordinals.size(), next->second.size()) << key;
        ASSERT_TRUE(std::ranges::is_sorted(ordinals)) << key;
        ++next;
    });
    EXPECT_EQ(next, expected.end());
}

TEST(BuildIndex, WritesAGeneration)
{
    const TemporaryFolder folder;
    folder.write("media/Red Sky - Night Train.mp3", "");
    folder.write("media/Red Sky - Night Train.cdg", "");
    folder.write("more/A\tB.mp4", "");
    const auto built = build_index({folder / "more", folder / "media"}, folder / "deep/index");
    ASSERT_TRUE(built) << built.error();
    EXPECT_EQ(folder.read("deep/index/tracks.tsv"), "ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n"
                                                    "0\t" +
                                                        folder / "media/Red Sky - Night Train.mp3" + "\t" +
                                                        folder / "media/Red Sky - Night Train.cdg" +
                                                        "\tRed Sky\tNight Train\t\n"
                                                        "1\t" +
                                                        folder / "more/A\\tB.mp4" + "\t\t\tA\\tB\t\n");
    EXPECT_EQ(folder.read("deep/index/postings.tsv"), "a b\t1\n"
                                                      "night red\t0\n"
                                                      "night red sky train\t0\n"
                                                      "night sky\t0\n"
                                                      "night train\t0\n"
                                                      "night train red sky\t0\n"
                                                      "red sky\t0\n"
                                                      "red sky night train\t0\n"
                                                      "red train\t0\n"
                                                      "sky train\t0\n");
    const std::string manifest = folder.read("deep/index/manifest.json");
    EXPECT_TRUE(manifest.starts_with("{\n  \"schema\": \"kest.fst-index.v1\",\n  \"mediaRoot\": \"" + folder / "more" +
                                     "\",\n  \"mediaRoots\": [\"" + folder / "more" + "\", \"" + folder / "media" +
                                     "\"],\n  \"tracks\": 2,\n  \"keys\": 10,\n  \"indexBytes\": " +
                                     std::to_string(std::filesystem::file_size(folder / "deep/index/keys.fst")) +
                                     ",\n  \"scanMs\": "))
        << manifest;
    EXPECT_TRUE(velt::parse_json(manifest));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "deep/index"), {}), 4);
}

TEST(BuildIndex, ReplacesFilesThatAReaderHasOpen)
{
    const TemporaryFolder folder;
    for (int song = 0; song < 100; ++song)
        folder.write("media/Song " + std::to_string(song) + " - Track" + std::to_string(song) + ".mp3", "");
    ASSERT_TRUE(build_index({folder / "media"}, folder / "index"));
    kest_index *index = kest_index_open((folder / "index").c_str());
    ASSERT_TRUE(index);
    EXPECT_EQ(search(index, "track77"), (std::vector<std::string>{"Track77"}));

    std::filesystem::remove_all(folder / "media");
    std::filesystem::create_directory(folder / "media");
    ASSERT_TRUE(build_index({folder / "media"}, folder / "index"));
    EXPECT_EQ(search(index, "song 77"), (std::vector<std::string>{"Track77"}));
    kest_index_close(index);

    index = kest_index_open((folder / "index").c_str());
    ASSERT_TRUE(index) << "an index without songs";
    EXPECT_EQ(search(index, "song 77"), (std::vector<std::string>{}));
    kest_index_close(index);
}

TEST(BuildIndex, AFolderWhoseNameIsNoUtf8SpoilsNoOtherSong)
{
    const TemporaryFolder folder;
    folder.write("M\xFAsica/A - Lost.mp3", "");
    folder.write("media/A - Found.mp3", "");
    ASSERT_TRUE(build_index({folder / "M\xFAsica", folder / "media"}, folder / "index"));
    kest_index *index = kest_index_open((folder / "index").c_str());
    ASSERT_TRUE(index);
    EXPECT_EQ(search(index, "found"), std::vector<std::string>{"Found"});
    kest_index_close(index);
}

TEST(BuildIndex, WritesNothingWhenItFails)
{
    const TemporaryFolder folder;
    folder.write("media/a.mp3", "");
    folder.write("file", "");
    EXPECT_FALSE(build_index({folder / "media"}, folder / "index", {}, {.songs = 0}));
    EXPECT_FALSE(folder.exists("index"));
    EXPECT_EQ(build_index({folder / "media"}, folder / "file/index").error(), "Not a directory");
    std::filesystem::create_directories(folder / "index/postings.tsv/x");
    EXPECT_FALSE(build_index({folder / "media"}, folder / "index"));
    EXPECT_FALSE(folder.exists("index/manifest.json"));
    EXPECT_FALSE(folder.exists("index/keys.fst.tmp"));
}

TEST(ReportText, IsValidInsideJson)
{
    std::string text = "Größe \"a\\b\"";
    for (char c = 1; c < 0x20; ++c)
        text += c;
    const auto value = velt::parse_json(json_string(text));
    ASSERT_TRUE(value) << value.error();
    EXPECT_EQ(value->string(), text);
    EXPECT_EQ(escape_json_string("\t\n\r\x1f"), "\\t\\n\\r\\u001F");
    EXPECT_EQ(milliseconds(1.5), "1.500000");
}
