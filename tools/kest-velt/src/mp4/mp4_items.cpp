#include "mp4/mp4_items.h"
#include "media/free_metadata.h"
#include "velt/id3_tag.h"
#include "velt/unicode.h"

#include <taglib/id3v1genres.h>

#include <charconv>
#include <map>

namespace kest::velt {

namespace {

constexpr std::string_view itunes = "----:com.apple.iTunes:";

enum DataType : std::uint32_t { Implicit, Utf8, Utf16, Gif = 12, Jpeg = 13, Png = 14, Integer = 21, Bmp = 27 };

struct ItemData
{
    std::uint32_t type;
    std::span<const std::uint8_t> value;
};

struct Item
{
    std::string name; ///< the atom's, or "----:" with owner and name of a free-form item
    std::vector<ItemData> data;
};

Item read_item(const Mp4Atom &atom)
{
    std::string owner, name;
    Item item;
    ByteReader reader(atom.body);
    while (const auto child = take_atom(reader)) {
        ByteReader body(child->body);
        const auto type = static_cast<std::uint32_t>(body.big(4) & 0xFF'FFFF);
        if (child->name == "mean")
            owner = readable_utf8(body.text(body.rest().size()));
        else if (child->name == "name")
            name = readable_utf8(body.text(body.rest().size()));
        else if (child->name == "data" && body.rest().size() >= 4)
            item.data.push_back({type, body.rest().subspan(4)});
    }
    item.name = atom.name == "----" ? "----:" + owner + ":" + name : std::string(atom.name);
    return item;
}

std::optional<std::string> text_of(const ItemData &data)
{
    ByteReader reader(data.value);
    if (data.type == Utf8)
        return readable_utf8(reader.text(data.value.size()));
    if (data.type == Integer && !data.value.empty() && data.value.size() <= 8)
        return std::to_string(reader.big(static_cast<int>(data.value.size())));
    if (data.type != Utf16)
        return std::nullopt;
    auto text = decode_id3_text(reader.text(data.value.size()), 2);
    return text ? std::optional(std::move(*text)) : std::nullopt;
}

// Track and disc: two bytes of nothing, the number, the total.
std::string numbered_text(std::span<const std::uint8_t> value)
{
    ByteReader reader(value);
    reader.take(2);
    const std::uint64_t number = reader.big(2), total = reader.big(2);
    if (reader.failed() || (number == 0 && total == 0))
        return {};
    return total == 0 ? std::to_string(number) : std::to_string(number) + "/" + std::to_string(total);
}

std::string_view picture_mime(const ItemData &data)
{
    const auto starts_with = [&](std::string_view signature) {
        return data.value.size() >= signature.size() &&
               std::ranges::equal(data.value.first(signature.size()), bytes_of(signature));
    };
    // Some programs mark every picture as JPEG, or as nothing.
    if (starts_with("\x89PNG"))
        return "image/png";
    if (starts_with("\xFF\xD8"))
        return "image/jpeg";
    return data.type == Bmp ? "image/bmp" : data.type == Gif ? "image/gif" : "";
}

std::optional<ItemKey> mp4_item_key(std::string_view name)
{
    if (name.starts_with(itunes))
        name.remove_prefix(itunes.size() - 1); // the table writes ":NAME"
    const bool is_freeform = name.starts_with(':');
    const auto *row = std::ranges::find_if(item_names, [&](const ItemNames &names) {
        return is_freeform ? equals_ignoring_ascii_case(names.mp4, name) : names.mp4 == name;
    });
    return row == std::end(item_names) || name.empty() ? std::nullopt
                                                       : std::optional(static_cast<ItemKey>(row - item_names));
}

void add_item(MediaTag &tag, ItemKey key, const ItemData &data)
{
    if (names_of(key).mp4 == "trkn" || names_of(key).mp4 == "disk") {
        if (const std::string text = numbered_text(data.value); !text.empty())
            tag.add_numbered(key, text);
    } else if (auto text = text_of(data)) {
        tag.add(key, std::move(*text));
    } else if (data.type == Implicit && data.value.size() <= 2) {
        ByteReader reader(data.value);
        tag.add(key, std::to_string(reader.big(static_cast<int>(data.value.size()))));
    } else {
        tag.items.push_back({key, {}, false});
    }
}

void add_custom(CustomEntry &entry, const Item &item)
{
    for (const ItemData &data : item.data) {
        auto text = text_of(data);
        entry.read_only = entry.read_only || !text || data.type != Utf8;
        entry.values.push_back(text ? std::move(*text) : "[non-text]");
    }
}

// ---- Writing

Bytes data_atom(std::uint32_t type, std::span<const std::uint8_t> value)
{
    return write_atom("data", std::move(ByteWriter().big(type, 4).zeros(4).bytes(value)).finish());
}

Bytes freeform_atom(std::string_view owner, std::string_view name, std::span<const std::string> values)
{
    ByteWriter body;
    body.bytes(write_atom("mean", std::move(ByteWriter().zeros(4).text(owner)).finish()));
    body.bytes(write_atom("name", std::move(ByteWriter().zeros(4).text(name)).finish()));
    for (const std::string &value : values)
        body.bytes(data_atom(Utf8, bytes_of(value)));
    return write_atom("----", std::move(body).finish());
}

std::optional<std::uint16_t> small_number(std::string_view text)
{
    std::uint16_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

Result<Bytes> item_atom(const MediaTag &tag, ItemKey key)
{
    const std::string_view name = names_of(key).mp4;
    std::vector<std::string> texts = tag.texts(key);
    const auto total = total_of(key);
    if (texts.empty() && !(total && tag.first_text(*total)))
        return Bytes();
    if (name.starts_with(':'))
        return freeform_atom("com.apple.iTunes", name.substr(1), texts);

    if (name == "trkn" || name == "disk" || name == "tmpo") {
        const std::string *total_text = total ? tag.first_text(*total) : nullptr;
        const auto as_number = [](const std::string *text) {
            return small_number(text && !text->empty() ? *text : "0");
        };
        const auto number = as_number(texts.empty() ? nullptr : &texts.front()), count = as_number(total_text);
        if (!number || !count)
            return Failure{"MP4 tracks, discs and tempos must be whole numbers up to 65535"};
        ByteWriter value;
        if (name == "tmpo")
            return write_atom(name, data_atom(Integer, std::move(value.big(*number, 2)).finish()));
        value.zeros(2).big(*number, 2).big(*count, 2).zeros(name == "trkn" ? 2 : 0);
        return write_atom(name, data_atom(Implicit, std::move(value).finish()));
    }
    ByteWriter data;
    for (const std::string &text : texts)
        data.bytes(data_atom(Utf8, bytes_of(text)));
    return write_atom(name, std::move(data).finish());
}

Result<Bytes> picture_atom(const std::vector<TagPicture> &pictures)
{
    if (pictures.empty())
        return Bytes();
    ByteWriter data;
    for (const TagPicture &picture : pictures) {
        const auto type = picture.mime == "image/png"   ? Png
                          : picture.mime == "image/bmp" ? Bmp
                          : picture.mime == "image/gif" ? Gif
                                                        : Jpeg;
        data.bytes(data_atom(type, picture.data));
    }
    return write_atom("covr", std::move(data).finish());
}

bool is_replaced(const Item &item, const MediaEdit &edit, std::span<const ItemKey> changed)
{
    if (item.name == "covr")
        return edit.pictures_changed;
    const auto key = item.name == "gnre" ? std::optional(item_key("Genre")) : mp4_item_key(item.name);
    return key ? std::ranges::find(changed, *key) != changed.end() : edit.changes_custom(item.name);
}

Status check_mp4_name(std::string_view name)
{
    const std::string_view own = name.starts_with(itunes) ? name.substr(itunes.size()) : std::string_view();
    if (auto valid = validate_custom_name(own); !valid)
        return name.starts_with(itunes) ? valid : Failure{"MP4 custom names start with ----:com.apple.iTunes:"};
    if (mp4_item_key(name))
        return Failure{"Reserved MP4 custom name; use its dedicated field"};
    return Done{};
}

std::string reserved_mp4_name(const ItemNames &names)
{
    return names.mp4.starts_with(':') ? std::string(itunes) + std::string(names.mp4.substr(1)) : std::string();
}

} // namespace

const TagFormat mp4_format{
    .tag_type = "Mp4Ilst",
    .custom_name_style = "mp4",
    .names = &ItemNames::mp4,
    .reserved_name = reserved_mp4_name,
    .bpm = item_key("IntegerBpm"),
    .custom_ignores_case = false,
    .check_custom_name = check_mp4_name,
};

std::optional<Mp4Atom> take_atom(ByteReader &reader)
{
    const auto all = reader.rest();
    const std::uint64_t size = reader.big(4);
    const std::string_view name = reader.text(4);
    if (reader.failed() || size < 8 || size > all.size())
        return std::nullopt;
    return Mp4Atom{name, reader.take(size - 8), all.first(size)};
}

Bytes write_atom(std::string_view name, std::span<const std::uint8_t> body)
{
    return std::move(ByteWriter().big(body.size() + 8, 4).text(name).bytes(body)).finish();
}

Mp4Items read_mp4_items(std::span<const std::uint8_t> list)
{
    Mp4Items items;
    std::map<std::string, std::size_t> custom_places;
    ByteReader reader(list);
    while (const auto atom = take_atom(reader)) {
        const Item item = read_item(*atom);
        if (item.name == "covr") {
            for (const ItemData &data : item.data)
                items.tag.pictures.push_back(
                    {std::string(picture_mime(data)), 0, {}, {data.value.begin(), data.value.end()}});
        } else if (item.name == "gnre" && !item.data.empty()) {
            ByteReader number(item.data.front().value); // of the old numbered list, counted from 1
            const auto genre = TagLib::ID3v1::genre(static_cast<int>(number.big(2)) - 1);
            items.tag.add(item_key("Genre"), genre.to8Bit(true));
        } else if (const auto key = mp4_item_key(item.name)) {
            for (const ItemData &data : item.data)
                add_item(items.tag, *key, data);
        } else if (atom->name == "----") {
            const auto [place, is_new] = custom_places.emplace(item.name, items.custom.size());
            if (is_new)
                items.custom.push_back({item.name, {}});
            add_custom(items.custom[place->second], item);
        }
    }
    return items;
}

Result<Bytes> edit_mp4_items(std::span<const std::uint8_t> list, const MediaEdit &edit)
{
    const std::vector<ItemKey> changed = edit.changed_items();
    ByteWriter writer;
    ByteReader reader(list);
    std::size_t understood = 0;
    while (const auto atom = take_atom(reader)) {
        understood += atom->whole.size();
        if (!is_replaced(read_item(*atom), edit, changed))
            writer.bytes(atom->whole);
    }
    if (std::ranges::any_of(list.subspan(understood), [](std::uint8_t byte) { return byte != 0; }))
        return Failure{"Damaged MP4 item list; original file was preserved"};

    for (const ItemKey key : changed) {
        if (names_of(key).mp4.empty())
            continue;
        auto atom = item_atom(edit.tag, key);
        if (!atom)
            return atom;
        writer.bytes(*atom);
    }
    if (edit.pictures_changed) {
        auto pictures = picture_atom(edit.tag.pictures);
        if (!pictures)
            return pictures;
        writer.bytes(*pictures);
    }
    for (const CustomEntry &entry : edit.custom)
        if (!entry.values.empty())
            writer.bytes(
                freeform_atom("com.apple.iTunes", std::string_view(entry.name).substr(itunes.size()), entry.values));
    return std::move(writer).finish();
}

} // namespace kest::velt
