#include "velt/id3_tag.h"

#include "velt/provider.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {
namespace {

constexpr std::string_view little_endian_mark = "\xFF\xFE";
constexpr std::string_view big_endian_mark = "\xFE\xFF";
constexpr std::size_t maximum_values = 65'537;

std::string_view field_of_frame(std::string_view id)
{
    static constexpr std::pair<std::string_view, std::string_view> fields[] = {
        {"TIT2", "title"}, {"TPE1", "artist"}, {"TALB", "album"}, {"TDRC", "year"},
        {"TYER", "year"},  {"TRCK", "track"},  {"TCON", "genre"}, {"COMM", "comment"},
    };
    for (const auto &[frame, field] : fields) {
        if (frame == id)
            return field;
    }
    return {};
}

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

/// The text a frame gives to its common field; nothing for comments that have a descriptor.
Result<std::optional<std::string>> read_field_text(const Id3Frame &frame)
{
    if (frame.flagged())
        return Failure{"Flagged editable ID3 frames are unsupported; original file was preserved"};
    auto encoding = static_cast<std::uint8_t>(frame.body()[0]);
    auto text = frame.body().substr(1);
    if (frame.id() == "COMM") {
        const auto comment = split_id3_comment(frame);
        if (!comment)
            return comment.failure();
        const auto descriptor = decode_id3_text_trimmed(comment->descriptor, encoding);
        if (!descriptor)
            return descriptor.failure();
        if (!descriptor->empty())
            return std::optional<std::string>();
        text = comment->text;
    }
    auto decoded = decode_id3_text_trimmed(text, encoding);
    if (!decoded)
        return decoded.failure();
    return std::optional(std::move(*decoded));
}

Result<Id3Frame> read_frame(std::string_view rest, int version)
{
    if (rest.size() < id3_header_size)
        return Failure{"Truncated ID3 frame header"};
    if (!is_id3_frame_id(rest.substr(0, 4)))
        return Failure{"Invalid ID3 frame identifier"};
    const auto size = read_id3_frame_size(rest.substr(4, 4), version);
    if (!size)
        return size.failure();
    if (*size == 0 || *size > rest.size() - id3_header_size)
        return Failure{"Invalid or truncated ID3 frame"};
    return Id3Frame{rest.substr(0, id3_header_size + *size)};
}

std::uint32_t syncsafe(std::size_t number)
{
    const auto bits = [&](int shift) { return static_cast<std::uint32_t>(number >> shift & 0x7F); };
    return bits(21) << 24 | bits(14) << 16 | bits(7) << 8 | bits(0);
}

bool is_provider(const Id3UserText &text)
{
    return text.description == "KARAOKE_PROVIDER";
}

} // namespace

const std::string *Id3Tag::field(std::string_view key) const
{
    const auto found =
        std::find_if(fields.begin(), fields.end(), [&](const auto &field) { return field.first == key; });
    return found == fields.end() ? nullptr : &found->second;
}

Result<std::size_t> read_id3_header(std::span<const std::uint8_t> bytes)
{
    const auto text = text_of(bytes);
    if (!text.starts_with("ID3"))
        return std::size_t{0};
    if (text.size() < id3_header_size)
        return Failure{"Truncated ID3 header"};
    if ((bytes[3] != 3 && bytes[3] != 4) || bytes[4] != 0)
        return Failure{"Unsupported ID3 version"};
    if (bytes[5] != 0)
        return Failure{"ID3 header flags are unsupported; original file was preserved"};
    const auto size = read_syncsafe(text.substr(6, 4));
    if (!size)
        return size.failure();
    if (*size > maximum_id3_size)
        return Failure{"ID3 tag exceeds the 16 MiB limit"};
    return *size + id3_header_size;
}

Result<Id3Tag> parse_id3_tag(Bytes bytes)
{
    const auto owned = std::make_shared<const Bytes>(std::move(bytes));
    auto tag = parse_borrowed_id3_tag(*owned);
    if (tag)
        tag->bytes = owned;
    return tag;
}

Result<Id3Tag> parse_borrowed_id3_tag(std::span<const std::uint8_t> bytes)
{
    const auto size = read_id3_header(bytes);
    if (!size)
        return size.failure();
    Id3Tag tag;
    if (*size == 0)
        return tag;
    if (bytes.size() < *size)
        return Failure{"Truncated ID3 tag"};
    tag.version = bytes[3];
    tag.size = *size;

    auto rest = text_of(bytes).substr(0, tag.size).substr(id3_header_size);
    while (!rest.empty()) {
        if (rest.front() == '\0') {
            if (rest.find_first_not_of('\0') != std::string_view::npos)
                return Failure{"Nonzero ID3 padding"};
            break;
        }
        const auto frame = read_frame(rest, tag.version);
        if (!frame)
            return frame.failure();
        if (const auto field = field_of_frame(frame->id()); !field.empty()) {
            auto text = read_field_text(*frame);
            if (!text)
                return text.failure();
            if (*text && !tag.field(field))
                tag.fields.emplace_back(field, std::move(**text));
        }
        if (tag.frames.size() == maximum_id3_frames)
            return Failure{"Too many ID3 frames"};
        tag.frames.push_back(*frame);
        rest.remove_prefix(frame->raw.size());
    }
    return tag;
}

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

