#pragma once
#include "show/records.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace kest::core {

enum class SearchField { all, title, artist, fileName };
enum class WordMode { allWords, anyWord };

/// What the operator or a singer typed, ready to be compared.
struct SearchQuery
{
    static SearchQuery parse(std::string_view query);

    std::string text; ///< folded, without punctuation, and trimmed
    std::vector<std::string> words;

    /// Whether a song may hold the words as they were typed and not the folded ones: "!!!" is all punctuation, and
    /// "love.m" reaches into the extension of a file.
    bool isReadAsTyped(WordMode mode) const
    {
        return reading >= always || (reading == forAnyWord && mode == WordMode::anyWord);
    }
    /// `punctuation` is what SearchTexts tells of the field.
    bool matchesAsTyped(const Song &song, std::uint32_t punctuation, SearchField field, WordMode mode) const;
    /// True when every song that matches all words matches all those of the earlier query, too.
    bool continues(const SearchQuery &earlier) const;

    std::string typed;                   ///< trimmed, with lower-case ASCII letters
    std::vector<std::string> typedWords; ///< those that are all punctuation come first
    enum {
        never,
        forAnyWord,
        always,
        alone, ///< Nothing is left of it in the folded texts.
    } reading = never;
};

/// True when a piece of the query could mean a karaoke provider.
bool queryMentionsProvider(const SearchQuery &query);

/// The folded texts of a library, side by side in library order: a search reads them from one end to the other
/// instead of visiting every song. A word matches anywhere inside a field.
class SearchTexts
{
public:
    void append(const Song &song);
    void replace(std::size_t position, const Song &song);

    /// Calls found(position) for every match in library order until it answers false.
    void search(const SearchQuery &query, SearchField field, WordMode mode,
                const std::function<bool(std::size_t)> &found) const;
    bool matches(std::size_t position, const SearchQuery &query, SearchField field, WordMode mode) const;
    /// A bit for every punctuation character that the field holds.
    std::uint32_t punctuation(std::size_t position, SearchField field) const;
    /// With its extension.
    std::string_view fileName(std::size_t position) const;
    /// Empty when the song has none.
    std::string_view providerCode(std::size_t position) const;

private:
    /// Small enough that a song's new texts move little, large enough to be read at full speed.
    static constexpr std::size_t songsPerBlock = 1024;

    /// One text for each song, end to end.
    struct Column
    {
        std::string texts;
        std::vector<std::uint32_t> starts;

        void makeRoom(std::string_view text);
        void append(std::string_view text);
        void replace(std::size_t song, std::string_view text);
        std::string_view textOf(std::size_t song) const;
        /// The first song from `from` on whose text holds the word; the number of songs when there is none.
        std::size_t firstWith(std::string_view word, std::size_t from) const;
    };

    struct Block
    {
        Column fileNames;
        Column details; ///< artist, title, provider code and provider name
        std::vector<std::array<char, 4>> providers;
        std::vector<std::array<std::uint32_t, 4>> punctuation; ///< by search field

        std::size_t size() const { return providers.size(); }
        bool holds(std::size_t song, std::string_view word, SearchField field) const;
        bool matches(std::size_t song, const SearchQuery &query, SearchField field, WordMode mode) const;
    };
    std::vector<Block> m_blocks;
};

} // namespace kest::core
