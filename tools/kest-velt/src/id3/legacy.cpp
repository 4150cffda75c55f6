#include "id3/legacy.h"

#include "id3/legacy_frames.h"
#include "id3/rich.h"

#include <algorithm>
#include <zlib.h>

namespace kest::velt {
namespace {

constexpr std::size_t maximum_shown_frames = 512;

// Bits of the tag's flags
constexpr int unsynchronised = 0x80, extended = 0x40, experimental = 0x20, footer = 0x10;

struct ExtendedHeader
{
    std::size_t size = 0; ///< with its own size field
    std::optional<std::uint32_t> padding, crc;
};

class Reviewer
{
public:
    explicit Reviewer(std::string_view tag) : m_bytes(tag)
    {
        m_review.source_version = byte_at(tag, 3);
        m_review.source_flags = byte_at(tag, 5);
        m_review.tag.version = std::max(3, m_review.source_version);
        m_review.tag.size = tag.size();
    }

    Result<LegacyReview> review()
    {
        for (const auto step : {&Reviewer::read_header, &Reviewer::read_extended_header, &Reviewer::read_frames,
                                &Reviewer::check_padding, &Reviewer::check_crc}) {
            if (const auto done = (this->*step)(); !done)
                return done.failure();
        }
        finish_tag();
        find_comment();
        return std::move(m_review);
    }

private:
    bool is(int flag) const { return (m_review.source_flags & flag) != 0; }
    int version() const { return m_review.source_version; }
    void note(std::string text) { m_review.notes.push_back(std::move(text)); }

    Status read_header();
    Status read_extended_header();
    Status read_extended_header3();
    Status read_extended_header4();
    Status read_extended_data4(std::string_view header);
    Status read_frames();
    Status check_padding();
    Status check_crc();
    void finish_tag();
    void find_comment();

