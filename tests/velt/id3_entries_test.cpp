#include "kest_velt.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct Answer
{
    int replies = 0;
    std::string json, tag;
};

Answer edited(std::string_view tag, const char *edits, std::uint64_t edits_length)
{
    Answer answer;
    const auto keep = [](const char *json, std::uint64_t json_length, const std::uint8_t *tag, std::uint64_t tag_length,
                         void *user) {
        auto &answer = *static_cast<Answer *>(user);
        ++answer.replies;
        answer.json.assign(json, json_length);
        answer.tag.assign(tag, tag + tag_length);
    };
    kest_velt_id3_edit(reinterpret_cast<const std::uint8_t *>(tag.data()), tag.size(), edits, edits_length, keep,
                       &answer);
    EXPECT_EQ(answer.replies, 1);
    return answer;
}

Answer edited(std::string_view tag, std::string_view edits)
{
    return edited(tag, edits.data(), edits.size());
}

std::int64_t tag_size(std::string_view bytes)
{
    return kest_velt_id3_tag_size(reinterpret_cast<const std::uint8_t *>(bytes.data()), bytes.size());
}

std::string error(const char *message)
{
    return std::string(R"({"ok":false,"error":")") + message + "\"}";
}

} // namespace

TEST(Id3Entries, TellTheTagSizeFromTheHeader)
{
    const std::string header("ID3\x04\0\0\0\0\x02\x2C", 10);
    EXPECT_EQ(tag_size(header), 310);
    EXPECT_EQ(tag_size(header + "T"), -1);
    EXPECT_EQ(tag_size("ID"), 0);
    EXPECT_EQ(tag_size("RIFF......"), 0);
    EXPECT_EQ(tag_size("ID3\x04\x01"), -1);
    EXPECT_EQ(kest_velt_id3_tag_size(nullptr, 0), -1);
}

TEST(Id3Entries, EditAndReadBack)
{
    const std::string no_tag = R"({"ok":true,"loaded":false,"audioOffset":0,"fields":{},"karaokeProvider":"",)"
                               R"("karaokeProviderPresent":false})";
    const Answer loaded = edited("audio", nullptr, 0);
    EXPECT_EQ(loaded.json, no_tag);
    EXPECT_EQ(loaded.tag, "");

    const Answer saved = edited("audio", R"({"title":"Song","artist":"Ann"})");
    EXPECT_EQ(saved.json, no_tag); // what was read, not what was written
    EXPECT_EQ(edited("audio", "GCF profile=generic\ntitle=Song\nartist=Ann\n").tag, saved.tag);
    EXPECT_EQ(edited(saved.tag, nullptr, 0).json,
              R"({"ok":true,"loaded":true,"audioOffset":)" + std::to_string(saved.tag.size()) +
                  R"(,"fields":{"title":"Song","artist":"Ann"},"karaokeProvider":"","karaokeProviderPresent":false})");
}

TEST(Id3Entries, AnswerFailuresWithoutATag)
{
    const std::string flagged("ID3\x04\0\x80\0\0\0\0", 10);
    const struct
    {
        Answer answer;
        std::string json;
    } cases[] = {
        {edited("", nullptr, 5), error("Invalid Velt input buffer")},
        {edited(std::string(16'777'227, 'x'), nullptr, 0), error("Invalid Velt input buffer")},
        {edited("", std::string(524'289, ' ')), error("Invalid Velt input buffer")},
        {edited("", "[]"), error("Metadata edits must be an object")},
        {edited("", "GCF"), error("Expected a complete generic GCF snapshot")},
        {edited(flagged, "{}"), error("ID3 header flags are unsupported; original file was preserved")},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(c.answer.json, c.json);
        EXPECT_EQ(c.answer.tag, "");
    }
    EXPECT_TRUE(edited("", "").json.starts_with(R"({"ok":false,"error":")"));
    kest_velt_id3_edit(nullptr, 0, nullptr, 0, nullptr, nullptr);
}
