#pragma once
// APEv2 tags at the end of Monkey's Audio, Musepack, WavPack and TAK files.
#include "media/media_report.h"
#include "support/caller_stream.h"

namespace kest::velt {

/// Where the tag stands; of no length when the file has none. Only an ID3v1 tag may follow it.
struct ApePlace
{
    std::uint64_t offset = 0, size = 0;
    bool id3v1_follows = false;
};
Result<ApePlace> find_ape_tag(const CallerStream &stream);

/// The read-back, after the edits where given. `file_type` is the name that the report shows.
Result<JsonValue> ape_edit(const CallerStream &stream, std::string_view file_type, const JsonValue *edits);

} // namespace kest::velt
