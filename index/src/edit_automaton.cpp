#include "edit_automaton.h"

#include <algorithm>
#include <span>

namespace kest::index {

/// A state stands for one row of the table of edit distances: the distance between what was read and every beginning
/// of the text. Only the cells up to the wanted distance count, and these lie side by side.
class EditAutomatonBuilder
{
public:
    EditAutomatonBuilder(std::string_view text, std::uint32_t distance) : m_distance(static_cast<Cell>(distance))
    {
        for (const char c : text)
            m_text.push_back(static_cast<std::uint8_t>(symbol_of(c)));
    }

    std::optional<EditAutomaton> build()
    {
        m_rows.push_back({});
        add_state();
        std::vector<Cell> first;
        for (std::size_t i = 0; i <= m_text.size() && i <= m_distance; ++i)
            first.push_back(static_cast<Cell>(i));
        state_of(0, first);
        for (std::size_t state = EditAutomaton::start; state < m_rows.size(); ++state) {
            if (m_rows.size() > EditAutomaton::most_states)
                return std::nullopt;
            connect(state);
        }
        return std::move(m_automaton);
    }

private:
    using Cell = std::uint16_t;
    using State = EditAutomaton::State;
    static constexpr int any_other_symbol = -1;

    struct Row
    {
        std::uint32_t text_index = 0, cells = 0, count = 0;
    };

    std::span<const Cell> cells_of(const Row &row) const { return {m_cells.data() + row.cells, row.count}; }

    void add_state()
    {
        m_automaton.m_next.emplace_back();
        m_automaton.m_live.push_back(0);
        m_automaton.m_accepts.push_back(false);
    }

    /// Symbols that the row's cells do not look at all lead to the same state.
    void connect(std::size_t state)
    {
        const Row row = m_rows[state];
        const std::size_t end = std::min<std::size_t>(row.text_index + row.count, m_text.size());
        m_automaton.m_accepts[state] = row.text_index + row.count == m_text.size() + 1;

        const State other = follow(row, any_other_symbol);
        std::array<State, symbol_count> next;
        next.fill(other);
        std::uint64_t live = other ? ~std::uint64_t{0} : 0;
        std::uint64_t done = 0;
        for (std::size_t i = row.text_index; i < end; ++i) {
            const std::uint64_t bit = std::uint64_t{1} << m_text[i];
            if (done & bit)
                continue;
            done |= bit;
            next[m_text[i]] = follow(row, m_text[i]);
            if (next[m_text[i]])
                live |= bit;
        }
        m_automaton.m_next[state] = next;
        m_automaton.m_live[state] = live;
    }

    State follow(const Row &row, int symbol)
    {
        const auto cells = cells_of(row);
        const Cell too_far = m_distance + 1;
        m_next_cells.clear();
        Cell left = too_far;
        for (std::size_t i = row.text_index; i <= m_text.size(); ++i) {
            const std::size_t above = i - row.text_index;
            if (above > cells.size() && left >= m_distance)
                break;
            Cell cell = left + 1;
            if (above < cells.size())
                cell = std::min<Cell>(cell, cells[above] + 1);
            if (above > 0 && above <= cells.size())
                cell = std::min<Cell>(cell, cells[above - 1] + (m_text[i - 1] != symbol));
            left = std::min(cell, too_far);
            m_next_cells.push_back(left);
        }
        const auto near = [&](Cell cell) { return cell <= m_distance; };
        const auto first = std::ranges::find_if(m_next_cells, near);
        const auto last = std::find_if(m_next_cells.rbegin(), std::make_reverse_iterator(first), near).base();
        return state_of(row.text_index + static_cast<std::uint32_t>(first - m_next_cells.begin()), {first, last});
    }

    State state_of(std::uint32_t text_index, std::span<const Cell> cells)
    {
        if (cells.empty())
            return EditAutomaton::dead;
        const std::size_t mask = m_slots.size() - 1;
        std::size_t slot = hash(text_index, cells) & mask;
        for (; m_slots[slot]; slot = (slot + 1) & mask) {
            const Row &row = m_rows[m_slots[slot]];
            if (row.text_index == text_index && std::ranges::equal(cells_of(row), cells))
                return m_slots[slot];
        }
        const auto state = static_cast<State>(m_rows.size());
        m_slots[slot] = state;
        m_rows.push_back(
            {text_index, static_cast<std::uint32_t>(m_cells.size()), static_cast<std::uint32_t>(cells.size())});
        m_cells.insert(m_cells.end(), cells.begin(), cells.end());
        add_state();
        if (m_rows.size() * 2 > m_slots.size())
            grow_slots();
        return state;
    }

    static std::size_t hash(std::uint32_t text_index, std::span<const Cell> cells)
    {
        std::uint64_t sum = text_index + 1;
        for (const Cell cell : cells)
            sum = (sum ^ cell) * 0xff51afd7ed558ccdu;
        return sum >> 32;
    }

    void grow_slots()
    {
        m_slots.assign(m_slots.size() * 4, 0);
        const std::size_t mask = m_slots.size() - 1;
        for (std::size_t state = EditAutomaton::start; state < m_rows.size(); ++state) {
            std::size_t slot = hash(m_rows[state].text_index, cells_of(m_rows[state])) & mask;
            while (m_slots[slot])
                slot = (slot + 1) & mask;
            m_slots[slot] = static_cast<State>(state);
        }
    }

    std::vector<std::uint8_t> m_text;
    Cell m_distance;
    std::vector<Row> m_rows; // by state
    std::vector<Cell> m_cells, m_next_cells;
    std::vector<State> m_slots = std::vector<State>(512); // a hash table of states; its size is a power of two
    EditAutomaton m_automaton;
};

std::optional<EditAutomaton> EditAutomaton::build(std::string_view text, std::uint32_t distance)
{
    // Every letter and every edit needs a state of its own.
    if (text.size() >= most_states || distance >= most_states)
        return std::nullopt;
    return EditAutomatonBuilder(text, distance).build();
}

} // namespace kest::index
