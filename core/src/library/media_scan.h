#pragma once
#include "show/records.h"

#include <cstddef>
#include <string>
#include <vector>

/// Folders of media files become songs. Paths are UTF-8 texts.
namespace kest::core {

struct ScanLimits
{
    std::size_t depth = 64;
    std::size_t entries = 1'000'000;
    std::size_t folders = 100'000;
    std::size_t mediaFiles = 500'000;
};

/// The songs of a folder tree in path order, numbered from 1. Links inside the tree are not followed. Keeps sidecar
/// files on the way. Folders inside that only somebody else may read are skipped, and named to whoever asks. Throws
/// std::runtime_error with a text for the operator; the library then stays as it is.
std::vector<Song> scanMediaFolder(const std::string &folder, const ScanLimits &limits = {},
                                  std::vector<std::string> *unreadable = nullptr);

/// The song of one file, with id 0. The file need not exist.
Song songFromPath(const std::string &path);

/// The CD+G file that belongs to a media file, or nothing.
std::string resolveSongMedia(const std::string &mediaPath);

} // namespace kest::core
