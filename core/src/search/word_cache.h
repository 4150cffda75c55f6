#pragma once
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace kest::core {

struct CommonWordEntry
{
    std::string word;                       ///< lower-case ASCII letters and digits
    std::vector<std::uint32_t> songIndexes; ///< library positions, ascending
};

/// For each of the most common words of a library's file names, the songs that a search for it would find. Nothing but
/// the counts of lookups changes after the build, so one cache serves all threads.
class CommonFilenameWordCache
{
public:
    /// Reads folded names. Uses up to 8 threads of its own; their number does not change the result. Answers null when
    /// the names ask for more memory than the cache is worth.
    static std::shared_ptr<CommonFilenameWordCache> build(std::span<const std::string> fileNames,
                                                          std::size_t wordLimit);

    /// The songs whose file names contain the folded word; null when the cache cannot tell.
    const std::vector<std::uint32_t> *lookup(std::string_view word);

    std::size_t wordLimit() const { return m_wordLimit; }
    std::size_t songCount() const { return m_songCount; }
    const std::vector<CommonWordEntry> &entries() const { return m_entries; } ///< sorted by word
    std::uint64_t referenceCount() const { return m_referenceCount; }
    std::uint64_t residentBytes() const;
    double buildMilliseconds() const { return m_buildMilliseconds; }
    std::uint64_t hits() const { return m_hits; }
    std::uint64_t misses() const { return m_misses; }

private:
    std::size_t m_wordLimit = 0;
    std::size_t m_songCount = 0;
    std::vector<CommonWordEntry> m_entries;
    std::uint64_t m_referenceCount = 0;
    double m_buildMilliseconds = 0;
    std::atomic<std::uint64_t> m_hits = 0;
    std::atomic<std::uint64_t> m_misses = 0;
};

} // namespace kest::core
