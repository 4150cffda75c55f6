#include "id3_samples.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string parse_error(const Bytes &bytes)
{
    const auto tag = parse_id3_tag(bytes);
    return tag ? "" : tag.error();
}

std::string field(const Id3Tag &tag, std::string_view key)
{
    const auto *text = tag.field(key);
    return text ? *text : "(none)";
}

} // namespace

TEST(Id3Header, GivesTheLengthOfTheWholeTag)
{
    const struct
    {
        std::string_view bytes;
        std::size_t size;
        std::string error;
    } cases[] = {
        {"", 0, ""},
        {"ID", 0, ""},
        {"ID2 and more bytes", 0, ""},
        {"ID3\x04\0\0\0\0\x02"sv, 0, "Truncated ID3 header"},
        {"ID3\x04\0\0\0\0\x02\x2C"sv, 310, ""},
        {"ID3\x03\0\0\x08\0\0\0"sv, 16'777'226, ""},
        {"ID3\x03\0\0\x08\0\0\x01"sv, 0, "ID3 tag exceeds the 16 MiB limit"},
        {"ID3\x04\0\0\0\0\0\x80"sv, 0, "Invalid ID3 syncsafe size"},
        {"ID3\x02\0\0\0\0\0\0"sv, 0, "Unsupported ID3 version"},
        {"ID3\x05\0\0\0\0\0\0"sv, 0, "Unsupported ID3 version"},
        {"ID3\x04\x01\0\0\0\0\0"sv, 0, "Unsupported ID3 version"},
        {"ID3\x04\0\x80\0\0\0\0"sv, 0, "ID3 header flags are unsupported; original file was preserved"},
    };
    for (const auto &c : cases) {
        const auto size = read_id3_header(bytes(c.bytes));
        EXPECT_EQ(size ? *size : 0, c.size) << c.error;
        EXPECT_EQ(size ? "" : size.error(), c.error);
    }
}

