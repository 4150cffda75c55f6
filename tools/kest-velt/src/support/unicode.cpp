#include "velt/unicode.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace kest::velt {
namespace {

bool is_continuation(char byte)
{
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

/// Whether a byte may follow the first one of a character. This keeps out overlong forms, surrogates and what lies
/// beyond Unicode.
bool is_second_byte(unsigned char first, unsigned char byte)
{
    const unsigned char lowest = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    const unsigned char highest = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    return byte >= lowest && byte <= highest;
}

/// The number of ASCII characters at the start of the text, at least.
std::size_t skip_ascii(std::string_view text)
{
    std::size_t count = 0;
    for (std::uint64_t block; count + sizeof block <= text.size(); count += sizeof block) {
        std::memcpy(&block, text.data() + count, sizeof block);
        if (block & 0x8080808080808080u)
            break;
    }
    return count;
}

char ascii_lower(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
}

} // namespace

std::optional<Utf8Flaw> find_utf8_flaw(std::string_view text)
{
    for (std::size_t at = 0; at < text.size();) {
        const auto first = static_cast<unsigned char>(text[at]);
        if (first < 0x80) {
            at += std::max<std::size_t>(1, skip_ascii(text.substr(at)));
            continue;
        }
        if (first < 0xC2 || first > 0xF4)
            return Utf8Flaw{at, 1};
        const std::size_t length = first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        for (std::size_t i = 1; i < length; ++i) {
            if (at + i == text.size())
                return Utf8Flaw{at, 0};
            if (i == 1 ? !is_second_byte(first, static_cast<unsigned char>(text[at + 1]))
                       : !is_continuation(text[at + i]))
                return Utf8Flaw{at, i};
        }
        at += length;
    }
    return std::nullopt;
}

bool is_valid_utf8(std::string_view text)
{
    return !find_utf8_flaw(text);
}

void append_utf8(std::string &text, char32_t character)
{
    const auto add = [&](char32_t byte) { text.push_back(static_cast<char>(byte)); };
    if (character < 0x80) {
        add(character);
        return;
    }
    if (character < 0x800) {
        add(0xC0 | character >> 6);
    } else if (character < 0x10000) {
        add(0xE0 | character >> 12);
        add(0x80 | (character >> 6 & 0x3F));
    } else {
        add(0xF0 | character >> 18);
        add(0x80 | (character >> 12 & 0x3F));
        add(0x80 | (character >> 6 & 0x3F));
    }
    add(0x80 | (character & 0x3F));
}

char32_t take_character(std::string_view &text)
{
    const auto first = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (first < 0x80)
        return first;
    char32_t character = first & (first < 0xE0 ? 0x1F : first < 0xF0 ? 0x0F : 0x07);
    while (!text.empty() && is_continuation(text.front())) {
        character = character << 6 | (static_cast<unsigned char>(text.front()) & 0x3F);
        text.remove_prefix(1);
    }
    return character;
}

std::size_t character_count(std::string_view text)
{
    return static_cast<std::size_t>(
        std::count_if(text.begin(), text.end(), [](char c) { return !is_continuation(c); }));
}

std::string_view first_characters(std::string_view text, std::size_t count)
{
    std::size_t end = 0;
    for (; end < text.size(); ++end) {
        if (!is_continuation(text[end]) && count-- == 0)
            break;
    }
    return text.substr(0, end);
}

bool is_white_space(char32_t c)
{
    return (c >= 0x09 && c <= 0x0D) || c == 0x20 || c == 0x85 || c == 0xA0 || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

std::string_view trimmed_start(std::string_view text)
{
    for (auto rest = text; !rest.empty() && is_white_space(take_character(rest));)
        text = rest;
    return text;
}

std::string_view trimmed(std::string_view text)
{
    text = trimmed_start(text);
    while (!text.empty()) {
        auto start = text.size() - 1;
        while (start > 0 && is_continuation(text[start]))
            --start;
        auto last = text.substr(start);
        if (!is_white_space(take_character(last)))
            break;
        text.remove_suffix(text.size() - start);
    }
    return text;
}

bool equals_ignoring_ascii_case(std::string_view a, std::string_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return ascii_lower(x) == ascii_lower(y); });
}

} // namespace kest::velt
