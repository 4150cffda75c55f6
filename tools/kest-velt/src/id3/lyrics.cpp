#include "id3/lyrics.h"

#include "velt/unicode.h"

#include <algorithm>
#include <map>

namespace kest::velt {
namespace {

constexpr std::size_t maximum_body = 279'552;
constexpr std::size_t header_size_plain = 4, header_size_synchronized = 6;
constexpr int format_mpeg_frames = 1, format_milliseconds = 2;

bool is_lyrics_frame(const Id3Frame &frame)
{
    return frame.id() == "USLT" || frame.id() == "SYLT";
}

/// Decodes the texts of one frame: those without a byte-order mark follow the descriptor's.
struct TextDecoder
{
    std::uint8_t encoding;
    std::string_view mark;

    Result<std::string> operator()(std::string_view bytes, std::size_t limit) const
    {
        if (bytes.empty())
            return std::string();
        auto text = decode_id3_text(bytes, encoding, mark);
        if (!text)
            return text.failure();
        if (const auto checked = check_lyric_text(*text, limit); !checked)
            return checked.failure();
        return text;
    }
};

Result<JsonValue> read_cues(std::string_view rest, const TextDecoder &decode)
{
    auto cues = JsonValue::array();
    std::size_t total = 0;
    std::uint32_t previous = 0;
    while (!rest.empty()) {
        if (cues.size() == maximum_lyric_cues)
            return Failure{"Lyrics exceed 4096 cues"};
        const auto bytes = take_terminated_id3_text(rest, decode.encoding);
        if (!bytes)
            return Failure{"Missing text terminator"};
        if (rest.size() < 4)
            return Failure{"Truncated lyrics timestamp"};
        const auto text = decode(*bytes, maximum_lyric_text);
        if (!text)
            return text.failure();
        total += text->size();
        if (total > maximum_lyric_text)
            return Failure{"Lyrics exceed 65536 text bytes"};
        const auto time = read_big_endian(rest.substr(0, 4));
        if (time < previous)
            return Failure{"Unsorted lyrics timestamps are preserved without editing"};
        previous = time;
        rest.remove_prefix(4);
        cues.push_back(JsonValue::object({{"time", time}, {"text", *text}}));
    }
    return cues;
}

Status add_synchronized(JsonValue &record, std::string_view header, std::string_view rest, const TextDecoder &decode,
                        int version)
{
    const int format = header[4], type = static_cast<unsigned char>(header[5]);
    if ((format != format_mpeg_frames && format != format_milliseconds) || type > maximum_lyric_content_type(version))
        return Failure{"Unknown lyric timestamp format or content type"};
    auto cues = read_cues(rest, decode);
    if (!cues)
        return cues.failure();
    record.append("timestampFormat", format);
    record.append("contentType", type);
    record.append("cues", std::move(*cues));
    if (format == format_mpeg_frames) {
        record.set("readOnly", true);
        record.append("reason", "MPEG-frame timestamps require explicit time conversion");
    }
    return Done{};
}

Result<JsonValue> read_record(const Id3Frame &frame, std::size_t index, int version)
{
    const bool synchronized = frame.id() == "SYLT";
    const auto header_size = synchronized ? header_size_synchronized : header_size_plain;
    auto rest = frame.body();
    if (frame.flagged())
        return Failure{"Flagged lyrics are preserved without decoding"};
    if (rest.size() < header_size || rest.size() > maximum_body)
        return Failure{"Truncated or over-limit lyrics frame"};
    const auto encoding = static_cast<std::uint8_t>(rest[0]);
    if (encoding > (version == 4 ? 3 : 1))
        return Failure{"Lyrics encoding is not valid for this ID3 version"};
    const auto language = rest.substr(1, 3);
    if (!is_valid_utf8(language))
        return Failure{"Invalid lyric language"};
    if (const auto checked = check_lyric_language(language); !checked)
        return checked.failure();

    const auto header = rest.substr(0, header_size);
    rest.remove_prefix(header_size);
    const auto descriptor = take_terminated_id3_text(rest, encoding);
    if (!descriptor)
        return Failure{"Missing text terminator"};
    const TextDecoder decode{encoding, id3_byte_order_mark(*descriptor)};
    const auto description = decode(*descriptor, maximum_lyric_description);
    if (!description)
        return description.failure();

    auto record = JsonValue::object({{"kind", synchronized ? "synchronized" : "plain"},
                                     {"language", language},
                                     {"description", *description},
                                     {"sourceIndex", index},
                                     {"readOnly", false}});
    if (synchronized) {
        if (const auto added = add_synchronized(record, header, rest, decode, version); !added)
            return added.failure();
        return record;
    }
    const auto text = decode(rest, maximum_lyric_text);
    if (!text)
        return text.failure();
    record.append("text", *text);
    return record;
}

void protect_duplicates(JsonValue &records)
{
    std::map<LyricIdentity, int> uses;
    for (const auto &record : records.items()) {
        if (auto identity = lyric_identity(record))
            ++uses[std::move(*identity)];
    }
    for (auto &record : records.items()) {
        const auto identity = lyric_identity(record);
        if (!identity || uses[*identity] == 1)
            continue;
        record.set("readOnly", true);
        record.set("reason", "Duplicate language/description records require explicit resolution");
    }
}

} // namespace

JsonValue lyrics_inspect(const Id3Tag &tag)
{
    auto records = JsonValue::array();
    std::size_t count = 0;
    for (std::size_t i = 0; i < tag.frames.size(); ++i) {
        const auto &frame = tag.frames[i];
        if (!is_lyrics_frame(frame) || ++count > maximum_lyrics_records)
            continue;
        auto record = read_record(frame, i, tag.version);
        records.push_back(record ? std::move(*record)
                                 : JsonValue::object({{"sourceIndex", i},
                                                      {"kind", frame.id() == "SYLT" ? "synchronized" : "plain"},
                                                      {"readOnly", true},
                                                      {"reason", record.error()}}));
    }
    protect_duplicates(records);
    auto lyrics = JsonValue::object();
    lyrics.append("records", std::move(records));
    lyrics.append("writable", count <= maximum_lyrics_records);
    lyrics.append("limited", count > maximum_lyrics_records);
    lyrics.append("recordCount", count);
    return lyrics;
}

int maximum_lyric_content_type(int version)
{
    return version == 4 ? 8 : 6;
}

Status check_lyric_text(std::string_view text, std::size_t limit)
{
    if (text.size() > limit || text.find('\0') != std::string_view::npos)
        return Failure{"Lyrics text must be at most " + std::to_string(limit) + " UTF-8 bytes with no NUL"};
    return Done{};
}

Status check_lyric_language(std::string_view language)
{
    const auto is_letter = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); };
    if (language.size() != 3 || !std::all_of(language.begin(), language.end(), is_letter))
        return Failure{"Use a three-letter language code, or XXX for unknown"};
    return Done{};
}

Result<std::string_view> lyric_text_member(const JsonValue &record, std::string_view name)
{
    const auto *member = record.find(name);
    if (!member || !member->is_string())
        return Failure{"Lyrics " + std::string(name) + " must be a string"};
    return member->string();
}

std::optional<LyricIdentity> lyric_identity(const JsonValue &record)
{
    const auto kind = lyric_text_member(record, "kind");
    const auto language = lyric_text_member(record, "language");
    const auto description = lyric_text_member(record, "description");
    if (!kind || !language || !description)
        return std::nullopt;
    return LyricIdentity(*kind, *language, *description);
}

} // namespace kest::velt
