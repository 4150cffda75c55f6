#pragma once

#include "index/key_map_format.h"

#include <optional>
#include <vector>

namespace kest::index {

/// Keys that follow each other, by their numbers.
struct KeyRange
{
    std::uint32_t first = 0, end = 0;

    std::uint32_t size() const { return end - first; }
    bool empty() const { return first == end; }
    bool operator==(const KeyRange &) const = default;
};

/// The sorted search keys of an index. A key's number is that of its row in postings.tsv.
class KeyMap
{
public:
    /// Fails for anything that the writer did not write.
    static Result<KeyMap> open(const std::filesystem::path &path);

    std::uint32_t size() const { return static_cast<std::uint32_t>(m_seconds.size()); }
    std::uint64_t file_size() const { return m_file.text().size(); }
    std::optional<std::uint32_t> find(std::string_view key) const;
    KeyRange starting_with(std::string_view text) const;
    /// Appends the keys that at most `distance` insertions, deletions and substitutions turn into `text`. False when
    /// the text is too long for the distance; then nothing is appended.
    bool find_similar(std::string_view text, std::uint32_t distance, std::vector<KeyRange> &found) const;

    // What the map remembers of the files beside it.
    const KeyMapHeader &header() const { return m_header; }
    std::span<const std::uint64_t> posting_offsets() const { return m_posting_offsets; }
    std::span<const std::uint64_t> track_offsets() const { return m_track_offsets; }
    std::span<const MediaStamp> media_stamps() const { return m_media_stamps; }

private:
    friend class SimilarKeys;

    bool take_tables();
    bool is_sound() const;

    std::string_view word(std::uint32_t number) const
    {
        return m_text.substr(m_word_starts[number], m_word_starts[number + 1] - m_word_starts[number]);
    }
    /// The words that begin with `text`.
    KeyRange words_starting_with(std::string_view text) const;
    /// Out of keys that share their first `depth` words, those whose next word is one of `words`.
    KeyRange with_next_word(KeyRange keys, std::size_t depth, KeyRange words) const;
    /// The first key whose next word, as the tables store it, is not below `least_word`.
    std::uint32_t first_key(KeyRange keys, std::size_t depth, std::uint32_t least_word) const;
    /// A word of a key after its first, as the tables store it: 0 behind the last.
    std::uint32_t word_at(std::uint32_t key, std::size_t depth) const
    {
        if (depth == 1)
            return m_seconds[key];
        const std::size_t at = m_further_starts[key] + depth - 2;
        return at < m_further_starts[key + 1] && at < m_further_words.size() ? m_further_words[at] : 0;
    }

    FileContent m_file;
    KeyMapHeader m_header;
    std::span<const LetterNode> m_letters;
    std::string_view m_text; // all words without anything between them
    std::span<const std::uint32_t> m_word_starts;
    std::span<const std::uint32_t> m_first_keys; // by first word, and the number of keys at the end
    // A word in these tables is its number and 1; 0 stands for none.
    std::span<const std::uint32_t> m_seconds;        // the second word of every key
    std::span<const std::uint32_t> m_further_starts; // where the words from the third on begin, and their end
    std::span<const std::uint32_t> m_further_words;
    std::span<const std::uint64_t> m_posting_offsets, m_track_offsets;
    std::span<const MediaStamp> m_media_stamps;
};

/// Sorts the ranges and joins those that meet.
void merge_ranges(std::vector<KeyRange> &ranges);

} // namespace kest::index
