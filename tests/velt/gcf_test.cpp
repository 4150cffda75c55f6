#include "tools/kest-velt/src/structured/gcf.h"

#include <gtest/gtest.h>

using namespace kest::velt;

namespace {

constexpr std::uint64_t no_limit = 1u << 30;
const std::string header = "GCF profile=generic\n";

std::string encoded(std::string_view json, std::uint64_t limit = no_limit)
{
    const auto text = encode_gcf(*parse_json(json), limit);
    return text ? *text : "error: " + text.error();
}

std::string decoded(std::string_view text, std::uint64_t limit = no_limit)
{
    const auto value = decode_gcf(text, limit);
    return value ? write_json(*value) : value.error();
}

} // namespace

TEST(Gcf, WritesEachFormAndReadsItBack)
{
    const struct
    {
        const char *json, *body;
    } cases[] = {
        {R"({"a":[1,"x"],"b":null})", "a[2]: 1,x\nb=-\n"},
        {R"({"a":1,"b":{"c":2}})", "a=1\n## b\n  c=2\n"},
        {R"([{"id":1,"name":"Ann","team":"red"},{"id":2,"name":"Bob","team":"red"}])",
         "## [2]{id,name,team=red}\n1|Ann\n2|Bob\n"},
        {R"({"ann":{"age":30},"bob":{"age":25}})", "## [2:]{key,age}\nann|30\nbob|25\n"},
        {R"({"ann":{"key":1,"_key":2},"bob":{"key":{}}})", "## [2:]{__key,key,_key}\nann|1|2\n@1 bob|^|~\n.key {}\n"},
        {R"({"rows":[{"id":1,"tags":["a","b"]},{"id":2,"tags":[]}]})",
         "## rows [2]{id,tags}\n@0 1|^\n.tags [2]: a,b\n@1 2|^\n.tags [0]\n"},
        {R"([{"p":{"x":1,"y":2,"z":3}},{"p":{"x":4,"y":5,"z":6}}])", "## [2]{p}\n@0 ^{x,y,z}\n1|2|3\n@1 ^\n4|5|6\n"},
        {R"([{"l":[{"a":1,"b":"x"}]},{"l":null},{"l":[{"a":2},{"b":null}]},{}])",
         "## [4]{l}\n@0 ^\n.l [1]{a,b}\n    1|x\n-\n@2 ^\n.l [2]\n    2|~\n    ~|-\n~\n"},
        {R"([1,[],[2],{},{"a":[{}]},[{"b":1}],{"c":{"d":1},"e":{}}])",
         "## [7]\n@0 =1\n@1 [0]\n@2 [1]: 2\n@3 {}\n@4 {}\n  ## a [1]\n  @0 {}\n@5 [1]{b}\n  1\n@6 [2:]{key,d}\n  c|1\n "
         " e|~\n"},
        {R"({"e":{},"l":[],"t":[{"a":1,"b":1},{"a":1,"b":1}]})", "## e\n## l [0]\n## t [2]{a=1,b}\n1\n1\n"},
        {R"([{"o":{"first name":{}},"p":7}])", "## [1]{o,p}\n@0 ^|7\n.o {}\n    ## \"first name\"\n"},
        {"{}", ""},
        {"[]", "## [0]\n"},
        {"true", "=true\n"},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(encoded(c.json), header + c.body);
        EXPECT_EQ(decoded(header + c.body), c.json);
    }
}

