#pragma once
// The edit document: what it may ask of a tag, and what is left to write once everything is checked.
#include "media/media_tag.h"
#include "velt/json_value.h"

#include <span>

namespace kest::velt {

/// A checked edit. What the document sends back as it was read is no change.
struct MediaEdit
{
    MediaTag tag;                 ///< as it shall be
    std::vector<ItemKey> changed; ///< items to write anew from `tag`
    bool pictures_changed = false;
    std::vector<CustomEntry> custom; ///< names to write anew; without values they go

    bool changes_anything() const { return !changed.empty() || pictures_changed || !custom.empty(); }
    /// `changed` for formats that write a number and its total as one item, named by the number.
    std::vector<ItemKey> changed_items() const;
    bool changes_custom(std::string_view name) const;
};

Result<MediaEdit> check_media_edit(const JsonValue &document, const TagFormat &format, const MediaTag &tag,
                                   std::span<const CustomEntry> custom);

} // namespace kest::velt
