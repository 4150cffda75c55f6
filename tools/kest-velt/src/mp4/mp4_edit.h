#pragma once
// MP4 files and their item list.
#include "media/media_report.h"
#include "support/caller_stream.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> mp4_edit(const CallerStream &stream, const JsonValue *edits, Artwork artwork = Artwork::Read);

} // namespace kest::velt
