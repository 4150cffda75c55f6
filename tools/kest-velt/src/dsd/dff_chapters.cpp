#include "dsd/dff_chapters.h"

#include "id3/chapters.h"

#include <algorithm>

namespace kest::velt {
namespace {

constexpr std::uint64_t chunk_header_size = 12;

bool lies_in(const DffSoundChunk &chunk, std::uint64_t offset)
{
    const auto payload = chunk.start + chunk_header_size;
    return offset >= payload && offset - payload <= chunk.size; // the end of the sound counts
}

Result<std::uint32_t> relocated(std::uint32_t offset, std::span<const DffSoundChunk> sound,
                                std::span<const DffReplacement> replacements)
{
    if (offset == no_chapter_offset)
        return offset;
    if (std::none_of(sound.begin(), sound.end(), [&](const DffSoundChunk &chunk) { return lies_in(chunk, offset); }))
        return Failure{"DFF chapter byte offset lies outside sound payload"};
    std::uint64_t moved = offset; // unsigned, so that a shrinking file wraps around instead of overflowing
    for (const auto &replacement : replacements) {
        if (replacement.position + replacement.old_length <= offset)
            moved += replacement.new_length - replacement.old_length;
    }
    constexpr auto beyond = std::uint64_t{1} << 32;
    if (moved > beyond)
        return Failure{"DFF relocated offset exceeds bounds"};
    if (moved == beyond)
        return Failure{"DFF chapter offset overflows"};
    if (moved == no_chapter_offset)
        return Failure{"Relocated chapter offset collides with ignore sentinel"};
    return static_cast<std::uint32_t>(moved);
}

/// Checks the frame and returns the part of it that holds the two offsets; nothing for tables of contents.
Result<std::string_view> offsets_of(const Id3Frame &frame, int version)
{
    const auto id = chapter_id_read(frame.body());
    if (!id)
        return id.failure();
    if (frame.flagged())
        return Failure{"Cannot relocate flagged chapter data"};
    if (frame.id() == "CTOC") {
        if (const auto record = chapter_record_from_frame(frame, 0, version); !record)
            return record.failure();
        return std::string_view();
    }
    if (id->rest.size() < chapter_timing_size)
        return Failure{"Cannot relocate truncated chapter data"};
    if (const auto subframes = chapter_subframes_parse(id->rest.substr(chapter_timing_size), version); !subframes)
        return subframes.failure();
    return id->rest.substr(8, 8);
}

} // namespace

Status dff_chapter_relocate(Bytes &tag, std::span<const DffSoundChunk> sound,
                            std::span<const DffReplacement> replacements)
{
    const auto parsed = parse_borrowed_id3_tag(tag);
    if (!parsed)
        return parsed.failure();
    for (const auto &frame : parsed->frames) {
        if (!is_chapter_frame(frame))
            continue;
        const auto offsets = offsets_of(frame, parsed->version);
        if (!offsets)
            return offsets.failure();
        for (std::size_t at = 0; at < offsets->size(); at += 4) {
            const auto offset = relocated(read_big_endian(offsets->substr(at, 4)), sound, replacements);
            if (!offset)
                return offset.failure();
            std::string field;
            append_big_endian(field, *offset);
            const auto place = offsets->data() + at - text_of(tag).data();
            std::copy(field.begin(), field.end(), tag.begin() + place);
        }
    }
    return Done{};
}

} // namespace kest::velt
