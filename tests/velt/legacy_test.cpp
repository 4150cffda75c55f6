#include "tools/kest-velt/src/id3/legacy.h"

#include "id3_samples.h"

#include <gtest/gtest.h>
#include <zlib.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string legacy(char version, int flags, std::string_view area)
{
    return "ID3"s + version + '\0' + static_cast<char>(flags) + syncsafe(area.size()) + std::string(area);
}

std::string with_footer(std::string tag)
{
    tag[5] |= 0x10;
    return tag + "3DI" + tag.substr(3, 7);
}

std::string frame2(std::string_view id, std::string_view body)
{
    return std::string(id).append(big_endian(body.size()).substr(1)).append(body);
}

std::string crc(std::string_view data)
{
    return big_endian(crc32_z(0, reinterpret_cast<const Bytef *>(data.data()), data.size()));
}

std::string crc4(std::string_view data)
{
    const auto value = crc32_z(0, reinterpret_cast<const Bytef *>(data.data()), data.size());
    return static_cast<char>(value >> 28) + syncsafe(value & 0x0FFFFFFF);
}

std::string error(std::string_view tag)
{
    const auto review = id3_legacy_review(bytes(tag));
    return review ? "" : review.error();
}

/// What became of the frames, and all notes.
std::string outcome(std::string_view tag)
{
    const auto review = id3_legacy_review(bytes(tag));
    if (!review)
        return review.error();
    std::string result;
    for (const auto &frame : review->tag.frames)
        result += frame.raw;
    for (const auto &note : review->notes)
        result += "\n" + note;
    for (const auto &notes : review->frame_normalization) {
        for (const auto &note : notes)
            result += "\n" + note;
    }
    return result;
}

const std::string title3 = frame3("TIT2", "\0a"sv), title4 = frame4("TIT2", "\3a");

} // namespace

TEST(LegacyReview, ShowsAnOldTagAsReadOnly)
{
    const auto picture = frame2("PIC", "\0PNG\3cover\0data"sv);
    const auto json = legacy_review_json(
        bytes(legacy(2, 0, frame2("TT2", "\0Song"sv) + frame2("TP1", "\0Band"sv) + frame2("CRM", "x") + picture)));
    ASSERT_TRUE(json);
    const auto at = [&](std::string_view key) { return write_json(*json->find(key)); };
    EXPECT_EQ(at("sourceVersion"), "2");
    EXPECT_EQ(at("sourceFlags"), "0");
    EXPECT_EQ(at("chaptersVersion"), "3");
    EXPECT_EQ(at("normalizationNotes"), R"(["ID3v2.2 frame identifiers/layout are converted to the target version"])");
    EXPECT_EQ(at("sourceFrameIds"), R"(["TT2","TP1","CRM","PIC"])");
    EXPECT_EQ(at("frameNormalization"), "[[],[],[],[]]");
    EXPECT_EQ(at("requiresConversion") + at("writableFields") + at("customWritable") + at("artworkWritable"),
              "true[]falsefalse");
    EXPECT_EQ(write_json(*json->find("fields")->find("artist")), R"("Band")");
    EXPECT_EQ(at("artwork"), R"([{"mime":"image/png","type":3,"description":"cover","data":"ZGF0YQ==",)"
                             R"("sourceIndex":3,"readOnly":true}])");
    EXPECT_EQ(json->members().back().key(), "frameNormalization");
    EXPECT_EQ(json->size(), 32u);
}

