#include "search/song_search.h"

#include "library/media_types.h"
#include "library/providers.h"
#include "search/find_text.h"
#include "support/paths.h"
#include "support/text.h"
#include "text/folded.h"

#include <algorithm>
#include <unordered_set>

namespace kest::core {
namespace {

/// Stands between the fields of a song. No query holds it, so no match reaches over it.
constexpr char fieldEnd = '\n';

/// A bit of its own for each of the 32 characters, 0 for any other.
std::uint32_t punctuationBit(char byte)
{
    struct Range
    {
        char first, last;
    };
    int bit = 0;
    for (const Range range : {Range{'!', '/'}, Range{':', '@'}, Range{'[', '`'}, Range{'{', '~'}}) {
        if (byte >= range.first && byte <= range.last)
            return std::uint32_t{1} << (bit + byte - range.first);
        bit += range.last - range.first + 1;
    }
    return 0;
}

std::uint32_t punctuationOf(std::string_view text)
{
    std::uint32_t bits = 0;
    for (const char byte : text)
        bits |= punctuationBit(byte);
    return bits;
}

std::array<std::uint32_t, 4> punctuationOf(const Song &song)
{
    std::array<std::uint32_t, 4> fields;
    const auto at = [&](SearchField field) -> std::uint32_t & { return fields[static_cast<std::size_t>(field)]; };
    const KaraokeProvider *provider = findKaraokeProvider(song.karaokeProvider);
    at(SearchField::title) = punctuationOf(song.title);
    at(SearchField::artist) = punctuationOf(song.artist);
    at(SearchField::fileName) = punctuationOf(fileNameOf(song.path));
    at(SearchField::all) = at(SearchField::title) | at(SearchField::artist) | at(SearchField::fileName) |
                           (provider ? punctuationOf(provider->name) : 0);
    return fields;
}

/// Nobody in a hurry types it: "dont stop", "ymca" and "simon and garfunkel" are meant to find "Don't Stop", "Y.M.C.A."
/// and "Simon & Garfunkel". A media file's extension stays apart from its name.
void leaveOutPunctuation(std::string &folded, std::size_t from = 0)
{
    const std::string_view text = std::string_view(folded).substr(from);
    const std::string_view name = isMediaExtension(text) ? withoutExtension(text) : text;
    std::string kept;
    kept.reserve(text.size());
    for (const char byte : name) {
        if (byte == '&')
            kept += "and";
        else if (punctuationBit(byte) == 0)
            kept += byte;
    }
    kept += text.substr(name.size());
    folded.replace(from, std::string::npos, kept);
}

void addField(std::string &texts, std::string_view field)
{
    const std::size_t start = texts.size();
    text::appendFolded(texts, field);
    leaveOutPunctuation(texts, start);
    std::replace(texts.begin() + static_cast<std::ptrdiff_t>(start), texts.end(), fieldEnd, ' ');
    texts += fieldEnd;
}

std::string fileNameText(const Song &song)
{
    std::string text;
    addField(text, fileNameOf(song.path));
    return text;
}

std::string detailsText(const Song &song)
{
    std::string text;
    addField(text, song.artist);
    addField(text, song.title);
    if (!song.karaokeProvider.empty()) {
        addField(text, song.karaokeProvider);
        if (const KaraokeProvider *provider = findKaraokeProvider(song.karaokeProvider))
            addField(text, provider->name);
    }
    return text;
}

std::string_view fieldAt(std::string_view text, int number)
{
    for (; number > 0; --number)
        text.remove_prefix(text.find(fieldEnd) + 1);
    return text.substr(0, text.find(fieldEnd));
}

std::array<char, 4> providerOf(const Song &song)
{
    std::array<char, 4> code = {};
    song.karaokeProvider.copy(code.data(), code.size());
    return code;
}

bool contains(std::string_view text, std::string_view word)
{
    return findText(text, word) != std::string_view::npos;
}

/// What words as they were typed are looked for in.
std::string typedTexts(const Song &song, SearchField field)
{
    std::string texts;
    const auto add = [&texts](std::string_view text) {
        texts += text;
        texts += '\0'; // no word holds it, so no match reaches over it
    };
    const bool all = field == SearchField::all;
    if (all || field == SearchField::fileName)
        add(fileNameOf(song.path));
    if (all || field == SearchField::artist)
        add(song.artist);
    if (all || field == SearchField::title)
        add(song.title);
    if (all) {
        add(song.karaokeProvider);
        if (const KaraokeProvider *provider = findKaraokeProvider(song.karaokeProvider))
            add(provider->name);
    }
    return lowerAscii(std::move(texts));
}

/// Each once: a phone may send one a hundred times, and every song is asked for every word.
std::vector<std::string> wordsOf(std::string_view text)
{
    std::vector<std::string> words;
    std::unordered_set<std::string_view> known;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find(' ', start), text.size());
        const std::string_view word = text.substr(start, end - start);
        if (!word.empty() && known.insert(word).second)
            words.emplace_back(word);
        start = end + 1;
    }
    return words;
}

