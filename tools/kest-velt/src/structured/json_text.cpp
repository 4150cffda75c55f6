#include "structured/scalar_text.h"
#include "velt/json_value.h"
#include "velt/unicode.h"

#include <algorithm>
#include <charconv>

namespace kest::velt {

namespace {

class Reader
{
public:
    Reader(std::string_view text, Texts texts) : m_text(text), m_texts(texts) {}

    Result<JsonValue> document()
    {
        skip_space();
        JsonValue value = read_value(0);
        skip_space();
        if (!m_error && m_at < m_text.size())
            fail("trailing characters");
        if (m_error)
            return Failure{m_error + position()};
        return value;
    }

private:
    char peek() const { return m_at < m_text.size() ? m_text[m_at] : '\0'; }
    bool accept(char expected)
    {
        if (peek() != expected || m_at >= m_text.size())
            return false;
        ++m_at;
        return true;
    }
    void skip_space() { m_at = std::min(m_text.find_first_not_of(" \t\n\r", m_at), m_text.size()); }
    JsonValue fail(const char *message)
    {
        if (!m_error)
            m_error = m_at < m_text.size() ? message : "unexpected end of the text";
        return {};
    }
    std::string position() const
    {
        const std::string_view before = m_text.substr(0, std::min(m_at, m_text.size()));
        const auto line = 1 + std::ranges::count(before, '\n');
        const std::size_t line_start = before.rfind('\n') + 1; // npos + 1 is 0
        return " at line " + std::to_string(line) + " column " + std::to_string(before.size() - line_start + 1);
    }

    JsonValue read_value(int depth);
    JsonValue read_array(int depth);
    JsonValue read_object(int depth);
    JsonValue read_word(std::string_view word, JsonValue value);
    JsonValue read_number();
    JsonValue read_string();
    bool read_escape(std::string &out);
    bool read_code_unit(std::uint32_t &unit);

