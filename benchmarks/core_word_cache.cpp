// The filename word cache of 500,000 songs: 8 workers against one, and both must build the same cache.
#include "benchmarks/sample_songs.h"
#include "core/src/search/word_cache.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

using namespace kest::core;

int main()
{
    const std::vector<std::string> names = sampleFileNames(500000);
    setenv("KEST_COMMON_CACHE_WORKERS", "1", 1);
    const auto one = CommonFilenameWordCache::build(names, 25000);
    setenv("KEST_COMMON_CACHE_WORKERS", "8", 1);
    const auto eight = CommonFilenameWordCache::build(names, 25000);
    if (!one || !eight)
        return 1;
    const bool same = std::ranges::equal(one->entries(), eight->entries(), [](const auto &a, const auto &b) {
        return a.word == b.word && a.songIndexes == b.songIndexes;
    });
    std::printf("%zu words, %llu references, one worker %.0f ms, eight workers %.0f ms: %.2f of the time, %s result\n",
                one->entries().size(), static_cast<unsigned long long>(one->referenceCount()), one->buildMilliseconds(),
                eight->buildMilliseconds(), eight->buildMilliseconds() / one->buildMilliseconds(),
                same ? "the same" : "ANOTHER");
    return same ? 0 : 1;
}
