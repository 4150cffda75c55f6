#include "id3/id3_media_edit.h"
#include "id3/id3_edit.h"
#include "id3/id3_loose.h"
#include "id3/legacy.h"
#include "id3/legacy_frames.h"
#include "support/byte_reader.h"
#include "support/staged_span.h"
#include "velt/unicode.h"

namespace kest::velt {

namespace {

// ---- The frames

constexpr std::size_t usual_padding = 1024, most_padding = 1u << 20;

/// Whether a COMM or TXXX frame has this description. Other programs leave out the mark of an empty one, or all of it.
bool is_described_as(const LooseId3Frame &frame, int version, std::string_view wanted)
{
    const auto opening = loose_id3_opening(frame, version);
    if (!opening || opening->empty())
        return false;
    const auto encoding = static_cast<std::uint8_t>(opening->front());
    std::string_view rest = *opening;
    rest.remove_prefix(std::min<std::size_t>(frame.id == "COMM" ? 4 : 1, rest.size()));
    const auto stored = take_terminated_id3_text(rest, encoding);
    if (!stored)
        return wanted.empty() && *opening == frame.body;
    if (stored->empty())
        return wanted.empty();
    const auto description = decode_id3_text(*stored, encoding);
    return description && equals_ignoring_ascii_case(*description, wanted);
}

/// `name` is the item's in `item_names`.
bool holds_item(const LooseId3Frame &frame, int version, std::string_view name)
{
    const std::string_view id = frame.id;
    if (name.starts_with(':'))
        return id == "TXXX" && is_described_as(frame, version, name.substr(1));
    if (name == "COMM")
        return id == "COMM" && is_described_as(frame, version, "");
    // ID3v2.3 spreads the date over three frames.
    return id == name || (name == "TDRC" && (id == "TYER" || id == "TDAT" || id == "TIME"));
}

bool is_replaced(const LooseId3Frame &frame, int version, std::span<const ItemKey> changed, bool pictures_changed)
{
    if (frame.id == "APIC") // one that cannot be read was never shown
        return pictures_changed && loose_id3_opening(frame, version);
    return std::ranges::any_of(changed, [&](ItemKey key) { return holds_item(frame, version, names_of(key).id3); });
}

void keep_frame(Id3TagWriter &writer, const LooseId3Frame &frame, int version)
{
    writer.copy({encode_legacy_frame(frame.id, frame.body, frame.status, frame.format, version)});
}

/// ID3v2.3 has frames for a year, a day and a minute. Any other date goes into the later frame, which readers take too.
void add_version3_date(Id3TagWriter &writer, const std::string &date)
{
    std::string shape = date;
    std::ranges::replace_if(shape, [](char c) { return c >= '0' && c <= '9'; }, '0');
    if (shape != "0000" && shape != "0000-00-00" && shape != "0000-00-00T00:00")
        return writer.add("TDRC", encode_id3_text(date, 3));
    writer.add("TYER", encode_id3_text(date.substr(0, 4), 3));
    if (date.size() > 4)
        writer.add("TDAT", encode_id3_text(date.substr(8, 2) + date.substr(5, 2), 3));
    if (date.size() > 10)
        writer.add("TIME", encode_id3_text(date.substr(11, 2) + date.substr(14, 2), 3));
}

void add_item(Id3TagWriter &writer, const MediaTag &tag, ItemKey key, int version)
{
    const std::string_view name = names_of(key).id3;
    const std::string *first = tag.first_text(key);
    const std::string *total = total_of(key) ? tag.first_text(*total_of(key)) : nullptr;
    const std::string text = (first ? *first : "") + (total ? "/" + *total : "");
    if (name.empty() || text.empty())
        return;
    if (name.starts_with(':'))
        writer.add("TXXX", encode_id3_user_text(name.substr(1), {&text, 1}, version));
    else if (name == "COMM")
        writer.add(name, encode_id3_comment(text, version));
    else if (name == "TDRC" && version == 3)
        add_version3_date(writer, text);
    else
        writer.add(name, encode_id3_text(text, version));
}

Result<Bytes> edited_tag(const Bytes &stored, const MediaEdit &edit)
{
    if (!edit.changes_anything())
        return stored;
    const Result<LooseId3Tag> old = stored.empty() ? LooseId3Tag() : read_loose_id3(stored);
    if (!old)
        return old.failure();
    const int version = old->version;
    const std::vector<ItemKey> changed = edit.changed_items();
    Id3TagWriter writer(version);
    // New texts come first: where a reader takes two frames for one field, the first one counts.
    for (const ItemKey key : changed)
        add_item(writer, edit.tag, key, version);
    for (const LooseId3Frame &frame : old->frames)
        if (!is_replaced(frame, version, changed, edit.pictures_changed))
            keep_frame(writer, frame, version);
    if (edit.pictures_changed)
        for (const TagPicture &picture : edit.tag.pictures)
            writer.add("APIC",
                       encode_id3_picture(picture.mime, picture.type, picture.description, picture.data, version));
    // What is no frame stays at the end, behind padding at which readers stop.
    const std::size_t rest = old->rest.size(), gap = rest > 0 ? id3_header_size : 0;
    const std::size_t size = id3_header_size + writer.frames_size() + gap + rest;
    if (size + usual_padding > maximum_id3_size)
        return Failure{"Rewritten tag exceeds 16 MiB"};
    // With the old length the sound stays where it is.
    const bool fits =
        size <= stored.size() && stored.size() - size <= most_padding && stored.size() <= maximum_id3_size;
    writer.pad_to(fits ? stored.size() : size + usual_padding);
    Bytes tag = std::move(writer).finish();
    std::ranges::copy(bytes_of(old->rest), std::span(tag).last(rest).begin());
    return tag;
}

// ---- MPEG and AAC: the tag stands in front of the sound

struct LeadingTag
{
    std::uint64_t start;
    Bytes tag;
};

Result<LeadingTag> read_leading_tag(const CallerStream &stream, bool has_tag)
{
    constexpr std::uint64_t most_junk = 1024;
    const auto length = caller_stream_length(stream);
    const auto head = length ? read_span(stream, 0, std::min(*length, most_junk + id3_header_size)) : length.failure();
    if (!head)
        return head.failure();
    const std::size_t start = has_tag ? text_of(*head).find("ID3") : 0;
    if (start > most_junk)
        return Failure{"The ID3 tag does not stand at the start; original file was preserved"};
    const auto size = legacy_id3_header(std::span(*head).subspan(start));
    auto stored = size ? read_span(stream, start, *size) : size.failure();
    if (!stored)
        return stored.failure();
    return LeadingTag{start, std::move(*stored)};
}

Status write_mpeg(const CallerStream &stream, bool has_tag, const MediaEdit &edit)
{
    const auto old = read_leading_tag(stream, has_tag);
    const auto tag = old ? edited_tag(old->tag, edit) : old.failure();
    return tag ? replace_span(stream, old->start, old->tag.size(), *tag) : tag.failure();
}

// ---- WAV and AIFF: the tag is a chunk among others

constexpr std::uint64_t form_header_size = 12, chunk_header_size = 8, id3v1_size = 128;

struct ChunkPlace
{
    std::uint64_t start = form_header_size;
    bool lacks_padding = false; ///< the odd chunk in front of it
};

struct ChunkFile
{
    bool little_endian;
    std::uint64_t form_size = 0;
    ChunkPlace end; ///< of the last whole chunk
    /// Whether every reader gets there, and finds no more than an ID3v1 tag behind it.
    bool is_tidy = true;
    std::optional<ChunkPlace> sound;
    ChunkPlace place;       ///< of the tag's chunk, or where a new one goes
    std::uint64_t size = 0; ///< of that chunk with header and padding
    std::string id = "ID3 ";
    Bytes tag;

