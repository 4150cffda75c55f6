#include "song_keys.h"

#include "index/search_key.h"
#include "velt/provider.h"

#include <algorithm>
#include <array>
#include <compare>
#include <future>
#include <numeric>

namespace kest::indexer {
namespace {

using Word = std::uint32_t;

constexpr std::size_t shortest_key = 2; // in bytes
constexpr std::size_t portions = 4;

/// A key of one song. The words are stored with 1 added, so that a key stands before those that go on.
struct Entry
{
    Word first, second;
    std::uint32_t rest; ///< where the further words begin; a 0 ends them
    std::uint32_t song;
};

/// Some of the keys, small enough to be sorted in memory.
class Portion
{
public:
    explicit Portion(std::size_t size) { m_entries.reserve(size); }

    void add(std::span<const Word> words, std::uint32_t song)
    {
        Entry entry{words[0] + 1, words.size() > 1 ? words[1] + 1 : 0, 0, song};
        if (words.size() > 2) {
            entry.rest = static_cast<std::uint32_t>(m_rest.size());
            for (const Word word : words.subspan(2))
                m_rest.push_back(word + 1);
            m_rest.push_back(0);
        }
        m_entries.push_back(entry);
    }

    bool empty() const { return m_entries.empty(); }

    void sort()
    {
        std::ranges::sort(m_entries, [this](const Entry &a, const Entry &b) {
            const auto order = compare(a, b);
            return order != 0 ? order < 0 : a.song < b.song;
        });
    }

    template <class Function>
    void visit(const Function &visitor) const
    {
        std::vector<Word> words;
        std::vector<std::uint32_t> songs;
        for (auto entry = m_entries.begin(); entry != m_entries.end();) {
            const Entry &key = *entry;
            songs.clear();
            for (; entry != m_entries.end() && compare(key, *entry) == 0; ++entry)
                if (songs.empty() || songs.back() != entry->song)
                    songs.push_back(entry->song);
            words.assign(1, key.first - 1);
            if (key.second)
                words.push_back(key.second - 1);
            for (const Word *word = &m_rest[key.rest]; *word; ++word)
                words.push_back(*word - 1);
            visitor(words, songs);
        }
    }

private:
    std::strong_ordering compare(const Entry &a, const Entry &b) const
    {
        if (a.first != b.first)
            return a.first <=> b.first;
        if (a.second != b.second)
            return a.second <=> b.second;
        const Word *x = &m_rest[a.rest], *y = &m_rest[b.rest];
        while (x != y && *x == *y && *x)
            ++x, ++y;
        return *x <=> *y;
    }

