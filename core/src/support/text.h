#pragma once
#include <cstddef>
#include <string>
#include <string_view>

/// Cleaning of texts that come from files, tags and the operator. Only ASCII letters know upper and lower case here.
namespace kest::core {

std::string lowerAscii(std::string text);
std::string upperAscii(std::string text);
bool isValidUtf8(std::string_view text);

/// Without the spaces, tabs and line ends around it.
std::string_view trimBlanks(std::string_view text);

/// Control characters become spaces, then the blanks at both ends go.
std::string trimmedText(std::string text);

/// Every malformed sequence becomes one space; the result is valid UTF-8.
std::string blankInvalidUtf8(std::string text);

/// One line of valid UTF-8: malformed sequences, control characters and line separators become spaces.
std::string cleanText(std::string text);

/// cleanText cut to at most `limit` bytes without splitting a character, and trimmed.
std::string cleanTextLimited(std::string text, std::size_t limit);

} // namespace kest::core
