#include "id3/id3_loose.h"

#include "id3/legacy.h"
#include "id3/legacy_frames.h"

#include <algorithm>
#include <zlib.h>

namespace kest::velt {
namespace {

// Bits of the tag's flags
constexpr int unsynchronised = 0x80, extended = 0x40, footer = 0x10;

struct FormatFlags
{
    std::uint8_t compressed, encrypted, grouping, unsynchronised, data_length;
};

constexpr FormatFlags format_flags(int version)
{
    return version == 4 ? FormatFlags{0x08, 0x04, 0x40, 0x02, 0x01} : FormatFlags{0x80, 0x40, 0x20, 0, 0};
}

std::string resynchronised(std::string_view bytes)
{
    std::string plain;
    plain.reserve(bytes.size());
    for (std::size_t i = 0; i < bytes.size(); ++i)
        if (i == 0 || bytes[i] != '\0' || bytes[i - 1] != '\xFF')
            plain.push_back(bytes[i]);
    return plain;
}

/// Some programs set the tag's flag and change no byte. Decoding would then damage their pictures.
bool was_never_unsynchronised(const LooseId3Frame &frame)
{
    const auto is_sync = [](char a, char b) { return a == '\xFF' && (b & 0xE0) == 0xE0; };
    return std::ranges::adjacent_find(frame.body, is_sync) != frame.body.end();
}

// ---- Names

/// An ID3v2.2 name, which players also put into later tags with a filler behind it.
bool is_short_id(std::string_view id)
{
    return is_id3_frame_id(id.substr(0, 3)) && (id.size() == 3 || id[3] == '\0' || id[3] == ' ');
}

std::string later_id(std::string_view id)
{
    // Players added these beyond the standard.
    constexpr std::pair<std::string_view, std::string_view> added[] = {
        {"TCP", "TCMP"}, {"TS2", "TSO2"}, {"TSA", "TSOA"}, {"TSC", "TSOC"}, {"TSP", "TSOP"},
        {"TST", "TSOT"}, {"GP1", "GRP1"}, {"MVN", "MVNM"}, {"MVI", "MVIN"}, {"PCS", "PCST"},
        {"TCT", "TCAT"}, {"TDR", "TDRL"}, {"TDS", "TDES"}, {"TID", "TGID"}, {"WFD", "WFED"},
    };
    for (const auto &[old, current] : added)
        if (old == id)
            return std::string(current);
    const auto standard = id3v22_frame_id(id);
    return standard ? std::string(*standard) : "Z" + std::string(id);
}

/// "JPG" behind the encoding byte becomes "image/jpeg".
void convert_picture_format(std::string &body)
{
    if (body.size() < 4 || body.compare(1, 6, "image/") == 0)
        return;
    std::string format = body.substr(1, 3);
    std::erase(format, '\0');
    for (char &c : format)
        c = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    body.replace(1, 3, (format == "-->" ? format : "image/" + (format == "jpg" ? "jpeg" : format)) + '\0');
}

// ---- Finding the frames

class Splitter
{
public:
    Splitter(std::string_view area, int version)
        : m_area(area)
        , m_version(version)
        , m_id_size(version == 2 ? 3 : 4)
        , m_header_size(version == 2 ? 6 : 10)
        , m_padding(area.find_last_not_of('\0') + 1)
    {}

    /// The frames as they are stored.
    LooseId3Tag split(bool has_extended_header) const;

private:
    std::size_t extended_header_size() const;
    bool has_name(std::size_t at) const;
    bool is_frame(std::size_t at) const { return has_name(at) && end_of(at, true).has_value(); }
    std::optional<std::size_t> end_of(std::size_t at, bool syncsafe) const;
    std::optional<std::size_t> likely_end_of(std::size_t at) const;

