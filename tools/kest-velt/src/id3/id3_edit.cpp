#include "id3/id3_edit.h"

#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {
namespace {

constexpr std::size_t maximum_text = 65'536;

struct CommonField
{
    std::string_view key;
    std::string_view frame3, frame4; ///< the frame written in either version; both are read in both

    bool owns(std::string_view frame) const { return frame == frame3 || frame == frame4; }
};

constexpr CommonField common_fields[] = {
    {"title", "TIT2", "TIT2"}, {"artist", "TPE1", "TPE1"}, {"album", "TALB", "TALB"},   {"year", "TYER", "TDRC"},
    {"track", "TRCK", "TRCK"}, {"genre", "TCON", "TCON"},  {"comment", "COMM", "COMM"},
};

Status check(const JsonValue &edit)
{
    for (const auto &member : edit.members()) {
        if (std::none_of(std::begin(common_fields), std::end(common_fields),
                         [&](const CommonField &field) { return field.key == member.key(); }))
            return Failure{"Unknown metadata field: " + std::string(member.key())};
        if (!member.value.is_string())
            return Failure{"Metadata fields must be strings"};
        const auto text = member.value.string();
        if (text.size() > maximum_text || text.find('\0') != std::string_view::npos)
            return Failure{"Metadata field exceeds bounds or contains NUL"};
    }
    return Done{};
}

Result<bool> is_replaced(const Id3Frame &frame, const JsonValue &edit)
{
    for (const auto &field : common_fields) {
        if (field.owns(frame.id()) && edit.find(field.key))
            return field.key == "comment" ? is_plain_id3_comment(frame) : true;
    }
    return false;
}

} // namespace

Result<Bytes> apply_id3_edits(const Id3Tag &tag, const JsonValue &edit)
{
    if (const auto checked = check(edit); !checked)
        return checked.failure();

    Id3TagWriter writer(tag.version);
    for (const auto &frame : tag.frames) {
        const auto replaced = is_replaced(frame, edit);
        if (!replaced)
            return replaced.failure();
        if (!*replaced)
            writer.copy(frame);
    }
    for (const auto &field : common_fields) {
        const auto *value = edit.find(field.key);
        const auto text = value ? trimmed(value->string()) : std::string_view();
        if (text.empty())
            continue;
        writer.add(tag.version == 4 ? field.frame4 : field.frame3,
                   field.key == "comment" ? encode_id3_comment(text, tag.version) : encode_id3_text(text, tag.version));
    }
    if (writer.frames_size() > maximum_id3_size)
        return Failure{"Rewritten tag exceeds the 16 MiB limit"};
    return std::move(writer).finish();
}

Result<bool> is_plain_id3_comment(const Id3Frame &frame)
{
    const auto comment = split_id3_comment(frame);
    if (!comment)
        return comment.failure();
    const auto descriptor = decode_id3_text_trimmed(comment->descriptor, comment->encoding);
    if (!descriptor)
        return descriptor.failure();
    return descriptor->empty();
}

std::string encode_id3_comment(std::string_view text, int version)
{
    auto body = id3_encoding_byte(version) + std::string("eng");
    append_terminated_id3_text(body, "", version);
    append_id3_text(body, text, version);
    return body;
}

std::string encode_id3_user_text(std::string_view description, std::span<const std::string> values, int version)
{
    std::string body(1, id3_encoding_byte(version));
    append_terminated_id3_text(body, description, version);
    append_id3_text(body, join_id3_values(values), version);
    return body;
}

std::string encode_id3_picture(std::string_view mime, std::uint8_t type, std::string_view description,
                               std::span<const std::uint8_t> data, int version)
{
    std::string body(1, id3_encoding_byte(version));
    body.append(mime).append(1, '\0').append(1, static_cast<char>(type));
    append_terminated_id3_text(body, description, version);
    return body.append(text_of(data));
}

} // namespace kest::velt
