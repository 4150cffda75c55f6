#include "media/media_report.h"
#include "media/free_metadata.h"
#include "velt/unicode.h"

namespace kest::velt {

namespace {

constexpr std::size_t most_raw_items = 512, longest_raw_text = 1024;
constexpr std::size_t most_values = 64, longest_value = 4096;
constexpr std::size_t most_custom_entries = 512;

JsonValue text_array(std::span<const std::string> texts)
{
    JsonValue array = JsonValue::array();
    for (const std::string &text : texts)
        array.push_back(text);
    return array;
}

JsonValue reserved_names(const TagFormat &format)
{
    JsonValue array = JsonValue::array();
    for (const ItemNames &names : item_names)
        if (const std::string name = format.reserved_name(names); !name.empty())
            array.push_back(name);
    if (format.custom_name_style == "vorbis")
        for (const char *picture : {"METADATA_BLOCK_PICTURE", "COVERART", "COVERARTMIME"})
            array.push_back(JsonValue::borrowed(picture));
    return array;
}

JsonValue custom_entries(const TagFormat &format, std::span<const CustomEntry> entries)
{
    JsonValue array = JsonValue::array();
    for (const CustomEntry &entry : entries.first(std::min(entries.size(), most_custom_entries))) {
        const std::span<const std::string> values = entry.values;
        const bool read_only =
            entry.read_only || !format.check_custom_name(entry.name) || !validate_custom_values(text_array(values));
        array.push_back(JsonValue::object({{"key", entry.name},
                                           {"value", values.empty() ? std::string() : values.front()},
                                           {"values", text_array(values.first(std::min(values.size(), most_values)))},
                                           {"readOnly", read_only}}));
    }
    return array;
}

JsonValue raw_items(const MediaTag &tag)
{
    JsonValue array = JsonValue::array();
    for (const TagItem &item : std::span(tag.items).first(std::min(tag.items.size(), most_raw_items))) {
        const std::string_view value = item.is_text ? first_characters(item.text, longest_raw_text) : "[non-text]";
        array.push_back(JsonValue::object({{"key", JsonValue::borrowed(names_of(item.key).name)}, {"value", value}}));
    }
    return array;
}

// The lists of all common fields, what to warn about, and which of them an edit may send as lists.
struct ValueLists
{
    JsonValue multiple = JsonValue::object(), warnings = JsonValue::array(), writable = JsonValue::array();
};

ValueLists value_lists(const TagFormat &format, const MediaTag &tag)
{
    ValueLists lists;
    for (const CommonField &field : common_fields) {
        const std::vector<std::string> texts = tag.texts(format.key_of(field));
        JsonValue array = JsonValue::array();
        for (const std::string &text : std::span(texts).first(std::min(texts.size(), most_values)))
            array.push_back(first_characters(text, longest_value));
        lists.multiple.append(JsonValue::borrowed(field.name), std::move(array));
        if (texts.size() > 1)
            lists.warnings.push_back(std::string(field.name) + ": multiple values; changing this field replaces them");
        if (format.several_values && field.may_be_list && format.holds(format.key_of(field)) &&
            validate_custom_values(text_array(texts)))
            lists.writable.push_back(JsonValue::borrowed(field.name));
    }
    return lists;
}

} // namespace

JsonValue picture_read_back(const TagPicture &picture, std::size_t index)
{
    return picture_json(picture.mime, picture.type, picture.description, picture.data, index);
}

Result<JsonValue> media_read_back(const TagFormat &format, std::string_view file_type, const MediaTag *tag,
                                  std::span<const CustomEntry> custom, Artwork artwork)
{
    static const MediaTag no_tag;
    const MediaTag &shown = tag ? *tag : no_tag;
    if (auto bounds = picture_bounds(shown.pictures); !bounds)
        return bounds.failure();

    JsonValue fields = JsonValue::object(), writable = JsonValue::array(), pictures = JsonValue::array();
    for (const CommonField &field : common_fields) {
        if (tag)
            fields.append(JsonValue::borrowed(field.name), common_text(*tag, field, format));
        if (format.holds(format.key_of(field)))
            writable.push_back(JsonValue::borrowed(field.name));
    }
    for (std::size_t i = 0; artwork == Artwork::Read && i < shown.pictures.size(); ++i)
        pictures.push_back(picture_read_back(shown.pictures[i], i));
    ValueLists lists = value_lists(format, shown);

    JsonValue report = JsonValue::object();
    report.append("customNameStyle", format.custom_name_style);
    report.append("reservedCustomNames", reserved_names(format));
    report.append("custom", custom_entries(format, custom));
    report.append("customWritable", format.custom_entries);
    report.append("customMultiple", format.custom_entries && format.several_values);
    report.append("multiWritableFields", std::move(lists.writable));
    report.append("ok", true);
    report.append("fields", std::move(fields));
    report.append("artwork", std::move(pictures));
    report.append("raw", raw_items(shown));
    report.append("multiple", std::move(lists.multiple));
    report.append("warnings", std::move(lists.warnings));
    report.append("format", file_type);
    report.append("tagType", format.tag_type);
    report.append("artworkWritable", format.artwork);
    report.append("writableFields", std::move(writable));
    return report;
}

} // namespace kest::velt
