#pragma once

#include "index/media_index.h"

#include <string>

namespace kest::indexer {

/// The keys of which a normalised query, in any of its orders, is at most `distance` edits away.
index::Result<std::vector<index::KeyRange>> search_index(const index::KeyMap &keys, const std::string &query,
                                                         std::uint32_t distance);

/// Searches an index and gives the report of the `search` command.
index::Result<std::string> search_report(const std::string &index, const std::string &query, std::uint32_t distance);

/// Builds an index of the folder for this one measurement and prints the report of the `bench` command.
velt::Status print_bench_report(const std::string &media_root);

} // namespace kest::indexer
