#pragma once

#include "velt/id3_tag.h"
#include "velt/json_value.h"

#include <set>

namespace kest::velt {

/// A complete new tag with the common fields of `edit` (field key and text; an empty text removes the field).
/// Edited frames come last; all others keep their order and bytes.
Result<Bytes> apply_id3_edits(const Id3Tag &tag, const JsonValue &edit);

/// Whether an edit of the comment replaces this COMM frame: comments with a descriptor belong to other programs.
Result<bool> is_plain_id3_comment(const Id3Frame &frame);

/// The frame body of a comment without descriptor.
std::string encode_id3_comment(std::string_view text, int version);
/// The bodies of TXXX and APIC frames.
std::string encode_id3_user_text(std::string_view description, std::span<const std::string> values, int version);
std::string encode_id3_picture(std::string_view mime, std::uint8_t type, std::string_view description,
                               std::span<const std::uint8_t> data, int version);

/// What an edit does to the frames it owns: some are left out, new ones are written behind all that stay.
struct Id3FramePlan
{
    std::set<std::size_t> dropped; ///< places in the tag's frames
    struct Frame
    {
        std::string id, body;
    };
    std::vector<Frame> added;
};

} // namespace kest::velt