    std::string_view m_area;
    int m_version;
    std::size_t m_id_size, m_header_size;
    std::size_t m_padding; ///< only zeros from here on
};

std::size_t Splitter::extended_header_size() const
{
    if (m_area.size() < 4 || is_frame(0)) // only promised
        return 0;
    const auto size = read_id3_frame_size(m_area.substr(0, 4), m_version);
    return size && *size <= m_area.size() - 4 ? *size + (m_version == 3 ? 4 : 0) : 0;
}

bool Splitter::has_name(std::size_t at) const
{
    const std::string_view id = m_area.substr(at, m_id_size);
    return id.size() == m_id_size && (is_id3_frame_id(id) || is_short_id(id));
}

/// Nothing when the frame does not fit. A size that cannot be syncsafe is taken as plain.
std::optional<std::size_t> Splitter::end_of(std::size_t at, bool syncsafe) const
{
    if (m_area.size() - at < m_header_size)
        return std::nullopt;
    const std::string_view bytes = m_area.substr(at + m_id_size, m_id_size);
    const auto proper = read_id3_frame_size(bytes, m_version);
    const std::size_t size = syncsafe && proper ? *proper : read_big_endian(bytes);
    return size <= m_area.size() - at - m_header_size ? std::optional(at + m_header_size + size) : std::nullopt;
}

/// Some players wrote ID3v2.4 with the plain sizes of ID3v2.3. What follows the frame tells which is meant.
std::optional<std::size_t> Splitter::likely_end_of(std::size_t at) const
{
    constexpr std::size_t closing_zeros = 3; // of a text in UTF-16
    const auto proper = end_of(at, true), plain = end_of(at, false);
    if (!proper || !plain || *proper >= m_padding || is_frame(*proper))
        return proper;
    return is_frame(*plain) || (*plain >= m_padding && *plain - m_padding <= closing_zeros) ? plain : proper;
}

LooseId3Tag Splitter::split(bool has_extended_header) const
{
    LooseId3Tag tag{.version = std::max(3, m_version)};
    std::size_t at = has_extended_header ? extended_header_size() : 0;
    while (at < m_padding && m_area[at] != '\0' && tag.frames.size() <= maximum_id3_frames) {
        const auto end = likely_end_of(at);
        if (!end || !(has_name(at) || is_frame(*end)))
            break;
        const std::string_view raw = m_area.substr(at, *end - at);
        const auto flag = [&](std::size_t place) { return static_cast<std::uint8_t>(m_version > 2 ? raw[place] : 0); };
        if (has_name(at))
            tag.frames.push_back(
                {std::string(raw.substr(0, m_id_size)), std::string(raw.substr(m_header_size)), flag(8), flag(9)});
        else
            tag.rest.append(raw); // readers stop at such a name, so it must not stay in front of other frames
        at = *end;
    }
    if (at < m_padding)
        tag.rest.append(m_area.substr(m_area.find_first_not_of('\0', at)));
    return tag;
}

LooseId3Tag split_frames(std::string_view area, int version, int flags)
{
    const bool has_extended_header = (flags & extended) != 0;
    LooseId3Tag stored = Splitter(area, version).split(has_extended_header);
    if ((flags & unsynchronised) == 0)
        return stored;
    if (version < 4) {
        // The sizes should count the decoded bytes, but some count the stored ones.
        LooseId3Tag decoded = Splitter(resynchronised(area), version).split(has_extended_header);
        if (decoded.frames.size() > stored.frames.size() ||
            (decoded.frames.size() == stored.frames.size() &&
             std::ranges::none_of(stored.frames, was_never_unsynchronised)))
            return decoded;
    }
    for (LooseId3Frame &frame : stored.frames)
        if ((frame.format & format_flags(version).unsynchronised) == 0 && !was_never_unsynchronised(frame))
            frame.body = resynchronised(frame.body);
    return stored;
}

void unwrap(LooseId3Frame &frame, int version)
{
    const FormatFlags flags = format_flags(version);
    const auto take_flag = [&](std::uint8_t flag) {
        const bool set = (frame.format & flag) != 0;
        frame.format &= static_cast<std::uint8_t>(~flag);
        return set;
    };
    if (take_flag(flags.unsynchronised))
        frame.body = resynchronised(frame.body);
    if ((frame.format & (flags.compressed | flags.encrypted)) == 0)
        frame.body.erase(0, (take_flag(flags.grouping) ? 1 : 0) + (take_flag(flags.data_length) ? 4 : 0));
    if (!is_short_id(frame.id))
        return;
    frame.id = later_id(std::string_view(frame.id).substr(0, 3));
    if (frame.id == "APIC" && frame.format == 0)
        convert_picture_format(frame.body);
}

} // namespace

Result<LooseId3Tag> read_loose_id3(std::span<const std::uint8_t> bytes)
{
    const auto size = legacy_id3_header(bytes);
    if (!size)
        return size.failure();
    if (*size == 0)
        return Failure{"The tag is no ID3 tag; original file was preserved"};
    const int version = bytes[3], flags = bytes[5];
    std::string_view area = text_of(bytes).substr(0, *size).substr(id3_header_size);
    if (version == 4 && (flags & footer) != 0) {
        if (bytes.size() < *size || !area.substr(area.size() - id3_header_size).starts_with("3DI"))
            return Failure{"ID3 footer does not match the header"};
        area.remove_suffix(id3_header_size);
    }
    LooseId3Tag tag = split_frames(area, version, flags);
    if (tag.frames.size() > maximum_id3_frames)
        return Failure{"Too many ID3 frames"};
    for (LooseId3Frame &frame : tag.frames)
        unwrap(frame, version);
    if (const auto behind = text_of(bytes).substr(std::min(*size, bytes.size()));
        behind.find_first_not_of('\0') != behind.npos)
        tag.rest.append(behind);
    // Readers stop at an empty frame.
    std::erase_if(tag.frames, [](const LooseId3Frame &frame) { return frame.body.empty(); });
    return tag;
}

std::optional<std::string> loose_id3_opening(const LooseId3Frame &frame, int version)
{
    constexpr std::size_t enough = 256;
    const FormatFlags flags = format_flags(version);
    if ((frame.format & flags.encrypted) != 0)
        return std::nullopt;
    if ((frame.format & flags.compressed) == 0)
        return frame.body.substr(0, enough);
    const std::size_t lengths = (frame.format & flags.grouping) != 0 ? 5 : 4;
    const auto packed = bytes_of(frame.body).subspan(std::min(lengths, frame.body.size()));
    Bytes opening(enough);
    uLongf size = enough;
    const int result = uncompress(opening.data(), &size, packed.data(), static_cast<uLong>(packed.size()));
    if (result != Z_OK && result != Z_BUF_ERROR)
        return std::nullopt;
    return std::string(text_of(opening).substr(0, size));
}

} // namespace kest::velt
