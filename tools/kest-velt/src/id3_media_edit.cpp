#include "id3_media_edit.h"
#include "byte_reader.h"
#include "id3_edit.h"
#include "legacy.h"
#include "staged_span.h"
#include "unicode.h"

namespace kest::velt {

namespace {

// ---- The frames

constexpr std::size_t usual_padding = 1024, most_padding = 1u << 20;

/// Frames that players added to ID3v2.2 beyond its standard, as the legacy review names them and as they are called
/// now.
constexpr std::pair<std::string_view, std::string_view> later_names[] = {
    {"ZTCP", "TCMP"}, {"ZTS2", "TSO2"}, {"ZTSA", "TSOA"}, {"ZTSC", "TSOC"}, {"ZTSP", "TSOP"},
    {"ZTST", "TSOT"}, {"ZGP1", "GRP1"}, {"ZMVN", "MVNM"}, {"ZMVI", "MVIN"}, {"ZPCS", "PCST"},
    {"ZTCT", "TCAT"}, {"ZTDR", "TDRL"}, {"ZTDS", "TDES"}, {"ZTID", "TGID"}, {"ZWFD", "WFED"},
};

/// Whether a COMM or TXXX frame has this description. Other programs leave out the mark of an empty one.
Result<bool> is_described_as(const Id3Frame &frame, std::string_view wanted)
{
    if (frame.format_flags() != 0) // compressed or encrypted: it may be the one
        return Failure{"Flagged " + std::string(frame.id()) + " cannot be edited"};
    const std::size_t start = frame.id() == "COMM" ? 4 : 1;
    if (frame.body().size() < start)
        return false;
    const auto encoding = static_cast<std::uint8_t>(frame.body()[0]);
    std::string_view rest = frame.body().substr(start);
    const auto stored = take_terminated_id3_text(rest, encoding);
    if (!stored || stored->empty())
        return stored && wanted.empty();
    const auto description = decode_id3_text(*stored, encoding);
    return description && equals_ignoring_ascii_case(*description, wanted);
}

/// `name` is the item's in `item_names`.
Result<bool> holds_item(const Id3Frame &frame, std::string_view name)
{
    const std::string_view id = frame.id();
    if (name.starts_with(':'))
        return id == "TXXX" ? is_described_as(frame, name.substr(1)) : false;
    if (name == "COMM")
        return id == "COMM" ? is_described_as(frame, "") : false;
    // ID3v2.3 spreads the date over three frames.
    return id == name || (name == "TDRC" && (id == "TYER" || id == "TDAT" || id == "TIME"));
}

Result<bool> is_replaced(const Id3Frame &frame, std::span<const ItemKey> changed, bool pictures_changed)
{
    for (const ItemKey key : changed)
        if (const auto holds = holds_item(frame, names_of(key).id3); !holds || *holds)
            return holds;
    return pictures_changed && frame.id() == "APIC";
}

Status keep_frame(Id3TagWriter &writer, const Id3Frame &frame, int source_version)
{
    if (source_version == 2 && frame.flagged())
        return Failure{"An ID3v2.2 picture cannot be converted; original file was preserved"};
    const auto *later = std::ranges::find_if(later_names, [&](const auto &names) { return names.first == frame.id(); });
    if (source_version == 2 && later != std::end(later_names))
        writer.add(later->second, frame.body());
    else
        writer.copy(frame);
    return Done{};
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
    else
        writer.add(name == "TDRC" && version == 3 ? "TYER" : name, encode_id3_text(text, version));
}

Result<Bytes> edited_tag(const Bytes &stored, const MediaEdit &edit)
{
    if (!edit.changes_anything())
        return stored;
    const Result<LegacyReview> old = stored.empty() ? LegacyReview() : id3_legacy_review(stored);
    if (!old)
        return old.failure();
    const int version = old->tag.version;
    const std::vector<ItemKey> changed = edit.changed_items();
    Id3TagWriter writer(version);
    for (const Id3Frame &frame : old->tag.frames) {
        const Result<bool> replaced = is_replaced(frame, changed, edit.pictures_changed);
        if (!replaced)
            return replaced.failure();
        if (const Status kept = *replaced ? Done{} : keep_frame(writer, frame, old->source_version); !kept)
            return kept.failure();
    }
    for (const ItemKey key : changed)
        add_item(writer, edit.tag, key, version);
    if (edit.pictures_changed)
        for (const TagPicture &picture : edit.tag.pictures)
            writer.add("APIC",
                       encode_id3_picture(picture.mime, picture.type, picture.description, picture.data, version));
    const std::size_t size = id3_header_size + writer.frames_size();
    if (size + usual_padding > maximum_id3_size)
        return Failure{"Rewritten tag exceeds 16 MiB"};
    // With the old length the sound stays where it is.
    const bool fits =
        size <= stored.size() && stored.size() - size <= most_padding && stored.size() <= maximum_id3_size;
    writer.pad_to(fits ? stored.size() : size + usual_padding);
    return std::move(writer).finish();
}

// ---- MPEG and AAC: the tag stands in front of the sound

Status write_mpeg(const CallerStream &stream, bool has_tag, const MediaEdit &edit)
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
    const auto stored = size ? read_span(stream, start, *size) : size.failure();
    const auto tag = stored ? edited_tag(*stored, edit) : stored;
    return tag ? replace_span(stream, start, stored->size(), *tag) : tag.failure();
}

// ---- WAV and AIFF: the tag is a chunk among others

constexpr std::uint64_t form_header_size = 12, chunk_header_size = 8;

struct ChunkFile
{
    bool little_endian;
    std::uint64_t end = form_header_size; ///< of the last chunk
    std::uint64_t start = 0, size = 0;    ///< of the tag's chunk with header and padding, or where a new one goes
    std::string id = "ID3 ";
    Bytes tag;

