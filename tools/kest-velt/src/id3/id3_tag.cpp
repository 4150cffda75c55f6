#include "velt/id3_tag.h"

#include "velt/provider.h"

#include <algorithm>

namespace kest::velt {
namespace {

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
