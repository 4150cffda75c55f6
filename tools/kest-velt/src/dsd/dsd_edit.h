#pragma once
// DSF and DSDIFF files, whose ID3v2 tags are shown and edited in full: fields, pictures, lyrics and chapters.
#include "dsd/dff_chapters.h"
#include "support/caller_stream.h"
#include "velt/json_value.h"

namespace kest::velt {

/// The read-back, after the edits where given.
Result<JsonValue> dsf_edit(const CallerStream &stream, const JsonValue *edits);
Result<JsonValue> dff_edit(const CallerStream &stream, const JsonValue *edits);

} // namespace kest::velt
