#include "gcf_tokens.h"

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

std::string out_of_range_message(std::string_view integer)
{
    return "out_of_range: integer " + std::string(integer) +
           " is outside the canonical int64 domain [-9223372036854775808, 9223372036854775807]; model larger values "
           "as strings (SPEC 2.3.2)";
}

} // namespace kest::velt
