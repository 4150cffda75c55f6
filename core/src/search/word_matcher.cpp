#include "search/word_matcher.h"

#include <stdexcept>

namespace kest::core {

WordMatcher::WordMatcher(std::span<const std::string> words) : m_next(1), m_ends(1)
{
    for (std::uint32_t i = 0; i < words.size(); ++i) {
        const std::uint32_t node = insert(words[i]);
        m_ends[node] = {i, node, 0};
    }
    link();
}

std::uint32_t WordMatcher::insert(std::string_view word)
{
    std::uint32_t node = 0;
    for (const char byte : word) {
        const std::uint8_t symbol = wordSymbol(byte);
        if (symbol == notInWord)
            throw std::invalid_argument("Common-cache word is not ASCII alphanumeric");
        if (m_next[node][symbol] == 0) {
            m_next[node][symbol] = static_cast<std::uint32_t>(m_next.size());
            m_next.emplace_back();
            m_ends.emplace_back();
        }
        node = m_next[node][symbol];
    }
    return node;
}

/// Where a word breaks off, the search goes on at the longest ending that begins another word.
void WordMatcher::link()
{
    std::vector<std::uint32_t> fallback(m_next.size(), 0);
    std::vector<std::uint32_t> breadthFirst = {0};
    breadthFirst.reserve(m_next.size());
    for (std::size_t i = 0; i < breadthFirst.size(); ++i) {
        const std::uint32_t node = breadthFirst[i];
        for (std::uint8_t symbol = 0; symbol < m_next[node].size(); ++symbol) {
            const std::uint32_t elsewhere = node == 0 ? 0 : m_next[fallback[node]][symbol];
            std::uint32_t &child = m_next[node][symbol];
            if (child == 0) {
                child = elsewhere;
                continue;
            }
            fallback[child] = elsewhere;
            m_ends[child].shorter = m_ends[elsewhere].nearest;
            if (m_ends[child].nearest == 0)
                m_ends[child].nearest = m_ends[child].shorter;
            breadthFirst.push_back(child);
        }
    }
}

} // namespace kest::core
