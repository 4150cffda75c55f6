#include "index/src/edit_automaton.h"
#include "index/src/key_spelling.h"
#include "tests/index/key_maps.h"
#include "velt/unicode.h"

#include <gtest/gtest.h>

#include <random>

using namespace kest::index;

namespace {

std::size_t edit_distance(std::string_view a, std::string_view b)
{
    std::vector<std::size_t> row(b.size() + 1);
    for (std::size_t j = 0; j <= b.size(); ++j)
        row[j] = j;
    for (std::size_t i = 1; i <= a.size(); ++i) {
        std::size_t diagonal = std::exchange(row[0], i);
        for (std::size_t j = 1; j <= b.size(); ++j)
            diagonal = std::exchange(row[j], std::min({row[j] + 1, row[j - 1] + 1, diagonal + (a[i - 1] != b[j - 1])}));
    }
    return row.back();
}

/// Few different letters and short words, so that many keys are similar.
std::set<std::string> random_keys(std::size_t count, std::mt19937 &random)
{
    std::set<std::string> keys;
    while (keys.size() < count) {
        std::string key;
        for (std::size_t word = random() % 4 + 1; word > 0; --word) {
            key += key.empty() ? "" : " ";
            for (std::size_t letter = random() % 4 + 1; letter > 0; --letter)
                key += "abz09"[random() % 5];
        }
        keys.insert(key);
    }
    return keys;
}

class KeyMapTest : public testing::Test
{
protected:
    KeyMap open(const std::set<std::string> &keys)
    {
        write_key_map(folder / "keys.fst", keys);
        m_keys.assign(keys.begin(), keys.end());
        return *KeyMap::open(folder / "keys.fst");
    }
    std::vector<std::string> texts(std::vector<KeyRange> ranges) const
    {
        merge_ranges(ranges);
        std::vector<std::string> texts;
        for (const KeyRange range : ranges)
            texts.insert(texts.end(), m_keys.begin() + range.first, m_keys.begin() + range.end);
        return texts;
    }
    std::vector<std::string> keys_that(auto match) const
    {
        std::vector<std::string> keys;
        std::ranges::copy_if(m_keys, std::back_inserter(keys), match);
        return keys;
    }

    TemporaryFolder folder;
    std::vector<std::string> m_keys;
};

} // namespace

TEST_F(KeyMapTest, FindsWhatAPlainComparisonFinds)
{
    std::mt19937 random(1);
    const KeyMap map = open(random_keys(3000, random));
    for (const std::string &query : random_keys(120, random)) {
        const bool stored = std::ranges::binary_search(m_keys, query);
        ASSERT_EQ(map.find(query).has_value(), stored) << query;
        if (stored) {
            ASSERT_EQ(m_keys[*map.find(query)], query);
        }
        ASSERT_EQ(texts({map.starting_with(query)}),
                  keys_that([&](const std::string &key) { return key.starts_with(query); }))
            << query;
        for (const std::uint32_t distance : {0, 1, 2, 3, 5}) {
            std::vector<KeyRange> found;
            ASSERT_TRUE(map.find_similar(query, distance, found));
            ASSERT_EQ(texts(found),
                      keys_that([&](const std::string &key) { return edit_distance(key, query) <= distance; }))
                << query << " within " << distance;
        }
    }
}

TEST_F(KeyMapTest, ForgivesWrongLettersInEveryAlphabet)
{
    const KeyMap map = open({"abba", "ελλαδα", "москва", "москва слезам", "моя москва", "かえるのうた", "少年時代"});
    const auto similar = [&](const char *text, std::uint32_t distance) {
        std::vector<KeyRange> found;
        EXPECT_TRUE(map.find_similar(text, distance, found));
        return texts(found);
    };
    using Keys = std::vector<std::string>;
    for (const std::string &key : m_keys)
        ASSERT_EQ(m_keys.at(map.find(key).value()), key);
    EXPECT_FALSE(map.find("моск"));
    EXPECT_EQ(texts({map.starting_with("моск")}), (Keys{"москва", "москва слезам"}));
    EXPECT_EQ(texts({map.starting_with("少")}), (Keys{"少年時代"}));
    EXPECT_EQ(similar("масква", 1), Keys{"москва"});
    EXPECT_EQ(similar("мосва", 2), Keys{"москва"});
    EXPECT_EQ(similar("ελλεδα", 1), Keys{"ελλαδα"});
    EXPECT_EQ(similar("かえろのうた", 1), Keys{"かえるのうた"});
    EXPECT_EQ(similar("nnnn", 3), Keys{});
}

