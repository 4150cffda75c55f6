#pragma once
// ASF files, better known as WMA and WMV.
#include "media/media_report.h"
#include "support/caller_stream.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> asf_edit(const CallerStream &stream, const JsonValue *edits);

} // namespace kest::velt
