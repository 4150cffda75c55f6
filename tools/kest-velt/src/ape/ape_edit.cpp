#include "ape/ape_edit.h"
#include "media/free_metadata.h"
#include "media/media_edit.h"
#include "support/byte_reader.h"
#include "support/staged_span.h"
#include "velt/unicode.h"

namespace kest::velt {

namespace {

constexpr std::uint64_t frame_size = 32, id3v1_size = 128; // header and footer of the tag are alike
constexpr std::uint32_t has_header = 1u << 31, is_header = 1u << 29;
constexpr std::string_view cover_prefix = "Cover Art (";

// The names of the numbered picture types.
constexpr std::string_view cover_names[] = {"Other",
                                            "Icon",
                                            "Other Icon",
                                            "Front",
                                            "Back",
                                            "Leaflet",
                                            "Media",
                                            "Lead Artist",
                                            "Artist",
                                            "Conductor",
                                            "Band",
                                            "Composer",
                                            "Lyricist",
                                            "Recording Location",
                                            "During Recording",
                                            "During Performance",
                                            "Video Capture",
                                            "Fish",
                                            "Illustration",
                                            "Band Logotype",
                                            "Publisher Logotype"};

struct ApeItem
{
    enum Kind : std::uint32_t { Text, Binary, Link };

    std::string key;
    std::uint32_t flags = 0;
    std::string value;

