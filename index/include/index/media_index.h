#pragma once

#include "index/index_rows.h"
#include "index/key_map.h"

namespace kest::index {

/// One generation of the index.
struct MediaIndex
{
    std::string media_root;
    KeyMap keys;
    IndexRows postings; ///< by key number
    IndexRows tracks;
    std::string directory;
    bool as_written = false; ///< all files are those that the indexer wrote together
};

/// The generation folder that an index root points to; a folder without current.txt is one itself.
Result<std::filesystem::path> current_generation(const std::filesystem::path &index);
/// Loads the keys and rows of a generation folder.
Result<MediaIndex> load_generation(const std::filesystem::path &folder);
/// The same with the media root. Takes an index root or a generation folder.
Result<MediaIndex> load_media_index(const std::filesystem::path &index);

/// The path of a file of the index. Those below the media root are stored without it.
std::string join_media_path(const std::string &media_root, const std::string &path);

} // namespace kest::index
