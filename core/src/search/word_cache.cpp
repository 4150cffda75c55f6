#include "search/word_cache.h"

#include "library/media_types.h"
#include "search/word_matcher.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdlib>
#include <exception>
#include <functional>
#include <limits>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <unordered_map>
#include <utility>

namespace kest::core {
namespace {

constexpr std::size_t songsPerChunk = 2048;
constexpr std::size_t mostWorkers = 8;
constexpr std::size_t longestWord = 48;
constexpr std::size_t mostWordsPerName = 128;
constexpr std::size_t wordTableBytes = 128 * 1024 * 1024;
constexpr std::size_t keptWordBytes = 524287; // bounds the matcher's size
constexpr std::uint64_t mostReferences = 8 * 1024 * 1024;

using Names = std::span<const std::string>;

struct TextHash : std::hash<std::string_view>
{
    using is_transparent = void;
};
using WordCounts = std::unordered_map<std::string, std::uint32_t, TextHash, std::equal_to<>>;

class WordTable
{
public:
    void add(std::string_view word, std::uint32_t count)
    {
        const auto known = m_counts.find(word);
        if (known != m_counts.end()) {
            known->second += count;
            return;
        }
        if ((m_bytes += word.size() + 64) > wordTableBytes)
            throw std::length_error("The file names have too many words");
        m_counts.emplace(word, count);
    }

    void add(const WordTable &other)
    {
        for (const auto &[word, count] : other.m_counts)
            add(word, count);
    }

