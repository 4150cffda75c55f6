#include "index/key_map.h"

#include "index/search_key.h"
#include "key_spelling.h"

#include <algorithm>
#include <ranges>

namespace kest::index {
namespace {

/// Cuts the tables of a file off its bytes, one after the other.
class Tables
{
public:
    explicit Tables(std::string_view bytes) : m_bytes(bytes) {}

    template <class T>
    std::span<const T> take(std::uint64_t count)
    {
        if (count > m_bytes.size() / sizeof(T) || padded_size(count * sizeof(T)) > m_bytes.size()) {
            m_complete = false;
            return {};
        }
        const std::span table(reinterpret_cast<const T *>(m_bytes.data()), count);
        m_bytes.remove_prefix(padded_size(count * sizeof(T)));
        return table;
    }
    bool fit_exactly() const { return m_complete && m_bytes.empty(); }

private:
    std::string_view m_bytes;
    bool m_complete = true;
};

/// Offsets that cut a table of `size` entries into parts.
bool divides(std::span<const std::uint32_t> starts, std::size_t size)
{
    return starts.front() == 0 && starts.back() == size && std::ranges::is_sorted(starts);
}

/// Whether every place but the first is the child of exactly one place before it.
bool is_tree(std::span<const LetterNode> letters, std::uint64_t words)
{
    std::uint64_t children = 1;
    for (const LetterNode &letter : letters) {
        if (letter.word > words || (letter.symbols && letter.children != children))
            return false;
        children += static_cast<unsigned>(std::popcount(letter.symbols));
    }
    return children == letters.size();
}

Failure damaged()
{
    return {"not a key map, or a damaged one", std::make_error_code(std::errc::bad_message)};
}

/// Reads the file instead of touching the whole mapping, most of whose pages no search will need.
Result<std::uint64_t> checksum_of(const std::filesystem::path &path)
{
    Checksum checksum;
    bool first = true;
    const auto read = read_blocks(path, [&](std::span<char> block) {
        if (std::exchange(first, false))
            std::memset(block.data() + offsetof(KeyMapHeader, checksum), 0, sizeof(KeyMapHeader::checksum));
        checksum.add({block.data(), block.size()});
    });
    if (!read)
        return read.failure();
    return checksum.value();
}

std::size_t offset_count(std::uint64_t rows)
{
    return rows / rows_per_offset + (rows % rows_per_offset != 0);
}

} // namespace

Result<KeyMap> KeyMap::open(const std::filesystem::path &path)
{
    KeyMap map;
    auto file = FileContent::map(path);
    if (!file)
        return file.failure();
    map.m_file = std::move(*file);
    const std::string_view bytes = map.m_file.text();
    if (bytes.size() < sizeof(KeyMapHeader) || bytes.size() % checksum_block != 0)
        return damaged();
    std::memcpy(&map.m_header, bytes.data(), sizeof(KeyMapHeader));
    if (map.m_header.mark != KeyMapHeader().mark || map.m_header.version != KeyMapHeader().version)
        return damaged();
    const auto checksum = checksum_of(path);
    if (!checksum)
        return checksum.failure();
    if (*checksum != map.m_header.checksum || !map.take_tables() || !map.is_sound())
        return damaged();
    return map;
}

bool KeyMap::take_tables()
{
    constexpr std::uint64_t most = 1u << 30;
    if (m_header.words > most || m_header.keys > most)
        return false;
    Tables tables(m_file.text().substr(sizeof(KeyMapHeader)));
    m_letters = tables.take<LetterNode>(m_header.letters);
    const auto text = tables.take<char>(m_header.text_size);
    m_text = {text.data(), text.size()};
    m_word_starts = tables.take<std::uint32_t>(m_header.words + 1);
    m_first_keys = tables.take<std::uint32_t>(m_header.words + 1);
    m_seconds = tables.take<std::uint32_t>(m_header.keys);
    m_further_starts = tables.take<std::uint32_t>(m_header.keys + 1);
    m_further_words = tables.take<std::uint32_t>(m_header.further_words);
    m_posting_offsets = tables.take<std::uint64_t>(offset_count(m_header.keys));
    m_track_offsets = tables.take<std::uint64_t>(offset_count(m_header.tracks));
    m_media_stamps = tables.take<MediaStamp>(m_header.tracks);
    return tables.fit_exactly();
}

/// Whether a search can rely on the small tables. The words in the large ones are looked at when they are needed.
bool KeyMap::is_sound() const
{
    return !m_letters.empty() && is_tree(m_letters, m_header.words) && std::ranges::all_of(m_text, is_spelling) &&
           divides(m_word_starts, m_text.size()) && divides(m_first_keys, m_seconds.size());
}

std::optional<std::uint32_t> KeyMap::find(std::string_view key) const
{
    const std::string spelling = spelled(key);
    const auto words = split_words(spelling);
    KeyRange keys{0, size()};
    for (std::size_t depth = 0; depth < words.size(); ++depth) {
        const KeyRange match = words_starting_with(words[depth]);
        if (match.empty() || word(match.first) != words[depth])
            return std::nullopt;
        keys = with_next_word(keys, depth, {match.first, match.first + 1});
    }
    // The key itself stands before those that go on.
    if (keys.empty() || words.empty() || word_at(keys.first, words.size()) != 0)
        return std::nullopt;
    return keys.first;
}

KeyRange KeyMap::starting_with(std::string_view text) const
{
    const std::string spelling = spelled(text);
    const auto words = split_words(spelling);
    KeyRange keys{0, size()};
    for (std::size_t depth = 0; depth < words.size(); ++depth) {
        KeyRange matches = words_starting_with(words[depth]);
        if (depth + 1 < words.size()) {
            if (matches.empty() || word(matches.first) != words[depth])
                return {};
            matches.end = matches.first + 1;
        }
        keys = with_next_word(keys, depth, matches);
    }
    return keys;
}

KeyRange KeyMap::words_starting_with(std::string_view text) const
{
    const auto words = std::views::iota(std::uint32_t{0}, static_cast<std::uint32_t>(m_header.words));
    const auto first = std::ranges::partition_point(words, [&](auto number) { return word(number) < text; });
    const auto end = std::ranges::partition_point(std::ranges::subrange(first, words.end()),
                                                  [&](auto number) { return word(number).starts_with(text); });
    return {static_cast<std::uint32_t>(first - words.begin()), static_cast<std::uint32_t>(end - words.begin())};
}

KeyRange KeyMap::with_next_word(KeyRange keys, std::size_t depth, KeyRange words) const
{
    if (depth == 0)
        return {m_first_keys[words.first], m_first_keys[words.end]};
    const std::uint32_t first = first_key(keys, depth, words.first + 1);
    return {first, first_key({first, keys.end}, depth, words.end + 1)};
}

std::uint32_t KeyMap::first_key(KeyRange keys, std::size_t depth, std::uint32_t least_word) const
{
    // Close to the start first: a search goes through the words in order.
    std::uint32_t step = 1;
    while (step < keys.size() && word_at(keys.first + step - 1, depth) < least_word) {
        keys.first += step;
        step *= 2;
    }
    keys.end = std::min(keys.end, keys.first + step);
    while (!keys.empty()) {
        const std::uint32_t middle = keys.first + keys.size() / 2;
        if (word_at(middle, depth) < least_word)
            keys.first = middle + 1;
        else
            keys.end = middle;
    }
    return keys.first;
}

void merge_ranges(std::vector<KeyRange> &ranges)
{
    std::ranges::sort(ranges, {}, &KeyRange::first);
    std::size_t count = 0;
    for (const KeyRange range : ranges) {
        if (count > 0 && range.first <= ranges[count - 1].end)
            ranges[count - 1].end = std::max(ranges[count - 1].end, range.end);
        else if (!range.empty())
            ranges[count++] = range;
    }
    ranges.resize(count);
}

} // namespace kest::index
