#pragma once

#include "build_index.h"

#include <cstdint>
#include <optional>

namespace kest::indexer {

/// Keeps an index root current. Only one watch at a time can hold a root.
class IndexWatch
{
public:
    IndexWatch(std::vector<std::string> media_roots, std::filesystem::path index_root);
    IndexWatch(const IndexWatch &) = delete;
    IndexWatch &operator=(const IndexWatch &) = delete;
    ~IndexWatch();

    /// Builds a new generation, publishes it and removes old ones. A media root that is away, such as a drive, keeps
    /// its songs while there is another one to look at.
    Result<BuildResult> sweep();

private:
    Status lock();

    std::vector<std::string> m_media_roots;
    std::filesystem::path m_index_root;
    int m_lock = -1;
};

/// Sweeps again and again and reports each sweep on standard output. Ends with the process: with code 0 on SIGTERM.
[[noreturn]] void watch_index(std::vector<std::string> media_roots, std::filesystem::path index_root,
                              std::uint64_t interval_seconds);

} // namespace kest::indexer
