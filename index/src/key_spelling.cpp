#include "key_spelling.h"

#include "velt/unicode.h"

#include <algorithm>

namespace kest::index {
namespace {

constexpr std::uint32_t first_letter = 60; ///< so that the small letters of Greek and Cyrillic share their first symbol
constexpr std::uint32_t followers = symbol_count - 1; ///< every symbol but the space

/// First symbols that are followed by as many others.
struct Lead
{
    std::uint32_t symbols, followed_by;
};
constexpr Lead leads[] = {{22, 1}, {4, 2}, {1, 3}}; // alphabets, kana, Chinese characters
static_assert(first_foreign_symbol + 22 + 4 + 1 == symbol_count);

char byte_of(std::uint32_t symbol)
{
    return static_cast<char>(symbol >= first_foreign_symbol ? 0x80 + symbol - first_foreign_symbol
                             : symbol >= symbol_of('a')     ? 'a' + symbol - symbol_of('a')
                                                            : '0' + symbol - symbol_of('0'));
}

void spell(std::string &to, char32_t letter)
{
    std::uint32_t place = letter - first_letter, symbol = first_foreign_symbol;
    for (const Lead &lead : leads) {
        std::uint32_t letters = 1; // that share a first symbol
        for (std::uint32_t i = 0; i < lead.followed_by; ++i)
            letters *= followers;
        if (place >= lead.symbols * letters) {
            place -= lead.symbols * letters;
            symbol += lead.symbols;
            continue;
        }
        to += byte_of(symbol + place / letters);
        while ((letters /= followers) > 0)
            to += byte_of(1 + place / letters % followers);
        return;
    }
    to += byte_of(symbol_count - 1); // no letter stands that far back
}

} // namespace

std::string spelled(std::string_view key)
{
    const auto is_ascii = [](char c) { return static_cast<unsigned char>(c) < 0x80; };
    if (std::ranges::all_of(key, is_ascii))
        return std::string(key);
    std::string spelling;
    while (!key.empty()) {
        const char first = key.front();
        const char32_t letter = velt::take_character(key);
        if (is_ascii(first))
            spelling += first;
        else
            spell(spelling, letter);
    }
    return spelling;
}

} // namespace kest::index
