#include "tools/kest-velt/src/id3/id3_edit.h"

#include "id3_samples.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

JsonValue fields(std::initializer_list<std::pair<std::string_view, JsonValue>> members)
{
    return JsonValue::object(members);
}

std::string error(const Id3Tag &tag, const JsonValue &edit)
{
    const auto edited = apply_id3_edits(tag, edit);
    return edited ? "" : edited.error();
}

} // namespace

TEST(Id3Edit, ReplacesTheEditedFramesAndKeepsTheRest)
{
    const auto keep = frame4("PRIV", "opaque", "\0\x40"sv), note = frame4("COMM", "\3engiTunNORM\0000042"sv);
    const auto old = parsed(tag(4, frame4("TIT2", "\3Old") + keep + frame4("COMM", "\3eng\0old"sv) + note +
                                       frame4("TPE1", "\3Band") + std::string(50, '\0')));
    const auto edited = apply_id3_edits(old, fields({{"comment", " ok"}, {"title", "Hi "}, {"artist", "\u2003"}}));
    ASSERT_TRUE(edited);
    EXPECT_EQ(text(*edited), text(tag(4, keep + note + "TIT2\0\0\0\3\0\0\3Hi"s + "COMM\0\0\0\7\0\0\3eng\0ok"s)));
}

TEST(Id3Edit, WritesVersion3InItsOwnEncoding)
{
    const auto old = parsed(tag(3, frame3("TDRC", "\0002001"sv) + frame3("TYER", "\0001999"sv)));
    const auto edited = apply_id3_edits(old, fields({{"year", "2020"}, {"title", "\U0001F600"}, {"comment", "ok"}}));
    ASSERT_TRUE(edited);
    EXPECT_EQ(text(*edited),
              text(tag(3, frame3("TIT2", "\1\xFF\xFE\x3D\xD8\0\xDE"sv) + frame3("TYER", "\1\xFF\xFE"s + wide("2020")) +
                              frame3("COMM", "\1eng\xFF\xFE\0\0\xFF\xFEo\0k\0"sv))));
}

TEST(Id3Edit, RefusesBadEditsInTheirOrder)
{
    const Id3Tag none;
    EXPECT_EQ(error(none, fields({{"Title", "a"}, {"title", 5}})), "Unknown metadata field: Title");
    EXPECT_EQ(error(none, fields({{"title", 5}, {"Title", "a"}})), "Metadata fields must be strings");
    EXPECT_EQ(error(none, fields({{"title", std::string(65'536, 'a')}})), "");
    EXPECT_EQ(error(none, fields({{"title", std::string(65'537, 'a')}})),
              "Metadata field exceeds bounds or contains NUL");
    EXPECT_EQ(error(none, fields({{"title", "a\0"s}})), "Metadata field exceeds bounds or contains NUL");

    const auto full = parsed(tag(4, frame4("PRIV", std::string(maximum_id3_size - 10, 'x'))));
    EXPECT_EQ(error(full, fields({{"title", "a"}})), "Rewritten tag exceeds the 16 MiB limit");
}