TEST(LegacyReview, NormalizesFramesAndSaysWhatItDid)
{
    const auto grouped = frame4("TIT2", "\7\0\0\0\2\3a"sv, "\0\x41"sv);
    const auto crc_header4 = "\0\0\0\x0E\1\x30\5"s + crc4(title4 + "\0\0"s) + "\1\x0A"s;
    const struct
    {
        std::string tag, outcome;
    } cases[] = {
        {legacy(2, 0x80, "TT2\0\0\3\0\xFF\0\xE0"sv),
         "TIT2\0\0\0\3\0\0\0\xFF\xE0\nID3v2.2 frame identifiers/layout are converted to the target version"
         "\nWhole-tag unsynchronization is decoded before frame parsing"s},
        {legacy(2, 0, frame2("PIC", "\0jpg\3\0"sv)),
         frame3("APIC", "\0jpg\3\0"sv, "\x80\0"sv) +
             "\nID3v2.2 frame identifiers/layout are converted to the target version"},
        {legacy(3, 0x20, frame3("TIT2", "\5\0a"sv, "\x40\x20"sv)),
         frame3("TIT2", "\0a"sv, "\x40\0"sv) +
             "\nExperimental tag indicator is cleared in the ordinary target\nFrame 0 grouping identity 5 is removed"},
        {legacy(3, 0, frame3("TIT2", "\5\0a"sv, "\0\xA0"sv)),
         frame3("TIT2", "\5\0a"sv, "\0\xA0"sv) + "\nFrame 0 is compressed/encrypted; archive or discard is required"},
        {legacy(3, 0x40, "\0\0\0\x0A\x80\0\0\0\0\2"s + crc(title3) + title3 + "\0\0"s),
         title3 + "\nExtended header is removed from the ordinary target"
                  "\nExtended-header CRC validated; target omits the source CRC"},
        {with_footer(legacy(4, 0, title4 + title4 + grouped)),
         title4 + title4 + title4 +
             "\nMatching v2.4 footer is removed from the ordinary target"
             "\nFrame 2 grouping identity 7 is removed\nFrame 2 validated data length indicator is removed"},
        {legacy(4, 0x80, frame4("TIT2", "\3a")), title4 + "\nFrame 0 unsynchronization is decoded"},
        {legacy(4, 0, frame4("PRIV", "\xFF\0\xFF\0"sv, "\0\2"sv)),
         frame4("PRIV", "\xFF\xFF") + "\nFrame 0 unsynchronization is decoded"},
        {legacy(4, 0x40, crc_header4 + title4 + "\0\0"s),
         title4 + "\nExtended header is removed from the ordinary target"
                  "\nTarget removes original tag restrictions 0x0a"
                  "\nExtended-header CRC validated; target omits the source CRC"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(outcome(c.tag), c.outcome);
}

TEST(LegacyReview, RefusesContradictions)
{
    auto wrong_footer = with_footer(legacy(4, 0, title4));
    wrong_footer.replace(wrong_footer.size() - 10, 3, "ID3");
    const struct
    {
        std::string tag;
        const char *error;
    } cases[] = {
        {"ID2", "Legacy review requires a leading ID3 tag"},
        {"ID3\4\0\0\0\0\0"s, "Truncated ID3 header"},
        {legacy(5, 0, title4), "Unsupported ID3 version/revision"},
        {legacy(2, 0x20, ""), "Reserved ID3 header flags"},
        {legacy(3, 0x10, ""), "Reserved ID3 header flags"},
        {legacy(4, 0x08, ""), "Reserved ID3 header flags"},
        {legacy(2, 0x40, ""), "ID3v2.2 compression has no standardized scheme"},
        {"ID3\4\0\0\0\0\0\x80"s, "Invalid ID3 syncsafe size"},
        {"ID3\4\0\0\x08\0\0\1"s, "ID3 tag exceeds 16 MiB"},
        {"ID3\4\0\0\0\0\0\1"s, "Truncated ID3 container"},
        {wrong_footer, "ID3 footer does not match the header"},
        {with_footer(legacy(4, 0, title4 + "\0"s)), "Footer tags cannot contain padding"},
        {legacy(2, 0x80, "\xFF\0A"sv), "Ambiguous unsynchronization escape"},
        {legacy(2, 0x80, "\xFF\xE0"sv), "Unescaped synchronization in flagged ID3 data"},
        {legacy(3, 0x40, "\0\0\0\6\0"sv), "Truncated extended header"},
        {legacy(3, 0x40, "\0\0\0\6\0\0\0"sv), "Invalid v2.3 extended header size"},
        {legacy(3, 0x40, "\0\0\0\x0A\0\0\0\0\0\0\0\0\0\0"sv), "Invalid v2.3 extended flags/CRC"},
        {legacy(3, 0x40, "\0\0\0\6\0\0\0\0\0\0"s + title3 + "\0\0\0\0"s), "Extended-header padding mismatch"},
        {legacy(3, 0x40, "\0\0\0\x0A\x80\0\0\0\0\0\1\2\3\4"s + title3), "Extended-header CRC mismatch"},
        {legacy(4, 0x40, "\0\0\0\5\1\0"sv), "Invalid v2.4 extended header"},
        {legacy(4, 0x40, "\0\0\0\7\1\0\0"sv), "Unexpected extended-header data"},
        {legacy(4, 0x40, "\0\0\0\6\1\x40"sv), "Invalid extended flag data"},
        {legacy(4, 0x40, "\0\0\0\7\1\x40\0"sv), "Update tags require complete multi-tag resolution before conversion"},
        {legacy(4, 0x40, "\0\0\0\x0C\1\x20\5\x10\0\0\0\0"sv), "Invalid syncsafe CRC"},
        {legacy(4, 0, title4 + "\0\1"s), "Nonzero ID3 padding"},
        {legacy(2, 0, "TT2\0\0"sv), "Truncated frame header"},
        {legacy(2, 0, frame2("tt2", "\0a"sv)), "Invalid frame identifier"},
        {legacy(2, 0, "TT2\0\0\2a"sv), "Invalid/truncated legacy frame"},
        {legacy(3, 0, frame3("TIT2", "\0a"sv, "\1\0"sv)), "Reserved frame flags"},
        {legacy(4, 0, frame4("TIT2", "\3a", "\x80\0"sv)), "Reserved frame flags"},
        {legacy(4, 0, frame4("TIT2", "\1", "\0\x41"sv)), "Missing data length indicator"},
        {legacy(4, 0, frame4("TIT2", "\0\0\0\3\3a"sv, "\0\1"sv)), "Data length indicator mismatch"},
        {legacy(2, 0, frame2("PIC", "\0PNG"sv)), "Truncated v2.2 picture header"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(error(c.tag), c.error);
}

TEST(LegacyReview, TakesTheFirstReadableComment)
{
    const auto review = id3_legacy_review(
        bytes(legacy(4, 0x20,
                     frame4("COMM", "\3eng\0flagged"sv, "\x40\0"sv) + frame4("COMM", "\3engnote\0x"sv) +
                         frame4("COMM", "\1eng\xFF\xFE\0\0"s + wide("hi")) + frame4("COMM", "\3eng\0later"sv))));
    ASSERT_TRUE(review);
    ASSERT_NE(review->tag.field("comment"), nullptr);
    EXPECT_EQ(*review->tag.field("comment"), "hi");
}
