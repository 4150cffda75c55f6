#include "dsd/dsd_edit.h"
#include "id3/legacy.h"
#include "id3/rich.h"
#include "support/byte_reader.h"
#include "support/staged_span.h"

#include <algorithm>

namespace kest::velt {

namespace {

// ---- The tag, wherever the container keeps it

struct DsdTag
{
    std::optional<Id3Tag> tag; ///< nothing when it can only be shown
    JsonValue read_back;
};

JsonValue with_container(JsonValue read_back, std::string_view format, bool writable)
{
    read_back.set("format", format);
    read_back.set("tagType", "Id3v2");
    read_back.set("artworkWritable", writable);
    if (!writable) {
        read_back.set("lyricsWritable", false);
        read_back.set("chaptersWritable", false);
    }
    return read_back;
}

Result<DsdTag> inspect_tag(const Bytes &bytes, std::string_view format)
{
    if (auto tag = parse_id3_tag(bytes)) {
        JsonValue read_back = with_container(id3_rich_inspect(*tag), format, true);
        return DsdTag{std::move(*tag), std::move(read_back)};
    }
    auto review = legacy_review_json(bytes);
    if (!review)
        return review.failure();
    return DsdTag{std::nullopt, with_container(std::move(*review), format, false)};
}

/// The tag that begins here, without what follows it.
Result<Bytes> read_tag(const CallerStream &stream, std::uint64_t start, std::uint64_t room)
{
    const auto header = read_span(stream, start, std::min<std::uint64_t>(room, id3_header_size));
    if (!header)
        return header;
    const auto size = legacy_id3_header(*header);
    if (!size)
        return size.failure();
    if (*size > room)
        return Failure{"Truncated ID3 tag"};
    return read_span(stream, start, *size);
}

const JsonValue *shown_member(const JsonValue &read_back, std::string_view object, std::string_view key)
{
    const JsonValue *members = read_back.find(object);
    return members ? members->find(key) : nullptr;
}

const JsonValue *shown_custom(const JsonValue &read_back, std::string_view name)
{
    for (const JsonValue &entry : read_back.find("custom")->items())
        if (const JsonValue *key = entry.find("key"); key && key->string() == name)
            return entry.find("values");
    return nullptr;
}

// Whether the document only repeats what was read.
bool changes_nothing(const JsonValue &edits, const JsonValue &read_back)
{
    const auto equal = [](const JsonValue &sent, const JsonValue *shown) { return shown && sent == *shown; };
    const auto all_equal = [&](const JsonValue &sent, auto shown) {
        return sent.is_object() && std::ranges::all_of(sent.members(), [&](const JsonMember &member) {
                   return equal(member.value, shown(member.key()));
               });
    };
    return std::ranges::all_of(edits.members(), [&](const JsonMember &member) {
        const std::string_view key = member.key();
        if (key == "__values")
            return all_equal(member.value, [&](auto name) { return shown_member(read_back, "multiple", name); });
        if (key == "__custom")
            return all_equal(member.value, [&](auto name) { return shown_custom(read_back, name); });
        if (key == "__artwork" || key == "__lyrics" || key == "__chapters")
            return equal(member.value, read_back.find(key.substr(2)));
        return equal(member.value, shown_member(read_back, "fields", key));
    });
}

bool same_frames(const Id3Tag &a, const Id3Tag &b)
{
    return std::ranges::equal(a.frames, b.frames, {}, &Id3Frame::raw, &Id3Frame::raw);
}

/// The tag to write; nothing when the edit changes none of its frames.
Result<std::optional<Bytes>> edited_tag(const DsdTag &old, const JsonValue &edits, std::string_view format_name)
{
    if (!edits.is_object())
        return Failure{"Edits must be an object"};
    if (changes_nothing(edits, old.read_back))
        return std::optional<Bytes>();
    if (!old.tag)
        return Failure{std::string(format_name) + " metadata is read only; unchanged copies preserve exact bytes"};
    auto bytes = id3_rich_edit(*old.tag, edits);
    if (!bytes)
        return bytes.failure();
    const auto tag = parse_id3_tag(*bytes);
    if (!tag)
        return tag.failure();
    if (same_frames(*tag, *old.tag))
        return std::optional<Bytes>();
    // A tag without frames is no valid tag.
    return std::optional(tag->frames.empty() ? Bytes() : std::move(*bytes));
}

// ---- DSF: the tag stands behind everything, and the header says where

constexpr std::uint64_t dsf_header_size = 28;

struct DsfPlace
{
    std::uint64_t start = 0, size = 0; ///< of the tag; 0 when there is none
    Bytes tag;
};

Result<DsfPlace> read_dsf(const CallerStream &stream)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    const auto header = read_span(stream, 0, dsf_header_size);
    if (!header)
        return header.failure();
    ByteReader reader(*header);
    reader.take(4);
    if (reader.little(8) != dsf_header_size)
        return Failure{"Invalid DSF header"};
    reader.take(8);
    const std::uint64_t start = reader.little(8);
    if (start == 0)
        return DsfPlace{};
    if (start < dsf_header_size || start > *length)
        return Failure{"DSF metadata lies outside the file"};
    auto tag = read_tag(stream, start, *length - start);
    if (!tag)
        return tag.failure();
    const std::uint64_t size = tag->size();
    return DsfPlace{start, size, std::move(*tag)};
}

Status write_dsf(const CallerStream &stream, const DsfPlace &place, const Bytes &tag)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    const std::uint64_t start = place.start == 0 ? *length : place.start;
    if (place.size == 0 && start != *length) // the header points at something else, perhaps into the sound
        return Failure{"DSF metadata is no ID3 tag; original file was preserved"};
    if (auto written = staged_span_write(stream, start, place.size, tag); !written)
        return written;
    ByteWriter header;
    header.little(*length - place.size + tag.size(), 8).little(tag.empty() ? 0 : start, 8);
    return staged_span_write(stream, 12, 16, std::move(header).finish());
}