/// Nothing is left of "!!!".
bool isLeftOut(std::string_view word)
{
    std::string folded = text::folded(word);
    leaveOutPunctuation(folded);
    return trimBlanks(folded).empty();
}

/// "love.m" may mean the end of "love.mp3", where the point stays.
bool reachesIntoExtension(std::string_view word)
{
    const std::string folded = text::folded(word);
    const std::string begun = folded.substr(folded.rfind('.') + 1);
    return begun.size() < folded.size() && !begun.empty() &&
           std::ranges::any_of(
               mediaExtensions(), [&](std::string_view extension) { return extension.starts_with(begun); });
}

} // namespace

SearchQuery SearchQuery::parse(std::string_view query)
{
    const std::string folded = trimmedText(text::folded(query));
    SearchQuery parsed{.text = folded, .words = {}, .typed = lowerAscii(trimmedText(std::string(query)))};
    leaveOutPunctuation(parsed.text);
    parsed.text = trimmedText(std::move(parsed.text));
    if (parsed.text.empty()) // "?" is no wish for every song
        parsed.text = folded;
    parsed.words = wordsOf(parsed.text);

    parsed.typedWords = wordsOf(parsed.typed);
    const auto others = std::ranges::partition(parsed.typedWords, isLeftOut);
    const auto leftOut = others.begin() - parsed.typedWords.begin();
    if (leftOut > 0 && leftOut == std::ssize(parsed.typedWords))
        parsed.reading = alone;
    else if (std::ranges::any_of(parsed.typedWords, reachesIntoExtension) || !isValidUtf8(query))
        parsed.reading = always;
    else if (leftOut > 0)
        parsed.reading = forAnyWord;
    return parsed;
}

bool SearchQuery::matchesAsTyped(const Song &song, std::uint32_t punctuation, SearchField field, WordMode mode) const
{
    std::string texts; // made when a word needs them
    const auto isHeld = [&](std::string_view word) {
        const std::uint32_t wanted = punctuationOf(word);
        if ((wanted & ~punctuation) != 0 || (wanted != 0 && word.size() == 1))
            return (wanted & ~punctuation) == 0;
        if (texts.empty())
            texts = typedTexts(song, field);
        return contains(texts, word);
    };
    return mode == WordMode::anyWord ? std::ranges::any_of(typedWords, isHeld)
                                     : std::ranges::all_of(typedWords, isHeld);
}

