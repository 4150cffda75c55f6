#pragma once
// Files whose tags are ID3v2 or Vorbis comments.
#include "media/media_detect.h"
#include "media/media_report.h"

namespace kest::velt {

/// Reads the tags, edits them where `edits` is given, and reports what the file then holds.
Result<JsonValue> vorbis_media(const CallerStream &stream, const DetectedFile &file, const JsonValue *edits,
                               Artwork artwork = Artwork::Read);
Result<JsonValue> id3_media(const CallerStream &stream, const DetectedFile &file, const JsonValue *edits);

} // namespace kest::velt
