#include "kest_index.h"
#include "tests/index/key_maps.h"

#include <gtest/gtest.h>

namespace {

using Texts = std::vector<std::string>;

constexpr const char *header = "ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n";

/// A small generation, written by hand.
class IndexReader : public testing::Test
{
protected:
    IndexReader()
    {
        write_key_map(folder / "keys.fst", {"blue river", "night train", "river", "sky"});
        folder.write("postings.tsv", "blue river\t1\nnight train\t0\t2\nriver\t1\t0\nsky\t9\t2\n");
        folder.write("tracks.tsv", std::string(header) + "0\t/songs/Night Train.mp3\t/songs/Night Train.cdg\tRed Sky\t"
                                                         "Night Train\tSC\n"
                                                         "1\tRiver.mp3\t\tBlue\\tNote\tRiver\\\\\t\r\n"
                                                         "too\tfew\n"
                                                         "7\tsub/Sky [sf].mp3\tsub/Sky.cdg\t\tSky\n");
        folder.write("manifest.json", R"({"mediaRoots": ["no"], "mediaRoot" : "\/media\\x", "tracks": 3})");
    }
    ~IndexReader() override { kest_index_close(index); }

    kest_index *open(const std::string &path)
    {
        kest_index_close(index);
        return index = kest_index_open(path.c_str());
    }
    Texts search(const char *query, std::uint32_t distance = 0, std::size_t most = 100)
    {
        Texts hits;
        const auto keep = [](const kest_index_hit *hit, void *user) {
            static_cast<Texts *>(user)->push_back(std::to_string(hit->ordinal) + '|' + hit->mediaPath + '|' +
                                                  hit->cdgPath + '|' + hit->artist + '|' + hit->title + '|' +
                                                  hit->provider);
        };
        count = kest_index_search(index, query, distance, most, keep, &hits);
        return hits;
    }

    TemporaryFolder folder;
    kest_index *index = nullptr;
    std::int32_t count = 0;
    const std::string train = "0|/songs/Night Train.mp3|/songs/Night Train.cdg|Red Sky|Night Train|SC";
    const std::string river = "1|/media\\x/River.mp3||Blue\tNote|River\\|";
    const std::string sky = "7|/media\\x/sub/Sky [sf].mp3|/media\\x/sub/Sky.cdg||Sky|SF";
};

} // namespace

TEST_F(IndexReader, FindsSongsInTheOrderOfTheKeys)
{
    ASSERT_TRUE(open(folder));
    const struct
    {
        const char *query;
        std::uint32_t distance;
        Texts hits;
    } cases[] = {
        {"Night", 0, {train, sky}},
        {"ri", 0, {river, train}},
        {"River Blue", 0, {river}},
        {"nigt train", 0, {}},
        {"nigt train", 1, {train, sky}},
        {"nihgt train", 1, {}},
        {"nihgt train", 2, {train, sky}},
        {"s", 0, {sky}},
        {"rivxyz", 3, {river, train}},
        {"rvxyzw", 7, {}},
        {"?!", 2, {}},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(search(c.query, c.distance), c.hits) << c.query << ' ' << c.distance;
        EXPECT_EQ(count, static_cast<int>(c.hits.size())) << c.query;
    }
    EXPECT_EQ(search("ri", 0, 1), Texts{river});
}

TEST_F(IndexReader, RefusesBadArguments)
{
    ASSERT_TRUE(open(folder));
    const auto ignore = [](const kest_index_hit *, void *) { FAIL(); };
    EXPECT_EQ(kest_index_search(nullptr, "sky", 0, 1, ignore, nullptr), -1);
    EXPECT_EQ(kest_index_search(index, nullptr, 0, 1, ignore, nullptr), -1);
    EXPECT_EQ(kest_index_search(index, "sky", 0, 0, ignore, nullptr), -1);
    EXPECT_EQ(kest_index_search(index, "sky", 0, 1, nullptr, nullptr), -1);
    EXPECT_EQ(kest_index_search(index, std::string(20'000, 'a').c_str(), 2, 1, ignore, nullptr), -1);
    EXPECT_FALSE(kest_index_open(nullptr));
    EXPECT_FALSE(kest_index_open(" \u2003"));
    EXPECT_FALSE(kest_index_open("\xff"));
    EXPECT_FALSE(kest_index_directory(nullptr));
}

TEST_F(IndexReader, FollowsThePointerOfAnIndexRoot)
{
    std::filesystem::create_directories(folder / "root/generations");
    std::filesystem::create_directory_symlink(folder.path(), folder / "root/generations/12");
    const struct
    {
        const char *pointer;
        bool opens;
    } cases[] = {
        {"generations/12\n", true}, {" generations/12 \r\n", true},    {"", false},       {" \n", false},
        {"generations/13", false},  {"../root/generations/12", false}, {"gen..1", false},
    };
    for (const auto &c : cases) {
        folder.write("root/current.txt", c.pointer);
        EXPECT_EQ(open(folder / "root") != nullptr, c.opens) << c.pointer;
        if (index) {
            EXPECT_EQ(kest_index_directory(index), folder / "root/generations/12");
        }
    }
    folder.write("root/current.txt", folder);
    EXPECT_TRUE(open(folder / "root")) << "an absolute pointer";
}

TEST_F(IndexReader, MalformedFilesDoNotOpen)
{
    const struct
    {
        const char *file;
        std::string text;
        bool opens;
    } cases[] = {
        {"manifest.json", "{\"mediaRoots\": [\"a\"]}", false},
        {"manifest.json", "{\"mediaRoot\": 1}", false},
        {"manifest.json", "{\"mediaRoot\": \"a\\\"", false},
        {"manifest.json", "{\"mediaRoot\": \"\"}", true},
        {"manifest.json", "{\"mediaRoot\": \"\xff\"}", false},
        {"postings.tsv", "", true},
        {"postings.tsv", "key\n\nkey\t+1\t4294967295\n", true},
        {"postings.tsv", "key\t1\t\n", false},
        {"postings.tsv", "key\t4294967296\n", false},
        {"postings.tsv", "key\t-1\n", false},
        {"postings.tsv", "key\t+\n", false},
        {"postings.tsv", "\xc3\t1\n", false},
        {"tracks.tsv", "", true},
        {"tracks.tsv", header, true},
        {"tracks.tsv", "\n1\ta\tb\tc\td\te\tf\n", true},
        {"tracks.tsv", "\nx\ta\tb\tc\td\te\n", false},
        {"keys.fst", "", false},
        {"keys.fst", std::string(4096, 'K'), false},
    };
    for (const auto &c : cases) {
        const std::string before = folder.read(c.file);
        folder.write(c.file, c.text);
        EXPECT_EQ(open(folder) != nullptr, c.opens) << c.file << ": " << c.text;
        search("sky");
        folder.write(c.file, before);
    }
    for (const char *file : {"manifest.json", "keys.fst", "postings.tsv", "tracks.tsv"}) {
        std::filesystem::rename(folder / file, folder / "gone");
        EXPECT_FALSE(open(folder)) << file;
        std::filesystem::rename(folder / "gone", folder / file);
    }
}