    std::uint64_t take_size(ByteReader &reader) const { return little_endian ? reader.little(4) : reader.big(4); }
    ByteWriter &add_size(ByteWriter &writer, std::uint64_t number) const
    {
        return little_endian ? writer.little(number, 4) : writer.big(number, 4);
    }
};

/// Walks the chunks to the end of the file or to something appended, and says whether the last one was empty.
Result<bool> walk_chunks(const CallerStream &stream, std::uint64_t length, ChunkFile &file)
{
    bool empty = false;
    while (length - file.end >= chunk_header_size) {
        const auto header = read_span(stream, file.end, chunk_header_size);
        if (!header)
            return header.failure();
        ByteReader reader(*header);
        const std::string_view id = reader.text(4);
        const std::uint64_t size = file.take_size(reader), room = length - file.end - chunk_header_size;
        if (size > room || !std::ranges::all_of(id, [](char c) { return c >= 0x20 && c <= 0x7E; }))
            break;
        const std::uint64_t whole = chunk_header_size + std::min(size + size % 2, room);
        if ((id == "ID3 " || id == "id3 ") && file.size == 0) {
            auto tag = read_span(stream, file.end + chunk_header_size, size);
            if (!tag)
                return tag.failure();
            file.start = file.end;
            file.size = whole;
            file.id = id;
            file.tag = std::move(*tag);
        }
        file.end += whole;
        empty = size == 0;
    }
    return empty;
}

Result<ChunkFile> read_chunks(const CallerStream &stream, FileType type)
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
    const std::uint64_t declared_end = std::min(chunk_header_size + file.take_size(reader), *length);
    const auto ends_empty = walk_chunks(stream, *length, file);
    if (!ends_empty)
        return ends_empty.failure();
    // What follows may be sound that a recorder never came to count.
    if (file.end == form_header_size || file.end + chunk_header_size <= (*ends_empty ? *length : declared_end))
        return damaged;
    if (file.size == 0)
        file.start = file.end;
    return file;
}

Status write_chunks(const CallerStream &stream, FileType type, const MediaEdit &edit)
{
    const auto file = read_chunks(stream, type);
    const auto tag = file ? edited_tag(file->tag, edit) : file.failure();
    if (!tag)
        return tag.failure();
    if (tag->empty())
        return Done{};
    ByteWriter chunk, form_size;
    chunk.zeros(file->start % 2).text(file->id); // an odd last chunk may lack its padding
    file->add_size(chunk, tag->size()).bytes(*tag).zeros(tag->size() % 2);
    file->add_size(form_size, file->end - file->size + chunk.size() - chunk_header_size);
    if (auto written = replace_span(stream, file->start, file->size, std::move(chunk).finish()); !written)
        return written;
    return replace_span(stream, 4, 4, std::move(form_size).finish());
}

} // namespace

Status write_id3_media(const CallerStream &stream, FileType type, bool has_tag, const MediaEdit &edit)
{
    const bool has_chunks = type == FileType::Wav || type == FileType::Aiff;
    return has_chunks ? write_chunks(stream, type, edit) : write_mpeg(stream, has_tag, edit);
}

} // namespace kest::velt
