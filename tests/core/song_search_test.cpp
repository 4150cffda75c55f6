#include "core/src/search/find_text.h"
#include "core/src/support/text.h"
#include "tests/core/core_fixture.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <random>
#include <sstream>

using namespace kest::core;

namespace {

using Titles = std::vector<std::string>;

class SongSearch : public CoreFixture
{
protected:
    /// Titles found by the search, or by the library browser.
    Titles found(const char *query, int field = 0, int mode = 0, const char *provider = "", bool hideRecent = false)
    {
        Titles titles;
        const int count = kest_core_search_filtered(core.get(), query, 0, field, mode, hideRecent, 0, provider);
        for (int row = 0; row < count; ++row)
            titles.push_back(kest_core_search_result_title(core.get(), row));
        return titles;
    }

    int browse(const char *query, int offset = 0, int size = 0, int field = 0, const char *provider = nullptr)
    {
        return kest_core_library_page_search(core.get(), query, offset, size, field, 0, 0, 0, provider);
    }

    std::string page()
    {
        std::string titles;
        for (int row = 0; row < kest_core_library_page_count(core.get()); ++row)
            titles += kest_core_library_page_title(core.get(), row);
        return titles;
    }
};

} // namespace

TEST_F(SongSearch, WordsMatchInsideTheChosenField)
{
    add("/m/Me and My Lover.mp3", "1", "Mira");
    add("C:\\love\\Song.mp3", "2", "Love Band", "SC");
    add("/m/plain.mp3", "3 Love", "me", "AB1");
    const struct
    {
        const char *query;
        int field, mode;
        const char *provider;
        Titles titles;
    } cases[] = {
        {"  LOVE   me ", 3, 0, "", {"1"}},
        {"love song", 3, 0, "", {}},
        {"love song", 3, 1, "", {"1", "2"}},
        {"love", 0, 0, "", {"1", "2", "3 Love"}},
        {"love", 1, 0, "", {"3 Love"}},
        {"love", 2, 0, "", {"2"}},
        {"mira plain", 0, 1, "", {"1", "3 Love"}},
        {"sound", 0, 0, "", {"2"}}, // the provider's name
        {"ab1", 0, 0, "", {"3 Love"}},
        {"", 1, 0, "", {"1", "2", "3 Love"}},
        {"", 0, 0, "?", {"1"}},
        {"love", 0, 0, "sc", {"2"}},
        {"MÏRÁ　LÖVER", 0, 0, "", {"1"}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(found(c.query, c.field, c.mode, c.provider), c.titles) << c.query << " in " << c.field;
}

TEST_F(SongSearch, ASearchThatCannotBeReadKeepsOrClearsTheList)
{
    add("/m/a.mp3", "a");
    const std::string tooLong(32769, 'a');
    EXPECT_EQ(found("a"), Titles{"a"});
    EXPECT_EQ(found("a", 0, 0, "ABCD"), Titles{});
    EXPECT_EQ(kest_core_search_result_count(core.get()), 1) << "a wrong provider changes nothing";
    EXPECT_EQ(found(tooLong.c_str()), Titles{});
    EXPECT_EQ(kest_core_search_result_count(core.get()), 0);
    EXPECT_STREQ(kest_core_last_error(core.get()), "Text input is unterminated or longer than 32 KiB");
    EXPECT_EQ(browse(""), 1);
    EXPECT_EQ(browse("", 0, 0, 0, "A-B"), 0);
    EXPECT_EQ(page(), "a");
    EXPECT_EQ(browse(tooLong.c_str()), 0);
    EXPECT_EQ(page(), "");
    EXPECT_EQ(kest_core_search_result_id(core.get(), 0), 0);
    EXPECT_EQ(kest_core_library_page_id(nullptr, 0), 0);
}

TEST_F(SongSearch, TheBrowserPagesThroughAllMatches)
{
    for (const char letter : std::string("abcdefg"))
        add(std::string("/m/") + letter + (letter < 'e' ? " love.mp3" : ".mp3"), {letter}, "hidden");
    EXPECT_EQ(browse("", 0, 3), 7);
    EXPECT_EQ(page(), "abc");
    EXPECT_EQ(browse("lo", 1, 2), 4);
    EXPECT_EQ(page(), "bc");
    EXPECT_EQ(browse("love", 3, 2), 4);
    EXPECT_EQ(page(), "d");
    EXPECT_EQ(browse("love a"), 1);
    EXPECT_EQ(browse("l"), 4) << "deleting letters starts afresh";
    EXPECT_EQ(browse("l", 9), 4);
    EXPECT_EQ(page(), "");
    EXPECT_EQ(browse("hidden"), 0) << "without filters the browser goes by file name";
    EXPECT_EQ(browse("hidden", 6, 5, 2), 7);
    EXPECT_EQ(page(), "g");

    EXPECT_EQ(browse("love"), 4);
    add("/m/h love.mp3", "h");
    EXPECT_EQ(kest_core_library_page_count(core.get()), 0) << "a changed library empties the page";
    EXPECT_EQ(browse("love"), 5);
}

TEST_F(SongSearch, ThePlainSearchLooksInFileNames)
{
    add("/m/hidden/love.mp3", "a", "hidden");
    add("/m/glove.mp3", "b");
    EXPECT_EQ(kest_core_search(core.get(), "LOVE", 0), 2);
    EXPECT_EQ(kest_core_search(core.get(), "love", 1), 1);
    EXPECT_EQ(kest_core_search(core.get(), "hidden", 0), 0);
}

/// Whatever the words are part of as they were typed, letter by letter, in any of the ways to search.
TEST_F(SongSearch, LeavingOutPunctuationHidesNothing)
{
    std::mt19937 random(11);
    const auto text = [&](std::size_t most) {
        static const std::string pieces[] = {"!", "?", ".", "-",  "&",      "'",      " ",
                                             "a", "b", "M", "p3", "\u00c9", "\u2019", ".mp3"};
        std::string made;
        for (std::size_t count = 1 + random() % most; count > 0; --count)
            made += pieces[random() % std::size(pieces)];
        return made;
    };
    std::vector<std::string> names = {"What!!!.mp3", "love.mp3", "Who??.mp4"};
    for (int i = 0; i < 150; ++i)
        names.push_back(text(8) + ".mp3");
    for (const std::string &name : names)
        add("/m/" + name, name, text(4));

    std::vector<std::string> queries = {"!!!", "??", "love.m"};
    for (int i = 0; i < 600; ++i)
        queries.push_back(text(5));
    for (const std::string &query : queries) {
        const std::string typed = lowerAscii(trimmedText(query));
        for (std::size_t letters = 0; letters <= typed.size(); ++letters)
            browse(typed.substr(0, letters).c_str(), 0, 1000);
        std::string page;
        for (int row = 0; row < kest_core_library_page_count(core.get()); ++row)
            page += '\n' + std::string(kest_core_library_page_path(core.get(), row)) + '\n';
        const Titles anyWord = found(query.c_str(), 1, 1);
        for (const std::string &name : names) {
            std::istringstream words(typed);
            std::size_t held = 0, count = 0;
            for (std::string word; std::getline(words, word, ' ');) {
                count += !word.empty();
                held += !word.empty() && lowerAscii(name).find(word) != std::string::npos;
            }
            if (held == count)
                EXPECT_NE(page.find("\n/m/" + name + '\n'), std::string::npos) << query << " in " << name;
            if (held > 0 && anyWord.size() < 100)
                EXPECT_NE(std::ranges::find(anyWord, name), anyWord.end()) << query << " in " << name;
        }
    }
}

TEST_F(SongSearch, RecentlyPerformedSongsCanBeLeftOut)
{
    add("/m/old.mp3", "old");
    add("/m/new.mp3", "new");
    {
        const std::lock_guard hold(core->lock);
        core->state.restoreHistoryEntry(1, 0, "Ann", 0);
        for (int i = 0; i < 25; ++i)
            core->state.restoreHistoryEntry(2, 0, "Ann", i);
    }
    EXPECT_EQ(found("", 0, 0, "", true), Titles{"old"}) << "the last 25 performances count";
}

TEST_F(SongSearch, ChangedTextsAreFoundInPlaceOfTheOldOnes)
{
    for (int i = 0; i < 2500; ++i)
        add("/m/" + std::to_string(i) + ".mp3", "song" + std::to_string(i));
    add("/m/1030.mp3", "another and much longer title", "Mira");
    EXPECT_EQ(found("song1030"), Titles{});
    EXPECT_EQ(found("mira", 2), Titles{"another and much longer title"});
    EXPECT_EQ(found("song1031"), Titles{"song1031"}) << "its neighbours stay where they are";
    EXPECT_EQ(found("song2499"), Titles{"song2499"});
}

TEST(SearchQuery, AsksForEveryWordOnce)
{
    const SearchQuery query = SearchQuery::parse("e E  É x.m e X.M");
    EXPECT_EQ(query.words, (std::vector<std::string>{"e", "xm"}));
    EXPECT_EQ(query.typedWords, (std::vector<std::string>{"e", "É", "x.m"}));
}

/// A song's author may have written anything there, and the window waits until it is read.
TEST(SearchTexts, AreMadeOfAMillionAmpersandsAtOnce)
{
    const std::clock_t begin = std::clock();
    SearchTexts texts;
    texts.append({.id = 1, .path = "/m/a.mp3", .title = std::string(1000000, '&')});
    EXPECT_TRUE(texts.matches(0, SearchQuery::parse("&&&"), SearchField::title, WordMode::allWords));
    EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC);
}

TEST(SearchTexts, FindWhatALookAtEverySongFinds)
{
    std::mt19937 random(5);
    const auto words = [&](std::size_t count) {
        std::string text;
        for (; count > 0; --count)
            text += std::string(1 + random() % 3, "abcde"[random() % 5]) + "xyz"[random() % 3] + (count > 1 ? " " : "");
        return text;
    };
    SearchTexts texts;
    std::vector<Song> songs;
    for (int i = 0; i < 2100; ++i) {
        songs.push_back({i + 1, "/aax/" + words(3) + ".mp3", words(2), words(1)});
        texts.append(songs.back());
    }
    for (int round = 0; round < 300; ++round) {
        const SearchQuery query = SearchQuery::parse(words(1 + random() % 3).substr(random() % 2));
        const auto field = static_cast<SearchField>(random() % 4);
        const auto mode = static_cast<WordMode>(random() % 2);
        const auto holds = [&](const Song &song, const std::string &word) {
            const bool inName = song.path.find(word, 5) != std::string::npos;
            const bool inTitle = song.title.find(word) != std::string::npos;
            const bool inArtist = song.artist.find(word) != std::string::npos;
            return field == SearchField::fileName ? inName
                   : field == SearchField::title  ? inTitle
                   : field == SearchField::artist ? inArtist
                                                  : inName || inTitle || inArtist;
        };
        std::vector<std::size_t> expected;
        for (std::size_t i = 0; i < songs.size(); ++i) {
            const auto held = [&](const std::string &word) { return holds(songs[i], word); };
            if (mode == WordMode::anyWord ? std::ranges::any_of(query.words, held)
                                          : std::ranges::all_of(query.words, held))
                expected.push_back(i);
        }
        std::vector<std::size_t> found;
        texts.search(query, field, mode, [&](std::size_t position) {
            found.push_back(position);
            return true;
        });
        ASSERT_EQ(found, expected) << query.text;
    }
}

TEST(FindText, AgreesWithThePlainSearch)
{
    std::mt19937 random(3);
    std::string text(3000, ' ');
    for (char &byte : text)
        byte = "abc"[random() % 3];
    for (int i = 0; i < 3000; ++i) {
        const std::size_t length = 1 + random() % 9;
        const std::size_t from = random() % text.size();
        const std::string word =
            i % 2 ? text.substr(random() % (text.size() - length), length) : std::string(length, 'b');
        ASSERT_EQ(findText(text, word, from), text.find(word, from)) << word << " from " << from;
    }
}
