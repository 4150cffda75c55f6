#include "velt/unicode.h"

#include <gtest/gtest.h>

using namespace kest::velt;

TEST(Unicode, RefusesIllFormedUtf8)
{
    const struct
    {
        const char *text;
        bool valid;
    } cases[] = {
        {"", true},
        {"a\u00E9\u20AC\U0001F600\U0010FFFF", true},
        {"\xC3", false},             // cut short
        {"\xC0\xAF", false},         // overlong
        {"\xE0\x9F\xBF", false},     // overlong
        {"\xF0\x8F\xBF\xBF", false}, // overlong
        {"\xED\xA0\x80", false},     // surrogate
        {"\xF4\x90\x80\x80", false}, // past the last character
        {"\x80", false},
        {"\xE2\x82", false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(is_valid_utf8(c.text), c.valid) << c.text;
}

TEST(Unicode, TrimsEveryKindOfWhiteSpaceAndNothingElse)
{
    EXPECT_EQ(trimmed("\t \u00A0\u3000a \u2003b\u200B\u0085\u2029\n"), "a \u2003b\u200B");
    EXPECT_EQ(trimmed(" \u1680 "), "");
}

TEST(Unicode, CountsAndCutsCharactersNotBytes)
{
    const std::string text = "a\u00E9\u20AC\U0001F600z";
    EXPECT_EQ(character_count(text), 5u);
    EXPECT_EQ(first_characters(text, 4), "a\u00E9\u20AC\U0001F600");
    EXPECT_EQ(first_characters(text, 9), text);
    std::string copy;
    for (std::string_view rest = text; !rest.empty();)
        append_utf8(copy, take_character(rest));
    EXPECT_EQ(copy, text);
}
