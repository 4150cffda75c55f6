#include "structured/gcf_tokens.h"

#include "structured/scalar_text.h"
#include "velt/unicode.h"

#include <algorithm>
#include <charconv>

namespace kest::velt {

namespace {

bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}

bool is_letter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

/// Takes the digits at the start of the text and says how many there were.
std::size_t take_digits(std::string_view &text)
{
    std::size_t count = 0;
    while (count < text.size() && is_digit(text[count]))
        ++count;
    text.remove_prefix(count);
    return count;
}

/// The four digits of a \u escape, taken from the text.
Result<std::uint32_t> take_code_unit(std::string_view &text, const char *problem)
{
    if (text.size() < 4)
        return Failure{"invalid_escape: incomplete unicode"};
    std::uint32_t unit = 0;
    if (std::from_chars(text.data(), text.data() + 4, unit, 16).ptr != text.data() + 4)
        return Failure{problem + std::string(first_characters(text, 4))};
    text.remove_prefix(4);
    return unit;
}

Status take_escape(std::string_view &text, std::string &out)
{
    if (const auto character = text.empty() ? std::nullopt : unescaped(text[0])) {
        out += *character;
        text.remove_prefix(1);
        return Done{};
    }
    if (!text.starts_with('u'))
        return Failure{"invalid_escape: unknown \\" + std::string(first_characters(text, 1))};
    text.remove_prefix(1);
    const auto unit = take_code_unit(text, "invalid_escape: invalid unicode \\u");
    if (!unit)
        return unit.failure();
    std::uint32_t character = *unit;
    if (character >= 0xDC00 && character < 0xE000)
        return Failure{"invalid_surrogate: isolated low surrogate"};
    if (character >= 0xD800 && character < 0xDC00) {
        if (text.empty() || text[0] == '"')
            return Failure{"invalid_surrogate: isolated high surrogate"};
        if (!text.starts_with("\\u"))
            return Failure{"invalid_surrogate: expected low surrogate"};
        text.remove_prefix(2);
        const std::string digits(text.substr(0, 4));
        const auto low = take_code_unit(text, "invalid_surrogate: invalid low surrogate \\u");
        if (!low)
            return low.failure();
        if (*low < 0xDC00 || *low >= 0xE000)
            return Failure{"invalid_surrogate: invalid low surrogate \\u" + digits};
        character = 0x10000 + ((character - 0xD800) << 10) + (*low - 0xDC00);
    }
    append_utf8(out, character);
    return Done{};
}

/// Length of the quoted text at the start; more than the text has when it does not end.
std::size_t quoted_length(std::string_view text)
{
    std::size_t at = 1;
    for (; at < text.size() && text[at] != '"'; ++at)
        at += text[at] == '\\';
    return at + 1;
}

/// Length of the cell "^{a,"b c"}" at the start; 0 when it is a text that only begins like one.
std::size_t schema_length(std::string_view text)
{
    std::size_t at = 1;
    if (!text.starts_with("^{"))
        return 0;
    do {
        const std::string_view name = text.substr(++at);
        at += name.starts_with('"') ? quoted_length(name) : plain_key_length(name);
    } while (at < text.size() && text[at] == ',');
    return at < text.size() && text[at] == '}' ? at + 1 : 0;
}

/// Controls and white space beyond ASCII, which a reader might trim or split at.
bool is_odd_space(char32_t c)
{
    return c <= 0xA0 || c == 0xFEFF || is_white_space(c);
}

/// "[...] :" would look like the count of an array.
bool closes_like_a_count(std::string_view after_bracket)
{
    const std::size_t next = after_bracket.find_first_not_of(' ');
    return next != after_bracket.npos && after_bracket[next] == ':';
}

bool needs_quotes(std::string_view text)
{
    if (text.empty() || text == "-" || text == "^" || text == "~" || text == "true" || text == "false")
        return true;
    if (std::string_view(" #.@").find(text.front()) != text.npos || text.back() == ' ')
        return true;
    if (text.size() >= 3 && text.starts_with("^{") && text.ends_with('}'))
        return true;
    const char second = text.size() > 1 ? text[1] : '\0', third = text.size() > 2 ? text[2] : '\0';
    if ((text[0] == '+' || text[0] == '-') && (is_digit(second) || (second == '.' && is_digit(third))))
        return true;
    if ((text[0] == '0' && is_digit(second)) || number_token(text) != NumberToken::None)
        return true;
    bool bracket_open = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (static_cast<unsigned char>(c) < 0x20 || c == '"' || c == ',' || c == '\\' || c == '|')
            return true;
        if (static_cast<unsigned char>(c) >= 0xC2) {
            std::string_view rest = text.substr(i);
            if (is_odd_space(take_character(rest)))
                return true;
        }
        if (c == ']' && std::exchange(bracket_open, false) && closes_like_a_count(text.substr(i + 1)))
            return true;
        bracket_open = bracket_open || c == '[';
    }
    return false;
}

} // namespace