TEST(Gcf, ReadsTheFormsOfOtherWriters)
{
    const struct
    {
        const char *body, *json;
    } cases[] = {
        // Deferred counts
        {"## [?]{a}\n1\n2\n##! counts=2", R"([{"a":1},{"a":2}])"},
        {"## [?]: 1,2\n##! written by hand counts=2", "[1,2]"},
        {"## t [?]{a}\n## k [?:]{key,a}\n##! counts=0,0", R"({"t":[],"k":{}})"},
        {"## k [?:]{key,a}\nx|1\n##! counts=1\n## n [1]{a}\n5\n## l [?]\n@0 =1\n@1 {}\nb=2\n##! counts=2",
         R"({"k":{"x":{"a":1}},"n":[{"a":5}],"l":[1,{}],"b":2})"},
        {"## [?]{o}\n@0 ^\n.o {}\n    ## t [?]{a}\n    1\n-\n##! counts=2,1", R"([{"o":{"t":[{"a":1}]}},{"o":null}])"},
        {"a=1\n##! done", R"({"a":1})"},
        // Groups
        {"## s [3]{t,who} group=who\n### Ann\na\nb\n### -\nc\nn=1",
         R"({"s":[{"t":"a","who":"Ann"},{"t":"b","who":"Ann"},{"t":"c","who":null}],"n":1})"},
        {"## [?]{\"g g\",c=0,l} group=\"g g\"\n### 1\n-\n### \"1\"\n@1 ^\n.l [1]: x\n##! counts=2",
         R"([{"g g":1,"c":0,"l":null},{"g g":"1","c":0,"l":["x"]}])"},
        {"## s [0]{a,b} group=a\nn=1", R"({"s":[],"n":1})"},
        // Key columns
        {"## [2]{@id,a}\n1|x\n2|y", R"([{"id":1,"a":"x"},{"id":2,"a":"y"}])"},
        {"## [1:]{c=0,a,@\"the key\",b}\n1|x|2", R"({"x":{"c":0,"a":1,"b":2}})"},
        {"## [2:]{g,@} group=g\n### 7\nx\ny", R"({"x":{"g":7},"y":{"g":7}})"},
    };
    for (const auto &c : cases) {
        const std::size_t length = std::string_view(c.json).size();
        EXPECT_EQ(decoded(header + c.body, length), c.json) << c.body;
        EXPECT_EQ(decoded(header + c.body, length - 1), "Decoded input exceeds byte limit") << c.body;
    }
}

TEST(Gcf, TextsThatBeginLikeASchema)
{
    for (const char *json :
         {R"([{"a":"^{x","b":"y}"},{"a":"^{x}y","b":2}])", R"([{"a":["^{x","y}"]}])",
          R"([{"a":"^{x","b":1},{"a":"^{x","b":2}])", R"([{"a":{"^{":1,"b|}":2,"c":3}},{"a":null}])"})
        EXPECT_EQ(decoded(encoded(json)), json);
}

// Once such a document could not be read back: the column was described in a row that had no value for it.
TEST(Gcf, FirstRowWithoutTheNestedValueOfLaterRows)
{
    for (const char *json : {R"([{"i":1},{"i":2,"p":{"x":1,"y":2,"z":3}}])", R"([{"l":null},{"l":[{"a":1,"b":2}]}])",
                             R"([{"l":null},{"l":[{"a":1}]},{"l":[{"a":2}]}])"})
        EXPECT_EQ(decoded(encoded(json)), json);
}

TEST(Gcf, QuotesWhatWouldReadAsSomethingElse)
{
    for (const char *text :
         {"",    "-",      "^",      "~",     "true",   "false",    "^{a}",     "123",    "-1.5e3",     "+5",
          ".5",  "-.5",    "01",     " a",    "a ",     "#a",       "@a",       ".a",     "a [b]  : c", "a,b",
          "a|b", "a\\\\b", "a\\\"b", "a\\nb", "\u0085", "a\u00A0b", "a\u2009b", "\uFEFFa"}) {
        const std::string json = '"' + std::string(text) + '"';
        EXPECT_EQ(encoded(json), header + "=" + json + "\n");
        EXPECT_EQ(decoded(encoded(json)), json);
    }
    for (const char *text :
         {"Ann", "1a", "-a", "a=b", "a]:b", "[a] b:", "é", "1.2.3", "^{a", "truer", "a # b", "\x7F"}) {
        const std::string json = '"' + std::string(text) + '"';
        EXPECT_EQ(encoded(json), header + "=" + text + "\n");
        EXPECT_EQ(decoded(encoded(json)), json);
    }
    EXPECT_EQ(encoded(R"([{"a":"x}","b":1},{"a":"x}","b":2}])"), header + "## [2]{a=\"x}\",b}\n1\n2\n");
}

