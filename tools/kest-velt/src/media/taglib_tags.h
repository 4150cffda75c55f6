#pragma once
// Tags that TagLib reads and writes, in terms of our own model.
#include "media/media_tag.h"

#include <taglib/id3v2framefactory.h>
#include <taglib/id3v2tag.h>

#include <span>

namespace kest::velt {

/// ID3v2 tags in MPEG, AAC, WAV and AIFF files.
extern const TagFormat id3_format;

/// For the files to read: TagLib's own one changes the text of a genre such as "(17)".
TagLib::ID3v2::FrameFactory *frames_as_stored();

MediaTag tag_from_id3(const TagLib::ID3v2::Tag &tag);

/// Any other tag, as far as TagLib's common names go.
MediaTag tag_from_properties(const TagLib::Tag &tag);

std::string utf8(const TagLib::String &text);
TagLib::String taglib_text(std::string_view text);
Bytes bytes_of(const TagLib::ByteVector &data);
TagLib::ByteVector taglib_bytes(std::span<const std::uint8_t> bytes);

} // namespace kest::velt
