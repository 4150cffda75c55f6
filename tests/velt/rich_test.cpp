#include "tools/kest-velt/src/id3/rich.h"

#include "id3_samples.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string member(const JsonValue &object, std::string_view path)
{
    const auto *value = &object;
    while (value && !path.empty()) {
        const auto dot = path.find('.');
        value = value->find(path.substr(0, dot));
        path.remove_prefix(dot == path.npos ? path.size() : dot + 1);
    }
    return value ? write_json(*value) : "(missing)";
}

JsonValue inspected(std::string_view frames, char version = 4)
{
    return id3_rich_inspect(parsed(tag(version, frames)));
}

} // namespace

TEST(RichInspect, HasEveryKeyInItsPlace)
{
    const auto result = id3_rich_inspect({});
    std::string keys;
    for (const auto &entry : result.members())
        keys.append(entry.key()).append(" ");
    EXPECT_EQ(keys, "chaptersVersion chapters chaptersWritable chaptersLimited chapterRecordCount chapterWarning "
                    "lyricsVersion lyrics lyricsWritable lyricsLimited lyricsRecordCount customNameStyle "
                    "reservedCustomNames multiWritableFields customWritable customMultiple ok audioOffset fields "
                    "artwork multiple raw custom warnings writableFields ");
    EXPECT_EQ(member(result, "multiWritableFields"),
              R"(["title","artist","album","genre","albumArtist","composer","conductor","lyricist","publisher",)"
              R"("language","grouping","subtitle"])");
    EXPECT_EQ(result.find("fields")->size(), 22u);
    EXPECT_EQ(member(result, "warnings"), "[]");
    EXPECT_EQ(member(inspected(frame3("TIT2", "\0a"sv), 3), "multiWritableFields"), "[]");
}

TEST(RichInspect, ReadsFieldsWithAllTheirValues)
{
    const auto result = inspected(frame4("TPE1", "\3A\0B"sv) + frame4("TYER", "\0031999") + frame4("TDRC", "\0032001") +
                                  frame4("TPE2", "\3x", "\0\x40"sv) + frame4("TIT1", "\3\xFF") + frame4("TIT3", "\3") +
                                  frame4("TXXX", "\3catalogNumber\000123"sv) + frame4("COMM", "\3engiTunNORM\0x"sv) +
                                  frame4("COMM", "\3eng\0hello"sv));
    EXPECT_EQ(member(result, "fields.artist"), R"("A")");
    EXPECT_EQ(member(result, "multiple.artist"), R"(["A","B"])");
    EXPECT_EQ(member(result, "multiple.year"), R"(["1999","2001"])");
    EXPECT_EQ(member(result, "multiple.catalog"), R"(["123"])");
    EXPECT_EQ(member(result, "multiple.comment"), R"(["hello"])");
    EXPECT_EQ(member(result, "warnings"),
              R"(["artist: 2 values; changing this field replaces them",)"
              R"("year: 2 values; changing this field replaces them","albumArtist: flags prevent editing",)"
              R"("grouping: Invalid UTF-8 ID3 text; preserved"])");
    // albumArtist is flagged; an empty subtitle could not be sent back as a value
    EXPECT_EQ(member(result, "multiWritableFields"),
              R"(["title","artist","album","genre","composer","conductor","lyricist","publisher","language",)"
              R"("grouping"])");
    EXPECT_EQ(member(result, "custom"), R"([{"key":"catalogNumber","value":"123","values":["123"],"readOnly":true}])");
    EXPECT_EQ(member(inspected(frame4("COMM", "\3engiTunNORM\0x"sv)), "warnings"),
              R"(["comment: Unavailable comment; preserved"])");
}

