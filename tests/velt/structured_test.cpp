#include "kest_velt.h"
#include "velt/structured.h"

#include <gtest/gtest.h>

#include <optional>

using namespace kest::velt;

namespace {

std::optional<std::string> converted(std::string_view text, std::uint32_t format)
{
    std::optional<std::string> result;
    const auto keep = [](const char *data, std::uint64_t length, void *user) {
        static_cast<std::optional<std::string> *>(user)->emplace(data, length);
    };
    const bool written = kest_velt_convert_structured(text.data(), text.size(), format, keep, &result);
    EXPECT_EQ(written, result.has_value());
    return result;
}

std::string decoding_error(std::string_view text, std::uint64_t limit = 1000)
{
    const auto value = decode_structured(text, limit);
    return value ? "" : value.error();
}

} // namespace

TEST(Structured, ConvertsToTheWantedForm)
{
    const std::string table = R"([{"name":"Ann","age":30},{"name":"Bob","age":25},{"name":"Cleo","age":41}])";
    const std::string table_gcf = "GCF profile=generic\n## [3]{name,age}\nAnn|30\nBob|25\nCleo|41\n";
    const struct
    {
        std::string text;
        std::uint32_t format;
        std::optional<std::string> result;
    } cases[] = {
        {" [1, 2, 3] ", KEST_VELT_FORMAT_JSON, "[1,2,3]"},
        {"[1,2,3]", KEST_VELT_FORMAT_AUTO, "[1,2,3]"},
        {"[1,2,3]", KEST_VELT_FORMAT_GCF, "GCF profile=generic\n## [3]: 1,2,3\n"},
        {table, KEST_VELT_FORMAT_AUTO, table_gcf},
        {"\n \u00A0" + table_gcf, KEST_VELT_FORMAT_JSON, table},
        {"[1.0]", KEST_VELT_FORMAT_JSON, "[1.0]"},
        {"[1.0]", KEST_VELT_FORMAT_GCF, std::nullopt}, // would come back as the integer 1
        {"[18446744073709551615]", KEST_VELT_FORMAT_GCF, std::nullopt},
        {"[18446744073709551615]", KEST_VELT_FORMAT_AUTO, "[18446744073709551615]"},
        {"[1]", 3, std::nullopt},
        {"", KEST_VELT_FORMAT_JSON, std::nullopt},
        {std::string((64 << 20) - 1, ' ') + "1", KEST_VELT_FORMAT_JSON, "1"},
        {std::string(64 << 20, ' ') + "1", KEST_VELT_FORMAT_JSON, std::nullopt},
    };
    for (const auto &c : cases)
        EXPECT_EQ(converted(c.text, c.format), c.result) << c.text.substr(0, 80);
    EXPECT_FALSE(kest_velt_convert_structured("1", 1, KEST_VELT_FORMAT_JSON, nullptr, nullptr));
}

TEST(Structured, SaysWhyTextCannotBeRead)
{
    const struct
    {
        std::string text, error;
    } cases[] = {
        {std::string(1001, ' '), "Structured input exceeds byte limit"},
        {"\"ab\xFF\"", "invalid utf-8 sequence of 1 bytes from index 3"},
        {"0123456789\xE2\x82 ", "invalid utf-8 sequence of 2 bytes from index 10"},
        {"0123456789\xED\xA0\x80", "invalid utf-8 sequence of 1 bytes from index 10"},
        {"\xF0\x9F\x98", "incomplete utf-8 byte sequence from index 0"},
        {"GCF", "Expected a complete generic GCF snapshot"},
        {"GCFx profile=generic", "Expected a complete generic GCF snapshot"},
        {"GCF profile=generic session=7\na=1", "Expected a complete generic GCF snapshot"},
        {"GCF profile=generic\na", "invalid_line: unexpected content in object body: a"},
        {"GCF profile=generic\n## [3]{a=" + std::string(400, 'x') + ",b}\n1\n2\n3\n",
         "Decoded input exceeds byte limit"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(decoding_error(c.text), c.error);
    EXPECT_TRUE(decoding_error("{\"a\":}").ends_with(" at line 1 column 6"));
}
