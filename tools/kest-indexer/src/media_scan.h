#pragma once

#include "index/index_rows.h"
#include "index/key_map_format.h"
#include "index/media_index.h"

#include <string>
#include <vector>

namespace kest::indexer {

using index::Failure;
using index::FileStamp;
using index::IndexTrack;
using index::MediaStamp;
using index::Result;
using velt::Status;

/// For each media root. A folder beyond these is no music collection.
struct ScanLimits
{
    std::size_t depth = 64, folders = 100'000, entries = 1'000'000, songs = 500'000;
};

/// A song as the scan found it.
struct MediaFile
{
    std::string path;
    bool may_have_cdg = false; ///< the folder has a CD+G file of that name, perhaps in other letters
    std::string_view cdg_extension = {};
    MediaStamp stamp;
};

/// A path as reports show it: with U+FFFD for what is not UTF-8.
std::string replace_invalid_utf8(std::string_view text);
/// The roots as absolute paths without links.
Result<std::vector<std::string>> canonical_roots(const std::vector<std::string> &media_roots);
struct FoundMedia
{
    std::vector<MediaFile> files;      ///< each once, in byte order of the paths
    std::vector<std::string> unlisted; ///< folders below the roots that could not be listed
};
/// Every song below the roots whose path is UTF-8. Links are not followed. A root that cannot be listed is a failure.
Result<FoundMedia> find_media_files(const std::vector<std::string> &canonical_roots, const ScanLimits &limits = {});
/// Looks for CD+G files and reads the provider tags, with several threads. Files that are as `previous` knows them are
/// not opened.
void inspect_media_files(std::vector<MediaFile> &files, const index::MediaIndex *previous);
/// Adds the songs below a root that is away as the previous generation has them.
void keep_media_files(std::vector<MediaFile> &files, const std::string &root, const index::MediaIndex &previous);

/// Artist, title and provider of a song, from its name and its tags.
IndexTrack name_track(const MediaFile &file);
/// The file's name without its extension.
std::string file_stem(const MediaFile &file);

} // namespace kest::indexer