NumberToken number_token(std::string_view text)
{
    if (text.starts_with('-'))
        text.remove_prefix(1);
    const bool leading_zero = text.starts_with('0');
    const std::size_t whole = take_digits(text);
    if (whole == 0 || (leading_zero && whole > 1))
        return NumberToken::None;
    if (text.empty())
        return NumberToken::Integer;
    if (text.starts_with('.')) {
        text.remove_prefix(1);
        if (take_digits(text) == 0)
            return NumberToken::None;
    }
    if (text.starts_with('e') || text.starts_with('E')) {
        text.remove_prefix(1);
        if (text.starts_with('+') || text.starts_with('-'))
            text.remove_prefix(1);
        if (take_digits(text) == 0)
            return NumberToken::None;
    }
    return text.empty() ? NumberToken::Float : NumberToken::None;
}

std::size_t plain_key_length(std::string_view text)
{
    std::size_t length = 0;
    while (length < text.size() && (is_letter(text[length]) || (length > 0 && is_digit(text[length]))))
        ++length;
    return length;
}

Result<JsonValue> take_quoted(std::string_view &text, Texts texts)
{
    text.remove_prefix(1);
    std::string unescaped;
    for (bool plain = true;; plain = false) {
        std::size_t end = 0;
        while (end < text.size() && text[end] != '"' && text[end] != '\\' &&
               static_cast<unsigned char>(text[end]) >= 0x20)
            ++end;
        const std::string_view run = text.substr(0, end);
        if (end == text.size())
            return Failure{"unterminated_quote"};
        const char stop = text[end];
        text.remove_prefix(end + 1);
        if (plain && stop == '"')
            return texts == Texts::Borrowed ? JsonValue::borrowed(run) : JsonValue(run);
        unescaped += run;
        if (stop == '"')
            return JsonValue(unescaped);
        if (stop != '\\') {
            const std::string_view digits = "0123456789ABCDEF";
            return Failure{std::string("invalid_escape: unescaped control U+00") + digits[stop >> 4] +
                           digits[stop & 15]};
        }
        if (const Status escape = take_escape(text, unescaped); !escape)
            return escape.failure();
    }
}

std::size_t token_end(std::string_view text, std::string_view separators)
{
    std::size_t length = text.starts_with('"') ? quoted_length(text) : 0;
    if (separators == "|")
        length = std::max(length, schema_length(text));
    return std::min(text.find_first_of(separators, std::min(length, text.size())), text.size());
}

Result<JsonValue> parse_gcf_scalar(std::string_view token, Texts texts)
{
    if (token.starts_with('"')) {
        Result<JsonValue> text = take_quoted(token, texts);
        if (text && !token.empty())
            return Failure{"trailing_characters: after closing quote"};
        return text;
    }
    if (token == "-")
        return JsonValue();
    if (token == "true" || token == "false")
        return JsonValue(token == "true");
    if (token == "~")
        return Failure{"invalid_missing: ~ outside tabular row cell"};
    if (token == "^")
        return Failure{"invalid_attachment_marker: ^ outside tabular row cell"};
    switch (number_token(token)) {
    case NumberToken::Integer: {
        std::int64_t number = 0;
        if (std::from_chars(token.data(), token.data() + token.size(), number).ec != std::errc())
            return Failure{out_of_range_message(token)};
        return JsonValue(number);
    }
    case NumberToken::Float: {
        const std::optional<double> number = parse_double(token);
        if (!number)
            return Failure{"out_of_range: number " + std::string(token)};
        return JsonValue(*number);
    }
    case NumberToken::None:
        break;
    }
    return text_value(token, texts);
}

void append_gcf_scalar(std::string &out, const JsonValue &value)
{
    switch (value.kind()) {
    case JsonValue::Kind::Null:
        out += '-';
        break;
    case JsonValue::Kind::Float:
        out += gcf_number(value.number());
        break;
    case JsonValue::Kind::String:
        if (needs_quotes(value.string()))
            append_quoted(out, value.string());
        else
            out += value.string();
        break;
    default:
        out += write_json(value);
    }
}

std::string out_of_range_message(std::string_view integer)
{
    return "out_of_range: integer " + std::string(integer) +
           " is outside the canonical int64 domain [-9223372036854775808, 9223372036854775807]; model larger values "
           "as strings (SPEC 2.3.2)";
}

} // namespace kest::velt
