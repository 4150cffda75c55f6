#include "id3/rich.h"

#include "id3/chapters.h"
#include "id3/lyrics.h"
#include "media/free_metadata.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {
namespace {

constexpr std::size_t maximum_warnings = 128;
constexpr std::size_t maximum_summaries = 512;
constexpr std::size_t maximum_custom_entries = 512;
constexpr std::size_t maximum_values = 64;
constexpr std::size_t maximum_value_length = 4096;
constexpr std::size_t maximum_joined_length = 1024;

class Warnings
{
public:
    void add(std::string_view text)
    {
        if (m_texts.size() < maximum_warnings)
            m_texts.push_back(text);
    }
    void add(const RichField &field, std::string_view text) { add(std::string(field.name).append(": ").append(text)); }
    JsonValue take() { return std::move(m_texts); }

private:
    JsonValue m_texts = JsonValue::array();
};

JsonValue shown_values(std::span<const std::string> values)
{
    auto shown = JsonValue::array();
    for (const auto &value : values.first(std::min(values.size(), maximum_values)))
        shown.push_back(first_characters(value, maximum_value_length));
    return shown;
}

bool are_writable_values(std::span<const std::string> values)
{
    if (values.size() > maximum_values)
        return false;
    auto all = JsonValue::array();
    for (const auto &value : values)
        all.push_back(JsonValue::borrowed(value));
    return bool(validate_custom_values(all));
}

/// All values of one field. Only as many are kept as it takes to know that there are too many.
struct FieldValues
{
    std::size_t count = 0;
    std::vector<std::string> first;
    bool flagged = false;

    void add(std::vector<std::string> values)
    {
        count += values.size();
        for (auto &value : values) {
            if (first.size() > maximum_values)
                break;
            first.push_back(std::move(value));
        }
    }
};

Result<std::vector<std::string>> read_values(const Id3Tag &tag, const Id3Frame &frame)
{
    if (frame.id() == "COMM") {
        if (const auto *comment = tag.field("comment"))
            return std::vector{*comment};
        return Failure{"Unavailable comment"};
    }
    if (frame.id() == "TXXX") {
        auto text = read_user_text_frame(frame);
        if (!text)
            return text.failure();
        return std::move(text->values);
    }
    if (frame.body().empty())
        return Failure{"Empty text"};
    return decode_id3_values(frame.body().substr(1), static_cast<std::uint8_t>(frame.body()[0]));
}

FieldValues read_field(const Id3Tag &tag, const UserTextDescriptions &descriptions, const RichField &field,
                       Warnings &warnings)
{
    FieldValues result;
    for (std::size_t i = 0; i < tag.frames.size(); ++i) {
        const auto &frame = tag.frames[i];
        if (!frame_matches_field(frame, descriptions[i], field))
            continue;
        if (frame.flagged()) {
            result.flagged = true;
            warnings.add(field, "flags prevent editing");
            continue;
        }
        if (frame.id() == "COMM" && result.count > 0)
            continue; // every one of them would bring the same text
        auto values = read_values(tag, frame);
        if (!values)
            warnings.add(field, values.error() + "; preserved");
        else
            result.add(std::move(*values));
    }
    if (result.count > 1)
        warnings.add(field, std::to_string(result.count) + " values; changing this field replaces them");
    return result;
}

bool field_multi_writable(const Id3Tag &tag, const RichField &field, const FieldValues &values)
{
    return field.multiple && tag.version == 4 && !values.flagged && are_writable_values(values.first);
}

Result<JsonValue> read_picture(const Id3Frame &frame, std::size_t index)
{
    auto rest = frame.body();
    if (frame.flagged())
        return Failure{"Flagged picture preserved without preview"};
    if (rest.empty())
        return Failure{"Empty picture"};
    const auto encoding = static_cast<std::uint8_t>(rest[0]);
    rest.remove_prefix(1);
    const auto mime = take_terminated_id3_text(rest, 0);
    if (!mime)
        return Failure{"Missing text terminator"};
    if (!is_valid_utf8(*mime))
        return Failure{"Invalid picture MIME"};
    if (rest.empty())
        return Failure{"Missing picture type"};
    const auto type = static_cast<std::uint8_t>(rest[0]);
    rest.remove_prefix(1);
    const auto raw_description = take_terminated_id3_text(rest, encoding);
    if (!raw_description)
        return Failure{"Missing text terminator"};
    const auto description = decode_id3_text_trimmed(*raw_description, encoding);
    if (!description)
        return description.failure();
    return picture_json(*mime, type, *description, bytes_of(rest), index);
}

JsonValue read_pictures(const Id3Tag &tag, Warnings &warnings)
{
    auto pictures = JsonValue::array();
    for (std::size_t i = 0; i < tag.frames.size(); ++i) {
        if (tag.frames[i].id() != "APIC")
            continue;
        auto picture = read_picture(tag.frames[i], i);
        if (!picture)
            warnings.add(picture.error());
        pictures.push_back(picture ? std::move(*picture)
                                   : JsonValue::object({{"sourceIndex", i},
                                                        {"readOnly", true},
                                                        {"mime", ""},
                                                        {"type", 0},
                                                        {"description", "Unsupported picture frame"},
                                                        {"data", ""}}));
    }
    return pictures;
}

JsonValue custom_entry(const Id3UserText &text, int version)
{
    const bool has_own_field = equals_ignoring_ascii_case(text.description, "BARCODE") ||
                               equals_ignoring_ascii_case(text.description, "CATALOGNUMBER");
    const bool read_only = (version == 3 && text.values.size() > 1) || has_own_field ||
                           !validate_custom_name(text.description) || !are_writable_values(text.values);
    return JsonValue::object({{"key", text.description},
                              {"value", first_characters(text.value(), maximum_joined_length)},
                              {"values", shown_values(text.values)},
                              {"readOnly", read_only}});
}

JsonValue read_custom_entries(const Id3Tag &tag)
{
    auto entries = JsonValue::array();
    for (const auto &frame : tag.frames) {
        if (entries.size() == maximum_custom_entries)
            break;
        if (frame.id() != "TXXX" || frame.flagged())
            continue;
        if (const auto text = read_user_text_frame(frame))
            entries.push_back(custom_entry(*text, tag.version));
    }
    return entries;
}

JsonValue summarize_frames(const Id3Tag &tag)
{
    auto summaries = JsonValue::array();
    for (const auto &frame : std::span(tag.frames).first(std::min(tag.frames.size(), maximum_summaries))) {
        summaries.push_back(
            JsonValue::object({{"key", frame.id()},
                               {"bytes", frame.body().size()},
                               {"flags", JsonValue::array({frame.status_flags(), frame.format_flags()})}}));
    }
    return summaries;
}

bool can_write_custom_entries(const Id3Tag &tag, const UserTextDescriptions &descriptions)
{
    for (std::size_t i = 0; i < tag.frames.size(); ++i) {
        if (tag.frames[i].id() == "TXXX" && (tag.frames[i].flagged() || !descriptions[i]))
            return false;
    }
    return true;
}

void warn_of_protected(const JsonValue &chapters, const JsonValue &lyrics, Warnings &warnings)
{
    if (!chapters.find("writable")->boolean())
        warnings.add("Chapters protected: " + std::string(chapters.find("reason")->string()));
    if (lyrics.find("limited")->boolean())
        warnings.add("Lyrics inspection limited to 64 records; lyrics editing disabled");
    for (const auto &record : lyrics.find("records")->items()) {
        if (const auto *reason = record.find("reason"))
            warnings.add("Lyrics: " + std::string(reason->string()) + "; preserved");
    }
}

} // namespace

