#pragma once
// The frames of ID3v2 tags in all their forms: ID3v2.2, unsynchronised, grouped, with flags.

#include "velt/result.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace kest::velt {

inline std::uint8_t byte_at(std::string_view bytes, std::size_t at)
{
    return static_cast<std::uint8_t>(bytes[at]);
}

struct LegacyFrame
{
    std::string id, body;
    std::uint8_t status = 0, format = 0;
};

/// Cuts the first frame off `rest`.
Result<LegacyFrame> take_legacy_frame(std::string_view &rest, int version);
/// Brings the frame into the ordinary layout and answers what was done to get there. `number` names the frame in that;
/// `unsynchronised` tells that the whole tag is, and the frame's own flag need not say so.
Result<std::vector<std::string>> normalize_legacy_frame(LegacyFrame &frame, std::size_t number, int version,
                                                        bool unsynchronised);

Result<std::string> id3_unsync_decode(std::string_view bytes);
/// What an ID3v2.2 frame is called today, or nothing.
std::optional<std::string_view> id3v22_frame_id(std::string_view id);
std::string encode_legacy_frame(std::string_view id, std::string_view body, std::uint8_t status_flags,
                                std::uint8_t format_flags, int version);

} // namespace kest::velt
