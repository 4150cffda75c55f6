#pragma once
// A tag as read-backs show it and edits change it, whatever the format of the file.
#include "media/media_keys.h"
#include "velt/result.h"

#include <optional>
#include <string>

namespace kest::velt {

struct TagItem
{
    ItemKey key;
    std::string text;
    bool is_text = true; ///< false for links and binary values, whose text is not shown
};

struct TagPicture
{
    std::string mime;
    std::uint8_t type = 0; ///< as numbered by the attached pictures of ID3v2
    std::string description;
    Bytes data;

    bool operator==(const TagPicture &) const = default;
};

struct MediaTag
{
    std::vector<TagItem> items;
    std::vector<TagPicture> pictures;

    void add(ItemKey key, std::string text) { items.push_back({key, std::move(text)}); }
    /// "3/12" becomes a number and its total.
    void add_numbered(ItemKey number, std::string_view text);
    void remove(ItemKey key);
    /// The text of the first item of this key; nothing when that item is no text.
    const std::string *first_text(ItemKey key) const;
    std::vector<std::string> texts(ItemKey key) const;
    /// A number and its total as "3/12".
    std::string numbered(ItemKey number) const;
};

/// What counts the tracks, discs or movements that this number is one of.
std::optional<ItemKey> total_of(ItemKey number);

/// A name outside the common model with its texts, spelled as stored.
struct CustomEntry
{
    std::string name;
    std::vector<std::string> values;
    bool read_only = false; ///< for reasons beyond its name and values
};

/// What a tag format can hold, as read-backs tell it and edits obey it.
struct TagFormat
{
    std::string_view tag_type;
    std::string_view custom_name_style;
    std::string_view ItemNames::*names;
    std::string (*reserved_name)(const ItemNames &names); ///< that no custom entry may take; may be empty
    ItemKey bpm = item_key("Bpm");
    bool custom_entries = true;
    bool several_values = true;
    bool custom_ignores_case = true;
    bool artwork = true;
    Status (*check_custom_name)(std::string_view name) = nullptr;

    bool holds(ItemKey key) const;
    ItemKey key_of(const CommonField &field) const { return field.key == item_key("Bpm") ? bpm : field.key; }
};

/// A common field as one text, as read-backs show it.
std::string common_text(const MediaTag &tag, const CommonField &field, const TagFormat &format);

/// Texts from damaged files with U+FFFD for what is no UTF-8, so that a report stays readable.
std::string readable_utf8(std::string_view text);

} // namespace kest::velt
