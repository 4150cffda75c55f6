#include "media/media_edit.h"
#include "media/free_metadata.h"
#include "media/media_report.h"
#include "velt/unicode.h"

namespace kest::velt {

namespace {

constexpr std::size_t longest_field = 65'536;
constexpr std::size_t most_new_picture_bytes = 16u << 20;

const CommonField *common_field(std::string_view name)
{
    const auto *field = std::ranges::find(common_fields, name, &CommonField::name);
    return field == common_fields.end() ? nullptr : field;
}

const JsonValue &member(const JsonValue &document, std::string_view key)
{
    static const JsonValue none = JsonValue::object();
    const JsonValue *value = document.find(key);
    return value ? *value : none;
}

Status check_shape(const JsonValue &document, const TagFormat &format)
{
    if (!document.is_object())
        return Failure{"Edits must be an object"};
    for (const JsonMember &entry : document.members())
        if (const auto key = entry.key();
            !common_field(key) && key != "__values" && key != "__custom" && key != "__artwork")
            return Failure{"Unknown metadata field"};
    for (const char *key : {"__values", "__custom"})
        if (!member(document, key).is_object())
            return Failure{std::string(key) + " must be an object"};
    if (!format.several_values && !member(document, "__values").empty())
        return Failure{"Multiple-value editing unavailable for this container"};
    if (!format.custom_entries && !member(document, "__custom").empty())
        return Failure{"Custom editing unavailable for this container"};
    return Done{};
}

Status set_common_field(MediaTag &tag, const CommonField &field, const TagFormat &format, std::string_view text)
{
    const ItemKey key = format.key_of(field);
    const auto total = total_of(key);
    tag.remove(key);
    if (field.name == "year")
        tag.remove(item_key("Year"));
    if (total)
        tag.remove(*total);
    if (text.empty())
        return Done{};
    if (!format.holds(key))
        return Failure{std::string(field.name) + " is not writable in this format"};
    if (total)
        tag.add_numbered(key, text);
    else
        tag.add(key, std::string(text));
    return Done{};
}

Status edit_common_fields(MediaTag &tag, const JsonValue &document, const TagFormat &format)
{
    const MediaTag before = tag;
    for (const CommonField &field : common_fields) {
        const JsonValue *value = document.find(field.name);
        if (!value || member(document, "__values").find(field.name))
            continue;
        if (!value->is_string())
            return Failure{"Fields must be strings"};
        const std::string_view text = value->string();
        if (text == common_text(before, field, format))
            continue;
        if (text.size() > longest_field || text.find('\0') != text.npos)
            return Failure{"Invalid metadata field"};
        if (auto set = set_common_field(tag, field, format, text); !set)
            return set;
    }
    return Done{};
}

Status edit_value_lists(MediaTag &tag, const JsonValue &lists, const TagFormat &format)
{
    for (const JsonMember &entry : lists.members()) {
        const CommonField *field = common_field(entry.key());
        if (!field || !field->may_be_list)
            return Failure{"Unknown multiple-value field"};
        auto values = validate_custom_values(entry.value);
        if (!values)
            return values.failure();
        const ItemKey key = format.key_of(*field);
        if (tag.texts(key) == *values)
            continue;
        if (!format.holds(key))
            return Failure{"Multiple-value field is unavailable"};
        tag.remove(key);
        for (std::string &value : *values)
            tag.add(key, std::move(value));
    }
    return Done{};
}

Status edit_pictures(MediaTag &tag, const JsonValue &artwork, const TagFormat &format)
{
    if (!artwork.is_array())
        return Failure{"Artwork must be an array"};
    std::vector<JsonValue> shown;
    for (std::size_t i = 0; i < tag.pictures.size(); ++i)
        shown.push_back(picture_read_back(tag.pictures[i], i));
    if (std::ranges::equal(artwork.items(), shown))
        return Done{};
    if (!format.artwork)
        return Failure{"Artwork editing unavailable for this container"};
    if (artwork.size() > 64)
        return Failure{"At most 64 pictures are supported"};

    std::vector<TagPicture> pictures;
    std::size_t new_bytes = 0;
    for (const JsonValue &element : artwork.items()) {
        const JsonValue *source = element.find("sourceIndex");
        const auto index = source ? source->to_u64() : std::nullopt;
        if (index && *index < shown.size() && shown[*index] == element) {
            pictures.push_back(tag.pictures[*index]);
            continue;
        }
        auto picture = parse_picture_edit(element);
        if (!picture)
            return picture.failure();
        new_bytes += picture->data.size();
        if (new_bytes > most_new_picture_bytes)
            return Failure{"Artwork exceeds 16 MiB"};
        pictures.push_back(
            {std::move(picture->mime), picture->type, std::move(picture->description), std::move(picture->data)});
    }
    tag.pictures = std::move(pictures);
    return Done{};
}

Result<std::vector<CustomEntry>> changed_custom_entries(const JsonValue &edits, const TagFormat &format,
                                                        std::span<const CustomEntry> current)
{
    if (edits.size() > 128)
        return Failure{"At most 128 custom edits are supported"};
    const auto same_name = [&](std::string_view a, std::string_view b) {
        return format.custom_ignores_case ? equals_ignoring_ascii_case(a, b) : a == b;
    };
    std::vector<CustomEntry> changed;
    for (const JsonMember &edit : edits.members()) {
        const std::string_view name = edit.key();
        if (auto valid = format.check_custom_name(name); !valid)
            return valid.failure();
        for (const JsonMember &earlier : edits.members()) {
            if (&earlier == &edit)
                break;
            if (same_name(earlier.key(), name))
                return Failure{"Duplicate custom names"};
        }
        auto values = validate_custom_values(edit.value);
        if (!values)
            return values.failure();
        const auto entry =
            std::ranges::find_if(current, [&](const CustomEntry &other) { return same_name(other.name, name); });
        if (entry == current.end() ? values->empty() : entry->values == *values)
            continue;
        if (entry != current.end() && entry->read_only)
            return Failure{"Read-only custom entries cannot be changed"};
        if (values->size() > 1 && !format.several_values)
            return Failure{"This container holds one value per custom name"};
        changed.push_back({std::string(name), std::move(*values)});
    }
    return changed;
}

std::vector<ItemKey> changed_items(const MediaTag &before, const MediaTag &after, const TagFormat &format)
{
    std::vector<ItemKey> candidates{item_key("Year"), item_key("TrackTotal"), item_key("DiscTotal")};
    for (const CommonField &field : common_fields)
        candidates.push_back(format.key_of(field));
    std::erase_if(candidates, [&](ItemKey key) { return before.texts(key) == after.texts(key); });
    return candidates;
}

} // namespace

std::vector<ItemKey> MediaEdit::changed_items() const
{
    std::vector<ItemKey> keys;
    for (ItemKey key : changed) {
        if (key == item_key("TrackTotal"))
            key = item_key("TrackNumber");
        if (key == item_key("DiscTotal"))
            key = item_key("DiscNumber");
        if (std::ranges::find(keys, key) == keys.end())
            keys.push_back(key);
    }
    return keys;
}

bool MediaEdit::changes_custom(std::string_view name) const
{
    return std::ranges::find(custom, name, &CustomEntry::name) != custom.end();
}

Result<MediaEdit> check_media_edit(const JsonValue &document, const TagFormat &format, const MediaTag &tag,
                                   std::span<const CustomEntry> custom)
{
    if (auto shape = check_shape(document, format); !shape)
        return shape.failure();
    MediaEdit edit{.tag = tag};
    if (auto fields = edit_common_fields(edit.tag, document, format); !fields)
        return fields.failure();
    if (auto lists = edit_value_lists(edit.tag, member(document, "__values"), format); !lists)
        return lists.failure();
    if (const JsonValue *artwork = document.find("__artwork"))
        if (auto pictures = edit_pictures(edit.tag, *artwork, format); !pictures)
            return pictures.failure();
    auto entries = changed_custom_entries(member(document, "__custom"), format, custom);
    if (!entries)
        return entries.failure();
    edit.custom = std::move(*entries);
    edit.changed = changed_items(tag, edit.tag, format);
    edit.pictures_changed = edit.tag.pictures != tag.pictures;
    // The read-back would fail, and by then the file would be changed.
    if (auto bounds = picture_bounds(tag.pictures); !bounds && !edit.pictures_changed)
        return bounds.failure();
    return edit;
}

} // namespace kest::velt
