#include "core_handle.h"

namespace kest::core {

void retireCommonCache(kest_core &core)
{
    if (core.commonCache)
        core.retiredCommonCache = std::move(core.commonCache);
}

} // namespace kest::core

kest_common_cache_snapshot *kest_common_cache_snapshot_create(kest_core *)
{
    return nullptr;
}

void kest_common_cache_snapshot_release_previous(kest_common_cache_snapshot *) {}

int kest_common_cache_snapshot_reserve(kest_common_cache_snapshot *)
{
    return 0;
}

int kest_common_cache_snapshot_copy_songs(kest_core *, kest_common_cache_snapshot *, int)
{
    return -1;
}

int kest_common_cache_snapshot_build(kest_common_cache_snapshot *, int)
{
    return 0;
}

int kest_common_cache_install(kest_core *, kest_common_cache_snapshot *)
{
    return 0;
}

void kest_common_cache_snapshot_destroy(kest_common_cache_snapshot *) {}

int kest_common_cache_ready(kest_core *)
{
    return 0;
}

int kest_common_cache_word_count(kest_core *)
{
    return 0;
}

int kest_common_cache_word_limit(kest_core *)
{
    return 0;
}

uint64_t kest_common_cache_reference_count(kest_core *)
{
    return 0;
}

uint64_t kest_common_cache_resident_bytes(kest_core *)
{
    return 0;
}

double kest_common_cache_build_milliseconds(kest_core *)
{
    return 0.0;
}

uint64_t kest_common_cache_hits(kest_core *)
{
    return 0;
}

uint64_t kest_common_cache_misses(kest_core *)
{
    return 0;
}