TEST(RichInspect, ShowsCustomEntriesAndWhetherTheyMayChange)
{
    const struct
    {
        char version;
        std::string body, entry;
    } cases[] = {
        {4, "\3MOOD\0a\0b"s, R"({"key":"MOOD","value":"a\u0000b","values":["a","b"],"readOnly":false})"},
        {3, "\0MOOD\0a\0b"s, R"({"key":"MOOD","value":"a\u0000b","values":["a","b"],"readOnly":true})"},
        {3, "\0MOOD\0a"s, R"({"key":"MOOD","value":"a","values":["a"],"readOnly":false})"},
        {4, "\3 MOOD\0a"s, R"({"key":" MOOD","value":"a","values":["a"],"readOnly":true})"},
        {4, "\3MOOD\0"s, R"({"key":"MOOD","value":"","values":[""],"readOnly":true})"},
    };
    for (const auto &c : cases) {
        const auto result = inspected(c.version == 4 ? frame4("TXXX", c.body) : frame3("TXXX", c.body), c.version);
        EXPECT_EQ(member(result, "custom"), "[" + c.entry + "]");
        EXPECT_EQ(member(result, "customWritable"), "true");
    }
    const auto opaque = inspected(frame4("TXXX", "\3unreadable") + frame4("TXXX", "\3a\0b"sv, "\0\1"sv));
    EXPECT_EQ(member(opaque, "custom"), "[]");
    EXPECT_EQ(member(opaque, "customWritable"), "false");

    const auto long_value = inspected(frame4("TXXX", "\3MOOD\0"s + std::string(5000, 'x')));
    const auto &entry = long_value.find("custom")->items().front();
    EXPECT_EQ(entry.find("value")->string().size(), 1024u);
    EXPECT_EQ(entry.find("values")->items().front().string().size(), 4096u);
}

TEST(RichInspect, ShowsPicturesOrSaysWhyNot)
{
    const auto png = "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\1\0\0\0\1"s;
    const auto placeholder = [](int index) {
        return R"({"sourceIndex":)" + std::to_string(index) +
               R"(,"readOnly":true,"mime":"","type":0,"description":"Unsupported picture frame","data":""})";
    };
    const auto result = inspected(frame4("APIC", "\1image/png\0\3\xFF\xFE"s + wide(" cover") + "\0\0"s + png) +
                                  frame4("APIC", "\3image/png\0\3\0x"sv, "\0\1"sv) + frame4("APIC", "\3image/png") +
                                  frame4("APIC", "\3\xFF\0\3\0"sv) + frame4("APIC", "\3image/png\0"sv) +
                                  frame4("APIC", "\3image/png\0\3cover"sv) + frame4("APIC", "\3image/png\0\3\xFF\0"sv));
    EXPECT_EQ(member(result, "artwork"),
              R"([{"mime":"image/png","type":3,"description":"cover","data":"iVBORw0KGgoAAAANSUhEUgAAAAEAAAAB",)"
              R"("sourceIndex":0,"readOnly":false},)" +
                  placeholder(1) + "," + placeholder(2) + "," + placeholder(3) + "," + placeholder(4) + "," +
                  placeholder(5) + "," + placeholder(6) + "]");
    EXPECT_EQ(member(result, "warnings"),
              R"(["Flagged picture preserved without preview","Missing text terminator","Invalid picture MIME",)"
              R"("Missing picture type","Missing text terminator","Invalid UTF-8 ID3 text"])");
}

TEST(RichInspect, StaysWithinItsLimits)
{
    std::string frames;
    for (int i = 0; i < 600; ++i)
        frames += frame4("TIT2", "\3"s + std::to_string(i)) + frame4("TPE2", "\3x", "\0\1"sv) +
                  frame4("TXXX", "\3"s + std::to_string(i) + "\0x"s);
    const auto result = inspected(frames);
    EXPECT_EQ(result.find("raw")->size(), 512u);
    EXPECT_EQ(result.find("custom")->size(), 512u);
    EXPECT_EQ(result.find("warnings")->size(), 128u);
    EXPECT_EQ(result.find("multiple")->find("title")->size(), 64u);
    EXPECT_EQ(result.find("warnings")->items().front().string(),
              "title: 600 values; changing this field replaces them");
    EXPECT_EQ(member(result, "raw").substr(0, 40), R"([{"key":"TIT2","bytes":2,"flags":[0,0]},)");
}

TEST(RichInspect, WarnsOfProtectedChaptersAndLyrics)
{
    EXPECT_EQ(member(inspected(frame4("CHAP", "a\0"sv) + frame4("USLT", "\3en")), "warnings"),
              R"(["Chapters protected: Opaque chapter identities prevent graph editing",)"
              R"("Lyrics: Truncated or over-limit lyrics frame; preserved"])");
}
