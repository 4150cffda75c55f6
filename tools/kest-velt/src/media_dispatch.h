#pragma once
// Which handler a media file goes to.
#include "caller_stream.h"
#include "media_report.h"

namespace kest::velt {

/// The read-back of a media file, after `edits` (a structured document) where given.
Result<JsonValue> media_dispatch(const CallerStream &stream, std::optional<std::span<const std::uint8_t>> edits,
                                 Artwork artwork = Artwork::Read);

} // namespace kest::velt
