#include "media/free_metadata.h"

#include "support/base64.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {

namespace {

constexpr std::size_t largest_picture = 8u << 20;

std::uint32_t big_endian(std::span<const std::uint8_t> bytes)
{
    std::uint32_t value = 0;
    for (const std::uint8_t byte : bytes)
        value = value << 8 | byte;
    return value;
}

PixelSize png_size(std::span<const std::uint8_t> data)
{
    constexpr std::uint8_t signature[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    constexpr std::uint8_t header[] = {'I', 'H', 'D', 'R'};
    if (data.size() < 24 || !std::ranges::equal(data.first(8), signature) ||
        !std::ranges::equal(data.subspan(12, 4), header))
        return {};
    return {big_endian(data.subspan(16, 4)), big_endian(data.subspan(20, 4))};
}

bool is_standalone(std::uint8_t marker)
{
    return marker == 0x01 || (marker >= 0xD0 && marker <= 0xD7);
}

bool is_frame_header(std::uint8_t marker)
{
    return marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
}

/// The size in the first frame header before the scan.
PixelSize jpeg_size(std::span<const std::uint8_t> data)
{
    if (data.size() < 6 || data[0] != 0xFF || data[1] != 0xD8)
        return {};
    for (std::size_t at = 2; at + 4 <= data.size();) {
        if (data[at] != 0xFF)
            return {};
        while (at < data.size() && data[at] == 0xFF)
            ++at;
        if (at == data.size() || data[at] == 0xD9 || data[at] == 0xDA)
            return {};
        const std::uint8_t marker = data[at++];
        if (is_standalone(marker))
            continue;
        if (at + 2 > data.size())
            return {};
        const std::size_t length = big_endian(data.subspan(at, 2));
        if (length < 2 || at + length > data.size())
            return {};
        if (is_frame_header(marker) && length >= 8)
            return {big_endian(data.subspan(at + 5, 2)), big_endian(data.subspan(at + 3, 2))};
        at += length;
    }
    return {};
}

std::optional<std::string_view> text_member(const JsonValue &element, std::string_view key)
{
    const JsonValue *member = element.find(key);
    return member && member->is_string() ? std::optional(member->string()) : std::nullopt;
}

} // namespace

Status validate_custom_name(std::string_view name)
{
    const auto is_control = [](char32_t c) { return c < 0x20 || (c >= 0x7F && c <= 0x9F); };
    bool valid = !name.empty() && character_count(name) <= 128 && trimmed(name) == name;
    for (std::string_view rest = name; valid && !rest.empty();)
        valid = !is_control(take_character(rest));
    if (!valid)
        return Failure{"Custom names must contain 1–128 characters without surrounding spaces or control characters"};
    return Done{};
}

Result<std::vector<std::string>> validate_custom_values(const JsonValue &values)
{
    if (!values.is_array())
        return Failure{"Values must be an array"};
    if (values.size() > 64)
        return Failure{"At most 64 values are supported"};
    std::vector<std::string> texts;
    for (const JsonValue &value : values.items()) {
        if (!value.is_string())
            return Failure{"Values must be strings"};
        const std::string_view text = value.string();
        if (text.empty() || character_count(text) > 4096 || text.find('\0') != text.npos)
            return Failure{"Each value must contain 1–4096 characters and no NUL"};
        texts.emplace_back(text);
    }
    return texts;
}

Result<PictureEdit> parse_picture_edit(const JsonValue &element)
{
    const auto mime = text_member(element, "mime");
    if (!mime)
        return Failure{"Picture MIME required"};
    const JsonValue *type = element.find("type");
    if (!type || type->to_u64().value_or(21) > 20)
        return Failure{"Invalid picture type"};
    const auto description = text_member(element, "description");
    if (!description)
        return Failure{"Picture description required"};
    if (description->size() > 4096 || description->find('\0') != description->npos)
        return Failure{"Invalid picture description"};
    const auto data = text_member(element, "data");
    if (!data || data->size() > 12u << 20)
        return Failure{"Picture exceeds bounds"};
    std::optional<Bytes> bytes = base64_decode(*data);
    if (!bytes)
        return Failure{"Invalid picture encoding"};
    if (bytes->size() > largest_picture || !picture_fits_limits(*bytes, *mime))
        return Failure{"Use a PNG or JPEG up to 8 MiB, 4096 pixels per side and 16 megapixels"};
    return PictureEdit{std::string(*mime), static_cast<std::uint8_t>(*type->to_u64()), std::string(*description),
                       std::move(*bytes)};
}

PixelSize picture_size(std::span<const std::uint8_t> data, std::string_view mime)
{
    return mime == "image/png" ? png_size(data) : mime == "image/jpeg" ? jpeg_size(data) : PixelSize{};
}

bool picture_fits_limits(std::span<const std::uint8_t> data, std::string_view mime)
{
    const PixelSize size = picture_size(data, mime);
    return size.width >= 1 && size.width <= 4096 && size.height >= 1 && size.height <= 4096 &&
           size.width * size.height <= 16'000'000;
}

JsonValue picture_json(std::string_view mime, std::uint8_t type, std::string_view description,
                       std::span<const std::uint8_t> data, std::uint64_t source_index)
{
    JsonValue picture = JsonValue::object();
    picture.append("mime", mime);
    picture.append("type", type);
    picture.append("description", description);
    picture.append("data", base64_encode(data));
    picture.append("sourceIndex", source_index);
    picture.append("readOnly", data.size() > largest_picture || !picture_fits_limits(data, mime));
    return picture;
}

} // namespace kest::velt
