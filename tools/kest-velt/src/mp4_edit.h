#pragma once
// MP4 files and their item list.
#include "caller_stream.h"
#include "media_report.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> mp4_edit(const CallerStream &stream, const JsonValue *edits, Artwork artwork = Artwork::Read);

} // namespace kest::velt
