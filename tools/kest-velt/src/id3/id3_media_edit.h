#pragma once
// Edits of the ID3v2 tag in MPEG, AAC, WAV and AIFF files. TagLib only reads these: when it saves a tag, it drops the
// frames that it takes for outdated or cannot read.
#include "media/media_detect.h"
#include "media/media_edit.h"

namespace kest::velt {

/// The file's tag with its frames as an edit finds them, in the ordinary layout.
Result<Bytes> tidy_id3_tag(const CallerStream &stream, FileType type);

/// Frames that the edit does not name keep their bytes; a file without a safe place for the tag is refused before the
/// first byte is written. `has_tag` tells whether the reader found one.
Status write_id3_media(const CallerStream &stream, FileType type, bool has_tag, const MediaEdit &edit);

} // namespace kest::velt