    std::string_view m_text;
    Texts m_texts;
    std::size_t m_at = 0;
    const char *m_error = nullptr;
    JsonBuilder m_open;
};

JsonValue Reader::read_value(int depth)
{
    switch (peek()) {
    case '{':
        return depth < maximum_nesting ? read_object(depth + 1) : fail("nested too deeply");
    case '[':
        return depth < maximum_nesting ? read_array(depth + 1) : fail("nested too deeply");
    case '"':
        return read_string();
    case 't':
        return read_word("true", true);
    case 'f':
        return read_word("false", false);
    case 'n':
        return read_word("null", {});
    default:
        return read_number();
    }
}

JsonValue Reader::read_word(std::string_view word, JsonValue value)
{
    if (!m_text.substr(m_at).starts_with(word))
        return fail("expected a value");
    m_at += word.size();
    return value;
}

JsonValue Reader::read_array(int depth)
{
    ++m_at;
    const JsonBuilder::Mark mark = m_open.mark();
    skip_space();
    if (accept(']'))
        return JsonValue::array();
    do {
        skip_space();
        m_open.items.push_back(read_value(depth));
        skip_space();
    } while (!m_error && accept(','));
    if (m_error || !accept(']'))
        return fail("expected `,` or `]`");
    return m_open.take_array(mark);
}

JsonValue Reader::read_object(int depth)
{
    ++m_at;
    const JsonBuilder::Mark mark = m_open.mark();
    skip_space();
    if (accept('}'))
        return JsonValue::object();
    do {
        skip_space();
        if (peek() != '"')
            return fail("expected a key");
        JsonValue key = read_string();
        skip_space();
        if (m_error || !accept(':'))
            return fail("expected `:`");
        skip_space();
        JsonValue value = read_value(depth);
        m_open.members.push_back({std::move(key), std::move(value)});
        skip_space();
    } while (!m_error && accept(','));
    if (m_error || !accept('}'))
        return fail("expected `,` or `}`");
    m_open.merge_repeated_members(mark);
    return m_open.take_object(mark);
}

JsonValue Reader::read_number()
{
    const std::size_t start = m_at;
    const auto digits = [this] {
        const std::size_t first = m_at;
        while (peek() >= '0' && peek() <= '9')
            ++m_at;
        return m_at - first;
    };
    const bool negative = accept('-');
    const bool leading_zero = peek() == '0';
    const std::size_t whole = digits();
    if (whole == 0 || (leading_zero && whole > 1))
        return fail(whole == 0 && !negative ? "expected a value" : "invalid number");
    const std::string_view integer = m_text.substr(start, m_at - start);
    bool fractional = false;
    if (accept('.')) {
        fractional = true;
        if (digits() == 0)
            return fail("invalid number");
    }
    if (peek() == 'e' || peek() == 'E') {
        ++m_at;
        fractional = true;
        if (!accept('+'))
            accept('-');
        if (digits() == 0)
            return fail("invalid number");
    }
    if (!fractional) {
        const auto parse = [integer](auto number) {
            const auto result = std::from_chars(integer.data(), integer.data() + integer.size(), number);
            return result.ec == std::errc() ? std::optional(number) : std::nullopt;
        };
        if (!negative) {
            if (const auto number = parse(std::uint64_t()))
                return *number;
        } else if (const auto number = parse(std::int64_t()); number && *number != 0) {
            return *number;
        }
    }
    const std::optional<double> number = parse_double(m_text.substr(start, m_at - start));
    if (number)
        return *number;
    m_at = start; // the number may end the text, which is not what is wrong with it
    return fail("number out of range");
}

JsonValue Reader::read_string()
{
    ++m_at;
    const std::size_t start = m_at;
    std::string unescaped;
    for (std::size_t plain = m_at;; plain = m_at) {
        while (m_at < m_text.size() && m_text[m_at] != '"' && m_text[m_at] != '\\' &&
               static_cast<unsigned char>(m_text[m_at]) >= 0x20)
            ++m_at;
        if (peek() == '"' && plain == start) {
            const std::string_view text = m_text.substr(start, m_at++ - start);
            return m_texts == Texts::Borrowed ? JsonValue::borrowed(text) : JsonValue(text);
        }
        unescaped += m_text.substr(plain, m_at - plain);
        if (accept('"'))
            return JsonValue(unescaped);
        if (!accept('\\'))
            return fail("control character in a text");
        if (!read_escape(unescaped))
            return fail("invalid escape");
    }
}

bool Reader::read_escape(std::string &out)
{
    if (const auto character = unescaped(peek()); character && m_at < m_text.size()) {
        out += *character;
        ++m_at;
        return true;
    }
    std::uint32_t code = 0, low = 0;
    if (!accept('u') || !read_code_unit(code) || (code >= 0xDC00 && code < 0xE000))
        return false;
    if (code >= 0xD800 && code < 0xDC00) {
        if (!accept('\\') || !accept('u') || !read_code_unit(low) || low < 0xDC00 || low >= 0xE000)
            return false;
        code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
    }
    append_utf8(out, code);
    return true;
}

bool Reader::read_code_unit(std::uint32_t &unit)
{
    const std::string_view digits = m_text.substr(m_at, 4);
    if (digits.size() < 4 || std::from_chars(digits.data(), digits.data() + 4, unit, 16).ptr != digits.data() + 4)
        return false;
    m_at += 4;
    return true;
}

} // namespace

Result<JsonValue> parse_json(std::string_view text, Texts texts)
{
    return Reader(text, texts).document();
}

// ---- Writing

namespace {

struct Counter
{
    std::uint64_t length = 0;
    void operator+=(std::string_view text) { length += text.size(); }
    void operator+=(char) { ++length; }
};

template <class Output>
void write_string(Output &out, std::string_view text)
{
    out += '"';
    std::size_t plain = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto character = static_cast<unsigned char>(text[i]);
        if (character >= 0x20 && character != '"' && character != '\\')
            continue;
        out += text.substr(plain, i - plain);
        plain = i + 1;
        out += std::string_view(escaped(character));
    }
    out += text.substr(plain);
    out += '"';
}

template <class Output>
void write_value(Output &out, const JsonValue &value)
{
    char separator = '\0';
    switch (value.kind()) {
    case JsonValue::Kind::Null:
        out += std::string_view("null");
        break;
    case JsonValue::Kind::Boolean:
        out += std::string_view(value.boolean() ? "true" : "false");
        break;
    case JsonValue::Kind::Unsigned:
        out += std::string_view(std::to_string(*value.to_u64()));
        break;
    case JsonValue::Kind::Negative:
        out += std::string_view(std::to_string(*value.to_i64()));
        break;
    case JsonValue::Kind::Float:
        out += std::string_view(json_number(value.number()));
        break;
    case JsonValue::Kind::String:
        write_string(out, value.string());
        break;
    case JsonValue::Kind::Array:
        out += '[';
        for (const JsonValue &item : value.items()) {
            if (std::exchange(separator, ','))
                out += ',';
            write_value(out, item);
        }
        out += ']';
        break;
    case JsonValue::Kind::Object:
        out += '{';
        for (const JsonMember &member : value.members()) {
            if (std::exchange(separator, ','))
                out += ',';
            write_string(out, member.key());
            out += ':';
            write_value(out, member.value);
        }
        out += '}';
        break;
    }
}

} // namespace

void append_quoted(std::string &out, std::string_view text)
{
    write_string(out, text);
}

std::string write_json(const JsonValue &value, std::uint64_t length)
{
    std::string out;
    out.reserve(length);
    write_value(out, value);
    return out;
}

std::uint64_t json_length(const JsonValue &value)
{
    Counter counter;
    write_value(counter, value);
    return counter.length;
}

} // namespace kest::velt