// ---- DSDIFF: the tag is a chunk among others

constexpr std::uint64_t dff_header_size = 16, chunk_header_size = 12;

struct DffFile
{
    std::uint64_t start = 0, size = 0; ///< of the tag's chunk with header and padding, or where a new one goes
    Bytes tag;
    std::vector<DffSoundChunk> dff_sound_chunks;
};

Result<DffFile> read_dff(const CallerStream &stream)
{
    constexpr int most_chunks = 65'536;
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    DffFile file;
    std::uint64_t at = dff_header_size;
    for (int count = 0; *length - at >= chunk_header_size; ++count) {
        const auto header = dff_read_span(stream, at, chunk_header_size);
        if (!header)
            return header.failure();
        ByteReader reader(*header);
        const std::string id(reader.text(4));
        const std::uint64_t size = reader.big(8), room = *length - at - chunk_header_size;
        if (size > room || count == most_chunks)
            return Failure{"Invalid DSDIFF chunk size"};
        const std::uint64_t whole = chunk_header_size + std::min(size + size % 2, room);
        if (id == "DSD " || id == "DST ")
            file.dff_sound_chunks.push_back({at, size});
        if (id == "ID3 " && file.size == 0) {
            auto tag = read_tag(stream, at + chunk_header_size, size);
            if (!tag)
                return tag.failure();
            file.tag = std::move(*tag);
            file.start = at;
            file.size = whole;
        }
        at += whole;
    }
    if (file.size == 0)
        file.start = at;
    return file;
}

// An odd payload is followed by a byte that does not count.
Bytes write_chunk(const Bytes &tag)
{
    if (tag.empty())
        return {};
    ByteWriter chunk;
    return std::move(chunk.text("ID3 ").big(tag.size(), 8).bytes(tag).zeros(tag.size() % 2)).finish();
}

Status write_dff(const CallerStream &stream, const DffFile &file, const Bytes &edited)
{
    Bytes tag = edited;
    const std::uint64_t new_size = write_chunk(tag).size();
    const std::array dff_replacements{DffReplacement{file.start, file.size, new_size}};
    const bool sound_moves = new_size != file.size && std::ranges::any_of(file.dff_sound_chunks, [&](auto &chunk) {
                                 return chunk.start > file.start;
                             });
    const auto parsed = parse_id3_tag(tag);
    const bool has_chapters = parsed && std::ranges::any_of(parsed->frames, [](const Id3Frame &frame) {
                                  return frame.id() == "CHAP" || frame.id() == "CTOC";
                              });
    if (sound_moves && has_chapters)
        if (auto relocated = dff_chapter_relocate(tag, file.dff_sound_chunks, dff_replacements); !relocated)
            return relocated;
    Bytes chunk = write_chunk(tag);
    chunk.insert(chunk.begin(), file.start % 2, 0); // an odd last chunk may lack its padding
    if (auto written = staged_span_write(stream, file.start, file.size, chunk); !written)
        return written;
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    return staged_span_write(stream, 4, 8, std::move(ByteWriter().big(*length - chunk_header_size, 8)).finish());
}

// ---- Both

template <class File>
Result<JsonValue> edit_file(const CallerStream &stream, const JsonValue *edits, std::string_view format,
                            std::string_view format_name, Result<File> (*read)(const CallerStream &),
                            Status (*write)(const CallerStream &, const File &, const Bytes &))
{
    const Result<File> file = read(stream);
    if (!file)
        return file.failure();
    const auto tag = inspect_tag(file->tag, format);
    if (!tag)
        return tag.failure();
    if (!edits)
        return tag->read_back;
    const auto edited = edited_tag(*tag, *edits, format_name);
    if (!edited)
        return edited.failure();
    if (!*edited)
        return tag->read_back;
    if (auto written = write(stream, *file, **edited); !written)
        return written.failure();
    return edit_file(stream, nullptr, format, format_name, read, write);
}

} // namespace

Result<JsonValue> dsf_edit(const CallerStream &stream, const JsonValue *edits)
{
    return edit_file(stream, edits, "Dsf", "DSF", read_dsf, write_dsf);
}

Result<JsonValue> dff_edit(const CallerStream &stream, const JsonValue *edits)
{
    return edit_file(stream, edits, "Dff", "DSDIFF", read_dff, write_dff);
}

} // namespace kest::velt
