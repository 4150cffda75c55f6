#pragma once
#include "records.h"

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
    static SearchQuery parse(std::string query);

    std::string text; ///< trimmed, lower case
    std::vector<std::string> words;
};

/// True when a piece of the query could mean a karaoke provider.
bool queryMentionsProvider(const SearchQuery &query);

/// The lower-case texts of a library, side by side in library order: a search reads them from one end to the other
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
    /// Empty when the song has none.
    std::string_view providerCode(std::size_t position) const;

private:
    struct Entry
    {
        std::uint32_t start;
        std::uint32_t fileNameBytes;
        std::array<char, 4> provider;
    };

    /// Small enough that a song's new texts move little, large enough to be read at full speed.
    struct Block
    {
        std::string texts;
        std::vector<Entry> entries;

        std::string_view textOf(std::size_t entry) const;
        bool holds(std::size_t entry, std::string_view word, SearchField field) const;
        std::size_t firstWith(std::string_view word, SearchField field, std::size_t from) const;
    };
    static constexpr std::size_t songsPerBlock = 1024;

    static Entry entryOf(const Song &song, std::string_view texts, std::uint32_t start);
    static bool matches(const Block &block, std::size_t entry, const SearchQuery &query, SearchField field,
                        WordMode mode);

    std::vector<Block> m_blocks;
};

} // namespace kest::core
