#include "velt/json_value.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace kest::velt;

namespace {

std::string rewritten(std::string_view text)
{
    const auto value = parse_json(text);
    return value ? write_json(*value) : "error: " + value.error();
}

} // namespace

TEST(JsonValue, IsWrittenAsItWasRead)
{
    const struct
    {
        const char *text, *written;
    } cases[] = {
        {R"( { "b" : 1 , "a" : [ true , false , null ] } )", R"({"b":1,"a":[true,false,null]})"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {"[18446744073709551615,-9223372036854775808,0]", "[18446744073709551615,-9223372036854775808,0]"},
        {"[1.0,-0,0.1,1e2,1E-7,123456789012345680000,5e-324]",
         "[1.0,-0.0,0.1,100.0,1e-7,1.2345678901234568e20,5e-324]"},
        {"[1e-400,-1e-99999999999999999999]", "[0.0,-0.0]"},
        {R"("a\/\u00e9\ud83d\ude00\u0001\n\"\\ and a text that is long")",
         R"("a/é😀\u0001\n\"\\ and a text that is long")"},
        {"[[],{},\"\"]", "[[],{},\"\"]"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(rewritten(c.text), c.written);
}

TEST(JsonValue, RefusesWhatIsNotJson)
{
    for (const char *text :
         {"",      "[1,]", "{\"a\"}", "{a:1}",       "[1 2]",       "01",       "1.",     ".5",  "+1", "-",      "1e",
          "1e999", "nul",  "\"\\x\"", "\"\\ud800\"", "\"\\udc00\"", "\"a\nb\"", "\"open", "1 2", "[",  "{\"a\":"})
        EXPECT_FALSE(parse_json(text)) << text;
    EXPECT_TRUE(parse_json("[1,\n 2 3]").error().ends_with(" at line 2 column 4"));
    EXPECT_EQ(parse_json("1e999").error(), "number out of range at line 1 column 1");
}

TEST(JsonValue, LimitsNesting)
{
    const auto nested = [](int levels) { return std::string(levels, '[') + std::string(levels, ']'); };
    EXPECT_EQ(rewritten(nested(127)), nested(127));
    EXPECT_FALSE(parse_json(nested(128)));
    EXPECT_FALSE(parse_json(std::string(1'000'000, '[')));
}

TEST(JsonValue, KeepsTheLastOfManyRepeatedKeysInTheFirstPlace)
{
    std::string text = "{";
    for (int i = 0; i < 100'000; ++i)
        text += "\"key" + std::to_string(i % 50'000) + "\":" + std::to_string(i) + ",";
    text.back() = '}';
    const auto value = parse_json(text);
    ASSERT_TRUE(value);
    ASSERT_EQ(value->size(), 50'000u);
    EXPECT_EQ(value->members()[7].key(), "key7");
    EXPECT_EQ(value->members()[7].value, 50'007);
}

TEST(JsonValue, ComparesKindsAndIgnoresTheOrderOfMembers)
{
    const struct
    {
        const char *a, *b;
        bool equal;
    } cases[] = {
        {R"({"a":1,"b":[2]})", R"({"b":[2],"a":1})", true},
        {R"({"a":1,"b":2})", R"({"a":1,"c":2})", false},
        {R"({"a":1})", R"({"a":1,"b":2})", false},
        {"1", "1.0", false},
        {"-1", "18446744073709551615", false},
        {"0.0", "-0.0", true},
        {"[1,2]", "[2,1]", false},
        {"\"1\"", "1", false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(*parse_json(c.a) == *parse_json(c.b), c.equal) << c.a << " " << c.b;
}

TEST(JsonValue, IsEditedInPlace)
{
    JsonValue value = JsonValue::object({{"title", "a title longer than fourteen bytes"}, {"year", 1999}});
    for (int i = 0; i < 9; ++i)
        value.set("key" + std::to_string(i), i);
    const JsonValue copy = value;
    value.set("title", "short").push_back(true);
    EXPECT_TRUE(value.erase("key3"));
    EXPECT_FALSE(value.erase("key3"));
    EXPECT_EQ(
        write_json(value),
        R"({"title":[true],"year":1999,"key0":0,"key1":1,"key2":2,"key4":4,"key5":5,"key6":6,"key7":7,"key8":8})");
    EXPECT_EQ(copy.find("title")->string(), "a title longer than fourteen bytes");
    EXPECT_EQ(copy.size(), 11u);
}

TEST(JsonValue, CopyOfBorrowedTextOwnsIt)
{
    std::string text = R"(["a text longer than fourteen bytes"])";
    JsonValue copy;
    {
        const auto borrowed = parse_json(text, Texts::Borrowed);
        copy = *borrowed;
    }
    text.assign(text.size(), '#');
    EXPECT_EQ(write_json(copy), R"(["a text longer than fourteen bytes"])");
}
