#include "core/src/search/word_cache.h"
#include "tests/core/core_fixture.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>

using namespace kest::core;

namespace {

using Songs = std::vector<std::uint32_t>;

std::vector<std::string> wordsOf(const std::vector<std::string> &names, std::size_t limit = 25000)
{
    std::vector<std::string> words;
    if (const auto cache = CommonFilenameWordCache::build(names, limit)) {
        for (const CommonWordEntry &entry : cache->entries())
            words.push_back(entry.word);
    }
    return words;
}

using Snapshot = std::unique_ptr<kest_common_cache_snapshot, void (*)(kest_common_cache_snapshot *)>;

class WordCacheHandle : public CoreFixture
{
protected:
    Snapshot snapshot() { return {kest_common_cache_snapshot_create(core.get()), kest_common_cache_snapshot_destroy}; }

    Snapshot builtSnapshot()
    {
        Snapshot built = snapshot();
        EXPECT_EQ(kest_common_cache_snapshot_reserve(built.get()), 1);
        while (kest_common_cache_snapshot_copy_songs(core.get(), built.get(), 0) > 0) {
        }
        EXPECT_EQ(kest_common_cache_snapshot_build(built.get(), 0), 1);
        return built;
    }
    int search(const char *query) { return kest_core_search_filtered(core.get(), query, 10, 3, 0, 0, 0, nullptr); }
};

} // namespace

TEST(WordCache, WordsAreRunsOfLettersAndDigits)
{
    const std::string run(48, 'x');
    EXPECT_EQ(wordsOf({"artist - title (live).mp3", "song.title.mp3"}),
              (std::vector<std::string>{"artist", "live", "song", "title"}));
    EXPECT_EQ(wordsOf({"бар noir.mp3"}), std::vector<std::string>{"noir"});
    EXPECT_EQ(wordsOf({run + "y.mp3"}), std::vector<std::string>{});
    EXPECT_EQ(wordsOf({run + ".mp3"}), std::vector<std::string>{run});
    EXPECT_EQ(wordsOf({"abd abd abd", "abc", "z y", "z"}, 2), (std::vector<std::string>{"abc", "z"}))
        << "a word counts once for each name, ties go by the alphabet";

    std::string name;
    for (int i = 0; i < 128; ++i)
        name += "w ";
    EXPECT_TRUE(CommonFilenameWordCache::build(std::vector{name}, 100));
    EXPECT_FALSE(CommonFilenameWordCache::build(std::vector{name + 'w'}, 100));
}

TEST(WordCache, AWordFindsWhatThePlainSearchFinds)
{
    const auto cache =
        CommonFilenameWordCache::build(std::vector<std::string>{"cloverleaf.mp3", "love song - mp3 dat.mp3",
                                                                "glove lo.mp3", "x.lover", "love love.dat"},
                                       25000);
    ASSERT_TRUE(cache);
    ASSERT_TRUE(cache->lookup("love"));
    EXPECT_EQ(*cache->lookup("love"), (Songs{0, 1, 2, 3, 4}));
    EXPECT_EQ(*cache->lookup("lo"), (Songs{0, 1, 2, 3, 4})) << "also where a longer word ends the match";
    EXPECT_EQ(*cache->lookup("dat"), (Songs{1, 4}));
    EXPECT_FALSE(cache->lookup("mp3")) << "every extension holds it, so the cache cannot tell";
    EXPECT_FALSE(cache->lookup("cloverlea"));
    EXPECT_EQ(cache->hits(), 4u);
    EXPECT_EQ(cache->misses(), 1u);
}

TEST(WordCache, ManyWorkersMakeTheSameCacheAsOne)
{
    std::vector<std::string> names;
    for (unsigned i = 0; i < 9000; ++i)
        names.push_back("Band " + std::to_string(i % 611) + " - Song " + std::to_string(i * 2654435761u % 5000) +
                        ".mp3");
    setenv("KEST_COMMON_CACHE_WORKERS", "1", 1);
    const auto one = CommonFilenameWordCache::build(names, 1000);
    setenv("KEST_COMMON_CACHE_WORKERS", "4", 1);
    const auto four = CommonFilenameWordCache::build(names, 1000);
    names[8000].clear();
    for (int i = 0; i < 129; ++i)
        names[8000] += "w ";
    const auto refused = CommonFilenameWordCache::build(names, 1000);
    unsetenv("KEST_COMMON_CACHE_WORKERS");
    ASSERT_TRUE(one && four);
    ASSERT_EQ(one->entries().size(), 1000u);
    for (std::size_t i = 0; i < one->entries().size(); ++i) {
        EXPECT_EQ(one->entries()[i].word, four->entries()[i].word);
        EXPECT_EQ(one->entries()[i].songIndexes, four->entries()[i].songIndexes) << one->entries()[i].word;
    }
    EXPECT_FALSE(refused);
}

