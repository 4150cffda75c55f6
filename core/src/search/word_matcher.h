#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace kest::core {

/// 0 to 35 for a letter of either case or a digit, else notInWord.
inline constexpr std::uint8_t notInWord = 255;
inline constexpr std::array<std::uint8_t, 256> wordSymbols = [] {
    std::array<std::uint8_t, 256> symbols;
    symbols.fill(notInWord);
    for (std::uint8_t i = 0; i < 26; ++i)
        symbols['a' + i] = symbols['A' + i] = i;
    for (std::uint8_t i = 0; i < 10; ++i)
        symbols['0' + i] = 26 + i;
    return symbols;
}();
constexpr std::uint8_t wordSymbol(char byte)
{
    return wordSymbols[static_cast<unsigned char>(byte)];
}

/// Finds all of many words in one pass over a text, also inside longer words.
class WordMatcher
{
public:
    /// The words hold lower-case ASCII letters and digits only; anything else throws.
    explicit WordMatcher(std::span<const std::string> words);

    /// Calls found(position in the word list) for every occurrence.
    template <typename Found>
    void match(std::string_view text, Found found) const
    {
        std::uint32_t node = 0;
        for (const char byte : text) {
            const std::uint8_t symbol = wordSymbol(byte);
            node = symbol == notInWord ? 0 : m_next[node][symbol];
            for (std::uint32_t end = m_ends[node].nearest; end != 0; end = m_ends[end].shorter)
                found(m_ends[end].word);
        }
    }

private:
    struct End
    {
        std::uint32_t word = 0;
        std::uint32_t nearest = 0; ///< this node when a word ends here, else the same as `shorter`; 0: none
        std::uint32_t shorter = 0; ///< the node where the next shorter word with this ending ends
    };

    std::uint32_t insert(std::string_view word);
    void link();

    std::vector<std::array<std::uint32_t, 36>> m_next;
    std::vector<End> m_ends;
};

} // namespace kest::core