JsonValue id3_rich_inspect(const Id3Tag &tag)
{
    const auto descriptions = read_user_text_descriptions(tag);
    Warnings warnings;
    auto fields = JsonValue::object(), multiple = JsonValue::object();
    auto names = JsonValue::array(), multi_writable = JsonValue::array();
    for (const auto &field : rich_field_table) {
        const auto values = read_field(tag, descriptions, field, warnings);
        names.push_back(field.name);
        fields.append(field.name, values.first.empty() ? "" : values.first.front());
        multiple.append(field.name, shown_values(values.first));
        if (field_multi_writable(tag, field, values))
            multi_writable.push_back(field.name);
    }
    auto pictures = read_pictures(tag, warnings);
    auto chapters = chapter_inspect(tag), lyrics = lyrics_inspect(tag);
    warn_of_protected(chapters, lyrics, warnings);

    auto result = JsonValue::object();
    const auto take = [&](std::string_view key, JsonValue &from, std::string_view member) {
        result.append(key, std::move(*from.find(member)));
    };
    result.append("chaptersVersion", tag.version);
    take("chapters", chapters, "records");
    take("chaptersWritable", chapters, "writable");
    take("chaptersLimited", chapters, "limited");
    take("chapterRecordCount", chapters, "recordCount");
    take("chapterWarning", chapters, "reason");
    result.append("lyricsVersion", tag.version);
    take("lyrics", lyrics, "records");
    take("lyricsWritable", lyrics, "writable");
    take("lyricsLimited", lyrics, "limited");
    take("lyricsRecordCount", lyrics, "recordCount");
    result.append("customNameStyle", "id3");
    result.append("reservedCustomNames", JsonValue::array({"CATALOGNUMBER", "BARCODE"}));
    result.append("multiWritableFields", std::move(multi_writable));
    result.append("customWritable", can_write_custom_entries(tag, descriptions));
    result.append("customMultiple", tag.version == 4);
    result.append("ok", true);
    result.append("audioOffset", tag.size);
    result.append("fields", std::move(fields));
    result.append("artwork", std::move(pictures));
    result.append("multiple", std::move(multiple));
    result.append("raw", summarize_frames(tag));
    result.append("custom", read_custom_entries(tag));
    result.append("warnings", warnings.take());
    result.append("writableFields", std::move(names));
    return result;
}

UserTextDescriptions read_user_text_descriptions(const Id3Tag &tag)
{
    UserTextDescriptions descriptions(tag.frames.size());
    for (std::size_t i = 0; i < tag.frames.size(); ++i) {
        if (tag.frames[i].id() != "TXXX")
            continue;
        if (auto text = read_user_text_frame(tag.frames[i]))
            descriptions[i] = std::move(text->description);
    }
    return descriptions;
}

bool frame_matches_field(const Id3Frame &frame, const std::optional<std::string> &description, const RichField &field)
{
    if (field.is_user_text())
        return description && equals_ignoring_ascii_case(*description, field.frame);
    return frame.id() == field.frame || (field.name == "year" && frame.id() == "TYER");
}

} // namespace kest::velt
