#pragma once
// Older and more elaborate ID3v2 tags than the ordinary parser takes: ID3v2.2, unsynchronisation, extended headers,
// footers. They are shown, never changed: the review says what a conversion would do to them.

#include "id3/legacy_frames.h"
#include "velt/id3_tag.h"
#include "velt/json_value.h"

namespace kest::velt {

/// The length of the whole tag at the start of `bytes`, footer included; 0 when there is none. Needs the first 10 bytes
/// only.
Result<std::size_t> legacy_id3_header(std::span<const std::uint8_t> bytes);

/// The rich inspection of the tag in the ordinary layout, all read-only, with what was done to get there.
Result<JsonValue> legacy_review_json(std::span<const std::uint8_t> bytes);

struct LegacyReview
{
    Id3Tag tag; ///< in the ordinary layout
    int source_version = 0;
    std::uint8_t source_flags = 0;
    std::vector<std::string> notes;
    // One entry for each frame
    std::vector<std::string> source_frame_ids;
    std::vector<std::vector<std::string>> frame_normalization;
};
Result<LegacyReview> id3_legacy_review(std::span<const std::uint8_t> bytes);

} // namespace kest::velt
