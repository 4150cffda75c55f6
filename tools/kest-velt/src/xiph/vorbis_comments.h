#pragma once
// Vorbis comment blocks, the tags of FLAC and Ogg files. Comments keep their order and spelling.
#include "media/media_edit.h"
#include "support/byte_reader.h"

namespace kest::velt {

struct VorbisComment
{
    std::string text;        ///< "NAME=value" as stored, which need not be UTF-8
    bool is_picture = false; ///< already among the pictures

    /// Empty when the text names nothing.
    std::string_view name() const;
    std::string_view value() const;
};

struct VorbisPicture : TagPicture
{
    // As told by the picture itself.
    std::uint32_t width = 0, height = 0, depth = 0, colours = 0;

    bool operator==(const VorbisPicture &) const = default;
};

struct VorbisComments
{
    std::string vendor;
    std::vector<VorbisComment> comments;
    std::vector<VorbisPicture> pictures;
};

extern const TagFormat vorbis_format;
std::string reserved_vorbis_name(const ItemNames &names);

/// Reads a block with the pictures that stand among its comments, and leaves what follows it.
Result<VorbisComments> parse_vorbis_comments(ByteReader &reader);
Bytes write_vorbis_comments(const VorbisComments &block);

/// The picture structure of FLAC, which Ogg files carry as a base64 comment.
std::optional<VorbisPicture> parse_vorbis_picture(std::span<const std::uint8_t> block);
Bytes write_vorbis_picture(const VorbisPicture &picture);
VorbisComment vorbis_picture_comment(const VorbisPicture &picture);

MediaTag vorbis_tag(const VorbisComments &block);
/// The comments that no common field stands for, grouped by name.
std::vector<CustomEntry> vorbis_custom_entries(const VorbisComments &block);

void apply_media_edit(VorbisComments &block, const MediaEdit &edit);
/// Refuses a block that no file could hold.
Status check_vorbis_size(const VorbisComments &block);

/// The item that a comment of this name is, ignoring case.
std::optional<ItemKey> vorbis_item_key(std::string_view name);

} // namespace kest::velt