TEST(Id3Tag, RefusesWhatItWouldHaveToGuess)
{
    const struct
    {
        Bytes bytes;
        const char *error;
    } cases[] = {
        {bytes("ID3\x04\0\0\0\0\0\5ab"sv), "Truncated ID3 tag"},
        {tag(4, "TIT2\0\0\0"sv), "Truncated ID3 frame header"},
        {tag(4, frame4("tit2", "\3a")), "Invalid ID3 frame identifier"},
        {tag(4, frame4("PRIV", "")), "Invalid or truncated ID3 frame"},
        {tag(4, "PRIV\0\0\0\x05\0\0four"sv), "Invalid or truncated ID3 frame"},
        {tag(3, "PRIV\xFF\xFF\xFF\xFF\0\0four"sv), "Invalid or truncated ID3 frame"},
        {tag(4, "PRIV\0\0\0\x80\0\0"s + std::string(128, 'x')), "Invalid ID3 syncsafe size"},
        {tag(4, frame4("PRIV", "x") + "\0\0\0\1"s), "Nonzero ID3 padding"},
        {tag(4, frame4("TIT2", "\3a", "\0\x40"sv)),
         "Flagged editable ID3 frames are unsupported; original file was preserved"},
        {tag(4, frame4("COMM", "\3en")), "Truncated ID3 comment"},
        {tag(4, frame4("COMM", "\3engtext")), "Missing ID3 comment descriptor terminator"},
        {tag(4, frame4("COMM", "\1eng\0\0\xFF\xFE"sv)), "UTF-16 ID3 text requires a BOM"},
        {tag(4, frame4("TIT2", "\1")), "UTF-16 ID3 text requires a BOM"},
        {tag(4, frame4("TIT2", "\2\0a\0"sv)), "Odd-length UTF-16 ID3 text"},
        {tag(4, frame4("TIT2", "\2\xDC\0\xD8\0"sv)), "Invalid UTF-16 ID3 text"},
        {tag(4, frame4("TIT2", "\2\xD8\0"sv)), "Invalid UTF-16 ID3 text"},
        {tag(4, frame4("TIT2", "\3\xFF")), "Invalid UTF-8 ID3 text"},
        {tag(4, frame4("TIT2", "\4a")), "Unsupported ID3 text encoding"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(parse_error(c.bytes), c.error);
}

TEST(Id3Tag, ReadsTheCommonFields)
{
    const auto read = parsed(tag(4, frame4("TYER", "\0001999"sv) + frame4("TDRC", "\0032001") +
                                        frame4("TIT2", "\1\xFE\xFF\xD8\x3D\xDE\0\0\0"sv) + frame4("TIT2", "\3second") +
                                        frame4("TPE1", "\3 \u00A0Song \0\0"sv) + frame4("TALB", "\0\xE9t\xE9"sv) +
                                        frame4("COMM", "\3engiTunNORM\0000042"sv) +
                                        frame4("COMM", "\1eng\xFF\xFE\0\0\xFF\xFEh\0i\0"sv) +
                                        frame4("PRIV", "opaque", "\0\x40"sv) + "\0\0"s));
    EXPECT_EQ(field(read, "year"), "1999");
    EXPECT_EQ(field(read, "title"), "\U0001F600");
    EXPECT_EQ(field(read, "artist"), "Song");
    EXPECT_EQ(field(read, "album"), "\u00E9t\u00E9");
    EXPECT_EQ(field(read, "comment"), "hi");
    EXPECT_EQ(field(read, "genre"), "(none)");
    EXPECT_EQ(read.fields.front().first, "year");
    ASSERT_EQ(read.frames.size(), 9u);
    EXPECT_EQ(read.frames.back().raw, frame4("PRIV", "opaque", "\0\x40"sv));

    const auto plain_size = parsed(tag(3, frame3("PRIV", std::string(128, 'x'))));
    EXPECT_EQ(plain_size.frames.front().body().size(), 128u);
    EXPECT_EQ(parsed({}).version, 4);
}

TEST(Id3Tag, HoldsAtMost65536Frames)
{
    std::string frames;
    for (std::size_t i = 0; i < maximum_id3_frames; ++i)
        frames += frame4("PRIV", "x");
    EXPECT_EQ(parsed(tag(4, frames)).frames.size(), maximum_id3_frames);
    EXPECT_EQ(parse_error(tag(4, frames + frame4("PRIV", "x"))), "Too many ID3 frames");
}

TEST(Id3UserText, ReadsValuesWithTheByteOrderTheFrameNames)
{
    const struct
    {
        std::string body;
        std::string description, value, error;
    } cases[] = {
        {"\3MOOD\0calm"s, "MOOD", "calm", ""},
        {"\3MOOD\0"s, "MOOD", "", ""},
        {"\3MOOD\0a\0\0b\0"s, "MOOD", "a\0\0b"s, ""},
        {"\1\xFF\xFEM\0\0\0"s + wide("a") + "\0\0"s + wide("b"), "M", "a\0b"s, ""},
        {"\1\xFF\xFEM\0\0\0"s + "\xFE\xFF\0a\0\0\0b"s, "M", "a\0b"s, ""},
        {"\1\xFF\xFEM\0\0\0\xFF\xFE"s + wide("a") + "\0\0\xFE\xFF\0b"s, "M", "a\0b"s, ""},
        {"\2\1\0\0\1\0\0\0a"s, "\u0100\u0001", "a", ""}, // two zero bytes of neighbouring characters end nothing
        {"\1M\0\0\0a\0"s, "", "", "UTF-16 ID3 text requires a BOM"},
        {"\3MOOD"s, "", "", "Missing text terminator"},
        {"\3MOOD\0\xFF"s, "", "", "Invalid UTF-8 ID3 text"},
        {"\3M\0"s + std::string(65'537, '\0'), "M", std::string(65'536, '\0'), ""},
        {"\3M\0"s + std::string(65'538, '\0'), "", "", "Too many text values"},
    };
    for (const auto &c : cases) {
        const auto raw = frame4("TXXX", c.body);
        const auto read = read_user_text_frame({raw});
        EXPECT_EQ(read ? "" : read.error(), c.error);
        EXPECT_EQ(read ? read->description : "", c.description);
        EXPECT_TRUE((read ? read->value() : "") == c.value) << c.description;
    }
}

TEST(Id3Provider, IsTakenOnlyWhenThereIsOneWellFormedCode)
{
    const auto provider = [](std::string_view value) { return frame4("TXXX", "\3KARAOKE_PROVIDER\0"s.append(value)); };
    const struct
    {
        std::string frames;
        bool present;
        std::optional<std::string> code;
    } cases[] = {
        {provider(" sc "), true, "SC"},
        {frame4("TXXX", "\3broken") + provider("7A"), true, "7A"},
        {provider("SCXX"), true, {}},
        {provider("S-C"), true, {}},
        {provider(""), true, {}},
        {provider("SC") + provider("SC"), true, {}},
        {frame4("TXXX", "\3KARAOKE_PROVIDER\0SC"sv, "\x40\0"sv), true, {}},
        {frame4("TXXX", "\3Karaoke_Provider\0SC"sv), false, {}},
        {"", false, {}},
    };
    for (const auto &c : cases) {
        const auto read = parsed(tag(4, c.frames));
        EXPECT_EQ(id3_provider_present(read), c.present) << c.frames;
        EXPECT_EQ(id3_provider_code(read), c.code) << c.frames;
    }
}
