#pragma once
// CAF files and their information chunk.
#include "media/media_report.h"
#include "support/caller_stream.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> caf_edit(const CallerStream &stream, const JsonValue *edits);

} // namespace kest::velt
