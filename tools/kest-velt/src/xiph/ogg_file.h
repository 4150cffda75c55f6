#pragma once
// The header pages of an Ogg file: Vorbis, Opus or Speex.
#include "support/caller_stream.h"
#include "xiph/vorbis_comments.h"

namespace kest::velt {

enum class OggKind { Vorbis, Opus, Speex };

/// What the first packet of a stream announces, from its first 8 bytes.
std::optional<OggKind> ogg_kind(std::span<const std::uint8_t> packet);

struct OggFile
{
    VorbisComments tag;
    Bytes comment_prefix, comment_trailer; ///< what else stands in the packet of the comments

    // Only where everything was read that an edit rewrites:
    std::vector<Bytes> packets; ///< that follow the comments on the same pages
    std::uint64_t start = 0;    ///< of the pages on which all this stands
    std::uint64_t end = 0;
    std::uint32_t serial = 0;
    std::uint32_t first_page = 0, page_count = 0;
};

enum class OggRead { Comments, ForEditing };

Result<OggFile> read_ogg(const CallerStream &stream, std::uint64_t start, OggKind kind, OggRead extent);

/// Writes the edited tag of a file that was read for editing.
Status write_ogg(const CallerStream &stream, const OggFile &file, bool pictures_changed);

} // namespace kest::velt
