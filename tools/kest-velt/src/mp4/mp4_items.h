#pragma once
// The item list of an MP4 file: one atom an item. Atoms that no edit touches keep their bytes.
#include "media/media_edit.h"
#include "support/byte_reader.h"

namespace kest::velt {

extern const TagFormat mp4_format;

struct Mp4Atom
{
    std::string_view name;
    std::span<const std::uint8_t> body;
    std::span<const std::uint8_t> whole; ///< with its header
};
/// Nothing at the end, and from the first damaged atom on.
std::optional<Mp4Atom> take_atom(ByteReader &reader);
Bytes write_atom(std::string_view name, std::span<const std::uint8_t> body);

struct Mp4Items
{
    MediaTag tag;
    std::vector<CustomEntry> custom;
};
Mp4Items read_mp4_items(std::span<const std::uint8_t> list);
Result<Bytes> edit_mp4_items(std::span<const std::uint8_t> list, const MediaEdit &edit);

} // namespace kest::velt