    std::string_view m_bytes;
    LegacyReview m_review;
    std::string m_decoded;
    std::string_view m_area; ///< the frames and what surrounds them between header and footer
    ExtendedHeader m_extended;
    std::string_view m_rest; ///< of the area, not read yet; the padding once all frames are read
    Bytes m_normalized;
    std::vector<std::size_t> m_frame_ends;
};

Status Reviewer::read_header()
{
    if (version() > 2 && is(experimental))
        note("Experimental tag indicator is cleared in the ordinary target");
    m_area = m_bytes.substr(id3_header_size);
    if (version() == 2)
        note("ID3v2.2 frame identifiers/layout are converted to the target version");
    if (version() == 4 && is(footer)) {
        const auto found = m_area.substr(m_area.size() - id3_header_size);
        m_area.remove_suffix(id3_header_size);
        if (!found.starts_with("3DI") || found.substr(3) != m_bytes.substr(3, id3_header_size - 3))
            return Failure{"ID3 footer does not match the header"};
        note("Matching v2.4 footer is removed from the ordinary target");
    }
    if (version() < 4 && is(unsynchronised)) {
        auto decoded = id3_unsync_decode(m_area);
        if (!decoded)
            return decoded.failure();
        m_decoded = std::move(*decoded);
        m_area = m_decoded;
        note("Whole-tag unsynchronization is decoded before frame parsing");
    }
    return Done{};
}

Status Reviewer::read_extended_header()
{
    if (version() > 2 && is(extended)) {
        if (m_area.size() <= 5)
            return Failure{"Truncated extended header"};
        note("Extended header is removed from the ordinary target");
        if (const auto read = version() == 3 ? read_extended_header3() : read_extended_header4(); !read)
            return read;
    }
    m_rest = m_area.substr(m_extended.size);
    return Done{};
}

Status Reviewer::read_extended_header3()
{
    const auto size = read_big_endian(m_area.substr(0, 4));
    if ((size != 6 && size != 10) || size + 4 > m_area.size())
        return Failure{"Invalid v2.3 extended header size"};
    const bool has_crc = size == 10;
    if (read_big_endian(m_area.substr(4, 2)) != (has_crc ? 0x8000u : 0u))
        return Failure{"Invalid v2.3 extended flags/CRC"};
    m_extended.size = size + 4;
    m_extended.padding = read_big_endian(m_area.substr(6, 4));
    if (has_crc)
        m_extended.crc = read_big_endian(m_area.substr(10, 4));
    return Done{};
}

Status Reviewer::read_extended_header4()
{
    const auto size = read_syncsafe(m_area.substr(0, 4));
    if (!size)
        return size.failure();
    if (*size < 6 || *size > m_area.size() || byte_at(m_area, 4) != 1 || (byte_at(m_area, 5) & 0x8F) != 0)
        return Failure{"Invalid v2.4 extended header"};
    m_extended.size = *size;
    return read_extended_data4(m_area.substr(0, *size));
}

Status Reviewer::read_extended_data4(std::string_view header)
{
    constexpr int update = 0x40, crc = 0x20, restrictions = 0x10;
    const int flags = byte_at(header, 5);
    auto rest = header.substr(6);
    for (const auto &[flag, length] : {std::pair(update, 0u), std::pair(crc, 5u), std::pair(restrictions, 1u)}) {
        if ((flags & flag) == 0)
            continue;
        if (rest.size() < 1 + length || byte_at(rest, 0) != length)
            return Failure{"Invalid extended flag data"};
        const auto data = rest.substr(1, length);
        rest.remove_prefix(1 + length);
        if (flag == crc) {
            const auto low = read_syncsafe(data.substr(1));
            if (!low || byte_at(data, 0) > 0x0F)
                return Failure{"Invalid syncsafe CRC"};
            m_extended.crc = std::uint32_t{byte_at(data, 0)} << 28 | *low;
        } else if (flag == restrictions) {
            constexpr std::string_view digits = "0123456789abcdef";
            note(std::string("Target removes original tag restrictions 0x") + digits[byte_at(data, 0) >> 4] +
                 digits[byte_at(data, 0) & 0x0F]);
        }
    }
    if (!rest.empty())
        return Failure{"Unexpected extended-header data"};
    if ((flags & update) != 0)
        return Failure{"Update tags require complete multi-tag resolution before conversion"};
    return Done{};
}

Status Reviewer::read_frames()
{
    while (!m_rest.empty()) {
        if (m_rest.front() == '\0') {
            if (m_rest.find_first_not_of('\0') != std::string_view::npos)
                return Failure{"Nonzero ID3 padding"};
            break;
        }
        auto frame = take_legacy_frame(m_rest, version());
        if (!frame)
            return frame.failure();
        m_review.source_frame_ids.push_back(frame->id);
        auto notes =
            normalize_legacy_frame(*frame, m_frame_ends.size(), version(), version() == 4 && is(unsynchronised));
        if (!notes)
            return notes.failure();
        m_review.frame_normalization.push_back(std::move(*notes));
        const auto raw =
            encode_legacy_frame(frame->id, frame->body, frame->status, frame->format, m_review.tag.version);
        m_normalized.insert(m_normalized.end(), raw.begin(), raw.end());
        m_frame_ends.push_back(m_normalized.size());
        if (m_frame_ends.size() > maximum_id3_frames)
            return Failure{"Too many ID3 frames"};
    }
    return Done{};
}

Status Reviewer::check_padding()
{
    if (m_extended.padding && *m_extended.padding != m_rest.size())
        return Failure{"Extended-header padding mismatch"};
    if (version() == 4 && is(footer) && !m_rest.empty())
        return Failure{"Footer tags cannot contain padding"};
    return Done{};
}

Status Reviewer::check_crc()
{
    if (!m_extended.crc)
        return Done{};
    auto covered = m_area.substr(m_extended.size);
    if (version() == 3)
        covered.remove_suffix(m_rest.size());
    const auto crc = crc32_z(0, bytes_of(covered).data(), covered.size());
    if (crc != *m_extended.crc)
        return Failure{"Extended-header CRC mismatch"};
    note("Extended-header CRC validated; target omits the source CRC");
    return Done{};
}

void Reviewer::finish_tag()
{
    auto &tag = m_review.tag;
    tag.bytes = std::make_shared<const Bytes>(std::move(m_normalized));
    std::size_t start = 0;
    for (const auto end : m_frame_ends) {
        tag.frames.push_back({text_of(*tag.bytes).substr(start, end - start)});
        start = end;
    }
}

void Reviewer::find_comment()
{
    for (const auto &frame : m_review.tag.frames) {
        if (frame.id() != "COMM" || frame.flagged())
            continue;
        const auto comment = split_id3_comment(frame);
        if (!comment)
            continue;
        const auto descriptor = decode_id3_text(comment->descriptor, comment->encoding);
        auto text = decode_id3_text(comment->text, comment->encoding, id3_byte_order_mark(comment->descriptor));
        if (descriptor && descriptor->empty() && text) {
            m_review.tag.fields.emplace_back("comment", std::move(*text));
            return;
        }
    }
}

JsonValue texts(std::span<const std::string> texts)
{
    auto result = JsonValue::array();
    for (const auto &text : texts)
        result.push_back(text);
    return result;
}

} // namespace

Result<std::size_t> legacy_id3_header(std::span<const std::uint8_t> bytes)
{
    const auto text = text_of(bytes);
    if (!text.starts_with("ID3"))
        return std::size_t{0};
    if (text.size() < id3_header_size)
        return Failure{"Truncated ID3 header"};
    const int version = bytes[3], flags = bytes[5];
    if (version < 2 || version > 4 || bytes[4] != 0)
        return Failure{"Unsupported ID3 version/revision"};
    if ((flags & (version == 2 ? 0x3F : version == 3 ? 0x1F : 0x0F)) != 0)
        return Failure{"Reserved ID3 header flags"};
    if (version == 2 && (flags & 0x40) != 0)
        return Failure{"ID3v2.2 compression has no standardized scheme"};
    const auto size = read_syncsafe(text.substr(6, 4));
    if (!size)
        return size.failure();
    if (*size > maximum_id3_size)
        return Failure{"ID3 tag exceeds 16 MiB"};
    const bool has_footer = version == 4 && (flags & footer) != 0;
    return *size + id3_header_size + (has_footer ? id3_header_size : 0);
}

Result<LegacyReview> id3_legacy_review(std::span<const std::uint8_t> bytes)
{
    const auto size = legacy_id3_header(bytes);
    if (!size)
        return size.failure();
    if (*size == 0)
        return Failure{"Legacy review requires a leading ID3 tag"};
    if (bytes.size() < *size)
        return Failure{"Truncated ID3 container"};
    return Reviewer(text_of(bytes.first(*size))).review();
}

Result<JsonValue> legacy_review_json(std::span<const std::uint8_t> bytes)
{
    const auto review = id3_legacy_review(bytes);
    if (!review)
        return review.failure();
    auto result = id3_rich_inspect(review->tag);
    result.set("sourceVersion", review->source_version);
    result.set("sourceFlags", review->source_flags);
    result.set("normalizationNotes", texts(review->notes));
    result.set("requiresConversion", true);
    for (auto &picture : result.find("artwork")->items())
        picture.set("readOnly", true);
    result.set("writableFields", JsonValue::array());
    result.set("multiWritableFields", JsonValue::array());
    result.set("customWritable", false);
    result.set("artworkWritable", false);
    const auto shown = std::min(review->source_frame_ids.size(), maximum_shown_frames);
    result.set("sourceFrameIds", texts(std::span(review->source_frame_ids).first(shown)));
    auto normalization = JsonValue::array();
    for (const auto &notes : std::span(review->frame_normalization).first(shown))
        normalization.push_back(texts(notes));
    result.set("frameNormalization", std::move(normalization));
    return result;
}

} // namespace kest::velt
