#pragma once
// The chapters of an ID3v2 tag: CHAP frames (one chapter) and CTOC frames (a table of contents) as JSON records.

#include "id3/id3_edit.h"

namespace kest::velt {

/// "records", "writable", "limited", "recordCount" and "reason". A frame that is not fully understood is a record with
/// "readOnly" and its own "reason"; its bytes stay as they are.
JsonValue chapter_inspect(const Id3Tag &tag);

using ChapterFramePlan = Id3FramePlan;
/// Turns the complete list of records the tag is to hold into a plan. Records sent back unchanged keep their frames.
Result<ChapterFramePlan> chapter_graph_edit(const Id3Tag &tag, const JsonValue &chapters);
/// The way out of a graph that cannot be edited: removes the frames that `repair` names, may rebuild the tables of
/// contents, and insists that the result is the `approved` list of records.
Result<ChapterFramePlan> chapter_repair(const Id3Tag &tag, const JsonValue &repair, const JsonValue &approved);

// The steps of the above

inline constexpr std::size_t maximum_chapter_records = 512;
inline constexpr std::size_t maximum_toc_children = 255;
inline constexpr std::size_t maximum_chapter_title = 65'536;
inline constexpr std::uint32_t no_chapter_offset = 0xFFFFFFFF;
/// Start and end time, start and end byte offset behind the element ID of a CHAP frame.
inline constexpr std::size_t chapter_timing_size = 16;

bool is_chapter_frame(const Id3Frame &frame);
Result<JsonValue> chapter_record_from_frame(const Id3Frame &frame, std::size_t source_index, int version);

struct ChapterSubframes
{
    std::optional<std::string> title;
    std::string opaque; ///< all others, byte for byte
};
Result<ChapterSubframes> chapter_subframes_parse(std::string_view bytes, int version);

struct ChapterId
{
    std::string text;
    std::string_view rest; ///< of the body, behind the ID's terminator
};
Result<ChapterId> chapter_id_read(std::string_view body);
/// The bytes of an element ID, one for each character.
Result<std::string> chapter_id_encode(std::string_view text);

/// Whether records form a graph that can be written: unique IDs, complete tables of contents, no cycle.
Status chapter_graph_validate(std::span<const JsonValue> records);

/// `record` is part of a valid graph; `source` is the record it was made from, if any.
Result<Id3FramePlan::Frame> chapter_record_encode(const JsonValue &record, const JsonValue *source, int version);

/// "records" as they would stand, what was "removed" and why, and "rebuildContents".
Result<JsonValue> chapter_repair_plan(std::span<const JsonValue> source, const JsonValue &removals, bool rebuild);
JsonValue contents_toc_record(std::string_view element_id, JsonValue children, bool top_level);

} // namespace kest::velt