Result<Id3UserText> read_user_text_frame(const Id3Frame &frame)
{
    auto rest = frame.body();
    if (rest.empty())
        return Failure{"Empty user text"};
    const auto encoding = static_cast<std::uint8_t>(rest[0]);
    rest.remove_prefix(1);
    const auto raw_description = take_terminated_id3_text(rest, encoding);
    if (!raw_description)
        return Failure{"Missing text terminator"};
    auto description = decode_id3_text(*raw_description, encoding);
    if (!description)
        return description.failure();
    auto values = decode_id3_values(rest, encoding, id3_byte_order_mark(*raw_description));
    if (!values)
        return values.failure();
    return Id3UserText{std::move(*description), std::move(*values)};
}

Result<Id3Comment> split_id3_comment(const Id3Frame &frame)
{
    const auto body = frame.body();
    if (body.size() < 4)
        return Failure{"Truncated ID3 comment"};
    const auto encoding = static_cast<std::uint8_t>(body[0]);
    auto rest = body.substr(4); // the language is not looked at
    const auto descriptor = take_terminated_id3_text(rest, encoding);
    if (!descriptor)
        return Failure{"Missing ID3 comment descriptor terminator"};
    return Id3Comment{encoding, *descriptor, rest};
}

bool id3_provider_present(const Id3Tag &tag)
{
    return std::any_of(tag.frames.begin(), tag.frames.end(), [](const Id3Frame &frame) {
        if (frame.id() != "TXXX")
            return false;
        const auto text = read_user_text_frame(frame);
        return text && is_provider(*text);
    });
}

std::optional<std::string> id3_provider_code(const Id3Tag &tag)
{
    std::optional<std::string> code;
    for (const auto &frame : tag.frames) {
        if (frame.id() != "TXXX")
            continue;
        const auto text = read_user_text_frame(frame);
        if (!text || !is_provider(*text))
            continue;
        if (code || frame.flagged())
            return std::nullopt;
        code = normalize_provider_code(text->value());
        if (!code)
            return std::nullopt;
    }
    return code;
}

std::string_view text_of(std::span<const std::uint8_t> bytes)
{
    return {reinterpret_cast<const char *>(bytes.data()), bytes.size()};
}

Result<std::uint32_t> read_syncsafe(std::string_view four_bytes)
{
    std::uint32_t number = 0;
    for (const char byte : four_bytes) {
        if ((byte & 0x80) != 0)
            return Failure{"Invalid ID3 syncsafe size"};
        number = number << 7 | static_cast<unsigned char>(byte);
    }
    return number;
}

std::uint32_t read_big_endian(std::string_view bytes)
{
    std::uint32_t number = 0;
    for (const char byte : bytes)
        number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

void append_big_endian(std::string &out, std::uint32_t number)
{
    for (const int shift : {24, 16, 8, 0})
        out.push_back(static_cast<char>(number >> shift));
}

Result<std::uint32_t> read_id3_frame_size(std::string_view four_bytes, int version)
{
    if (version == 4)
        return read_syncsafe(four_bytes);
    return read_big_endian(four_bytes);
}

bool is_id3_frame_id(std::string_view id)
{
    return std::all_of(id.begin(), id.end(), [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); });
}

std::string write_id3_frame(std::string_view id, std::string_view body, int version)
{
    std::string frame(id);
    append_big_endian(frame, version == 4 ? syncsafe(body.size()) : static_cast<std::uint32_t>(body.size()));
    return frame.append(2, '\0').append(body);
}

Id3TagWriter::Id3TagWriter(int version)
    : m_version(version)
    , m_bytes{'I', 'D', '3', static_cast<std::uint8_t>(version), 0, 0, 0, 0, 0, 0}
{}

void Id3TagWriter::add(std::string_view id, std::string_view body)
{
    append(write_id3_frame(id, body, m_version));
}

void Id3TagWriter::pad_to(std::size_t size)
{
    if (m_bytes.size() < size)
        m_bytes.resize(size);
}

Bytes Id3TagWriter::finish() &&
{
    const auto size = syncsafe(frames_size());
    for (std::size_t i = 0; i < 4; ++i)
        m_bytes[6 + i] = static_cast<std::uint8_t>(size >> (24 - 8 * i));
    return std::move(m_bytes);
}

} // namespace kest::velt
