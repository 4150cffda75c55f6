#pragma once
// ASF files, better known as WMA and WMV.
#include "caller_stream.h"
#include "media_report.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> asf_edit(const CallerStream &stream, const JsonValue *edits);

} // namespace kest::velt
