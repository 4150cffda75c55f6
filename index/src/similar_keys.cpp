#include "edit_automaton.h"
#include "index/key_map.h"

#include <algorithm>

namespace kest::index {

/// One search for keys within an edit distance. The automaton reads the letters of the tree of words; which words can
/// follow one of its states, and where they lead, is worked out once a state. Behind them the search goes from key to
/// key word by word.
class SimilarKeys
{
public:
    SimilarKeys(const KeyMap &map, const EditAutomaton &automaton, std::vector<KeyRange> &found)
        : m_map(map)
        , m_automaton(automaton)
        , m_found(found)
        , m_steps(automaton.size())
    {}

    void search()
    {
        for (const Step &step : steps_from(EditAutomaton::start)) {
            const KeyRange keys{m_map.m_first_keys[step.word - 1], m_map.m_first_keys[step.word]};
            if (!keys.empty())
                end_or_continue(keys, 1, step);
        }
    }

private:
    using State = EditAutomaton::State;

    struct Step
    {
        std::uint32_t word; ///< as the tables store it
        State end;          ///< behind the word
        State behind;       ///< behind the space after it
    };
    struct Steps
    {
        bool known = false;
        std::vector<Step> list;
    };

    /// The keys share their first `depth` words; the automaton has read these and the space behind them.
    void continue_keys(KeyRange keys, std::size_t depth, State state)
    {
        const std::vector<Step> &steps = steps_from(state);
        auto step = steps.begin();
        while (step != steps.end() && !keys.empty()) {
            // Whichever of the two lists lags behind leaps to the other's word.
            const std::uint32_t word = m_map.word_at(keys.first, depth);
            if (step->word < word) {
                step = std::ranges::lower_bound(step, steps.end(), word, {}, &Step::word);
                continue;
            }
            if (word < step->word)
                keys.first = m_map.first_key(keys, depth, step->word);
            const KeyRange match{keys.first, m_map.first_key(keys, depth, step->word + 1)};
            if (!match.empty())
                end_or_continue(match, depth + 1, *step);
            keys.first = match.end;
            ++step;
        }
    }

    /// The keys share their first `depth` words, the last of which was the step.
    void end_or_continue(KeyRange keys, std::size_t depth, const Step &step)
    {
        const bool go_on = step.behind && !steps_from(step.behind).empty();
        if (!go_on && !m_automaton.accepts(step.end))
            return;
        // The key that ends here stands before those that go on.
        if (m_map.word_at(keys.first, depth) == 0) {
            if (m_automaton.accepts(step.end))
                m_found.push_back({keys.first, keys.first + 1});
            ++keys.first;
        }
        if (go_on)
            continue_keys(keys, depth, step.behind);
    }

    const std::vector<Step> &steps_from(State state)
    {
        Steps &steps = m_steps[state];
        if (!steps.known)
            collect_steps(m_map.m_letters.front(), state, steps.list);
        steps.known = true;
        return steps.list;
    }

    /// In byte order of the words.
    void collect_steps(const LetterNode &node, State state, std::vector<Step> &steps) const
    {
        const LetterNode *child = m_map.m_letters.data() + node.children;
        const std::uint64_t live = m_automaton.live_symbols(state);
        for (std::uint64_t symbols = node.symbols & live; symbols; symbols &= symbols - 1) {
            const int symbol = std::countr_zero(symbols);
            const std::uint64_t before = (std::uint64_t{1} << symbol) - 1;
            const LetterNode &next = child[std::popcount(node.symbols & before)];
            const State end = m_automaton.next(state, static_cast<unsigned>(symbol));
            const State behind = m_automaton.next(end, symbol_of(' '));
            if (next.word && (behind || m_automaton.accepts(end)))
                steps.push_back({next.word, end, behind});
            collect_steps(next, end, steps);
        }
    }

    const KeyMap &m_map;
    const EditAutomaton &m_automaton;
    std::vector<KeyRange> &m_found;
    std::vector<Steps> m_steps; // by state
};

bool KeyMap::find_similar(std::string_view text, std::uint32_t distance, std::vector<KeyRange> &found) const
{
    const auto automaton = EditAutomaton::build(spelled(text), distance);
    if (automaton)
        SimilarKeys(*this, *automaton, found).search();
    return automaton.has_value();
}

} // namespace kest::index
