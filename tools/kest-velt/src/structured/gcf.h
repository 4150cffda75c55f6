#pragma once
// GCF, the program's compact text form of JSON values: one line a member, arrays of objects as tables.

#include "velt/json_value.h"
#include "velt/result.h"

namespace kest::velt {

/// Empty when the text would be longer than the limit. Fails only for integers beyond the signed 64-bit range.
Result<std::string> encode_gcf(const JsonValue &value, std::uint64_t limit);

/// Reads a text that starts at "GCF" and is valid UTF-8. The limit counts the value's compact JSON. With
/// `Texts::Borrowed` the value points into `text` where it can.
Result<JsonValue> decode_gcf(std::string_view text, std::uint64_t limit, Texts texts = Texts::Copied);

} // namespace kest::velt
