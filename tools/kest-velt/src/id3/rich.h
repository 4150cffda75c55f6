#pragma once
// Everything an editor shows and changes of an ID3v2 tag: fields, custom entries, pictures, lyrics and chapters.

#include "id3/id3_edit.h"

#include <array>

namespace kest::velt {

struct RichField
{
    std::string_view name;
    std::string_view frame; ///< the frame's ID, or the description of the user text that holds the field
    bool multiple;          ///< may be given several values

    bool is_user_text() const { return frame.size() != 4; }
};

inline constexpr std::array<RichField, 22> rich_field_table{{
    {"title", "TIT2", true},       {"artist", "TPE1", true},      {"album", "TALB", true},
    {"year", "TDRC", false},       {"track", "TRCK", false},      {"genre", "TCON", true},
    {"comment", "COMM", false},    {"albumArtist", "TPE2", true}, {"composer", "TCOM", true},
    {"conductor", "TPE3", true},   {"lyricist", "TEXT", true},    {"publisher", "TPUB", true},
    {"copyright", "TCOP", false},  {"language", "TLAN", true},    {"disc", "TPOS", false},
    {"isrc", "TSRC", false},       {"key", "TKEY", false},        {"bpm", "TBPM", false},
    {"grouping", "TIT1", true},    {"subtitle", "TIT3", true},    {"catalog", "CATALOGNUMBER", false},
    {"barcode", "BARCODE", false},
}};

/// Always succeeds: what cannot be read exactly becomes a warning, and is shown as read-only or not at all.
JsonValue id3_rich_inspect(const Id3Tag &tag);

/// A complete new tag, or why the edit is refused. What the inspection showed and is sent back changes nothing.
Result<Bytes> id3_rich_edit(const Id3Tag &tag, const JsonValue &edit);

/// The descriptions of the TXXX frames by place in the tag; nothing for other frames and for unreadable ones.
using UserTextDescriptions = std::vector<std::optional<std::string>>;
UserTextDescriptions read_user_text_descriptions(const Id3Tag &tag);
bool frame_matches_field(const Id3Frame &frame, const std::optional<std::string> &description, const RichField &field);

} // namespace kest::velt