TEST_F(WordCacheHandle, IsBuiltStepByStepAndInstalledOnce)
{
    add("/m/ab 1.mp3");
    add("/m/abc.mp3");
    const Snapshot built = snapshot();
    EXPECT_EQ(kest_common_cache_snapshot_copy_songs(core.get(), built.get(), 1), -1) << "nothing is reserved";
    EXPECT_EQ(kest_common_cache_snapshot_reserve(built.get()), 1);
    EXPECT_EQ(kest_common_cache_snapshot_copy_songs(core.get(), built.get(), 1), 1);
    EXPECT_EQ(kest_common_cache_snapshot_build(built.get(), 0), 0) << "a song is missing";
    EXPECT_EQ(kest_common_cache_snapshot_copy_songs(core.get(), built.get(), 0), 1);
    EXPECT_EQ(kest_common_cache_snapshot_copy_songs(core.get(), built.get(), 0), 0);
    EXPECT_EQ(kest_common_cache_install(core.get(), built.get()), 0);
    EXPECT_EQ(kest_common_cache_snapshot_build(built.get(), 99), 1);
    EXPECT_EQ(kest_common_cache_snapshot_build(built.get(), 60000), 0) << "built with another limit";
    EXPECT_EQ(kest_common_cache_install(core.get(), built.get()), 1);
    EXPECT_EQ(kest_common_cache_install(core.get(), built.get()), 0);

    EXPECT_EQ(kest_common_cache_ready(core.get()), 1);
    EXPECT_EQ(kest_common_cache_word_limit(core.get()), 100);
    EXPECT_EQ(kest_common_cache_word_count(core.get()), 3) << "1, ab, abc";
    EXPECT_EQ(kest_common_cache_reference_count(core.get()), 4u);
    EXPECT_EQ(kest_common_cache_resident_bytes(core.get()), 56u * 3 + 6 + 4 * 4);
}

TEST_F(WordCacheHandle, AccentsAndPunctuationCountAsLittleAsWithoutIt)
{
    for (const char *name :
         {"Caf\u00e9 Noir", "CAFE\u0301", "Москва cafe", "R.E.M. - Don't Go Back", "AC-DC - T.N.T", "a-ha - Take On Me",
          "Simon & Garfunkel - Mrs. Robinson", "SC8125-04 - Queens - Hello, You"})
        add("/m/" + std::string(name) + ".mp3");
    const struct
    {
        const char *query;
        int songs;
    } cases[] = {{"cafe", 3},
                 {"CAFÉ", 3},
                 {"caf", 3},
                 {"cafe\u0301 noir", 1},
                 {"москва", 1},
                 {"cafés", 0},
                 {"rem dont go", 1},
                 {"R.E.M.", 1},
                 {"acdc", 1},
                 {"ac/dc", 1},
                 {"ac dc tnt", 1},
                 {"aha", 1},
                 {"simon and garfunkel", 1},
                 {"Simon & Garfunkel – Mrs Robinson", 1},
                 {"mrs. robinson.mp3", 1},
                 {"8125-04", 1},
                 {"hello you", 1},
                 {"mp3", 9}, // with the one below
                 {"?", 0}};
    for (const bool cached : {false, true}) {
        const Snapshot built = builtSnapshot();
        EXPECT_EQ(kest_common_cache_install(core.get(), built.get()), 1);
        if (!cached)
            add("/m/another.mp3"); // takes it out of service
        EXPECT_EQ(kest_common_cache_ready(core.get()), cached);
        for (const auto &[query, songs] : cases) {
            EXPECT_EQ(search(query), songs) << query;
            EXPECT_EQ(kest_core_library_page_search(core.get(), query, 0, 10, 0, 0, 0, 0, nullptr), songs) << query;
        }
    }
}

TEST_F(WordCacheHandle, IsNotAskedWhenTheBrowserBeganWithAllSongs)
{
    add("/m/love.mp3");
    add("/m/glove.mp3");
    add("/m/b.mp3");
    const auto browse = [&](const char *query) {
        return kest_core_library_page_search(core.get(), query, 0, 10, 0, 0, 0, 0, nullptr);
    };
    EXPECT_EQ(kest_common_cache_install(core.get(), builtSnapshot().get()), 1);
    EXPECT_EQ(browse(""), 3);
    EXPECT_EQ(browse("love"), 2);
    EXPECT_EQ(kest_core_search_results_current(core.get()), 0);
    EXPECT_EQ(kest_common_cache_hits(core.get()), 0u);
    EXPECT_EQ(kest_common_cache_misses(core.get()), 1u);
    EXPECT_EQ(browse("glove"), 1) << "a search that begins anew";
    EXPECT_EQ(kest_core_search_results_current(core.get()), 1);
}

TEST_F(WordCacheHandle, AChangedLibraryOrANewerSnapshotOutdatesIt)
{
    add("/m/love.mp3");
    const Snapshot older = builtSnapshot();
    const Snapshot newer = builtSnapshot();
    EXPECT_EQ(kest_common_cache_install(core.get(), older.get()), 0);
    EXPECT_EQ(kest_common_cache_install(core.get(), newer.get()), 1);
    EXPECT_EQ(search("LOVE"), 1);
    EXPECT_EQ(kest_core_search_results_current(core.get()), 1);
    EXPECT_EQ(kest_common_cache_hits(core.get()), 1u);

    const Snapshot late = snapshot();
    kest_common_cache_snapshot_reserve(late.get());
    add("/m/glove.mp3");
    EXPECT_EQ(kest_common_cache_ready(core.get()), 0);
    EXPECT_EQ(kest_common_cache_hits(core.get()), 1u) << "the counts outlive the cache";
    EXPECT_EQ(kest_common_cache_snapshot_copy_songs(core.get(), late.get(), 0), -1);
    EXPECT_EQ(search("love"), 2);
    EXPECT_EQ(kest_core_search_results_current(core.get()), 0);
}
