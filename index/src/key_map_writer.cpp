#include "index/key_map_writer.h"

#include "key_spelling.h"

#include <algorithm>
#include <deque>

namespace kest::index {
namespace {

/// Writes the tables and sums them up.
class TableWriter
{
public:
    explicit TableWriter(OutputFile &file, const KeyMapHeader &header) : m_file(file) { add(std::span(&header, 1)); }

    template <class T>
    void add(std::span<const T> table)
    {
        const std::string_view bytes(reinterpret_cast<const char *>(table.data()), table.size_bytes());
        const std::size_t whole = bytes.size() / checksum_block * checksum_block;
        write(bytes.substr(0, whole));
        if (whole < bytes.size()) {
            std::array<char, checksum_block> last = {};
            std::ranges::copy(bytes.substr(whole), last.begin());
            write({last.data(), last.size()});
        }
    }
    std::uint64_t checksum() const { return m_checksum.value(); }

private:
    void write(std::string_view blocks)
    {
        m_file.write(blocks);
        m_checksum.add(blocks);
    }

    OutputFile &m_file;
    Checksum m_checksum;
};

/// Level by level: every place waits with the words that run through it.
std::vector<LetterNode> letter_tree(std::string_view text, std::span<const std::uint32_t> word_starts)
{
    const auto size_of = [&](std::uint32_t word) { return word_starts[word + 1] - word_starts[word]; };
    const auto letter_of = [&](std::uint32_t word, std::uint32_t depth) { return text[word_starts[word] + depth]; };
    struct Place
    {
        std::uint32_t first, end, depth;
    };
    std::deque<Place> waiting = {{0, static_cast<std::uint32_t>(word_starts.size() - 1), 0}};
    std::vector<LetterNode> nodes(1);
    for (std::size_t at = 0; !waiting.empty(); ++at) {
        auto [first, end, depth] = waiting.front();
        waiting.pop_front();
        if (first < end && size_of(first) == depth)
            nodes[at].word = ++first;
        nodes[at].children = static_cast<std::uint32_t>(nodes.size());
        while (first < end) {
            const char letter = letter_of(first, depth);
            std::uint32_t next = first;
            while (next < end && letter_of(next, depth) == letter)
                ++next;
            nodes[at].symbols |= std::uint64_t{1} << symbol_of(letter);
            nodes.emplace_back();
            waiting.push_back({first, next, depth + 1});
            first = next;
        }
    }
    return nodes;
}

} // namespace

KeyMapWriter::KeyMapWriter(std::span<const std::string> words)
    : m_words(words)
    , m_first_keys(m_words.size() + 1)
    , m_further_starts(1)
{}

void KeyMapWriter::add(std::span<const std::uint32_t> words)
{
    ++m_first_keys[words[0] + 1];
    m_seconds.push_back(words.size() > 1 ? words[1] + 1 : 0);
    for (const std::uint32_t word : words.subspan(std::min<std::size_t>(2, words.size())))
        m_further_words.push_back(word + 1);
    m_further_starts.push_back(static_cast<std::uint32_t>(m_further_words.size()));
}

void KeyMapWriter::write(OutputFile &file)
{
    std::string text;
    std::vector<std::uint32_t> word_starts = {0};
    for (const std::string &word : m_words) {
        text += spelled(word);
        word_starts.push_back(static_cast<std::uint32_t>(text.size()));
    }
    for (std::size_t word = 1; word < m_first_keys.size(); ++word)
        m_first_keys[word] += m_first_keys[word - 1];
    const std::vector<LetterNode> tree = letter_tree(text, word_starts);

    header.letters = tree.size();
    header.text_size = text.size();
    header.words = m_words.size();
    header.keys = m_seconds.size();
    header.further_words = m_further_words.size();
    header.tracks = media_stamps.size();
    header.checksum = 0;

    TableWriter tables(file, header);
    tables.add(std::span<const LetterNode>(tree));
    tables.add(std::span<const char>(text));
    for (const auto *table : {&word_starts, &m_first_keys, &m_seconds, &m_further_starts, &m_further_words})
        tables.add(std::span<const std::uint32_t>(*table));
    for (const auto *table : {&posting_offsets, &track_offsets})
        tables.add(std::span<const std::uint64_t>(*table));
    tables.add(std::span<const MediaStamp>(media_stamps));
    header.checksum = tables.checksum();
    file.overwrite_start({reinterpret_cast<const char *>(&header), sizeof header});
}

} // namespace kest::index
