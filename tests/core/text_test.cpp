#include "core/src/library/providers.h"
#include "core/src/support/text.h"
#include "velt/provider.h"

#include <gtest/gtest.h>

using namespace kest::core;

TEST(Text, ControlsBecomeSpacesAndOnlyTheEndsAreTrimmed)
{
    const struct
    {
        const char *text, *trimmed;
    } cases[] = {
        {"  Ann\t", "Ann"},
        {"a\x01  b\x7F", "a   b"},
        {" \r\n", ""},
        {"\xC2\xA0x", "\xC2\xA0x"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(trimmedText(c.text), c.trimmed) << c.text;
}

TEST(Text, OnlyWellFormedUtf8Passes)
{
    const struct
    {
        const char *text;
        bool valid;
        const char *blanked;
    } cases[] = {
        {"\xF0\x9F\x8E\xA4 \xC3\xA9", true, "\xF0\x9F\x8E\xA4 \xC3\xA9"},
        {"a\xC0\x80"
         "b",
         false, "a  b"}, // overlong NUL: two bytes that cannot start a character
        {"a\xED\xA0\x80"
         "b",
         false, "a b"}, // surrogate
        {"a\xF4\x90\x80\x80"
         "b",
         false, "a b"}, // past the last character
        {"a\xE0\x80\x80"
         "b",
         false, "a b"}, // overlong
        {"a\xE2\x82"
         "b",
         false, "a b"}, // broken by a letter, which stays
        {"a\x80", false, "a "},
        {"a\xF0\x9F\x8E", false, "a "}, // cut off by the end
    };
    for (const auto &c : cases) {
        EXPECT_EQ(isValidUtf8(c.text), c.valid) << c.text;
        EXPECT_EQ(blankInvalidUtf8(c.text), c.blanked) << c.text;
    }
}

TEST(Text, ACleanTextIsOneLine)
{
    EXPECT_EQ(cleanText("a\nb\xC2\x85"
                        "c\xE2\x80\xA8"
                        "d\xE2\x80\xA9"
                        "e\x7F\xFF"
                        "f\xC2\xA0"),
              "a b c d e  f\xC2\xA0");
    EXPECT_EQ(cleanTextLimited(" ab\xC3\xA9", 4), "ab") << "no half characters";
    EXPECT_EQ(cleanTextLimited(" ab\xC3\xA9", 5), "ab\xC3\xA9");
}

TEST(KaraokeProviders, AreThoseOfTheTagLibrary)
{
    const kest::velt::JsonValue &known = *kest::velt::provider_catalog().find("providers");
    ASSERT_EQ(known.size(), karaokeProviders().size());
    for (std::size_t i = 0; i < known.size(); ++i) {
        EXPECT_EQ(known.items()[i].find("code")->string(), karaokeProviders()[i].code);
        EXPECT_EQ(known.items()[i].find("name")->string(), karaokeProviders()[i].name);
    }
}

TEST(KaraokeProviders, CodesAreTakenOffTitlesOnlyWhenKnown)
{
    const struct
    {
        const char *text, *rest, *code;
    } cases[] = {
        {"[SC] Mira Solen - Harbour Lights", "Mira Solen - Harbour Lights", "SC"},
        {" Harbour Lights [sbi]\t", "Harbour Lights", "SBI"},
        {"[SC] Song [live]", "[SC] Song [live]", ""},
        {"Song [SC] live", "Song [SC] live", ""},
        {"Song [XYZ]", "Song [XYZ]", ""},
        {"Song ]SC[", "Song ]SC[", ""},
        {"[SC]", "[SC]", ""},
        {"  ", "  ", ""},
    };
    for (const auto &c : cases) {
        const ProviderSplit split = splitProviderToken(c.text);
        EXPECT_EQ(split.rest, c.rest) << c.text;
        EXPECT_EQ(split.code, c.code) << c.text;
    }
    EXPECT_EQ(normalizeProviderCode("a1"), "A1");
    EXPECT_EQ(normalizeProviderCode("ab-"), "");
    EXPECT_EQ(normalizeProviderCode("ABCD"), "");
}
