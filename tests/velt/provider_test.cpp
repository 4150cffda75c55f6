#include "velt/provider.h"

#include <gtest/gtest.h>

using namespace kest::velt;

TEST(Provider, CodesAreUpToThreeLettersOrDigits)
{
    const struct
    {
        const char *text, *code;
    } cases[] = {{" sc ", "SC"}, {"Sc1", "SC1"}, {"SCXX", ""}, {"S C", ""}, {"S-C", ""}, {"", ""}, {"É", ""}};
    for (const auto &c : cases)
        EXPECT_EQ(normalize_provider_code(c.text).value_or(""), c.code) << c.text;
}

TEST(Provider, IsReadFromAnEndOfTheFileName)
{
    const struct
    {
        const char *stem, *text, *code;
    } cases[] = {
        {"[SC] Artist - Title", "Artist - Title", "SC"},
        {"Artist - Title [sf]", "Artist - Title", "SF"},
        {"  Artist - Title[DK]  ", "Artist - Title", "DK"},
        {"[SC]", "[SC]", ""},
        {"Artist [SC] Title", "Artist [SC] Title", ""},
        {"[ SC ] Artist", "[ SC ] Artist", ""},
        {"[XYZ] Artist", "[XYZ] Artist", ""},
        {"[SC][SF] Artist", "[SC][SF] Artist", ""},
        {"]SC[ Artist", "]SC[ Artist", ""},
        {" ", "", ""},
    };
    for (const auto &c : cases) {
        const StemProvider provider = provider_from_stem(c.stem);
        EXPECT_EQ(provider.text, c.text);
        EXPECT_EQ(provider.code.value_or(""), c.code) << c.stem;
    }
}

TEST(Provider, CatalogueHoldsEachCodeOnce)
{
    const JsonValue *providers = provider_catalog().find("providers");
    ASSERT_TRUE(providers);
    EXPECT_EQ(providers->size(), 37u);
    for (const JsonValue &provider : providers->items()) {
        const std::string_view code = provider.find("code")->string();
        EXPECT_EQ(normalize_provider_code(code), code);
        EXPECT_TRUE(provider_in_catalog(code));
    }
    EXPECT_FALSE(provider_in_catalog("sc"));
}
