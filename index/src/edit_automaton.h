#pragma once

#include "key_spelling.h"

#include <optional>
#include <string_view>
#include <vector>

namespace kest::index {

/// Recognises the keys that insertions, deletions and substitutions turn into a text. It reads a key letter by letter.
class EditAutomaton
{
public:
    using State = std::uint16_t;
    static constexpr State dead = 0, start = 1;
    static constexpr std::size_t most_states = 10'000;

    /// Nothing when it would need more than `most_states`.
    static std::optional<EditAutomaton> build(std::string_view text, std::uint32_t distance);

    State next(State state, unsigned symbol) const { return m_next[state][symbol]; }
    /// One bit for every symbol that does not lead to `dead`.
    std::uint64_t live_symbols(State state) const { return m_live[state]; }
    bool accepts(State state) const { return m_accepts[state]; }
    std::size_t size() const { return m_next.size(); }

private:
    friend class EditAutomatonBuilder;

    std::vector<std::array<State, symbol_count>> m_next;
    std::vector<std::uint64_t> m_live;
    std::vector<char> m_accepts;
};

} // namespace kest::index
