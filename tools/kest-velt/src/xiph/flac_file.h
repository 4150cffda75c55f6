#pragma once
// The metadata blocks of a FLAC file.
#include "media/media_report.h"
#include "support/caller_stream.h"
#include "xiph/vorbis_comments.h"

namespace kest::velt {

struct FlacBlock
{
    std::uint8_t type;
    std::uint64_t start; ///< of its header
    std::uint32_t size;  ///< without its header
    bool is_picture = false;
};

struct FlacFile
{
    std::vector<FlacBlock> blocks;
    std::uint64_t audio_start = 0;
    std::optional<VorbisComments> tag;
};

enum class FlacRead {
    Comments,
    Pictures,  ///< as many as a read-back may show
    ForEditing ///< all of them, as an edit may remove those that are too many
};

/// `start` is where "fLaC" stands. Reads comments and pictures only, and skips everything else.
Result<FlacFile> read_flac(const CallerStream &stream, std::uint64_t start, FlacRead extent);

/// Writes `tag` in place of the file's comments, and its pictures where they changed.
Status write_flac(const CallerStream &stream, const FlacFile &file, const VorbisComments &tag, bool pictures_changed);

} // namespace kest::velt
