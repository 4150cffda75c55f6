#include "media/media_detect.h"
#include "media/taglib_stream.h"
#include "xiph/ogg_file.h"

#include <taglib/mpegfile.h>

namespace kest::velt {

namespace {

using Head = std::array<std::uint8_t, 16>;

std::optional<FileType> type_by_signature(std::string_view head)
{
    const std::string_view form = head.substr(8, 4);
    if (head.starts_with("fLaC"))
        return FileType::Flac;
    if (head.starts_with("RIFF") && form == "WAVE")
        return FileType::Wav;
    if (head.starts_with("FORM") && (form == "AIFF" || form == "AIFC"))
        return FileType::Aiff;
    if (head.substr(4, 4) == "ftyp")
        return FileType::Mp4;
    if (head.starts_with("MAC "))
        return FileType::Ape;
    if (head.starts_with("MPCK") || head.starts_with("MP+"))
        return FileType::Mpc;
    if (head.starts_with("wvpk"))
        return FileType::WavPack;
    return std::nullopt;
}

// The first packet stands behind the page header and its one segment size.
Result<std::optional<FileType>> ogg_type(const CallerStream &stream, std::uint64_t start)
{
    std::array<std::uint8_t, 8> packet;
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start + 28); !sought)
        return sought.failure();
    if (const auto read = caller_stream_read_exact(stream, packet); !read)
        return read.failure();
    constexpr FileType types[] = {FileType::Vorbis, FileType::Opus, FileType::Speex};
    const auto kind = ogg_kind(packet);
    return kind ? std::optional(types[static_cast<int>(*kind)]) : std::optional<FileType>();
}

// Length of the ID3v2 tag that begins here, 0 without one.
std::uint64_t id3_length(std::span<const std::uint8_t> head)
{
    if (head[0] != 'I' || head[1] != 'D' || head[2] != '3' || ((head[6] | head[7] | head[8] | head[9]) & 0x80) != 0)
        return 0;
    const bool has_footer = (head[5] & 0x10) != 0;
    return 10u + (has_footer ? 10u : 0u) + (head[6] << 21 | head[7] << 14 | head[8] << 7 | head[9]);
}

// Whether a tag begins behind at most 1 KiB of junk, as some programs leave it.
Result<bool> has_late_id3_tag(const CallerStream &stream)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    const auto bytes = read_span(stream, 0, std::min<std::uint64_t>(*length, 1024 + 10));
    if (!bytes)
        return bytes.failure();
    for (std::size_t at = 0; at + 10 <= bytes->size(); ++at)
        if (id3_length(std::span(*bytes).subspan(at, 10)) > 0)
            return true;
    return false;
}

// MPEG audio has no signature: its frames decide, even behind some junk.
Result<std::optional<FileType>> mpeg_type(const CallerStream &stream, std::span<const std::uint8_t> head)
{
    TagLibStream adapter(stream);
    const bool supported = TagLib::MPEG::File::isSupported(&adapter);
    if (adapter.failure())
        return *adapter.failure();
    if (!supported) {
        const auto tagged = has_late_id3_tag(stream);
        if (!tagged)
            return tagged.failure();
        return *tagged ? std::optional(FileType::Mpeg) : std::nullopt;
    }
    const bool is_adts = head[0] == 0xFF && (head[1] & 0xF6) == 0xF0;
    return std::optional(is_adts ? FileType::Aac : FileType::Mpeg);
}

} // namespace

std::string_view name_of(FileType type)
{
    constexpr std::string_view names[] = {"Aac", "Aiff", "Ape",    "Flac",  "Mpeg", "Mp4",
                                          "Mpc", "Opus", "Vorbis", "Speex", "Wav",  "WavPack"};
    return names[static_cast<int>(type)];
}

Result<DetectedFile> detect_media(const CallerStream &stream, std::span<const std::uint8_t> head)
{
    const Failure unknown{"no format could be determined from the provided file"};
    Head bytes;
    if (head.size() < bytes.size()) {
        const auto length = caller_stream_length(stream);
        if (!length)
            return length.failure();
        if (*length < bytes.size())
            return unknown;
        if (const auto read = caller_stream_read_exact(stream, bytes); !read)
            return read.failure();
    } else {
        std::ranges::copy(head.first(bytes.size()), bytes.begin());
    }
    const std::uint64_t start = id3_length(bytes);
    if (start > 0) {
        if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start); !sought)
            return sought.failure();
        // A tag without anything behind it is still one that MPEG files carry.
        if (const auto read = caller_stream_read_exact(stream, bytes); !read)
            return DetectedFile{FileType::Mpeg, start};
    }
    const std::string_view text(reinterpret_cast<const char *>(bytes.data()), bytes.size());
    if (const auto type = type_by_signature(text))
        return DetectedFile{*type, start};
    auto type = text.starts_with("OggS") ? ogg_type(stream, start) : mpeg_type(stream, bytes);
    if (!type)
        return type.failure();
    if (*type)
        return DetectedFile{**type, start};
    return start > 0 ? Result(DetectedFile{FileType::Mpeg, start}) : unknown;
}

} // namespace kest::velt
