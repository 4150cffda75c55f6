#pragma once

#include "media_scan.h"

namespace kest::indexer {

struct BuildResult
{
    std::uint64_t tracks = 0, keys = 0;
    std::uint64_t index_bytes = 0; ///< of keys.fst
    double scan_ms = 0, build_ms = 0;
    std::vector<std::string> unlisted; ///< folders below the media roots that could not be read
};

/// Writes a whole generation of the index into the folder. Nothing is written before all songs are found. What has not
/// changed since the generation in `previous`, if any, is taken over from there, and so are the songs below `absent`
/// media roots.
Result<BuildResult> build_index(const std::vector<std::string> &media_roots, const std::filesystem::path &folder,
                                const std::filesystem::path &previous = {}, const ScanLimits &limits = {},
                                const std::vector<std::string> &absent = {});

} // namespace kest::indexer