    std::uint64_t take_size(ByteReader &reader) const { return little_endian ? reader.little(4) : reader.big(4); }
    ByteWriter &add_size(ByteWriter &writer, std::uint64_t number) const
    {
        return little_endian ? writer.little(number, 4) : writer.big(number, 4);
    }
};

struct ChunkHeader
{
    std::string id; ///< empty when the bytes are no name
    std::uint64_t size = 0;
    bool fits = false;
};

Result<ChunkHeader> read_chunk_header(const CallerStream &stream, std::uint64_t at, std::uint64_t length,
                                      const ChunkFile &file)
{
    if (length - at < chunk_header_size)
        return ChunkHeader();
    const auto header = read_span(stream, at, chunk_header_size);
    if (!header)
        return header.failure();
    ByteReader reader(*header);
    const std::string_view id = reader.text(4);
    const std::uint64_t size = file.take_size(reader);
    if (!std::ranges::all_of(id, [](char c) { return c >= 0x20 && c <= 0x7E; }))
        return ChunkHeader();
    return ChunkHeader{std::string(id), size, size <= length - at - chunk_header_size};
}

/// Where the next chunk begins. Some programs leave out the padding byte of an odd one.
Result<ChunkPlace> place_behind(const CallerStream &stream, std::uint64_t end, bool is_odd, std::uint64_t length,
                                const ChunkFile &file)
{
    if (!is_odd || end == length)
        return ChunkPlace{end, is_odd};
    const auto padded = read_chunk_header(stream, end + 1, length, file);
    const auto unpadded = padded ? read_chunk_header(stream, end, length, file) : padded;
    if (!unpadded)
        return unpadded.failure();
    const bool is_id3v1 = length - end == id3v1_size && unpadded->id.starts_with("TAG");
    return is_id3v1 || (unpadded->fits && !padded->fits) ? ChunkPlace{end, true} : ChunkPlace{end + 1};
}

/// Walks the chunks to the end of the file or to something that is none.
Status walk_chunks(const CallerStream &stream, std::uint64_t length, ChunkFile &file)
{
    while (length - file.end.start >= chunk_header_size) {
        const ChunkPlace here = file.end;
        const auto header = read_chunk_header(stream, here.start, length, file);
        if (!header)
            return header.failure();
        if (length - here.start == id3v1_size && header->id.starts_with("TAG"))
            break;
        if (!file.sound && header->id == (file.little_endian ? "data" : "SSND"))
            file.sound = here;
        file.is_tidy = file.is_tidy && header->fits && !here.lacks_padding;
        if (!header->fits)
            break;
        const std::uint64_t body = here.start + chunk_header_size;
        const auto next = place_behind(stream, body + header->size, header->size % 2 != 0, length, file);
        if (!next)
            return next.failure();
        file.end = *next;
        if ((header->id != "ID3 " && header->id != "id3 ") || file.size > 0)
            continue;
        auto tag = read_span(stream, body, header->size);
        if (!tag)
            return tag.failure();
        file.place = here;
        file.size = next->start - here.start;
        file.id = header->id;
        file.tag = std::move(*tag);
    }
    return Done{};
}

Result<ChunkFile> read_chunks(const CallerStream &stream, FileType type, bool has_tag)
{
    const auto length = caller_stream_length(stream);
    const auto header = length ? read_span(stream, 0, form_header_size) : length.failure();
    if (!header)
        return header.failure();
    ChunkFile file{.little_endian = type == FileType::Wav};
    const Failure damaged{"Damaged chunks; original file was preserved"};
    ByteReader reader(*header);
    if (reader.text(4) != (file.little_endian ? "RIFF" : "FORM"))
        return damaged;
    file.form_size = file.take_size(reader);
    if (const auto walked = walk_chunks(stream, *length, file); !walked)
        return walked.failure();
    if (file.size > 0)
        return file;
    if (has_tag || !file.sound)
        return damaged;
    // What follows the chunks may be sound that a recorder never came to count; in front of it the tag is safe.
    file.place = file.is_tidy ? file.end : *file.sound;
    return file;
}

std::uint64_t form_size_with(const ChunkFile &file, std::uint64_t chunk_size)
{
    constexpr std::uint64_t unknown = 0xFFFF'FFFF; // or 0, from programs that cannot go back to fill it in
    const std::uint64_t counted = file.end.start - chunk_header_size;
    if (!file.is_tidy && (file.form_size == 0 || file.form_size == unknown))
        return file.form_size;
    return std::min(unknown, (file.is_tidy ? counted : std::max(counted, file.form_size)) - file.size + chunk_size);
}

Status write_chunks(const CallerStream &stream, FileType type, bool has_tag, const MediaEdit &edit)
{
    if (!edit.changes_anything())
        return Done{};
    const auto file = read_chunks(stream, type, has_tag);
    const auto tag = file ? edited_tag(file->tag, edit) : file.failure();
    if (!tag)
        return tag.failure();
    ByteWriter chunk, form_size;
    chunk.zeros(file->place.lacks_padding).text(file->id);
    file->add_size(chunk, tag->size()).bytes(*tag).zeros(tag->size() % 2);
    file->add_size(form_size, form_size_with(*file, chunk.size()));
    if (auto written = replace_span(stream, file->place.start, file->size, std::move(chunk).finish()); !written)
        return written;
    return replace_span(stream, 4, 4, std::move(form_size).finish());
}

bool has_chunks(FileType type)
{
    return type == FileType::Wav || type == FileType::Aiff;
}

} // namespace

Result<Bytes> tidy_id3_tag(const CallerStream &stream, FileType type)
{
    const auto frames_of = [](const auto &file) { return file ? read_loose_id3(file->tag) : file.failure(); };
    const Result<LooseId3Tag> tag =
        has_chunks(type) ? frames_of(read_chunks(stream, type, true)) : frames_of(read_leading_tag(stream, true));
    if (!tag)
        return tag.failure();
    Id3TagWriter writer(tag->version);
    for (const LooseId3Frame &frame : tag->frames)
        keep_frame(writer, frame, tag->version);
    return std::move(writer).finish();
}

Status write_id3_media(const CallerStream &stream, FileType type, bool has_tag, const MediaEdit &edit)
{
    return has_chunks(type) ? write_chunks(stream, type, has_tag, edit) : write_mpeg(stream, has_tag, edit);
}

} // namespace kest::velt
