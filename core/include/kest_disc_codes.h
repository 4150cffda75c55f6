#pragma once
// Whole in this header, because the indexer names songs by the same rule and does not link the core.
#include <algorithm>
#include <string_view>

namespace kest::core {

/// "SC-8125" and "01" are places on a disc; "SC8125" could be a band.
inline bool looksLikeDiscCode(std::string_view part)
{
    constexpr std::string_view blanks = " \t\n\v\f\r";
    part.remove_prefix(std::min(part.find_first_not_of(blanks), part.size()));
    const std::string_view text = part.substr(0, part.find_last_not_of(blanks) + 1);
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    const auto isMark = [](char c) { return c == '-' || c == '.' || c == '_'; };
    return text.size() <= 18 &&
           std::ranges::all_of(text, [&](char c) { return isDigit(c) || isLetter(c) || isMark(c); }) &&
           std::ranges::any_of(text, isDigit) &&
           (std::ranges::any_of(text, isMark) || std::ranges::none_of(text, isLetter));
}

} // namespace kest::core
