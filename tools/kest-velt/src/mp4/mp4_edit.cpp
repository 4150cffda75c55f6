#include "mp4/mp4_edit.h"
#include "mp4/mp4_items.h"
#include "support/staged_span.h"

namespace kest::velt {

using namespace std::literals;

namespace {

constexpr std::size_t usual_padding = 2048;

struct FileAtom
{
    std::uint64_t start, body, end;
    std::string name;
};

// Damaged sizes end the walk with a message, so that it always moves forward.
Result<FileAtom> read_atom(const CallerStream &stream, std::uint64_t start, std::uint64_t parent_end)
{
    std::array<std::uint8_t, 16> header{};
    const std::uint64_t available = std::min<std::uint64_t>(header.size(), parent_end - start);
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start); !sought)
        return sought.failure();
    if (const auto read = caller_stream_read_exact(stream, std::span(header).first(available)); !read)
        return read.failure();
    ByteReader reader(header);
    std::uint64_t size = reader.big(4), header_size = 8;
    std::string name(reader.text(4));
    if (size == 0)
        size = parent_end - start; // the last atom may run to the end
    if (size == 1) {
        size = reader.big(8);
        header_size = 16;
    }
    if (size < header_size || size > parent_end - start)
        return Failure{"Invalid MP4 atom size"};
    return FileAtom{start, start + header_size, start + size, std::move(name)};
}

Result<std::optional<FileAtom>> find_atom(const CallerStream &stream, std::uint64_t at, std::uint64_t end,
                                          std::string_view name)
{
    constexpr int most_atoms = 65'536;
    for (int count = 0; end - at >= 8; ++count) {
        auto atom = read_atom(stream, at, end);
        if (!atom)
            return atom.failure();
        if (atom->name == name)
            return std::optional(std::move(*atom));
        if (count == most_atoms)
            return Failure{"Too many MP4 atoms"};
        at = atom->end;
    }
    return std::optional<FileAtom>();
}

/// What stands in front of the atoms inside "meta".
struct MetaStart
{
    std::uint64_t version_size; ///< QuickTime files have no version field
    bool is_ours;               ///< other handlers name their items in another way
};
constexpr std::uint64_t meta_start_size = 24;

MetaStart read_meta_start(std::span<const std::uint8_t> meta)
{
    ByteReader reader(meta.first(std::min<std::size_t>(meta.size(), meta_start_size)));
    reader.take(4);
    const bool has_version = reader.text(4) != "hdlr";
    if (has_version && reader.text(4) != "hdlr")
        return {4, true};
    reader.take(8);
    return {has_version ? 4u : 0u, reader.text(4) == "mdir"};
}

/// The atoms of the item list; nothing when the file has none.
Result<std::optional<Bytes>> read_item_list(const CallerStream &stream)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    std::uint64_t at = 0, end = *length;
    for (const std::string_view name : {"moov", "udta", "meta", "ilst"}) {
        const auto atom = find_atom(stream, at, end, name);
        if (!atom)
            return atom.failure();
        if (!*atom)
            return std::optional<Bytes>();
        at = (*atom)->body;
        end = (*atom)->end;
        if (name != "meta")
            continue;
        const auto start = read_span(stream, at, std::min(end - at, meta_start_size));
        if (!start)
            return start.failure();
        const MetaStart meta = read_meta_start(*start);
        if (!meta.is_ours)
            return std::optional<Bytes>();
        at = std::min(end, at + meta.version_size);
    }
    auto items = read_span(stream, at, end - at);
    if (!items)
        return items.failure();
    return std::optional(std::move(*items));
}

// ---- Writing: the whole "moov" atom is rebuilt in memory and written at once

// The atoms with one of them rebuilt, or with a new one at their end.
template <class Rebuild>
Result<Bytes> with_atom(std::span<const std::uint8_t> atoms, std::string_view name, const Rebuild &rebuild)
{
    ByteWriter writer;
    ByteReader reader(atoms);
    std::size_t understood = 0;
    bool found = false;
    const auto write = [&](std::span<const std::uint8_t> body) -> Status {
        found = true;
        const Result<Bytes> rebuilt = rebuild(body);
        if (!rebuilt)
            return rebuilt.failure();
        writer.bytes(write_atom(name, *rebuilt));
        return Done{};
    };
    while (const auto atom = take_atom(reader)) {
        understood += atom->whole.size();
        if (atom->name != name || found)
            writer.bytes(atom->whole);
        else if (const auto written = write(atom->body); !written)
            return written.failure();
    }
    // User data may end with four zero bytes.
    if (std::ranges::any_of(atoms.subspan(understood), [](std::uint8_t byte) { return byte != 0; }))
        return Failure{"Damaged MP4 atoms; original file was preserved"};
    if (!found)
        if (const auto written = write({}); !written)
            return written.failure();
    return std::move(writer).finish();
}

// Version, and the handler that says whose item list this is.
constexpr std::string_view new_meta = "\0\0\0\0\0\0\0\x21"
                                      "hdlr\0\0\0\0\0\0\0\0mdirappl\0\0\0\0\0\0\0\0\0"sv;

