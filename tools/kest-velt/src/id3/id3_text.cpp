#include "velt/id3_text.h"

#include "velt/unicode.h"

namespace kest::velt {
namespace {

constexpr std::string_view little_endian_mark = "\xFF\xFE";
constexpr std::string_view big_endian_mark = "\xFE\xFF";
constexpr std::size_t maximum_values = 65'537;

Result<std::string> decode_utf16(std::string_view bytes, bool little_endian)
{
    if (bytes.size() % 2 != 0)
        return Failure{"Odd-length UTF-16 ID3 text"};
    const auto unit = [&](std::size_t at) -> char32_t {
        const auto a = static_cast<unsigned char>(bytes[at]), b = static_cast<unsigned char>(bytes[at + 1]);
        return little_endian ? b << 8 | a : a << 8 | b;
    };
    std::string text;
    text.reserve(bytes.size() / 2);
    for (std::size_t at = 0; at < bytes.size(); at += 2) {
        char32_t character = unit(at);
        if (character >= 0xD800 && character < 0xE000) {
            const char32_t low = at + 2 < bytes.size() ? unit(at + 2) : 0;
            if (character >= 0xDC00 || low < 0xDC00 || low >= 0xE000)
                return Failure{"Invalid UTF-16 ID3 text"};
            character = 0x10000 + ((character - 0xD800) << 10) + (low - 0xDC00);
            at += 2;
        }
        append_utf8(text, character);
    }
    return text;
}

Result<std::string> decode_with_trailing_nul(std::string_view bytes, std::uint8_t encoding)
{
    if (encoding == 0) {
        std::string text;
        text.reserve(bytes.size());
        for (const char byte : bytes)
            append_utf8(text, static_cast<unsigned char>(byte));
        return text;
    }
    if (encoding == 1) {
        const auto mark = id3_byte_order_mark(bytes);
        if (mark.empty())
            return Failure{"UTF-16 ID3 text requires a BOM"};
        return decode_utf16(bytes.substr(mark.size()), mark == little_endian_mark);
    }
    if (encoding == 2)
        return decode_utf16(bytes, false);
    if (encoding != 3)
        return Failure{"Unsupported ID3 text encoding"};
    if (!is_valid_utf8(bytes))
        return Failure{"Invalid UTF-8 ID3 text"};
    return std::string(bytes);
}

} // namespace

Result<std::string> decode_id3_text(std::string_view bytes, std::uint8_t encoding, std::string_view mark)
{
    const bool lacks_mark = encoding == 1 && !mark.empty() && id3_byte_order_mark(bytes).empty();
    auto text =
        lacks_mark ? decode_utf16(bytes, mark == little_endian_mark) : decode_with_trailing_nul(bytes, encoding);
    if (text)
        text->erase(text->find_last_not_of('\0') + 1);
    return text;
}

Result<std::string> decode_id3_text_trimmed(std::string_view bytes, std::uint8_t encoding)
{
    auto text = decode_id3_text(bytes, encoding);
    if (text)
        text = std::string(trimmed(*text));
    return text;
}

Result<std::vector<std::string>> decode_id3_values(std::string_view bytes, std::uint8_t encoding, std::string_view mark)
{
    if (encoding == 1 && !id3_byte_order_mark(bytes).empty())
        mark = id3_byte_order_mark(bytes);
    std::vector<std::string> values;
    for (bool last = false; !last;) {
        if (values.size() == maximum_values)
            return Failure{"Too many text values"};
        const auto terminated = take_terminated_id3_text(bytes, encoding);
        last = !terminated || bytes.empty();
        auto value = decode_id3_text(terminated.value_or(bytes), encoding, mark);
        if (!value)
            return value.failure();
        values.push_back(std::move(*value));
    }
    return values;
}

std::optional<std::string_view> take_terminated_id3_text(std::string_view &bytes, std::uint8_t encoding)
{
    const std::size_t width = encoding == 1 || encoding == 2 ? 2 : 1;
    auto end = bytes.find('\0');
    if (width == 2) {
        // A terminator is a whole zero unit: two zero bytes that belong to neighbouring units do not count.
        while (end != std::string_view::npos && (end % 2 != 0 || end + 1 >= bytes.size() || bytes[end + 1] != '\0'))
            end = bytes.find('\0', end + 1);
    }
    if (end == std::string_view::npos)
        return std::nullopt;
    const auto text = bytes.substr(0, end);
    bytes.remove_prefix(end + width);
    return text;
}

std::string_view id3_byte_order_mark(std::string_view text)
{
    return text.starts_with(little_endian_mark) || text.starts_with(big_endian_mark) ? text.substr(0, 2)
                                                                                     : std::string_view();
}

std::string encode_id3_text(std::string_view text, int version)
{
    std::string body(1, id3_encoding_byte(version));
    append_id3_text(body, text, version);
    return body;
}

char id3_encoding_byte(int version)
{
    return version == 4 ? 3 : 1;
}

void append_id3_text(std::string &body, std::string_view text, int version)
{
    if (version == 4) {
        body.append(text);
        return;
    }
    const auto add_unit = [&](char32_t unit) {
        body.push_back(static_cast<char>(unit));
        body.push_back(static_cast<char>(unit >> 8));
    };
    body.append(little_endian_mark);
    while (!text.empty()) {
        const auto character = take_character(text);
        if (character < 0x10000) {
            add_unit(character);
        } else {
            add_unit(0xD800 + ((character - 0x10000) >> 10));
            add_unit(0xDC00 + ((character - 0x10000) & 0x3FF));
        }
    }
}

void append_terminated_id3_text(std::string &body, std::string_view text, int version)
{
    append_id3_text(body, text, version);
    body.append(version == 4 ? 1 : 2, '\0');
}

std::string join_id3_values(std::span<const std::string> values)
{
    std::string text = values.front();
    for (const auto &value : values.subspan(1))
        text.append(1, '\0').append(value);
    return text;
}

} // namespace kest::velt