    std::vector<Entry> m_entries;
    std::vector<Word> m_rest = {0};
};

} // namespace

void SongKeys::add(const index::IndexTrack &track, std::string_view file_stem)
{
    const Text title = text_of(track.title), stem = text_of(file_stem);
    add_index_key(title, Order::AsWritten);
    if (!track.provider.empty()) {
        add_index_key(text_of(track.provider), Order::AsWritten);
        for (const velt::JsonValue &provider : velt::provider_catalog().find("providers")->items())
            if (provider.find("code")->string() == track.provider)
                add_index_key(text_of(provider.find("name")->string()), Order::AsWritten);
    }
    if (!track.artist.empty()) {
        const Text artist = text_of(track.artist);
        Text name = artist, turned = title;
        name.insert(name.end(), title.begin(), title.end());
        turned.insert(turned.end(), artist.begin(), artist.end());
        if (name != stem)
            add_index_key(name, Order::Any);
        add_index_key(turned, Order::AsWritten);
    }
    add_index_key(stem, Order::Any);
    m_texts.push_back(0);
}

SongKeys::Text SongKeys::text_of(std::string_view text)
{
    const std::string key = index::normalize_index_key(text);
    Text words;
    for (const std::string_view word : index::split_words(key))
        words.push_back(number_of(word));
    return words;
}

bool SongKeys::is_long_enough(std::span<const Word> key) const
{
    return key.size() > 1 || (key.size() == 1 && m_words[key[0]].size() >= shortest_key);
}

void SongKeys::add_index_key(const Text &text, Order order)
{
    if (!is_long_enough(text))
        return;
    m_texts.push_back(static_cast<Word>(text.size() * 2 + (order == Order::Any)));
    m_texts.insert(m_texts.end(), text.begin(), text.end());
}

Word SongKeys::number_of(std::string_view word)
{
    if (m_words.size() * 2 >= m_slots.size()) {
        m_slots.assign(std::max<std::size_t>(1024, m_slots.size() * 2), no_word);
        for (Word number = 0; number < m_words.size(); ++number)
            slot_of(m_words[number]) = number;
    }
    Word &slot = slot_of(word);
    if (slot == no_word) {
        slot = static_cast<Word>(m_words.size());
        m_words.emplace_back(word);
    }
    return slot;
}

/// Where the word's number stands in the hash table, or would stand.
Word &SongKeys::slot_of(std::string_view word)
{
    const std::size_t mask = m_slots.size() - 1;
    std::size_t slot = std::hash<std::string_view>()(word) & mask;
    while (m_slots[slot] != no_word && m_words[m_slots[slot]] != word)
        slot = (slot + 1) & mask;
    return m_slots[slot];
}

void SongKeys::sort_words()
{
    std::vector<Word>().swap(m_slots);
    std::vector<Word> order(m_words.size()), places(m_words.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [this](Word number) -> const std::string & { return m_words[number]; });
    std::vector<std::string> sorted(m_words.size());
    for (Word place = 0; place < order.size(); ++place) {
        places[order[place]] = place;
        sorted[place] = std::move(m_words[order[place]]);
    }
    m_words = std::move(sorted);
    for (std::size_t at = 0; at < m_texts.size(); ++at)
        for (Word count = m_texts[at] / 2; count > 0; --count) {
            ++at;
            m_texts[at] = places[m_texts[at]];
        }
}

/// Calls the visitor with the words of each key and its song, in any order and some of them repeatedly.
template <class Function>
void SongKeys::visit_unsorted(const Function &visitor) const
{
    std::uint32_t song = 0;
    std::vector<Word> distinct;
    for (std::size_t at = 0; at < m_texts.size(); ++at) {
        const Word head = m_texts[at];
        if (head == 0) {
            ++song;
            continue;
        }
        const std::span words(&m_texts[at + 1], head / 2);
        at += words.size();
        visitor(words, song);
        if (head % 2 == 0 || words.size() == 1)
            continue;
        distinct.assign(words.begin(), words.end());
        std::ranges::sort(distinct);
        distinct.erase(std::ranges::unique(distinct).begin(), distinct.end());
        if (is_long_enough(distinct))
            visitor(std::span<const Word>(distinct), song);
        if (distinct.size() > index::most_paired_words)
            continue;
        for (std::size_t first = 0; first < distinct.size(); ++first)
            for (std::size_t second = first + 1; second < distinct.size(); ++second)
                visitor(std::span<const Word>(std::array{distinct[first], distinct[second]}), song);
    }
}

void SongKeys::visit(const Visitor &visitor) const
{
    std::vector<std::size_t> keys_of_word(m_words.size());
    std::size_t keys = 0;
    visit_unsorted([&](std::span<const Word> words, std::uint32_t) {
        ++keys_of_word[words[0]];
        ++keys;
    });
    Word end = 0;
    const auto next_portion = [&] {
        const Word first = end;
        std::size_t count = 0;
        while (end < m_words.size() && count <= keys / portions)
            count += keys_of_word[end++];
        Portion portion(count);
        visit_unsorted([&](std::span<const Word> words, std::uint32_t song) {
            if (words[0] >= first && words[0] < end)
                portion.add(words, song);
        });
        portion.sort();
        return portion;
    };
    // One portion is made while the one before it is handed over.
    Portion portion = next_portion();
    while (!portion.empty()) {
        auto next = std::async(std::launch::async, next_portion);
        portion.visit(visitor);
        portion = next.get();
    }
}

} // namespace kest::indexer
