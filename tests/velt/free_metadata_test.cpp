#include "tools/kest-velt/src/media/free_metadata.h"
#include "tools/kest-velt/src/support/base64.h"

#include <gtest/gtest.h>

using namespace kest::velt;

namespace {

std::string repeated(std::string_view text, int count)
{
    std::string all;
    while (count-- > 0)
        all += text;
    return all;
}

Bytes png(std::uint32_t width, std::uint32_t height)
{
    Bytes data = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n', 0, 0, 0, 13, 'I', 'H', 'D', 'R'};
    for (const std::uint32_t side : {width, height})
        for (int shift = 24; shift >= 0; shift -= 8)
            data.push_back(static_cast<std::uint8_t>(side >> shift));
    return data;
}

JsonValue artwork(std::string_view changed = "", JsonValue value = {})
{
    JsonValue edit = JsonValue::object({{"mime", "image/png"}, {"type", 3}, {"description", ""}});
    edit.append("data", base64_encode(png(1, 1)));
    if (!changed.empty())
        edit.set(changed, std::move(value));
    return edit;
}

} // namespace

TEST(Base64, TakesOnlyWhatItWrites)
{
    for (const std::string_view text : {"", "f", "fo", "foo", "foob"}) {
        const Bytes bytes(text.begin(), text.end());
        EXPECT_EQ(base64_decode(base64_encode(bytes)), bytes);
    }
    EXPECT_EQ(base64_encode(Bytes{0xFB, 0xFF}), "+/8=");
    for (const char *text :
         {"Zg", "Zg=", "Zh==", "Zm9=", "Zg==\n", "Zm9v\nZm9v", "Z===", "====", "=", "Zg==Zg==", "-_8="})
        EXPECT_FALSE(base64_decode(text)) << text;
}

TEST(CustomEntries, NamesAreShortAndPlain)
{
    const struct
    {
        std::string name;
        bool valid;
    } cases[] = {
        {"KARAOKE PROVIDER", true}, {repeated("é", 128), true}, {repeated("é", 129), false}, {"", false},
        {" name", false},           {"name\u00A0", false},      {"na\u0085me", false},       {"na\tme", false},
        {"na\u200Bme", true},
    };
    for (const auto &c : cases)
        EXPECT_EQ(bool(validate_custom_name(c.name)), c.valid) << c.name;
}

TEST(CustomEntries, ValuesAreAFewTexts)
{
    JsonValue many = JsonValue::array();
    for (int i = 0; i < 65; ++i)
        many.push_back(i);
    const struct
    {
        JsonValue values;
        std::string error;
    } cases[] = {
        {JsonValue::array(), ""},
        {JsonValue::array({"one", repeated("é", 4096)}), ""},
        {"one", "Values must be an array"},
        {many, "At most 64 values are supported"},
        {JsonValue::array({"one", 2, ""}), "Values must be strings"},
        {JsonValue::array({""}), "Each value must contain 1–4096 characters and no NUL"},
        {JsonValue::array({repeated("é", 4097)}), "Each value must contain 1–4096 characters and no NUL"},
        {JsonValue::array({std::string("a\0b", 3)}), "Each value must contain 1–4096 characters and no NUL"},
    };
    for (const auto &c : cases) {
        const auto texts = validate_custom_values(c.values);
        EXPECT_EQ(texts ? "" : texts.error(), c.error);
        EXPECT_EQ(texts ? texts->size() : 0, texts ? c.values.size() : 0);
    }
}

TEST(Pictures, AreRefusedWithTheFirstReason)
{
    const struct
    {
        JsonValue edit;
        const char *error;
    } cases[] = {
        {artwork(), ""},
        {"text", "Picture MIME required"},
        {artwork("type", 3.0), "Invalid picture type"},
        {artwork("type", -1), "Invalid picture type"},
        {artwork("type", 21), "Invalid picture type"},
        {artwork("description", 1), "Picture description required"},
        {artwork("description", std::string(1, '\0')), "Invalid picture description"},
        {artwork("data"), "Picture exceeds bounds"},
        {artwork("data", "Zg"), "Invalid picture encoding"},
        {artwork("mime", "image/jpeg"), "Use a PNG or JPEG up to 8 MiB, 4096 pixels per side and 16 megapixels"},
    };
    for (const auto &c : cases) {
        const auto picture = parse_picture_edit(c.edit);
        EXPECT_EQ(picture ? "" : picture.error(), std::string(c.error));
    }
}

TEST(Pictures, FitByTheSizeInTheirHeader)
{
    const struct
    {
        std::uint32_t width, height;
        bool fits;
    } sizes[] = {{4000, 4000, true}, {4096, 3907, false}, {4097, 1, false}, {0, 10, false}, {65536, 65536, false}};
    for (const auto &c : sizes)
        EXPECT_EQ(picture_fits_limits(png(c.width, c.height), "image/png"), c.fits) << c.width;

    const struct
    {
        const char *what;
        Bytes data;
        bool fits;
    } jpegs[] = {
        {"progressive", {0xFF, 0xD8, 0xFF, 0xC2, 0, 8, 8, 0, 1, 0, 2, 0}, true},
        {"fill bytes", {0xFF, 0xD8, 0xFF, 0xFF, 0xFF, 0xC0, 0, 8, 8, 0, 1, 0, 2, 0}, true},
        {"another segment first", {0xFF, 0xD8, 0xFF, 0xE0, 0, 2, 0xFF, 0xD0, 0xFF, 0xC0, 0, 8, 8, 0, 1, 0, 2, 0}, true},
        {"scan first", {0xFF, 0xD8, 0xFF, 0xDA, 0, 2, 0xFF, 0xC0, 0, 8, 8, 0, 1, 0, 2, 0}, false},
        {"only fill", {0xFF, 0xD8, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF}, false},
        {"segment without length", {0xFF, 0xD8, 0xFF, 0xE0, 0, 0, 0xFF, 0xE0, 0, 0}, false},
        {"cut off", {0xFF, 0xD8, 0xFF, 0xC0, 0, 8, 8, 0, 1}, false},
    };
    for (const auto &c : jpegs)
        EXPECT_EQ(picture_fits_limits(c.data, "image/jpeg"), c.fits) << c.what;
}

TEST(Pictures, AreReadBackWhole)
{
    EXPECT_EQ(write_json(picture_json("image/png", 3, "front", Bytes{'f', 'o'}, 2)),
              R"({"mime":"image/png","type":3,"description":"front","data":"Zm8=","sourceIndex":2,"readOnly":true})");
    EXPECT_FALSE(picture_json("image/png", 3, "", png(1, 1), 0).find("readOnly")->boolean());
}
