#pragma once
// The lyrics of an ID3v2 tag: USLT frames (plain) and SYLT frames (synchronized) as JSON records.

#include "id3/id3_edit.h"

#include <tuple>

namespace kest::velt {

/// "records", "writable", "limited" and "recordCount". A frame that cannot be shown safely is a record with
/// "readOnly" and the "reason".
JsonValue lyrics_inspect(const Id3Tag &tag);

using LyricsFramePlan = Id3FramePlan;
/// Turns the complete list of records the tag is to hold into a plan. Records sent back unchanged keep their frames.
Result<LyricsFramePlan> lyrics_edit(const Id3Tag &tag, const JsonValue &lyrics);

// Rules that reading and editing share

inline constexpr std::size_t maximum_lyrics_records = 64;
inline constexpr std::size_t maximum_lyric_cues = 4096;
inline constexpr std::size_t maximum_lyric_text = 65'536;
inline constexpr std::size_t maximum_lyric_description = 1024;

int maximum_lyric_content_type(int version);
Status check_lyric_text(std::string_view text, std::size_t limit);
Status check_lyric_language(std::string_view language);
Result<std::string_view> lyric_text_member(const JsonValue &record, std::string_view name);

/// Kind, language and description: no two records may share them.
using LyricIdentity = std::tuple<std::string, std::string, std::string>;
std::optional<LyricIdentity> lyric_identity(const JsonValue &record);

} // namespace kest::velt