Result<Bytes> rebuild_meta(std::span<const std::uint8_t> old, std::span<const std::uint8_t> items,
                           std::optional<std::size_t> padding)
{
    const auto body = old.size() < 8 ? bytes_of(new_meta) : old;
    const auto [version_size, is_ours] = read_meta_start(body);
    if (!is_ours)
        return Failure{"This MP4 file keeps its metadata in another form; original file was preserved"};

    ByteWriter kept;
    ByteReader reader(body.subspan(version_size));
    auto rest = reader.rest();
    for (; const auto atom = take_atom(reader); rest = reader.rest())
        if (atom->name != "free")
            kept.bytes(atom->whole);
    const Bytes children = std::move(kept.bytes(rest)).finish(); // what is no atom is refused below
    const auto rebuilt = with_atom(children, "ilst", [&](auto) { return Result(Bytes(items.begin(), items.end())); });
    if (!rebuilt)
        return rebuilt;
    ByteWriter meta;
    meta.bytes(body.first(version_size)).bytes(*rebuilt);
    if (padding)
        meta.bytes(write_atom("free", Bytes(*padding)));
    return std::move(meta).finish();
}

Result<Bytes> rebuild_moov(std::span<const std::uint8_t> old, std::span<const std::uint8_t> items,
                           std::optional<std::size_t> padding)
{
    auto body = with_atom(old, "udta", [&](std::span<const std::uint8_t> user_data) {
        return with_atom(user_data, "meta",
                         [&](std::span<const std::uint8_t> meta) { return rebuild_meta(meta, items, padding); });
    });
    if (!body)
        return body;
    return write_atom("moov", *body);
}

// The sound moves with everything behind "moov", and the tables inside it must follow.
Status shift_chunk_offsets(std::span<std::uint8_t> atoms, std::span<const std::string_view> path, std::uint64_t from,
                           std::int64_t shift)
{
    ByteReader reader(atoms);
    while (const auto atom = take_atom(reader)) {
        const auto body = atoms.subspan(atom->body.data() - atoms.data(), atom->body.size());
        if (!path.empty()) {
            if (atom->name == path.front())
                if (auto shifted = shift_chunk_offsets(body, path.subspan(1), from, shift); !shifted)
                    return shifted;
            continue;
        }
        if (atom->name != "stco" && atom->name != "co64")
            continue;
        const int width = atom->name == "stco" ? 4 : 8;
        ByteReader table(body);
        table.take(4);
        const std::uint64_t count = table.big(4);
        if (count > table.rest().size() / width)
            return Failure{"Damaged MP4 chunk offsets; original file was preserved"};
        for (std::uint64_t i = 0; i < count; ++i) {
            const std::uint64_t offset = table.big(width);
            if (offset < from)
                continue;
            const std::uint64_t moved = offset + static_cast<std::uint64_t>(shift);
            if (width == 4 && moved > 0xFFFF'FFFF)
                return Failure{"MP4 chunk offsets exceed 4 GiB; original file was preserved"};
            for (int byte = 0; byte < width; ++byte)
                body[8 + i * width + byte] = static_cast<std::uint8_t>(moved >> 8 * (width - 1 - byte));
        }
    }
    return Done{};
}

Status write_items(const CallerStream &stream, std::span<const std::uint8_t> items)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    const auto moov = find_atom(stream, 0, *length, "moov");
    if (!moov)
        return moov.failure();
    if (!*moov)
        return Failure{"MP4 file without a movie atom"};
    const std::uint64_t start = (*moov)->start, end = (*moov)->end, old_size = end - start;
    const auto old = read_span(stream, (*moov)->body, end - (*moov)->body);
    if (!old)
        return old.failure();

    auto rebuilt = rebuild_moov(*old, items, std::nullopt);
    if (!rebuilt)
        return rebuilt.failure();
    if (rebuilt->size() != old_size) {
        const bool fits = rebuilt->size() + 8 <= old_size;
        rebuilt = rebuild_moov(*old, items, fits ? old_size - rebuilt->size() - 8 : usual_padding);
    }
    const auto shift = static_cast<std::int64_t>(rebuilt->size()) - static_cast<std::int64_t>(old_size);
    if (shift != 0) {
        const auto fragment = find_atom(stream, end, *length, "moof");
        if (!fragment)
            return fragment.failure();
        if (*fragment)
            return Failure{"Fragmented MP4 files have no room for this edit; original file was preserved"};
        constexpr std::string_view path[] = {"trak", "mdia", "minf", "stbl"};
        if (auto shifted = shift_chunk_offsets(std::span(*rebuilt).subspan(8), path, end, shift); !shifted)
            return shifted;
    }
    return staged_span_write(stream, start, old_size, *rebuilt);
}

} // namespace

Result<JsonValue> mp4_edit(const CallerStream &stream, const JsonValue *edits, Artwork artwork)
{
    const auto list = read_item_list(stream);
    if (!list)
        return list.failure();
    const Mp4Items items = *list ? read_mp4_items(**list) : Mp4Items();
    if (edits) {
        const auto edit = check_media_edit(*edits, mp4_format, items.tag, items.custom);
        if (!edit)
            return edit.failure();
        if (edit->changes_anything()) {
            const auto edited = edit_mp4_items(*list ? **list : Bytes(), *edit);
            if (!edited)
                return edited.failure();
            if (auto written = write_items(stream, *edited); !written)
                return written.failure();
            return mp4_edit(stream, nullptr, artwork);
        }
    }
    return media_read_back(mp4_format, "Mp4", *list ? &items.tag : nullptr, items.custom, artwork);
}

} // namespace kest::velt
