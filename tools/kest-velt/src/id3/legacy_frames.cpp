#include "id3/legacy_frames.h"

#include "velt/id3_tag.h"

#include <algorithm>

namespace kest::velt {
namespace {

// Bits of the frame flags. Status flags say what to do with a frame, format flags how its body is stored.
struct FrameFlags
{
    int reserved_status, reserved_format;
    int unreadable; ///< compressed or encrypted
    int grouping, unsynchronised, data_length;
};
constexpr FrameFlags frame_flags3{0x1F, 0x1F, 0xC0, 0x20, 0, 0};
constexpr FrameFlags frame_flags4{0x8F, 0xB0, 0x0C, 0x40, 0x02, 0x01};

Status normalize_version2(LegacyFrame &frame)
{
    if (frame.id == "PIC") {
        if (frame.body.size() < 5)
            return Failure{"Truncated v2.2 picture header"};
        static constexpr std::pair<std::string_view, std::string_view> formats[] = {
            {"PNG", "image/png"}, {"JPG", "image/jpeg"}, {"-->", "-->"}};
        const auto format = frame.body.substr(1, 3);
        const auto found = std::find_if(std::begin(formats), std::end(formats),
                                        [&](const auto &known) { return known.first == format; });
        if (found != std::end(formats))
            frame.body.replace(1, 3, std::string(found->second).append(1, '\0'));
        else
            frame.status = 0x80; // keeps the picture from being taken for one in the ordinary layout
    }
    const auto id = id3v22_frame_id(frame.id);
    frame.id = id ? std::string(*id) : "Z" + frame.id;
    return Done{};
}

} // namespace

Result<LegacyFrame> take_legacy_frame(std::string_view &rest, int version)
{
    const std::size_t id_size = version == 2 ? 3 : 4, header_size = version == 2 ? 6 : 10;
    if (rest.size() < header_size)
        return Failure{"Truncated frame header"};
    LegacyFrame frame;
    frame.id = rest.substr(0, id_size);
    if (!is_id3_frame_id(frame.id))
        return Failure{"Invalid frame identifier"};
    const auto size = read_id3_frame_size(rest.substr(id_size, id_size), version);
    if (!size)
        return size.failure();
    if (*size == 0 || *size > rest.size() - header_size)
        return Failure{"Invalid/truncated legacy frame"};
    if (version > 2) {
        const auto &flags = version == 3 ? frame_flags3 : frame_flags4;
        frame.status = byte_at(rest, 8);
        frame.format = byte_at(rest, 9);
        if ((frame.status & flags.reserved_status) != 0 || (frame.format & flags.reserved_format) != 0)
            return Failure{"Reserved frame flags"};
    }
    frame.body = rest.substr(header_size, *size);
    rest.remove_prefix(header_size + *size);
    return frame;
}

Result<std::vector<std::string>> normalize_legacy_frame(LegacyFrame &frame, std::size_t number, int version,
                                                        bool unsynchronised)
{
    std::vector<std::string> notes;
    if (version == 2) {
        if (const auto done = normalize_version2(frame); !done)
            return done.failure();
        return notes;
    }
    const auto &flags = version == 3 ? frame_flags3 : frame_flags4;
    const auto name = "Frame " + std::to_string(number);
    const auto take_flag = [&](int flag) {
        const bool set = (frame.format & flag) != 0;
        frame.format &= static_cast<std::uint8_t>(~flag);
        return set;
    };
    if (take_flag(flags.unsynchronised) || unsynchronised) {
        auto decoded = id3_unsync_decode(frame.body);
        if (!decoded)
            return decoded.failure();
        frame.body = std::move(*decoded);
        notes.push_back(name + " unsynchronization is decoded");
    }
    if ((frame.format & flags.unreadable) != 0) {
        notes.push_back(name + " is compressed/encrypted; archive or discard is required");
        return notes;
    }
    if (take_flag(flags.grouping)) {
        if (frame.body.empty())
            return Failure{"Missing grouping identity"};
        notes.push_back(name + " grouping identity " + std::to_string(byte_at(frame.body, 0)) + " is removed");
        frame.body.erase(0, 1);
    }
    if (take_flag(flags.data_length)) {
        if (frame.body.size() < 4)
            return Failure{"Missing data length indicator"};
        const auto length = read_syncsafe(std::string_view(frame.body).substr(0, 4));
        if (!length)
            return length.failure();
        frame.body.erase(0, 4);
        if (*length != frame.body.size())
            return Failure{"Data length indicator mismatch"};
        notes.push_back(name + " validated data length indicator is removed");
    }
    return notes;
}

Result<std::string> id3_unsync_decode(std::string_view bytes)
{
    std::string decoded;
    decoded.reserve(bytes.size());
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        decoded.push_back(bytes[i]);
        if (byte_at(bytes, i) != 0xFF || i + 1 == bytes.size())
            continue;
        const int next = byte_at(bytes, i + 1);
        if (next >= 0xE0)
            return Failure{"Unescaped synchronization in flagged ID3 data"};
        if (next != 0)
            continue;
        const int escaped = i + 2 < bytes.size() ? byte_at(bytes, i + 2) : 0;
        if (escaped > 0 && escaped < 0xE0)
            return Failure{"Ambiguous unsynchronization escape"};
        ++i;
    }
    return decoded;
}

