#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace kest::velt {

/// Where text stops being UTF-8 and how many bytes are wrong; 0 when the text ends within a character.
struct Utf8Flaw
{
    std::size_t index, length;
};
std::optional<Utf8Flaw> find_utf8_flaw(std::string_view text);
bool is_valid_utf8(std::string_view text);
void append_utf8(std::string &text, char32_t character);

// The functions below expect valid UTF-8. A character is a Unicode scalar value.

/// Removes the first character of a non-empty text and returns it.
char32_t take_character(std::string_view &text);
std::size_t character_count(std::string_view text);
std::string_view first_characters(std::string_view text, std::size_t count);

/// Unicode's White_Space property.
bool is_white_space(char32_t character);
/// The text without white space at both ends.
std::string_view trimmed(std::string_view text);
std::string_view trimmed_start(std::string_view text);

bool equals_ignoring_ascii_case(std::string_view a, std::string_view b);

} // namespace kest::velt
