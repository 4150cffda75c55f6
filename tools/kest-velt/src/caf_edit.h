#pragma once
// CAF files and their information chunk.
#include "caller_stream.h"
#include "media_report.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> caf_edit(const CallerStream &stream, const JsonValue *edits);

} // namespace kest::velt