    Kind kind() const { return static_cast<Kind>(flags >> 1 & 3); }
    bool is_text() const { return kind() == Text; }
    std::optional<std::uint8_t> cover_type() const;
    std::vector<std::string> texts() const;
};

std::optional<std::uint8_t> ApeItem::cover_type() const
{
    if (kind() != Binary ||
        !equals_ignoring_ascii_case(std::string_view(key).substr(0, cover_prefix.size()), cover_prefix))
        return std::nullopt;
    const std::string_view name = std::string_view(key).substr(cover_prefix.size());
    for (std::size_t i = 0; i < std::size(cover_names); ++i)
        if (equals_ignoring_ascii_case(name, std::string(cover_names[i]) + ")"))
            return static_cast<std::uint8_t>(i);
    return std::nullopt;
}

// Several texts stand behind each other with a NUL between them.
std::vector<std::string> ApeItem::texts() const
{
    std::vector<std::string> texts;
    for (std::string_view rest = value;; rest.remove_prefix(rest.find('\0') + 1)) {
        texts.push_back(readable_utf8(rest.substr(0, rest.find('\0'))));
        if (rest.find('\0') == rest.npos)
            return texts;
    }
}

bool has_signature(std::span<const std::uint8_t> bytes)
{
    return std::ranges::equal(bytes.first(8), bytes_of("APETAGEX"));
}

Result<std::vector<ApeItem>> read_items(const CallerStream &stream, const ApePlace &place)
{
    if (place.size == 0)
        return std::vector<ApeItem>();
    const auto tag = read_span(stream, place.offset, place.size);
    if (!tag)
        return tag.failure();
    std::span<const std::uint8_t> bytes(*tag);
    ByteReader footer(bytes.last(frame_size));
    footer.take(16);
    const std::uint64_t count = footer.little(4);
    bytes = bytes.first(bytes.size() - frame_size);
    if (bytes.size() >= frame_size && has_signature(bytes))
        bytes = bytes.subspan(frame_size);

    std::vector<ApeItem> items;
    ByteReader reader(bytes);
    while (items.size() < count) {
        const std::uint64_t size = reader.little(4);
        ApeItem item;
        item.flags = static_cast<std::uint32_t>(reader.little(4));
        const auto rest = reader.rest();
        const auto end = std::ranges::find(rest, std::uint8_t{0});
        item.key = reader.text(end - rest.begin());
        reader.take(1);
        item.value = reader.text(size);
        if (reader.failed())
            return Failure{"Truncated APE tag"};
        items.push_back(std::move(item));
    }
    // An edit replaces the whole tag: where its size is wrong, what is left may be sound.
    if (std::ranges::any_of(reader.rest(), [](std::uint8_t byte) { return byte != 0; }))
        return Failure{"APE tag holds more than its items"};
    return items;
}

TagPicture read_cover(const ApeItem &item, std::uint8_t type)
{
    const std::string_view value = item.value;
    const std::size_t end = std::min(value.find('\0'), value.size());
    const std::string_view data = value.substr(std::min(end + 1, value.size()));
    const char *mime = data.starts_with("\x89PNG") ? "image/png" : data.starts_with("\xFF\xD8") ? "image/jpeg" : "";
    return {mime, type, readable_utf8(value.substr(0, end)), {data.begin(), data.end()}};
}

struct ApeContent
{
    MediaTag tag;
    std::vector<CustomEntry> custom;
};

ApeContent read_content(const std::vector<ApeItem> &items)
{
    ApeContent content;
    for (const ApeItem &item : items) {
        if (const auto type = item.cover_type()) {
            content.tag.pictures.push_back(read_cover(item, *type));
        } else if (const auto key = item_key_in(&ItemNames::ape, item.key); key && !item.is_text()) {
            content.tag.items.push_back({*key, {}, false});
        } else if (key) {
            for (const std::string &text : item.texts())
                if (total_of(*key))
                    content.tag.add_numbered(*key, text);
                else
                    content.tag.add(*key, text);
        } else {
            auto values = item.is_text() ? item.texts() : std::vector<std::string>{"[non-text]"};
            content.custom.push_back({readable_utf8(item.key), std::move(values), !item.is_text()});
        }
    }
    return content;
}

// ---- Writing

std::string joined(const std::vector<std::string> &texts)
{
    std::string value;
    for (const std::string &text : texts)
        value.append(&text == &texts.front() ? 0 : 1, '\0').append(text);
    return value;
}

bool is_replaced(const ApeItem &item, const MediaEdit &edit, const std::vector<ItemKey> &changed)
{
    if (item.cover_type())
        return edit.pictures_changed;
    if (const auto key = item_key_in(&ItemNames::ape, item.key))
        return std::ranges::find(changed, *key) != changed.end();
    return std::ranges::any_of(edit.custom, [&](const CustomEntry &entry) {
        return equals_ignoring_ascii_case(entry.name, readable_utf8(item.key));
    });
}

std::vector<ApeItem> edited_items(std::vector<ApeItem> items, const MediaEdit &edit)
{
    const std::vector<ItemKey> changed = edit.changed_items();
    std::vector<ApeItem> covers;
    std::ranges::copy_if(items, std::back_inserter(covers), [](const ApeItem &item) { return !!item.cover_type(); });
    std::erase_if(items, [&](const ApeItem &item) { return is_replaced(item, edit, changed); });
    const auto add_text = [&](std::string_view name, std::string value) {
        if (!value.empty())
            items.push_back({std::string(name), ApeItem::Text, std::move(value)});
    };
    for (const ItemKey key : changed)
        if (const std::string_view name = names_of(key).ape; !name.empty())
            add_text(name, total_of(key) ? edit.tag.numbered(key) : joined(edit.tag.texts(key)));
    for (const CustomEntry &entry : edit.custom)
        add_text(entry.name, joined(entry.values));
    for (std::size_t i = 0; edit.pictures_changed && i < edit.tag.pictures.size(); ++i) {
        const TagPicture &picture = edit.tag.pictures[i];
        // One that stays keeps its bytes: its description need not be UTF-8.
        const auto kept = std::ranges::find_if(
            covers, [&](const ApeItem &cover) { return read_cover(cover, *cover.cover_type()) == picture; });
        if (kept != covers.end()) {
            items.push_back(*kept);
            continue;
        }
        const std::string_view name = cover_names[picture.type < std::size(cover_names) ? picture.type : 0];
        std::string value = picture.description + '\0';
        value.append(picture.data.begin(), picture.data.end());
        items.push_back({std::string(cover_prefix).append(name).append(")"), ApeItem::Binary << 1, std::move(value)});
    }
    return items;
}

// One key may stand in a tag only once, so only one picture of each type fits.
Status check_covers(const std::vector<TagPicture> &pictures)
{
    for (std::size_t i = 0; i < pictures.size(); ++i)
        for (std::size_t j = 0; j < i; ++j)
            if (pictures[i].type == pictures[j].type)
                return Failure{"APE tags hold one picture of each type"};
    return Done{};
}

Bytes write_tag(const std::vector<ApeItem> &items)
{
    if (items.empty())
        return {};
    ByteWriter body;
    for (const ApeItem &item : items)
        body.little(item.value.size(), 4).little(item.flags, 4).text(item.key).zeros(1).text(item.value);
    const auto frame = [&](std::uint32_t flags) {
        ByteWriter writer;
        writer.text("APETAGEX").little(2000, 4).little(body.size() + frame_size, 4).little(items.size(), 4);
        return std::move(writer.little(flags, 4).zeros(8)).finish();
    };
    ByteWriter tag;
    tag.bytes(frame(has_header | is_header));
    const Bytes footer = frame(has_header);
    return std::move(tag.bytes(std::move(body).finish()).bytes(footer)).finish();
}

Status check_ape_name(std::string_view name)
{
    if (auto valid = validate_custom_name(name); !valid)
        return valid;
    bool allowed = name.size() >= 2 && std::ranges::all_of(name, [](char c) { return c >= 0x20 && c <= 0x7E; });
    for (const char *forbidden : {"ID3", "TAG", "OggS", "MP+"})
        allowed = allowed && !equals_ignoring_ascii_case(name, forbidden);
    if (!allowed || item_key_in(&ItemNames::ape, name) ||
        equals_ignoring_ascii_case(name.substr(0, cover_prefix.size()), cover_prefix))
        return Failure{"Invalid/reserved APE custom name; use its dedicated field"};
    return Done{};
}

const TagFormat ape_format{
    .tag_type = "Ape",
    .custom_name_style = "ape",
    .names = &ItemNames::ape,
    .reserved_name = [](const ItemNames &names) { return std::string(names.ape); },
    .check_custom_name = check_ape_name,
};

} // namespace

Result<ApePlace> find_ape_tag(const CallerStream &stream)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    ApePlace place{*length};
    if (*length >= id3v1_size) {
        // A short APE tag can stand so that the "TAG" in its own signature looks like an ID3v1 tag.
        const std::uint64_t before = std::min<std::uint64_t>(3, *length - id3v1_size);
        const auto mark = read_span(stream, *length - id3v1_size - before, before + 5);
        if (!mark)
            return mark.failure();
        place.id3v1_follows = std::ranges::equal(std::span(*mark).subspan(before, 3), bytes_of("TAG")) &&
                              !std::ranges::equal(*mark, bytes_of("APETAGEX"));
        place.offset -= place.id3v1_follows ? id3v1_size : 0;
    }
    if (place.offset < frame_size)
        return place;
    const auto footer = read_span(stream, place.offset - frame_size, frame_size);
    if (!footer)
        return footer.failure();
    ByteReader reader(*footer);
    if (reader.text(8) != "APETAGEX")
        return place;
    reader.take(4);
    std::uint64_t size = reader.little(4);
    reader.take(4);
    const std::uint64_t flags = reader.little(4);
    if (size < frame_size || (flags & is_header) != 0)
        return Failure{"Invalid APE tag footer"};
    if (size > place.offset)
        return Failure{"APE tag exceeds the file"};
    if ((flags & has_header) != 0 && size + frame_size <= place.offset) {
        // A header that is only promised would make an edit remove sound.
        const auto header = read_span(stream, place.offset - size - frame_size, 8);
        if (!header)
            return header.failure();
        size += has_signature(*header) ? frame_size : 0;
    }
    place.offset -= size;
    place.size = size;
    return place;
}

Result<JsonValue> ape_edit(const CallerStream &stream, std::string_view file_type, const JsonValue *edits)
{
    const auto place = find_ape_tag(stream);
    if (!place)
        return place.failure();
    const auto items = read_items(stream, *place);
    if (!items)
        return items.failure();
    const ApeContent content = read_content(*items);
    if (!edits)
        return media_read_back(ape_format, file_type, place->size > 0 ? &content.tag : nullptr, content.custom);

    const auto edit = check_media_edit(*edits, ape_format, content.tag, content.custom);
    if (!edit)
        return edit.failure();
    if (edit->pictures_changed)
        if (auto fits = check_covers(edit->tag.pictures); !fits)
            return fits.failure();
    if (edit->changes_anything())
        if (auto written =
                staged_span_write(stream, place->offset, place->size, write_tag(edited_items(*items, *edit)));
            !written)
            return written.failure();
    return ape_edit(stream, file_type, nullptr);
}

} // namespace kest::velt
