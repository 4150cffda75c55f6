#pragma once

#include "velt/result.h"

#include <span>

namespace kest::velt {

// Positions in the DSDIFF file before an edit

struct DffSoundChunk
{
    std::uint64_t start; ///< of the chunk's 12-byte header
    std::uint64_t size;  ///< of its payload
};

struct DffReplacement
{
    std::uint64_t position, old_length, new_length;
};

/// Chapters may point at bytes of the sound. Makes those of the ID3 tag about to be written point at the same sound
/// after the edit. After a failure the tag must not be used.
Status dff_chapter_relocate(Bytes &tag, std::span<const DffSoundChunk> sound,
                            std::span<const DffReplacement> replacements);

} // namespace kest::velt