TEST(Gcf, WritesNumbersAsShortAsTheyRead)
{
    const struct
    {
        const char *json, *token;
    } cases[] = {
        {"2.5", "2.5"},
        {"3.0", "3"},
        {"-0.0", "0"},
        {"1e300", "1e+300"},
        {"0.0000001", "1e-7"},
        {"1e-6", "0.000001"},
        {"1.25e20", "1.25e+20"},
        {"9007199254740991.0", "9007199254740991"},
        {"9007199254740992.0", "9.007199254740992e+15"},
        {"-9223372036854775808", "-9223372036854775808"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(encoded(c.json), header + "=" + c.token + "\n");
    EXPECT_TRUE(
        encoded(R"({"a":[18446744073709551615]})").starts_with("error: out_of_range: integer 18446744073709551615 is"));
}

TEST(Gcf, RefusesMalformedTextWithItsReason)
{
    const struct
    {
        const char *body, *message;
    } cases[] = {
        {"\ta=1", "tab_indentation: tabs in leading whitespace"},
        {"a=1\n  b=2", "invalid_indent: indentation increases by more than one level"},
        {"a", "invalid_line: unexpected content in object body: a"},
        {"a-b=1", "invalid key: a-b"},
        {"\"a=1", "malformed quoted key: \"a=1"},
        {"a=1\na=2", "duplicate_key: a"},
        {"=1\n=2", "trailing_characters: extra lines after root scalar"},
        {"=~", "invalid_missing: ~ outside tabular row cell"},
        {"a[1]: ^", "invalid_attachment_marker: ^ outside tabular row cell"},
        {"=\"a", "unterminated_quote"},
        {"=\"a\"b", "trailing_characters: after closing quote"},
        {"=\"\\x\"", "invalid_escape: unknown \\x"},
        {"=\"\\u12\"", "invalid_escape: incomplete unicode"},
        {"=\"\\u12xy\"", "invalid_escape: invalid unicode \\u12xy"},
        {"=\"\\u1éé2\"", "invalid_escape: invalid unicode \\u1éé2"},
        {"=\"\\ud800\"", "invalid_surrogate: isolated high surrogate"},
        {"=\"\\ud800a\"", "invalid_surrogate: expected low surrogate"},
        {"=\"\\ud800\\u0041\"", "invalid_surrogate: invalid low surrogate \\u0041"},
        {"=\"\\udc00\"", "invalid_surrogate: isolated low surrogate"},
        {"=\"a\x1F\"", "invalid_escape: unescaped control U+001F"},
        {"=9223372036854775808",
         "out_of_range: integer 9223372036854775808 is outside the canonical int64 domain "
         "[-9223372036854775808, 9223372036854775807]; model larger values as strings (SPEC 2.3.2)"},
        {"=1e999", "out_of_range: number 1e999"},
        {"a[2: 1,2", "invalid_count: missing ]"},
        {"a[x]: 1", "count_mismatch: invalid count value 'x'"},
        {"a[3]: 1,2", "count_mismatch: declared 3, got 2"},
        {"## a [2]\n@0 =1", "count_mismatch: declared 2, got 1"},
        {"## a [1]\n@0 =1\n@1 =2", "count_mismatch: declared 1, got 2"},
        {"## [1]\n@0 =1\n@1 =2", "count_mismatch: declared count is fewer than the rows present"},
        {"## [1]{a}\n1\n2", "count_mismatch: declared count is fewer than the rows present"},
        {"## a [2]{x}\n1\n## b", "count_mismatch: declared 2, got 1"},
        {"## a [1]{x,y}\n1|2\n3|4\nb=1", "count_mismatch: declared 1, got 2"},
        {"##! counts=1", "count_mismatch: summary has 1 count entries but 0 deferred sections"},
        {"## [?]{a}\n1", "count_mismatch: summary has 0 count entries but 1 deferred sections"},
        {"## t [?]{a}\n1\nb=2\n##! counts=1", "count_mismatch: section t declared 1 in summary, actual 2"},
        {"## [?]\n##! counts=-0", "count_mismatch: invalid count value '-0'"},
        {"a[?]: 1\n##! counts=1", "count_mismatch: invalid count value '?'"},
        {"## [1]{a,b} group=c", "invalid_group_header: unknown column c"},
        {"## [1:]{a,b} group=a", "invalid_group_header: cannot group by a"},
        {"## [1]{a=1,b,c} group=a", "invalid_group_header: cannot group by a"},
        {"## [1]{a} group=a", "invalid_group_header: cannot group by a"},
        {"## [1]{a,b} group=a\n1", "invalid_group_header: a row before the first group"},
        {"## [1]{a,b} group=a\n### ^\n1", "invalid_group_header: not a scalar: ### ^"},
        {"## [1]{a,b} group=a\n### x\n### y\n1", "invalid_group_header: a group without rows: ### x"},
        {"## [1]{a}\n### x\n1", "invalid_group_header: the table is not grouped: ### x"},
        {"## t [1]{a,b} group=a\n### x\n1\n### y\n2", "count_mismatch: declared 1, got 2"},
        {"## [1]{@a,@b}\n1|2", "invalid field declaration: @a,@b}"},
        {"## [1:]{a,@b}\nx|1", "keyed_map: row missing key column b"},
        {"## [2]\n@0 =1\n@2 =2", "invalid_item_id: expected @1, got @2"},
        {"## [1]{a,b}\n1", "row_width_mismatch: expected 2 fields, got 1"},
        {"## [1]{a}\n@0 ^{x,y}\n1", "inline_width_mismatch: a expected 2, got 1"},
        {"## [1]{a}\n@0 ^\n1", "missing inline schema for field: a"},
        {"## [2]{a}\n@0 ^{x,y}\n1|2\n3|4", "orphan_inline_attachment: 3|4"},
        {"## [1]{a}\n@0 ^", "missing_attachment: a"},
        {"## [1]{a,b}\n@0 ^|^\n.a [0]\n.a [0]", "duplicate_attachment: a"},
        {"## [1]{a}\n1\n.a [0]", "orphan_attachment: a"},
        {"## [1]{a}\n@0 ^\n.a =1", "invalid attachment form: .a =1"},
        {"## [1:]{a}\n1", "keyed_map: header must declare at least two fields"},
        {"## [0:]{a,b}", "keyed_map: zero count [0:] is invalid (an empty object uses Section 7.7)"},
        {"## [2:]{key,b}\nx|1\nx|2", "keyed_map: duplicate member key x"},
        {"## [1:]{key,b}\n~|1", "keyed_map: row missing key column key"},
        {"## [1:]{key=x,b}\n1", "keyed_map: row missing key column key"},
        {"## [1:]", "keyed_map: missing field declaration"},
        {"## [1]{a b}\n1", "invalid field name: a b"},
        {"## [1]{a,b=1,a}\n1|2", "duplicate_field_name: a"},
        {"## [1]{a,,b}\n1", "malformed_header_field: empty field entry"},
        {"## [1]{=1}\n1", "malformed_header_field: empty field name"},
        {"## [1]{\"a\"b}\n1", "malformed_header_field: unexpected characters after quoted field name"},
        {"## [1]{a}b\n1", "malformed_header_field: unexpected content after field declaration: b"},
        {"## [1]{\"a}\n1", "unterminated_quote: field name"},
        {"## [1]{a=,b}\n1", "invalid_const_value: empty constant value (the empty string is always quoted)"},
        {"## [1]{a=^,b}\n1", "invalid_const_value: attachment marker is not a scalar"},
        {"## [1]{a=~,b}\n1", "invalid_const_value: absent marker ~ is not valid in a field declaration"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(decoded(header + c.body), c.message) << c.body;

    const struct
    {
        const char *text, *message;
    } headers[] = {
        {"", "missing_header: empty input"},
        {"GCF", "missing_header: first line does not begin with GCF"},
        {"GCF a=1 a=2 profile=generic", "duplicate_header_field: a"},
        {"GCF generic", "malformed_header_field: generic"},
        {"GCF a=1", "missing_profile"},
        {"GCF profile=other", "unknown_profile: other"},
    };
    for (const auto &c : headers)
        EXPECT_EQ(decoded(c.text), c.message);
}

TEST(Gcf, SkipsCommentsBlankLinesAndCarriageReturns)
{
    EXPECT_EQ(decoded("GCF profile=generic\r\n\r\n# a note\r\na=1\r\n  \n## b\r\n  # another\n  c=2"),
              R"({"a":1,"b":{"c":2}})");
}

TEST(Gcf, LimitsNesting)
{
    std::string body;
    for (int depth = 0; depth < 126; ++depth)
        body += std::string(2 * depth, ' ') + "## a\n";
    EXPECT_TRUE(decoded(header + body).starts_with("{\"a\":{"));
    EXPECT_FALSE(decoded(header + body + std::string(2 * 126, ' ') + "## a\n").starts_with("{"));
}

// A short text can stand for a long document, and a short document for a long text.
TEST(Gcf, StopsAtItsLimits)
{
    const std::string value(30'000, 'x');
    std::string rows;
    for (int i = 0; i < 20'000; ++i)
        rows += "-\n";
    for (const std::string &table : {"## [20000]{a=" + value + ",b}\n", "## [?]{a,b} group=a\n### " + value + "\n"})
        EXPECT_EQ(decoded(header + table + rows, 64u << 20), "Decoded input exceeds byte limit");

    std::string json = "[";
    for (int i = 0; i < 20'000; ++i)
        json += "{\"k" + std::to_string(i) + "\":1},";
    json.back() = ']';
    EXPECT_EQ(encoded(json, 64u << 20), "");

    const std::string exact = R"({"a":[1,"é\n"],"t":[{"a":1.5},{}],"k":{"x":{"y":1},"z":{"y":null}}})";
    EXPECT_EQ(decoded(encoded(exact), exact.size()), exact);
    EXPECT_EQ(decoded(encoded(exact), exact.size() - 1), "Decoded input exceeds byte limit");
    EXPECT_EQ(encoded("[1,2,3]", 34), header + "## [3]: 1,2,3\n");
    EXPECT_EQ(encoded("[1,2,3]", 33), "");
}
