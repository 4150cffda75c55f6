#pragma once
// ID3v2 tags as other programs leave them, taken apart for an edit. Nothing is judged here: what is no frame is handed
// on as it is.

#include "velt/id3_tag.h"

namespace kest::velt {

struct LooseId3Frame
{
    std::string id, body;
    std::uint8_t status = 0, format = 0;
};

struct LooseId3Tag
{
    int version = 4; ///< 3 for ID3v2.2 too, whose frames have their later names
    /// Without unsynchronisation; without group mark and length unless compressed or encrypted. None is empty.
    std::vector<LooseId3Frame> frames;
    /// Litter in the padding, a frame that is cut off, or sound that the tag's size takes in.
    std::string rest;
};

/// `bytes` begins at the tag; what follows it there counts as its rest.
Result<LooseId3Tag> read_loose_id3(std::span<const std::uint8_t> bytes);

/// The first bytes of what the frame says, even if it is compressed; nothing when nobody can read it.
std::optional<std::string> loose_id3_opening(const LooseId3Frame &frame, int version);

} // namespace kest::velt
