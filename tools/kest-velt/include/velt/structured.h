#pragma once
// Structured documents: a JSON value stored or sent as JSON or as GCF text, whichever the reader finds.

#include "velt/json_value.h"
#include "velt/result.h"

namespace kest::velt {

inline constexpr std::uint64_t largest_document = 64u << 20;

/// What a document may be written as. The numbers are those of the C interface.
enum class Format : std::uint32_t { Json, Gcf, Shorter };

/// Reads a document in either form. The limit holds for the text and for the JSON it stands for. With
/// `Texts::Borrowed` the value points into `bytes` where it can.
Result<JsonValue> decode_structured(std::string_view bytes, std::uint64_t limit, Texts texts = Texts::Copied);

Result<std::string> encode_structured(const JsonValue &value, Format format);

} // namespace kest::velt
