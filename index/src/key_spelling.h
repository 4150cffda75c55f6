#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace kest::index {

/// What the letters of search keys are spelled with in a key map, numbered in byte order: space, 0 to 9, a to z, and 27
/// symbols that begin the spelling of every other letter.
inline constexpr unsigned symbol_count = 64;
inline constexpr unsigned first_foreign_symbol = 37;

constexpr unsigned symbol_of(char c)
{
    const auto byte = static_cast<unsigned char>(c);
    return byte >= 0x80 ? byte - 0x80u + first_foreign_symbol
           : c == ' '   ? 0
           : c <= '9'   ? byte - '0' + 1u
                        : byte - 'a' + 11u;
}
constexpr bool is_spelling(char c)
{
    const auto byte = static_cast<unsigned char>(c);
    return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') ||
           (byte >= 0x80 && byte < 0x80 + symbol_count - first_foreign_symbol);
}

/// A key as the map has it, one byte a symbol; ASCII stays as it is. Spelled keys sort like the keys themselves. The
/// letters of one alphabet differ in their last symbol only, so that a wrong letter is one wrong symbol.
std::string spelled(std::string_view key);

} // namespace kest::index
