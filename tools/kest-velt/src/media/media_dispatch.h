#pragma once
// Which handler a media file goes to.
#include "media/media_report.h"
#include "support/caller_stream.h"

namespace kest::velt {

/// The read-back of a media file, after `edits` (a structured document) where given.
Result<JsonValue> media_dispatch(const CallerStream &stream, std::optional<std::span<const std::uint8_t>> edits,
                                 Artwork artwork = Artwork::Read);

} // namespace kest::velt
