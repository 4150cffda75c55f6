#include "asf/asf_edit.h"
#include "media/free_metadata.h"
#include "media/media_edit.h"
#include "media/media_report.h"
#include "media/taglib_stream.h"
#include "media/taglib_tags.h"
#include "support/byte_reader.h"
#include "support/staged_span.h"
#include "velt/unicode.h"

#include <taglib/asffile.h>
#include <taglib/asfpicture.h>

namespace kest::velt {

namespace {

namespace asf = TagLib::ASF;
using namespace std::literals;

constexpr std::string_view picture_name = "WM/Picture";

// The four texts that every file has a fixed place for.
struct FixedText
{
    std::string_view name;
    TagLib::String (*get)(const asf::Tag &);
    void (*set)(asf::Tag &, const TagLib::String &);
};
constexpr FixedText fixed_texts[] = {
    {"Title", [](const asf::Tag &tag) { return tag.title(); },
     [](asf::Tag &tag, const TagLib::String &text) { tag.setTitle(text); }},
    {"Author", [](const asf::Tag &tag) { return tag.artist(); },
     [](asf::Tag &tag, const TagLib::String &text) { tag.setArtist(text); }},
    {"Copyright", [](const asf::Tag &tag) { return tag.copyright(); },
     [](asf::Tag &tag, const TagLib::String &text) { tag.setCopyright(text); }},
    {"Description", [](const asf::Tag &tag) { return tag.comment(); },
     [](asf::Tag &tag, const TagLib::String &text) { tag.setComment(text); }},
};

std::optional<std::string> text_of(const asf::Attribute &attribute)
{
    switch (attribute.type()) {
    case asf::Attribute::UnicodeType:
        return utf8(attribute.toString());
    case asf::Attribute::BoolType:
        return attribute.toBool() ? "1" : "0";
    case asf::Attribute::WordType:
        return std::to_string(attribute.toUShort());
    case asf::Attribute::DWordType:
        return std::to_string(attribute.toUInt());
    case asf::Attribute::QWordType:
        return std::to_string(attribute.toULongLong());
    default:
        return std::nullopt;
    }
}

struct AsfContent
{
    MediaTag tag;
    std::vector<CustomEntry> custom;
};

void add_attribute(AsfContent &content, const std::string &name, const asf::AttributeList &attributes)
{
    const auto key = item_key_in(&ItemNames::asf, name);
    CustomEntry entry{name, {}};
    for (const asf::Attribute &attribute : attributes) {
        const auto text = text_of(attribute);
        if (!key) {
            entry.values.push_back(text.value_or("[non-text]"));
            entry.read_only = entry.read_only || attribute.type() != asf::Attribute::UnicodeType;
        } else if (!text) {
            content.tag.items.push_back({*key, {}, false});
        } else if (total_of(*key)) {
            content.tag.add_numbered(*key, *text);
        } else {
            content.tag.add(*key, *text);
        }
    }
    if (!key)
        content.custom.push_back(std::move(entry));
}

AsfContent read_content(const asf::Tag &tag)
{
    AsfContent content;
    for (const FixedText &fixed : fixed_texts)
        if (std::string text = utf8(fixed.get(tag)); !text.empty())
            content.tag.add(*item_key_in(&ItemNames::asf, fixed.name), std::move(text));
    for (const auto &[name, attributes] : tag.attributeListMap()) {
        if (utf8(name) != picture_name) {
            add_attribute(content, utf8(name), attributes);
            continue;
        }
        for (const asf::Attribute &attribute : attributes)
            if (const asf::Picture picture = attribute.toPicture(); picture.isValid())
                content.tag.pictures.push_back({utf8(picture.mimeType()), static_cast<std::uint8_t>(picture.type()),
                                                utf8(picture.description()), bytes_of(picture.picture())});
    }
    return content;
}

// ---- Writing

void write_texts(asf::Tag &tag, std::string_view name, const std::vector<std::string> &texts)
{
    // Stored names may differ in case.
    std::vector<TagLib::String> old;
    for (const auto &[stored, attributes] : tag.attributeListMap())
        if (equals_ignoring_ascii_case(utf8(stored), name))
            old.push_back(stored);
    for (const TagLib::String &stored : old)
        tag.removeItem(stored);
    for (const std::string &text : texts)
        tag.addAttribute(taglib_text(name), taglib_text(text));
}

Status write_item(asf::Tag &tag, ItemKey key, const MediaTag &edited)
{
    const std::string_view name = names_of(key).asf;
    std::vector<std::string> texts = edited.texts(key);
    if (total_of(key))
        texts = edited.numbered(key).empty() ? std::vector<std::string>() : std::vector{edited.numbered(key)};
    for (const FixedText &fixed : fixed_texts) {
        if (fixed.name != name)
            continue;
        const TagLib::String text = taglib_text(texts.empty() ? std::string() : texts.front());
        // TagLib would write the length of a longer one modulo 64 KiB, and with it a file that nobody can read.
        if (text.data(TagLib::String::UTF16LE).size() > 65'533)
            return Failure{std::string(name) + " exceeds 32766 characters"};
        fixed.set(tag, text);
        if (!texts.empty())
            texts.erase(texts.begin());
    }
    write_texts(tag, name, texts);
    return Done{};
}

void write_pictures(asf::Tag &tag, const std::vector<TagPicture> &pictures)
{
    tag.removeItem(taglib_text(picture_name));
    for (const TagPicture &picture : pictures) {
        asf::Picture stored;
        stored.setMimeType(taglib_text(picture.mime));
        stored.setType(static_cast<asf::Picture::Type>(picture.type));
        stored.setDescription(taglib_text(picture.description));
        stored.setPicture(taglib_bytes(picture.data));
        tag.addAttribute(taglib_text(picture_name), stored);
    }
}

Status check_asf_name(std::string_view name)
{
    if (auto valid = validate_custom_name(name); !valid)
        return valid;
    if (item_key_in(&ItemNames::asf, name) || equals_ignoring_ascii_case(name, picture_name))
        return Failure{"Reserved ASF custom name; use its dedicated field"};
    return Done{};
}

const TagFormat asf_format{
    .tag_type = "Asf",
    .custom_name_style = "asf",
    .names = &ItemNames::asf,
    .reserved_name = [](const ItemNames &names) { return std::string(names.asf); },
    .check_custom_name = check_asf_name,
};

Status edit_tag(asf::File &file, const JsonValue &edits)
{
    asf::Tag &tag = *file.tag();
    const AsfContent content = read_content(tag);
    const auto edit = check_media_edit(edits, asf_format, content.tag, content.custom);
    if (!edit)
        return edit.failure();
    if (!edit->changes_anything())
        return Done{};
    if (auto bounds = picture_bounds(edit->tag.pictures); !bounds)
        return bounds;
    for (const ItemKey key : edit->changed_items())
        if (!names_of(key).asf.empty())
            if (auto written = write_item(tag, key, edit->tag); !written)
                return written;
    for (const CustomEntry &entry : edit->custom)
        write_texts(tag, entry.name, entry.values);
    if (edit->pictures_changed)
        write_pictures(tag, edit->tag.pictures);
    if (!file.save())
        return Failure{"The tag could not be written"};
    return Done{};
}

// TagLib leaves the old size in the file's properties, and players distrust the playing time of a file that differs.
Status follow_file_size(const CallerStream &stream, std::uint64_t old_length)
{
    constexpr auto properties = "\xA1\xDC\xAB\x8C\x47\xA9\xCF\x11\x8E\xE4\x00\xC0\x0C\x20\x53\x65"sv;
    constexpr std::uint64_t first_object = 30, size_place = 40;
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    for (std::uint64_t at = first_object; *length != old_length && at + size_place + 8 <= *length;) {
        const auto object = read_span(stream, at, size_place + 8);
        if (!object)
            return object.failure();
        ByteReader reader(*object);
        const bool found = reader.text(16) == properties;
        const std::uint64_t size = reader.little(8);
        reader.take(16);
        if (found && size >= object->size() && reader.little(8) == old_length)
            return replace_span(stream, at + size_place, 8, std::move(ByteWriter().little(*length, 8)).finish());
        if (found || size < 24 || size > *length - at)
            break;
        at += size;
    }
    return Done{};
}

} // namespace

Result<JsonValue> asf_edit(const CallerStream &stream, const JsonValue *edits)
{
    TagLibStream adapter(stream);
    asf::File file(&adapter, false);
    if (adapter.failure())
        return *adapter.failure();
    if (!file.isValid())
        return Failure{"The file's tags could not be read"};
    if (edits) {
        const auto old_length = static_cast<std::uint64_t>(adapter.length());
        const auto edited = edit_tag(file, *edits);
        if (adapter.failure())
            return *adapter.failure();
        if (!edited)
            return edited.failure();
        if (const auto followed = follow_file_size(stream, old_length); !followed)
            return followed.failure();
        return asf_edit(stream, nullptr);
    }
    const AsfContent content = read_content(*file.tag());
    return media_read_back(asf_format, "Asf", &content.tag, content.custom);
}

} // namespace kest::velt