TEST(KeySpelling, SortsLikeTheKeys)
{
    std::string last = "z", last_spelled = "z";
    for (char32_t letter = 0xAA; letter < 0x34000; letter += 1 + letter / 500) {
        std::string key;
        kest::velt::append_utf8(key, letter);
        const std::string spelling = spelled(key);
        ASSERT_LT(last_spelled, spelling) << last << ' ' << key;
        ASSERT_TRUE(std::ranges::all_of(spelling, is_spelling)) << key;
        last = key;
        last_spelled = spelling;
    }
}

TEST_F(KeyMapTest, EmptyTextsAndMapsAreFine)
{
    std::vector<KeyRange> found;
    const KeyMap some = open({"a", "abc d", "b"});
    EXPECT_FALSE(some.find(""));
    EXPECT_EQ(texts({some.starting_with("")}), m_keys);
    EXPECT_TRUE(some.find_similar("", 1, found));
    EXPECT_EQ(texts(found), (std::vector<std::string>{"a", "b"}));

    found.clear();
    const KeyMap none = open({});
    EXPECT_FALSE(none.find("a"));
    EXPECT_TRUE(none.starting_with("a").empty());
    EXPECT_TRUE(none.find_similar("a", 3, found));
    EXPECT_TRUE(found.empty());
}

TEST_F(KeyMapTest, RefusesTextsThatNeedTooManyStates)
{
    const KeyMap map = open({"a"});
    std::mt19937 random(1);
    std::string text;
    while (text.size() < 2000)
        text += static_cast<char>('a' + random() % 26);
    std::vector<KeyRange> found;
    EXPECT_FALSE(map.find_similar(text, 2, found));
    EXPECT_TRUE(map.find_similar(text.substr(0, 120), 3, found));
    EXPECT_FALSE(map.find_similar("a", 4'000'000'000, found));
}

TEST_F(KeyMapTest, DamagedFilesDoNotOpen)
{
    std::mt19937 random(2);
    open(random_keys(40, random));
    const std::string good = folder.read("keys.fst");
    const auto opens = [&](const std::string &bytes) {
        folder.write("damaged", bytes);
        return static_cast<bool>(KeyMap::open(folder / "damaged"));
    };
    ASSERT_TRUE(opens(good));
    for (std::size_t size = 0; size < good.size(); size += 61)
        ASSERT_FALSE(opens(good.substr(0, size))) << size;
    for (std::size_t at = 0; at < good.size(); at += 23) {
        std::string bad = good;
        bad[at] ^= 0x10;
        ASSERT_FALSE(opens(bad)) << at;
    }
}

/// Files with a right checksum whose numbers lead astray.
TEST_F(KeyMapTest, ForgedFilesDoNotOpenOrDoNoHarm)
{
    std::mt19937 random(3);
    open(random_keys(60, random));
    const std::string good = folder.read("keys.fst");
    const auto forge = [&](std::size_t at, std::uint32_t number) {
        std::string bytes = good;
        std::memcpy(bytes.data() + at, &number, sizeof number);
        const std::uint64_t none = 0;
        std::memcpy(bytes.data() + offsetof(KeyMapHeader, checksum), &none, sizeof none);
        Checksum checksum;
        checksum.add(bytes);
        const std::uint64_t sum = checksum.value();
        std::memcpy(bytes.data() + offsetof(KeyMapHeader, checksum), &sum, sizeof sum);
        folder.write("forged", bytes);
        return KeyMap::open(folder / "forged");
    };
    const std::size_t first_child = sizeof(KeyMapHeader) + offsetof(LetterNode, children);
    EXPECT_FALSE(forge(first_child, 0)) << "a tree that leads back to its root";
    for (std::size_t at = 0; at < good.size(); at += 5 * sizeof(std::uint32_t))
        for (const std::uint32_t number : {0u, 40u, 0xffffffffu})
            if (const auto map = forge(at, number)) {
                std::vector<KeyRange> found;
                map->find_similar("ab z0", 3, found);
                found.push_back(map->starting_with("a"));
                for (const KeyRange range : found)
                    ASSERT_LE(range.end, map->size()) << at << ' ' << number;
            }
}
