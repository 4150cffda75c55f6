#include "index/search_key.h"

#include <gtest/gtest.h>

using namespace kest::index;
using Keys = std::vector<std::string>;

TEST(SearchKey, KeepsLettersAndDigitsOnly)
{
    const struct
    {
        const char *text, *key;
    } cases[] = {
        {"Night/Day - Back In Town", "night day back in town"},
        {"(Don't) Stop!!", "don t stop"},
        {"Crème brûlée 2", "creme brulee 2"},
        {"Кино – Группа крови", "кино группа крови"},
        {"Track_07", "track 07"},
        {" \t\xff-- ", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(normalize_index_key(c.text), c.key) << c.text;
}

TEST(SearchKey, QueryIsLookedUpInSeveralOrders)
{
    const struct
    {
        const char *query;
        Keys keys;
    } cases[] = {
        {"", {""}},
        {"river", {"river"}},
        {"river blue", {"blue river", "river blue"}},
        {"a b a", {"a b", "a b a"}},
        {"c a b", {"a b", "a b c", "a c", "b c", "c a b"}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(query_keys(c.query), c.keys) << c.query;
    EXPECT_EQ(query_keys("h g f e d c b a").size(), 30u);
    EXPECT_EQ(query_keys("i h g f e d c b a"), (Keys{"a b c d e f g h i", "i h g f e d c b a"}));
}
