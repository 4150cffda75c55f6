#include "tools/kest-velt/src/id3/chapters.h"

#include "chapter_samples.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string protection(const std::string &frame, char version = 4)
{
    const auto chapters = chapter_inspect(parsed(tag(version, frame)));
    const auto *reason = chapters.find("records")->items().front().find("reason");
    return reason ? std::string(reason->string()) : "";
}

std::string graph_error(const std::string &frames)
{
    return std::string(chapter_inspect(parsed(tag(4, frames))).find("reason")->string());
}

} // namespace

TEST(ChapterInspect, ShowsChaptersAndContents)
{
    const auto image = frame4("WXXX", "url");
    const auto read = parsed(tag(
        4, frame4("TIT2", "\3a") + toc("toc", 3, {"\xE9t\xE9", "b"}, frame4("TIT2", "\3Contents\0"sv)) +
               chapter("\xE9t\xE9", 0, 1000, image + frame4("TIT2", "\3") + "\0\0"s, "\0\0\3\xF4\xFF\xFF\xFF\xFF"sv) +
               chapter("b", 1000, 1000)));
    EXPECT_EQ(write_json(chapter_inspect(read)),
              R"({"records":[{"sourceIndex":1,"readOnly":false,"elementId":"toc","kind":"toc","topLevel":true,)"
              R"("ordered":true,"children":["été","b"],"title":"Contents","titlePresent":true,"extraFrames":""},)"
              R"({"sourceIndex":2,"readOnly":false,"elementId":"été","kind":"chapter","startTime":0,"endTime":1000,)"
              R"("startOffset":1012,"endOffset":null,"title":"","titlePresent":true,)"
              R"("extraFrames":"V1hYWAAAAAMAAHVybAAA"},)"
              R"({"sourceIndex":3,"readOnly":false,"elementId":"b","kind":"chapter","startTime":1000,"endTime":1000,)"
              R"("startOffset":null,"endOffset":null,"title":"","titlePresent":false,"extraFrames":""}],)"
              R"("writable":true,"limited":false,"recordCount":3,"reason":""})");
}

TEST(ChapterInspect, ProtectsWhatItDoesNotFullyUnderstand)
{
    const auto title = frame4("TIT2", "\3a");
    std::string many;
    for (int i = 0; i < 257; ++i)
        many += frame4("WXXX", "u");
    const struct
    {
        std::string frame;
        const char *reason;
    } cases[] = {
        {frame4("CHAP", "a\0"sv, "\0\1"sv), "Flagged chapter frames remain protected"},
        {frame4("CHAP", "abc"), "Unterminated chapter ID"},
        {chapter("", 0, 1), "Chapter IDs need 1–255 non-NUL bytes"},
        {chapter(std::string(256, 'a'), 0, 1), "Chapter IDs need 1–255 non-NUL bytes"},
        {frame4("CHAP", "a\0"s + std::string(15, '\0')), "Truncated chapter timing/offsets"},
        {chapter("a", 2, 1), "Chapter end precedes its start"},
        {toc("a", 4, {"b"}), "Invalid TOC flags or child count"},
        {toc("a", 0, {}), "Invalid TOC flags or child count"},
        {frame4("CTOC", "a\0\0\2b\0c"sv), "Unterminated chapter ID"},
        {chapter("a", 0, 1, many), "Truncated/over-limit chapter subframes"},
        {chapter("a", 0, 1, "\0\0\0\0\1"sv), "Truncated/over-limit chapter subframes"},
        {chapter("a", 0, 1, frame4("wxxx", "u")), "Invalid chapter subframe ID"},
        {chapter("a", 0, 1, "WXXX\0\0\0\x80\0\0"sv), "Invalid ID3 syncsafe size"},
        {chapter("a", 0, 1, "WXXX\0\0\0\2\0\0u"sv), "Invalid chapter subframe extent"},
        {chapter("a", 0, 1, frame4("WXXX", "")), "Invalid chapter subframe extent"},
        {chapter("a", 0, 1, toc("b", 0, {"c"})), "Nested chapter frames require explicit structural review"},
        {chapter("a", 0, 1, title + title), "Multiple/flagged chapter titles require explicit resolution"},
        {chapter("a", 0, 1, frame4("TIT2", "\3a", "\0\1"sv)),
         "Multiple/flagged chapter titles require explicit resolution"},
        {chapter("a", 0, 1, frame4("TIT2", "\4a")), "Invalid chapter title encoding"},
        {chapter("a", 0, 1, frame4("TIT2", "\3a\0b"sv)), "Chapter title exceeds text bounds"},
        {chapter("a", 0, 1, frame4("TIT2", "\3"s + std::string(65'537, 'a'))), "Chapter title exceeds text bounds"},
        {chapter("a", 0, 1, frame4("TIT2", "\1a")), "UTF-16 ID3 text requires a BOM"},
        {chapter("a", 0, 1, frame4("TIT2", "\1")), ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(protection(c.frame), c.reason) << c.frame.substr(0, 60);
    const auto utf8_title = "a\0"s + std::string(8, '\0') + no_offsets + frame3("TIT2", "\3a");
    EXPECT_EQ(protection(frame3("CHAP", utf8_title), 3), "Invalid chapter title encoding");
}

TEST(ChapterInspect, ChecksTheGraph)
{
    const auto a = chapter("a", 0, 1), b = chapter("b", 1, 2);
    const struct
    {
        std::string frames;
        const char *reason;
    } cases[] = {
        {a + b + toc("t", 2, {"s", "a"}) + toc("s", 0, {"a", "b"}), ""},
        {a + toc("a", 2, {"a"}), "Chapter and TOC IDs must be unique"},
        {chapter("a", 0, 1, toc("b", 0, {"c"})), "Opaque chapter identities prevent graph editing"},
        {a + toc("t", 2, {"a"}) + toc("s", 2, {"a"}), "Only one top-level TOC is allowed"},
        {a + toc("t", 0, {"a", "a"}), "Repeated child or top-level TOC used as a child"},
        {a + toc("t", 2, {"t"}), "Repeated child or top-level TOC used as a child"},
        {a + toc("t", 0, {"b"}), "TOC references a missing chapter/TOC"},
        {toc("t", 0, {"t"}), "TOC graph contains a cycle"},
        {toc("t", 0, {"s"}) + toc("s", 0, {"t"}), "TOC graph contains a cycle"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(graph_error(c.frames), c.reason);
}

TEST(ChapterInspect, ListsTheFirst512Records)
{
    std::string frames;
    for (int i = 0; i < 513; ++i)
        frames += chapter(std::to_string(i), 0, 1);
    const auto chapters = chapter_inspect(parsed(tag(4, frames)));
    EXPECT_EQ(chapters.find("records")->size(), 512u);
    EXPECT_EQ(chapters.find("writable")->boolean(), false);
    EXPECT_EQ(chapters.find("limited")->boolean(), true);
    EXPECT_EQ(chapters.find("recordCount")->to_u64(), 513u);
    EXPECT_EQ(chapters.find("reason")->string(), "");
}
