#pragma once
// TAK files carry an APEv2 tag behind their sound.
#include "support/caller_stream.h"
#include "velt/json_value.h"

namespace kest::velt {

struct TakFacts
{
    std::uint64_t native_audio_end = 0;
    std::uint64_t ape_offset = 0, ape_size = 0; ///< of no size when there is no tag
    bool id3v1_follows = false;
};

/// Walks the metadata blocks of the stream and checks that the tag lies behind the sound.
Result<TakFacts> tak_inspect(const CallerStream &stream);

/// The read-back of the tag with the facts added.
JsonValue tak_report_json(JsonValue ape_read_back, const TakFacts &facts);

} // namespace kest::velt