bool SearchQuery::continues(const SearchQuery &earlier) const
{
    return text.starts_with(earlier.text) && typed.starts_with(earlier.typed);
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

void SearchTexts::Column::makeRoom(std::string_view text)
{
    starts.reserve(songsPerBlock);
    texts.reserve(texts.size() + text.size());
}

void SearchTexts::Column::append(std::string_view text)
{
    starts.push_back(static_cast<std::uint32_t>(texts.size()));
    texts += text;
}

void SearchTexts::Column::replace(std::size_t song, std::string_view text)
{
    const std::string_view known = textOf(song);
    if (known == text)
        return;
    const auto growth = static_cast<std::uint32_t>(text.size() - known.size());
    texts.replace(starts[song], known.size(), text);
    for (std::size_t later = song + 1; later < starts.size(); ++later)
        starts[later] += growth;
}

std::string_view SearchTexts::Column::textOf(std::size_t song) const
{
    const std::size_t end = song + 1 < starts.size() ? starts[song + 1] : texts.size();
    return std::string_view(texts).substr(starts[song], end - starts[song]);
}

std::size_t SearchTexts::Column::firstWith(std::string_view word, std::size_t from) const
{
    if (from >= starts.size())
        return starts.size();
    const std::size_t place = findText(texts, word, starts[from]);
    if (place == std::string_view::npos)
        return starts.size();
    while (from + 1 < starts.size() && starts[from + 1] <= place)
        ++from;
    return from;
}

bool SearchTexts::Block::holds(std::size_t song, std::string_view word, SearchField field) const
{
    switch (field) {
    case SearchField::fileName:
        return contains(fileNames.textOf(song), word);
    case SearchField::artist:
        return contains(fieldAt(details.textOf(song), 0), word);
    case SearchField::title:
        return contains(fieldAt(details.textOf(song), 1), word);
    default:
        return contains(fileNames.textOf(song), word) || contains(details.textOf(song), word);
    }
}

bool SearchTexts::Block::matches(std::size_t song, const SearchQuery &query, SearchField field, WordMode mode) const
{
    const auto held = [&](const std::string &word) { return holds(song, word, field); };
    return query.words.empty() || (mode == WordMode::anyWord ? std::ranges::any_of(query.words, held)
                                                             : std::ranges::all_of(query.words, held));
}

void SearchTexts::append(const Song &song)
{
    const std::string fileName = fileNameText(song);
    const std::string details = detailsText(song);
    if (m_blocks.empty() || m_blocks.back().size() == songsPerBlock)
        m_blocks.emplace_back();
    Block &block = m_blocks.back();
    block.fileNames.makeRoom(fileName);
    block.details.makeRoom(details);
    block.providers.reserve(songsPerBlock);
    block.punctuation.reserve(songsPerBlock);
    // Nothing can fail from here on, so the columns stay in step.
    block.fileNames.append(fileName);
    block.details.append(details);
    block.providers.push_back(providerOf(song));
    block.punctuation.push_back(punctuationOf(song));
}

void SearchTexts::replace(std::size_t position, const Song &song)
{
    Block &block = m_blocks[position / songsPerBlock];
    const std::size_t index = position % songsPerBlock;
    block.fileNames.replace(index, fileNameText(song));
    block.details.replace(index, detailsText(song));
    block.providers[index] = providerOf(song);
    block.punctuation[index] = punctuationOf(song);
}

std::uint32_t SearchTexts::punctuation(std::size_t position, SearchField field) const
{
    return m_blocks[position / songsPerBlock].punctuation[position % songsPerBlock][static_cast<std::size_t>(field)];
}

std::string_view SearchTexts::fileName(std::size_t position) const
{
    return fieldAt(m_blocks[position / songsPerBlock].fileNames.textOf(position % songsPerBlock), 0);
}

std::string_view SearchTexts::providerCode(std::size_t position) const
{
    const std::array<char, 4> &code = m_blocks[position / songsPerBlock].providers[position % songsPerBlock];
    return {code.begin(), std::ranges::find(code, '\0')};
}

bool SearchTexts::matches(std::size_t position, const SearchQuery &query, SearchField field, WordMode mode) const
{
    return m_blocks[position / songsPerBlock].matches(position % songsPerBlock, query, field, mode);
}

void SearchTexts::search(const SearchQuery &query, SearchField field, WordMode mode,
                         const std::function<bool(std::size_t)> &found) const
{
    // Whatever matches holds one of these words: any word, or the longest one, which is the rarest as a rule.
    std::vector<std::string> words = query.words;
    std::ranges::sort(words, {}, &std::string::size);
    if (mode == WordMode::allWords && words.size() > 1)
        words.erase(words.begin(), words.end() - 1);
    const bool isPartOfColumn = field == SearchField::artist || field == SearchField::title;
    const bool mustCheck = isPartOfColumn || words.size() < query.words.size();

    struct Lead
    {
        std::string_view word;
        Column Block::*column;
        std::size_t next; ///< the next song in the block with this word
    };
    std::vector<Lead> leads;
    for (const std::string &word : words) {
        if (!isPartOfColumn)
            leads.push_back({word, &Block::fileNames, 0});
        if (field != SearchField::fileName)
            leads.push_back({word, &Block::details, 0});
    }

    for (std::size_t first = 0; const Block &block : m_blocks) {
        for (Lead &lead : leads)
            lead.next = (block.*lead.column).firstWith(lead.word, 0);
        const auto nextSong = [&](std::size_t from) {
            std::size_t nearest = leads.empty() ? from : block.size();
            for (Lead &lead : leads) {
                if (lead.next < from)
                    lead.next = (block.*lead.column).firstWith(lead.word, from);
                if (lead.next == from)
                    return from;
                nearest = std::min(nearest, lead.next);
            }
            return nearest;
        };
        for (std::size_t song = nextSong(0); song < block.size(); song = nextSong(song + 1)) {
            if ((!mustCheck || block.matches(song, query, field, mode)) && !found(first + song))
                return;
        }
        first += block.size();
    }
}

} // namespace kest::core
