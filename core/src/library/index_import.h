#pragma once
#include "show/records.h"

#include <string>
#include <vector>

namespace kest::core {

/// The tracks of one published index generation as songs without ids, in file order. Throws std::runtime_error with a
/// text for the operator when a file is missing, cut off or unreadable.
std::vector<Song> readIndexTracks(const std::string &indexFolder);

} // namespace kest::core