std::optional<std::string_view> id3v22_frame_id(std::string_view id)
{
    static constexpr std::pair<std::string_view, std::string_view> ids[] = {
        {"BUF", "RBUF"}, {"CNT", "PCNT"}, {"COM", "COMM"}, {"CRA", "AENC"}, {"EQU", "EQUA"}, {"ETC", "ETCO"},
        {"GEO", "GEOB"}, {"IPL", "IPLS"}, {"LNK", "LINK"}, {"MCI", "MCDI"}, {"MLL", "MLLT"}, {"PIC", "APIC"},
        {"POP", "POPM"}, {"REV", "RVRB"}, {"RVA", "RVAD"}, {"SLT", "SYLT"}, {"STC", "SYTC"}, {"TAL", "TALB"},
        {"TBP", "TBPM"}, {"TCM", "TCOM"}, {"TCO", "TCON"}, {"TCR", "TCOP"}, {"TDA", "TDAT"}, {"TDY", "TDLY"},
        {"TEN", "TENC"}, {"TFT", "TFLT"}, {"TIM", "TIME"}, {"TKE", "TKEY"}, {"TLA", "TLAN"}, {"TLE", "TLEN"},
        {"TMT", "TMED"}, {"TOA", "TOPE"}, {"TOF", "TOFN"}, {"TOL", "TOLY"}, {"TOR", "TORY"}, {"TOT", "TOAL"},
        {"TP1", "TPE1"}, {"TP2", "TPE2"}, {"TP3", "TPE3"}, {"TP4", "TPE4"}, {"TPA", "TPOS"}, {"TPB", "TPUB"},
        {"TRC", "TSRC"}, {"TRD", "TRDA"}, {"TRK", "TRCK"}, {"TSI", "TSIZ"}, {"TSS", "TSSE"}, {"TT1", "TIT1"},
        {"TT2", "TIT2"}, {"TT3", "TIT3"}, {"TXT", "TEXT"}, {"TXX", "TXXX"}, {"TYE", "TYER"}, {"UFI", "UFID"},
        {"ULT", "USLT"}, {"WAF", "WOAF"}, {"WAR", "WOAR"}, {"WAS", "WOAS"}, {"WCM", "WCOM"}, {"WCP", "WCOP"},
        {"WPB", "WPUB"}, {"WXX", "WXXX"},
    };
    for (const auto &[old, current] : ids) {
        if (old == id)
            return current;
    }
    return std::nullopt;
}

std::string encode_legacy_frame(std::string_view id, std::string_view body, std::uint8_t status_flags,
                                std::uint8_t format_flags, int version)
{
    auto frame = write_id3_frame(id, body, version);
    frame[8] = static_cast<char>(status_flags);
    frame[9] = static_cast<char>(format_flags);
    return frame;
}

} // namespace kest::velt
