#include "api/core_handle.h"
#include "search/word_cache.h"

#include <algorithm>
#include <limits>
#include <utility>

using namespace kest::core;

/// The folded file names of one library generation on their way into a cache.
struct kest_common_cache_snapshot
{
    std::vector<std::string> fileNames;
    std::shared_ptr<CommonFilenameWordCache> cache;
    std::shared_ptr<CommonFilenameWordCache> replacedCache;
    std::shared_ptr<CommonFilenameWordCache> retiredCache;
    std::uint64_t libraryGeneration = 0;
    std::uint64_t snapshotSerial = 0;
    std::size_t expectedSongCount = 0;
    bool reserved = false;
    bool built = false;
    bool installed = false;

    bool fits(const kest_core &core) const
    {
        return core.libraryGeneration == libraryGeneration && core.snapshotSerial == snapshotSerial &&
               core.state.songList().size() == expectedSongCount;
    }
};

namespace {

std::uint64_t saturatedSum(std::uint64_t a, std::uint64_t b)
{
    return a + b < a ? std::numeric_limits<std::uint64_t>::max() : a + b;
}

void keepCounts(kest_core &core)
{
    if (core.commonCache) {
        core.commonCacheHits = saturatedSum(core.commonCacheHits, core.commonCache->hits());
        core.commonCacheMisses = saturatedSum(core.commonCacheMisses, core.commonCache->misses());
    }
}

/// What a question about the installed cache answers; 0 without one.
template <typename Question>
auto askCache(kest_core *core, Question question)
{
    using Answer = decltype(question(*core->commonCache));
    return answer(core, Answer{}, [&] { return core->commonCache ? question(*core->commonCache) : Answer{}; });
}

} // namespace

namespace kest::core {

void retireCommonCache(kest_core &core)
{
    keepCounts(core);
    if (core.commonCache)
        core.retiredCommonCache = std::move(core.commonCache);
}

} // namespace kest::core

kest_common_cache_snapshot *kest_common_cache_snapshot_create(kest_core *core)
{
    return answer(core, static_cast<kest_common_cache_snapshot *>(nullptr), [=] {
        auto snapshot = std::make_unique<kest_common_cache_snapshot>();
        snapshot->expectedSongCount = core->state.songList().size();
        snapshot->libraryGeneration = core->libraryGeneration;
        snapshot->retiredCache = std::move(core->retiredCommonCache);
        if (++core->snapshotSerial == 0)
            core->snapshotSerial = 1;
        snapshot->snapshotSerial = core->snapshotSerial;
        return snapshot.release();
    });
}

void kest_common_cache_snapshot_release_previous(kest_common_cache_snapshot *snapshot)
{
    if (!snapshot)
        return;
    snapshot->replacedCache.reset();
    snapshot->retiredCache.reset();
}

int kest_common_cache_snapshot_reserve(kest_common_cache_snapshot *snapshot)
{
    if (!snapshot || snapshot->built)
        return 0;
    try {
        snapshot->fileNames.reserve(snapshot->expectedSongCount);
        snapshot->reserved = true;
        return 1;
    } catch (...) {
        return 0;
    }
}

int kest_common_cache_snapshot_copy_songs(kest_core *core, kest_common_cache_snapshot *snapshot, int chunk)
{
    if (!snapshot || !snapshot->reserved || snapshot->built)
        return -1;
    return answer(core, -1, [=] {
        if (!snapshot->fits(*core))
            return -1;
        const SearchTexts &texts = core->state.library()->searchTexts();
        const std::size_t copied = snapshot->fileNames.size();
        const std::size_t wanted = chunk < 1 ? 500 : std::min(chunk, 16000);
        const std::size_t count = std::min(wanted, snapshot->expectedSongCount - copied);
        for (std::size_t i = copied; i < copied + count; ++i)
            snapshot->fileNames.emplace_back(texts.fileName(i));
        return static_cast<int>(count);
    });
}

int kest_common_cache_snapshot_build(kest_common_cache_snapshot *snapshot, int word_limit)
{
    if (!snapshot)
        return 0;
    const int wanted = word_limit < 1 ? kest_core_default_common_cache_word_limit() : word_limit;
    const std::size_t limit =
        std::clamp(wanted, kest_core_min_common_cache_word_limit(), kest_core_max_common_cache_word_limit());
    if (!snapshot->built) {
        if (!snapshot->reserved || snapshot->fileNames.size() != snapshot->expectedSongCount)
            return 0;
        snapshot->cache = CommonFilenameWordCache::build(snapshot->fileNames, limit);
        snapshot->fileNames = {};
        snapshot->built = true;
    }
    return snapshot->cache && snapshot->cache->wordLimit() == limit;
}

int kest_common_cache_install(kest_core *core, kest_common_cache_snapshot *snapshot)
{
    if (!snapshot || !snapshot->cache || snapshot->installed)
        return 0;
    return answer(core, 0, [=] {
        if (!snapshot->fits(*core))
            return 0;
        keepCounts(*core);
        snapshot->replacedCache = std::exchange(core->commonCache, snapshot->cache);
        snapshot->installed = true;
        return 1;
    });
}

void kest_common_cache_snapshot_destroy(kest_common_cache_snapshot *snapshot)
{
    delete snapshot;
}

int kest_common_cache_ready(kest_core *core)
{
    return askCache(core, [](const auto &) { return 1; });
}

int kest_common_cache_word_count(kest_core *core)
{
    return askCache(core, [](const auto &cache) { return static_cast<int>(cache.entries().size()); });
}

int kest_common_cache_word_limit(kest_core *core)
{
    return askCache(core, [](const auto &cache) { return static_cast<int>(cache.wordLimit()); });
}

uint64_t kest_common_cache_reference_count(kest_core *core)
{
    return askCache(core, [](const auto &cache) { return cache.referenceCount(); });
}

uint64_t kest_common_cache_resident_bytes(kest_core *core)
{
    return askCache(core, [](const auto &cache) { return cache.residentBytes(); });
}

double kest_common_cache_build_milliseconds(kest_core *core)
{
    return askCache(core, [](const auto &cache) { return cache.buildMilliseconds(); });
}

uint64_t kest_common_cache_hits(kest_core *core)
{
    return answer(core, uint64_t{0}, [=] {
        return saturatedSum(core->commonCacheHits, core->commonCache ? core->commonCache->hits() : 0);
    });
}

uint64_t kest_common_cache_misses(kest_core *core)
{
    return answer(core, uint64_t{0}, [=] {
        return saturatedSum(core->commonCacheMisses, core->commonCache ? core->commonCache->misses() : 0);
    });
}
