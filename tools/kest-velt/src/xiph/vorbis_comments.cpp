#include "xiph/vorbis_comments.h"
#include "media/free_metadata.h"
#include "support/base64.h"
#include "velt/unicode.h"

#include <unordered_map>

namespace kest::velt {

namespace {

constexpr std::string_view picture_name = "METADATA_BLOCK_PICTURE";

struct Alias
{
    std::string_view name;
    ItemKey key;
};

constexpr Alias aliases[] = {
    {"ALBUM ARTIST", item_key("AlbumArtist")},
    {"ALBUM ARTISTS", item_key("AlbumArtists")},
    {"WRITER", item_key("Writer")},
    {"ORGANIZATION", item_key("Label")},
    {"MIXARTIST", item_key("Remixer")},
    {"TOTALDISCS", item_key("DiscTotal")},
    {"TOTALTRACKS", item_key("TrackTotal")},
    {"ORIGINALYEAR", item_key("OriginalReleaseDate")},
    {"ENCODED-BY", item_key("EncodedBy")},
    {"ENCODED_BY", item_key("EncodedBy")},
    {"ENCODERSETTINGS", item_key("EncoderSettings")},
    {"KEY", item_key("InitialKey")},
};

std::string upper_case(std::string_view name)
{
    std::string upper(name);
    for (char &c : upper)
        c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
    return upper;
}

std::unordered_map<std::string, ItemKey> standard_names()
{
    std::unordered_map<std::string, ItemKey> names;
    for (std::size_t i = 0; i < std::size(item_names); ++i)
        if (!item_names[i].vorbis.empty())
            names.emplace(item_names[i].vorbis, static_cast<ItemKey>(i));
    for (const Alias &alias : aliases)
        names.emplace(alias.name, alias.key);
    return names;
}

Status check_vorbis_name(std::string_view name)
{
    if (auto general = validate_custom_name(name); !general)
        return general;
    const auto is_allowed = [](char c) { return c >= 0x20 && c <= 0x7D && c != '='; };
    constexpr std::string_view rating = "RATING:";
    bool reserved = !std::ranges::all_of(name, is_allowed) || vorbis_item_key(name) ||
                    equals_ignoring_ascii_case(name.substr(0, rating.size()), rating);
    for (const std::string_view picture :
         {std::string_view("COVERART"), std::string_view("COVERARTMIME"), picture_name})
        reserved = reserved || equals_ignoring_ascii_case(name, picture);
    if (reserved)
        return Failure{"Invalid/reserved Vorbis custom name; use its dedicated field"};
    return Done{};
}

} // namespace

std::string reserved_vorbis_name(const ItemNames &names)
{
    return std::string(names.vorbis);
}

const TagFormat vorbis_format{
    .tag_type = "VorbisComments",
    .custom_name_style = "vorbis",
    .names = &ItemNames::vorbis,
    .reserved_name = reserved_vorbis_name,
    .check_custom_name = check_vorbis_name,
};

std::optional<ItemKey> vorbis_item_key(std::string_view name)
{
    static const auto names = standard_names();
    const auto found = names.find(upper_case(name));
    return found == names.end() ? std::nullopt : std::optional(found->second);
}

std::string_view VorbisComment::name() const
{
    const std::size_t equals = text.find('=');
    return equals == text.npos ? std::string_view() : std::string_view(text).substr(0, equals);
}

std::string_view VorbisComment::value() const
{
    return std::string_view(text).substr(text.find('=') + 1);
}

Result<VorbisComments> parse_vorbis_comments(ByteReader &reader)
{
    VorbisComments result;
    result.vendor = reader.text(reader.little(4));
    for (std::uint64_t left = reader.little(4); left > 0 && !reader.failed(); --left)
        result.comments.push_back({std::string(reader.text(reader.little(4)))});
    if (reader.failed())
        return Failure{"Truncated Vorbis comment block"};
    for (VorbisComment &comment : result.comments) {
        if (!equals_ignoring_ascii_case(comment.name(), picture_name))
            continue;
        const auto block = base64_decode(comment.value());
        if (auto picture = block ? parse_vorbis_picture(*block) : std::nullopt) {
            result.pictures.push_back(std::move(*picture));
            comment.is_picture = true;
        }
    }
    return result;
}

Bytes write_vorbis_comments(const VorbisComments &block)
{
    ByteWriter writer;
    writer.little(block.vendor.size(), 4).text(block.vendor).little(block.comments.size(), 4);
    for (const VorbisComment &comment : block.comments)
        writer.little(comment.text.size(), 4).text(comment.text);
    return std::move(writer).finish();
}

std::optional<VorbisPicture> parse_vorbis_picture(std::span<const std::uint8_t> block)
{
    ByteReader reader(block);
    VorbisPicture picture;
    picture.type = static_cast<std::uint8_t>(std::min<std::uint64_t>(reader.big(4), 255));
    picture.mime = readable_utf8(reader.text(reader.big(4)));
    picture.description = readable_utf8(reader.text(reader.big(4)));
    for (std::uint32_t *detail : {&picture.width, &picture.height, &picture.depth, &picture.colours})
        *detail = static_cast<std::uint32_t>(reader.big(4));
    const auto data = reader.take(reader.big(4));
    if (reader.failed())
        return std::nullopt;
    picture.data.assign(data.begin(), data.end());
    return picture;
}

Bytes write_vorbis_picture(const VorbisPicture &picture)
{
    ByteWriter writer;
    writer.big(picture.type, 4).big(picture.mime.size(), 4).text(picture.mime);
    writer.big(picture.description.size(), 4).text(picture.description);
    for (const std::uint32_t detail : {picture.width, picture.height, picture.depth, picture.colours})
        writer.big(detail, 4);
    return std::move(writer.big(picture.data.size(), 4).bytes(picture.data)).finish();
}

VorbisPicture with_details(TagPicture picture)
{
    const PixelSize size = picture_size(picture.data, picture.mime);
    VorbisPicture detailed{std::move(picture), size.width, size.height, size.width > 0 ? 24u : 0u, 0};
    if (detailed.mime != "image/png" || detailed.data.size() < 26)
        return detailed;
    // Channels by PNG colour type: grey, -, red green blue, palette, grey and alpha, -, all four.
    constexpr std::uint8_t channels[] = {1, 0, 3, 1, 2, 0, 4};
    const std::uint8_t type = detailed.data[25];
    detailed.depth = type < std::size(channels) ? detailed.data[24] * channels[type] : 0;
    ByteReader chunks(std::span(detailed.data).subspan(8));
    while (type == 3 && detailed.colours == 0 && !chunks.rest().empty()) {
        const std::uint64_t length = chunks.big(4);
        if (chunks.text(4) == "PLTE")
            detailed.colours = static_cast<std::uint32_t>(length / 3);
        chunks.take(length + 4);
    }
    return detailed;
}

void apply_media_edit(VorbisComments &block, const MediaEdit &edit)
{
    const auto replace = [&](auto belongs, std::string_view name, const std::vector<std::string> &values) {
        std::erase_if(block.comments, belongs);
        for (const std::string &value : values)
            block.comments.push_back({std::string(name) + "=" + value});
    };
    for (const ItemKey key : edit.changed)
        replace([&](const VorbisComment &comment) { return vorbis_item_key(comment.name()) == key; },
                names_of(key).vorbis, edit.tag.texts(key));
    for (const CustomEntry &entry : edit.custom)
        replace([&](const VorbisComment &comment) { return equals_ignoring_ascii_case(comment.name(), entry.name); },
                entry.name, entry.values);
    if (!edit.pictures_changed)
        return;
    std::erase_if(block.comments, [](const VorbisComment &comment) { return comment.is_picture; });
    std::vector<VorbisPicture> pictures;
    for (const TagPicture &picture : edit.tag.pictures) {
        const auto stored = std::ranges::find_if(block.pictures, [&](const TagPicture &old) { return old == picture; });
        pictures.push_back(stored == block.pictures.end() ? with_details(picture) : *stored);
    }
    block.pictures = std::move(pictures);
}

Status check_vorbis_size(const VorbisComments &block)
{
    std::size_t size = block.vendor.size() + 63;
    for (const VorbisComment &comment : block.comments)
        size += comment.is_picture ? 0 : comment.name().size() + comment.value().size() + 4;
    for (const VorbisPicture &picture : block.pictures)
        size += picture.data.size() + picture.description.size() + 128;
    if (size > 16'777'215)
        return Failure{"Vorbis metadata exceeds 16 MiB"};
    return Done{};
}

VorbisComment vorbis_picture_comment(const VorbisPicture &picture)
{
    return {std::string(picture_name) + "=" + base64_encode(write_vorbis_picture(picture)), true};
}

MediaTag vorbis_tag(const VorbisComments &block)
{
    MediaTag tag;
    for (const VorbisComment &comment : block.comments)
        if (const auto key = vorbis_item_key(comment.name()))
            tag.add(*key, readable_utf8(comment.value()));
    tag.pictures.assign(block.pictures.begin(), block.pictures.end());
    return tag;
}

std::vector<CustomEntry> vorbis_custom_entries(const VorbisComments &block)
{
    std::vector<CustomEntry> entries;
    std::unordered_map<std::string, std::size_t> by_name;
    for (const VorbisComment &comment : block.comments) {
        if (comment.is_picture || vorbis_item_key(comment.name()))
            continue;
        const auto [place, is_new] = by_name.emplace(upper_case(comment.name()), entries.size());
        if (is_new)
            entries.push_back({readable_utf8(comment.name()), {}});
        CustomEntry &entry = entries[place->second];
        entry.values.push_back(readable_utf8(comment.value()));
        entry.read_only = entry.read_only || !is_valid_utf8(comment.text);
    }
    return entries;
}

} // namespace kest::velt
