#pragma once
// The read-back: the JSON report of what a file's tags say and of what an edit may change.
#include "media/media_tag.h"
#include "velt/json_value.h"

#include <span>

namespace kest::velt {

/// Refuses more pictures than a report may hold.
template <class Picture>
Status picture_bounds(const std::vector<Picture> &pictures)
{
    std::size_t bytes = 0;
    for (const Picture &picture : pictures)
        bytes += picture.data.size();
    if (pictures.size() > 64 || bytes > 16u << 20)
        return Failure{"Embedded artwork exceeds 64 pictures/16 MiB inspection bounds"};
    return Done{};
}

/// Whoever looks something up in thousands of files does without the pictures; "artwork" is then empty.
enum class Artwork { Read, Skip };

/// `tag` is null when the file carries none. Fails when the pictures exceed what a report may hold.
Result<JsonValue> media_read_back(const TagFormat &format, std::string_view file_type, const MediaTag *tag,
                                  std::span<const CustomEntry> custom, Artwork artwork = Artwork::Read);

/// One picture of a read-back; edits recognise the pictures they leave alone by it.
JsonValue picture_read_back(const TagPicture &picture, std::size_t index);

} // namespace kest::velt
