#pragma once

#include "index/index_rows.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace kest::indexer {

/// The search keys of all songs. They would fill the memory as texts, so words are numbers here, and the keys are made
/// and sorted in portions.
class SongKeys
{
public:
    /// Songs come in the order of their ordinals.
    void add(const index::IndexTrack &track, std::string_view file_stem);

    /// Ends the adding: now the words are in byte order and their places are their numbers.
    void sort_words();
    const std::vector<std::string> &words() const { return m_words; }

    /// A key as the numbers of its words, with the ordinals of its songs, ascending.
    using Visitor = std::function<void(std::span<const std::uint32_t> words, std::span<const std::uint32_t> songs)>;
    /// Hands over every key once, in byte order.
    void visit(const Visitor &visitor) const;

private:
    using Word = std::uint32_t;
    using Text = std::vector<Word>;
    /// Texts also found by any two of their words and by all of them in another order.
    enum class Order { AsWritten, Any };

    Text text_of(std::string_view text);
    bool is_long_enough(std::span<const Word> key) const;
    void add_index_key(const Text &text, Order order);
    template <class Function>
    void visit_unsorted(const Function &visitor) const;

    static constexpr Word no_word = ~Word{0};
    Word number_of(std::string_view word);
    Word &slot_of(std::string_view word);

    std::vector<std::string> m_words; ///< by number
    std::vector<Word> m_slots;        ///< a hash table of their numbers; its size is a power of two
    std::vector<Word> m_texts;        ///< each text behind its length and order; a 0 ends a song
};

} // namespace kest::indexer