    const WordCounts &counts() const { return m_counts; }

private:
    WordCounts m_counts;
    std::size_t m_bytes = 0;
};

std::size_t workersFor(std::size_t songs)
{
    if (songs < 2 * songsPerChunk)
        return 1;
    std::uint32_t wanted = 0;
    if (const char *setting = std::getenv("KEST_COMMON_CACHE_WORKERS")) {
        const std::string_view text = setting;
        const auto [end, failure] = std::from_chars(text.begin(), text.end(), wanted);
        if (failure != std::errc() || end != text.end())
            wanted = 0;
    }
    if (wanted == 0)
        wanted = std::max(std::thread::hardware_concurrency(), 1u);
    return std::min({songs / songsPerChunk, std::size_t{wanted}, mostWorkers});
}

/// Runs work(0) to work(count - 1) side by side and throws the first failure when all have ended.
void runWorkers(std::size_t count, const std::function<void(std::size_t, const std::stop_token &)> &work)
{
    if (count == 1) {
        work(0, {});
        return;
    }
    std::mutex lock;
    std::exception_ptr failure;
    std::stop_source others;
    {
        std::vector<std::jthread> workers;
        workers.reserve(count);
        const auto run = [&](std::size_t worker) {
            try {
                work(worker, others.get_token());
            } catch (...) {
                others.request_stop();
                const std::scoped_lock guard(lock);
                if (!failure)
                    failure = std::current_exception();
            }
        };
        try {
            for (std::size_t worker = 0; worker < count; ++worker)
                workers.emplace_back(run, worker);
        } catch (...) {
            others.request_stop();
            throw;
        }
    }
    if (failure)
        std::rethrow_exception(failure);
}

/// The distinct words of a file name, for one worker that reads name after name.
class WordSplitter
{
public:
    const std::vector<std::string_view> &split(std::string_view fileName)
    {
        const std::string_view text = fileName.substr(0, fileName.rfind('.'));
        m_words.clear();
        std::size_t taken = 0;
        for (std::size_t start = 0; start < text.size();) {
            std::size_t end = start;
            while (end < text.size() && wordSymbol(text[end]) != notInWord)
                ++end;
            if (end > start && end - start <= longestWord) {
                if (++taken > mostWordsPerName)
                    throw std::length_error("A file name has too many words");
                m_words.push_back(text.substr(start, end - start));
            }
            start = end + 1;
        }
        std::ranges::sort(m_words);
        const auto repeated = std::ranges::unique(m_words);
        m_words.erase(repeated.begin(), repeated.end());
        return m_words;
    }

private:
    std::vector<std::string_view> m_words;
};

WordTable countWords(Names names, std::size_t workers)
{
    std::vector<WordTable> tables(workers);
    std::atomic<std::size_t> nextChunk = 0;
    runWorkers(workers, [&](std::size_t worker, const std::stop_token &stop) {
        WordSplitter splitter;
        while (!stop.stop_requested()) {
            const std::size_t begin = nextChunk++ * songsPerChunk;
            if (begin >= names.size())
                return;
            for (const std::string &name : names.subspan(begin, std::min(songsPerChunk, names.size() - begin))) {
                for (const std::string_view word : splitter.split(name))
                    tables[worker].add(word, 1);
            }
        }
    });
    WordTable merged = std::move(tables.front());
    for (std::size_t worker = 1; worker < workers; ++worker)
        merged.add(std::exchange(tables[worker], {}));
    return merged;
}

/// The most common words first, words of equal count in alphabetical order.
std::vector<std::string> rankWords(const WordCounts &counts, std::size_t limit)
{
    using Ranked = std::pair<std::uint32_t, std::string_view>;
    std::vector<Ranked> ranked;
    ranked.reserve(counts.size());
    for (const auto &[word, count] : counts)
        ranked.emplace_back(count, word);
    const auto kept = ranked.begin() + static_cast<std::ptrdiff_t>(std::min(limit, ranked.size()));
    std::partial_sort(ranked.begin(), kept, ranked.end(), [](const Ranked &a, const Ranked &b) {
        return a.first != b.first ? a.first > b.first : a.second < b.second;
    });

    std::vector<std::string> words;
    std::size_t bytes = 0;
    for (auto word = ranked.begin(); word != kept && (bytes += word->second.size()) <= keptWordBytes; ++word)
        words.emplace_back(word->second);
    return words;
}

/// The plain search reads extensions too. It finds "mp3" in every name, so words out of media extensions are left to
/// it (see lookup) and these extensions need not be read here.
std::string_view matchedPart(std::string_view fileName)
{
    return isMediaExtension(fileName) ? withoutExtension(fileName) : fileName;
}

/// Calls found(word, song) once for every word that a song's name contains, songs in ascending order.
template <typename Found>
void matchSongs(Names names, const WordMatcher &matcher, std::size_t words, std::size_t begin, std::size_t end,
                const std::stop_token &stop, Found found)
{
    std::vector<std::uint32_t> lastSong(words, std::numeric_limits<std::uint32_t>::max());
    for (std::size_t i = begin; i < end && !stop.stop_requested(); ++i) {
        const auto song = static_cast<std::uint32_t>(i);
        matcher.match(matchedPart(names[i]), [&](std::uint32_t word) {
            if (std::exchange(lastSong[word], song) != song)
                found(word, song);
        });
    }
}

std::vector<CommonWordEntry> collectSongs(Names names, std::vector<std::string> words, std::size_t workers)
{
    const auto rangeStart = [&](std::size_t worker) { return worker * names.size() / workers; };
    std::vector<std::vector<std::uint32_t>> counts(workers, std::vector<std::uint32_t>(words.size()));
    {
        const WordMatcher matcher(words);
        runWorkers(workers, [&](std::size_t worker, const std::stop_token &stop) {
            matchSongs(names, matcher, words.size(), rangeStart(worker), rangeStart(worker + 1), stop,
                       [&own = counts[worker]](std::uint32_t word, std::uint32_t) { ++own[word]; });
        });
    }

    std::vector<CommonWordEntry> entries;
    std::uint64_t references = 0;
    for (std::size_t word = 0; word < words.size(); ++word) {
        std::uint32_t songs = 0;
        for (std::vector<std::uint32_t> &own : counts)
            songs += std::exchange(own[word], songs); // from here on the place where the worker begins to write
        if ((references += songs) > mostReferences)
            break;
        entries.push_back({words[word], std::vector<std::uint32_t>(songs)});
    }

    words.resize(entries.size());
    const WordMatcher matcher(words);
    runWorkers(workers, [&](std::size_t worker, const std::stop_token &stop) {
        matchSongs(names, matcher, words.size(), rangeStart(worker), rangeStart(worker + 1), stop,
                   [&, &next = counts[worker]](std::uint32_t word, std::uint32_t song) {
                       entries[word].songIndexes[next[word]++] = song;
                   });
    });
    std::ranges::sort(entries, {}, &CommonWordEntry::word);
    return entries;
}

} // namespace

std::shared_ptr<CommonFilenameWordCache> CommonFilenameWordCache::build(Names fileNames, std::size_t wordLimit)
{
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    if (fileNames.size() >= std::numeric_limits<std::uint32_t>::max())
        return nullptr;
    try {
        const std::size_t workers = workersFor(fileNames.size());
        auto cache = std::make_shared<CommonFilenameWordCache>();
        cache->m_wordLimit = wordLimit;
        cache->m_songCount = fileNames.size();
        cache->m_entries =
            collectSongs(fileNames, rankWords(countWords(fileNames, workers).counts(), wordLimit), workers);
        for (const CommonWordEntry &entry : cache->m_entries)
            cache->m_referenceCount += entry.songIndexes.size();
        cache->m_buildMilliseconds = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
        return cache;
    } catch (const std::exception &) {
        return nullptr;
    }
}

const std::vector<std::uint32_t> *CommonFilenameWordCache::lookup(std::string_view word)
{
    const auto isPartOf = [word](std::string_view extension) { return extension.find(word) != std::string_view::npos; };
    if (!word.empty() && std::ranges::any_of(mediaExtensions(), isPartOf))
        return nullptr;
    const auto found = std::ranges::lower_bound(m_entries, word, {}, &CommonWordEntry::word);
    if (found == m_entries.end() || found->word != word) {
        ++m_misses;
        return nullptr;
    }
    ++m_hits;
    return &found->songIndexes;
}

std::uint64_t CommonFilenameWordCache::residentBytes() const
{
    std::uint64_t bytes = 56 * m_entries.size() + 4 * m_referenceCount;
    for (const CommonWordEntry &entry : m_entries)
        bytes += entry.word.size();
    return bytes;
}

} // namespace kest::core
