#include "song_search.h"

#include "find_text.h"
#include "paths.h"
#include "providers.h"
#include "text.h"

#include <algorithm>

namespace kest::core {
namespace {

/// Stands between the fields of a song. No query holds it, so no match reaches over it.
constexpr char fieldEnd = '\n';

void addField(std::string &texts, std::string_view field)
{
    for (const char byte : field)
        texts += byte == fieldEnd ? ' ' : byte >= 'A' && byte <= 'Z' ? static_cast<char>(byte + ('a' - 'A')) : byte;
    texts += fieldEnd;
}

/// File name, artist, title, provider code and provider name.
std::string textsOf(const Song &song)
{
    std::string texts;
    addField(texts, fileNameOf(song.path));
    addField(texts, song.artist);
    addField(texts, song.title);
    if (!song.karaokeProvider.empty()) {
        addField(texts, song.karaokeProvider);
        if (const KaraokeProvider *provider = findKaraokeProvider(song.karaokeProvider))
            addField(texts, provider->name);
    }
    return texts;
}

std::string_view fieldAt(std::string_view texts, int number)
{
    for (; number > 0; --number)
        texts.remove_prefix(texts.find(fieldEnd) + 1);
    return texts.substr(0, texts.find(fieldEnd));
}

} // namespace

SearchQuery SearchQuery::parse(std::string query)
{
    SearchQuery parsed{lowerAscii(trimmedText(std::move(query))), {}};
    for (std::size_t start = 0; start < parsed.text.size();) {
        const std::size_t end = std::min(parsed.text.find(' ', start), parsed.text.size());
        if (end > start)
            parsed.words.push_back(parsed.text.substr(start, end - start));
        start = end + 1;
    }
    return parsed;
}

bool queryMentionsProvider(const SearchQuery &query)
{
    return std::ranges::any_of(query.words, [](const std::string &word) {
        return !normalizeProviderCode(word).empty() ||
               std::ranges::any_of(karaokeProviders(), [&](const KaraokeProvider &provider) {
                   return lowerAscii(std::string(provider.code)).find(word) != std::string::npos ||
                          lowerAscii(std::string(provider.name)).find(word) != std::string::npos;
               });
    });
}

SearchTexts::Entry SearchTexts::entryOf(const Song &song, std::string_view texts, std::uint32_t start)
{
    Entry entry{start, static_cast<std::uint32_t>(texts.find(fieldEnd)), {}};
    song.karaokeProvider.copy(entry.provider.data(), entry.provider.size());
    return entry;
}

void SearchTexts::append(const Song &song)
{
    const std::string texts = textsOf(song);
    if (m_blocks.empty() || m_blocks.back().entries.size() == songsPerBlock)
        m_blocks.emplace_back();
    Block &block = m_blocks.back();
    block.entries.reserve(songsPerBlock);
    const Entry entry = entryOf(song, texts, static_cast<std::uint32_t>(block.texts.size()));
    block.texts += texts;
    block.entries.push_back(entry);
}

void SearchTexts::replace(std::size_t position, const Song &song)
{
    Block &block = m_blocks[position / songsPerBlock];
    const std::size_t index = position % songsPerBlock;
    const std::string texts = textsOf(song);
    const std::string_view known = block.textOf(index);
    if (known == texts)
        return;
    Entry &entry = block.entries[index];
    const auto growth = static_cast<std::uint32_t>(texts.size() - known.size());
    block.texts.replace(entry.start, known.size(), texts);
    entry = entryOf(song, texts, entry.start);
    for (std::size_t later = index + 1; later < block.entries.size(); ++later)
        block.entries[later].start += growth;
}

std::string_view SearchTexts::providerCode(std::size_t position) const
{
    const std::array<char, 4> &code = m_blocks[position / songsPerBlock].entries[position % songsPerBlock].provider;
    return {code.begin(), std::ranges::find(code, '\0')};
}

std::string_view SearchTexts::Block::textOf(std::size_t entry) const
{
    const std::size_t end = entry + 1 < entries.size() ? entries[entry + 1].start : texts.size();
    return std::string_view(texts).substr(entries[entry].start, end - entries[entry].start);
}

bool SearchTexts::Block::holds(std::size_t entry, std::string_view word, SearchField field) const
{
    std::string_view text = textOf(entry);
    if (field == SearchField::fileName)
        text = text.substr(0, entries[entry].fileNameBytes);
    else if (field != SearchField::all)
        text = fieldAt(text, field == SearchField::artist ? 1 : 2);
    return findText(text, word) != std::string_view::npos;
}

/// The first entry from `from` on whose field holds the word; the number of entries when there is none.
std::size_t SearchTexts::Block::firstWith(std::string_view word, SearchField field, std::size_t from) const
{
    while (from < entries.size()) {
        const std::size_t place = findText(texts, word, entries[from].start);
        if (place == std::string_view::npos)
            break;
        while (from + 1 < entries.size() && entries[from + 1].start <= place)
            ++from;
        const bool inFileName = place < entries[from].start + entries[from].fileNameBytes;
        if (field == SearchField::all || (field == SearchField::fileName ? inFileName : holds(from, word, field)))
            return from;
        ++from;
    }
    return entries.size();
}

bool SearchTexts::matches(const Block &block, std::size_t entry, const SearchQuery &query, SearchField field,
                          WordMode mode)
{
    const auto holds = [&](const std::string &word) { return block.holds(entry, word, field); };
    return query.words.empty() || (mode == WordMode::anyWord ? std::ranges::any_of(query.words, holds)
                                                             : std::ranges::all_of(query.words, holds));
}

bool SearchTexts::matches(std::size_t position, const SearchQuery &query, SearchField field, WordMode mode) const
{
    return matches(m_blocks[position / songsPerBlock], position % songsPerBlock, query, field, mode);
}

void SearchTexts::search(const SearchQuery &query, SearchField field, WordMode mode,
                         const std::function<bool(std::size_t)> &found) const
{
    // Whatever matches holds one of these words: any word, or the longest one, which is the rarest as a rule.
    std::vector<std::string> leads = query.words;
    if (mode == WordMode::allWords && leads.size() > 1)
        leads = {std::ranges::max(query.words, {}, &std::string::size)};

    std::vector<std::size_t> next(leads.size());
    for (std::size_t first = 0; const Block &block : m_blocks) {
        for (std::size_t i = 0; i < leads.size(); ++i)
            next[i] = block.firstWith(leads[i], field, 0);
        for (std::size_t entry = 0;; ++entry) {
            for (std::size_t i = 0; i < leads.size(); ++i) {
                if (next[i] < entry)
                    next[i] = block.firstWith(leads[i], field, entry);
            }
            if (!leads.empty())
                entry = std::ranges::min(next);
            if (entry >= block.entries.size())
                break;
            const bool complete = mode == WordMode::anyWord || query.words.size() < 2;
            if ((complete || matches(block, entry, query, field, mode)) && !found(first + entry))
                return;
        }
        first += block.entries.size();
    }
}

} // namespace kest::core
