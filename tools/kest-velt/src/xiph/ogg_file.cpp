#include "xiph/ogg_file.h"
#include "support/staged_span.h"

namespace kest::velt {

namespace {

constexpr std::size_t page_header_size = 27;
constexpr std::uint64_t no_packet_ends = ~std::uint64_t{0}; // as granule position
constexpr std::size_t largest_comments = 32u << 20;         // 16 MiB of pictures as base64, and texts
constexpr int most_header_pages = 65'536;

struct OggPage
{
    std::uint8_t flags = 0;
    std::uint64_t granule = 0;
    std::uint32_t serial = 0, sequence = 0;
    Bytes lacing; ///< sizes of the segments; one below 255 ends a packet
    std::uint32_t body_size = 0;

    std::uint64_t size() const { return page_header_size + lacing.size() + body_size; }
};

// Leaves the stream at the page's body.
Result<OggPage> read_page_header(const CallerStream &stream)
{
    std::array<std::uint8_t, page_header_size> header;
    if (const auto read = caller_stream_read_exact(stream, header); !read)
        return read.failure();
    ByteReader reader(header);
    if (reader.text(4) != "OggS" || reader.big(1) != 0)
        return Failure{"Invalid Ogg page"};
    OggPage page;
    page.flags = static_cast<std::uint8_t>(reader.big(1));
    page.granule = reader.little(8);
    page.serial = static_cast<std::uint32_t>(reader.little(4));
    page.sequence = static_cast<std::uint32_t>(reader.little(4));
    reader.take(4);
    page.lacing.resize(reader.big(1));
    if (const auto read = caller_stream_read_exact(stream, page.lacing); !read)
        return read.failure();
    for (const std::uint8_t segment : page.lacing)
        page.body_size += segment;
    return page;
}

// Appends a page's body to the packets, of which the last one may be open.
bool append_packets(const OggPage &page, std::span<const std::uint8_t> body, std::vector<Bytes> &packets, bool open)
{
    for (const std::uint8_t segment : page.lacing) {
        if (!open)
            packets.emplace_back();
        const auto part = body.first(segment);
        packets.back().insert(packets.back().end(), part.begin(), part.end());
        body = body.subspan(segment);
        open = segment == 255;
    }
    return open;
}

// Whether the packets read so far suffice.
bool is_complete(const std::vector<Bytes> &packets, bool open, OggRead extent)
{
    if (packets.empty())
        return false;
    return !open || (extent == OggRead::Comments && packets.size() > 1);
}

// Reads the pages on which the comments stand; the comments become the first packet.
Status read_header_pages(const CallerStream &stream, std::uint64_t at, OggFile &file, OggRead extent)
{
    bool open = false;
    std::size_t size = 0;
    for (int pages = 0; !is_complete(file.packets, open, extent); ++pages) {
        if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, at); !sought)
            return sought.failure();
        const auto page = read_page_header(stream);
        if (!page)
            return page.failure();
        size += page->body_size;
        if (pages == most_header_pages || size > largest_comments)
            return Failure{"Ogg headers exceed 32 MiB"};
        const std::uint64_t start = std::exchange(at, at + page->size());
        if (page->serial != file.serial) {
            // Other streams may begin before our comments, but an edit cannot leave them between our pages.
            if (extent == OggRead::ForEditing && !file.packets.empty())
                return Failure{"Interleaved Ogg headers are unsupported; original file was preserved"};
            continue;
        }
        if (extent == OggRead::ForEditing && page->granule != 0 && page->granule != no_packet_ends)
            return Failure{"Ogg comments share a page with audio; original file was preserved"};
        Bytes body(page->body_size);
        if (auto read = caller_stream_read_exact(stream, body); !read)
            return read;
        if (file.packets.empty()) {
            file.start = start;
            file.first_page = page->sequence;
        }
        open = append_packets(*page, body, file.packets, open);
        file.end = at;
        ++file.page_count;
    }
    return Done{};
}

std::string_view comment_prefix(OggKind kind)
{
    constexpr std::string_view prefixes[] = {"\3vorbis", "OpusTags", ""};
    return prefixes[static_cast<int>(kind)];
}

Status parse_comment_packet(OggFile &file, OggKind kind)
{
    const Bytes packet = std::move(file.packets.front());
    file.packets.erase(file.packets.begin());
    ByteReader reader(packet);
    const std::string_view prefix = reader.text(comment_prefix(kind).size());
    if (prefix != comment_prefix(kind))
        return Failure{"Ogg stream without comments"};
    auto tag = parse_vorbis_comments(reader);
    if (!tag)
        return tag.failure();
    file.tag = std::move(*tag);
    file.comment_prefix.assign(prefix.begin(), prefix.end());
    file.comment_trailer.assign(reader.rest().begin(), reader.rest().end());
    return Done{};
}

} // namespace

std::optional<OggKind> ogg_kind(std::span<const std::uint8_t> packet)
{
    const std::string_view start(reinterpret_cast<const char *>(packet.data()), packet.size());
    if (start.starts_with("\1vorbis"))
        return OggKind::Vorbis;
    if (start.starts_with("OpusHead"))
        return OggKind::Opus;
    if (start.starts_with("Speex   "))
        return OggKind::Speex;
    return std::nullopt;
}

Result<OggFile> read_ogg(const CallerStream &stream, std::uint64_t start, OggKind kind, OggRead extent)
{
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start); !sought)
        return sought.failure();
    const auto first = read_page_header(stream);
    if (!first)
        return first.failure();
    OggFile file;
    file.serial = first->serial;
    if (const auto read = read_header_pages(stream, start + first->size(), file, extent); !read)
        return read.failure();
    if (const auto parsed = parse_comment_packet(file, kind); !parsed)
        return parsed.failure();
    return file;
}

namespace {

constexpr std::uint8_t continued_packet = 1, last_page = 4;

constexpr std::array<std::uint32_t, 256> crc_table = [] {
    std::array<std::uint32_t, 256> table{};
    for (std::uint32_t i = 0; i < table.size(); ++i) {
        std::uint32_t value = i << 24;
        for (int bit = 0; bit < 8; ++bit)
            value = value << 1 ^ (value & 0x8000'0000 ? 0x04C1'1DB7 : 0);
        table[i] = value;
    }
    return table;
}();

// The checksum counts its own four bytes as zeros.
void write_checksum(std::span<std::uint8_t> page)
{
    std::fill_n(page.begin() + 22, 4, std::uint8_t{0});
    std::uint32_t crc = 0;
    for (const std::uint8_t byte : page)
        crc = crc << 8 ^ crc_table[crc >> 24 ^ byte];
    for (int i = 0; i < 4; ++i)
        page[22 + i] = static_cast<std::uint8_t>(crc >> 8 * i);
}

struct Segment
{
    std::span<const std::uint8_t> bytes;
    bool continues, ends; ///< its packet
};

std::vector<Segment> split_packets(std::span<const Bytes> packets)
{
    std::vector<Segment> segments;
    for (const Bytes &packet : packets) {
        std::size_t at = 0;
        do {
            const std::size_t size = std::min<std::size_t>(255, packet.size() - at);
            segments.push_back({std::span(packet).subspan(at, size), at > 0, size < 255});
            at += size;
        } while (!segments.back().ends);
    }
    return segments;
}

Bytes write_page(std::span<const Segment> segments, std::uint32_t serial, std::uint32_t sequence)
{
    const bool packet_ends = std::ranges::any_of(segments, &Segment::ends);
    ByteWriter page;
    page.text("OggS").big(0, 1).big(segments.front().continues ? continued_packet : 0, 1);
    page.little(packet_ends ? 0 : no_packet_ends, 8).little(serial, 4).little(sequence, 4).zeros(4);
    page.big(segments.size(), 1);
    for (const Segment &segment : segments)
        page.big(segment.bytes.size(), 1);
    for (const Segment &segment : segments)
        page.bytes(segment.bytes);
    Bytes bytes = std::move(page).finish();
    write_checksum(bytes);
    return bytes;
}

void renumber_page(std::span<std::uint8_t> page, std::uint32_t sequence)
{
    std::array<std::uint8_t, 4> stored;
    std::ranges::copy(page.subspan(22, 4), stored.begin());
    write_checksum(page);
    const bool is_intact = std::ranges::equal(page.subspan(22, 4), stored);
    for (int i = 0; i < 4; ++i)
        page[18 + i] = static_cast<std::uint8_t>(sequence >> 8 * i);
    if (is_intact)
        write_checksum(page);
    else
        std::ranges::copy(stored, page.begin() + 22); // players drop a damaged page, and must go on doing so
}

// Gives the pages of one read their new numbers and tells how many bytes of it they took.
std::size_t renumber_pages(std::span<std::uint8_t> bytes, std::uint32_t serial, std::uint32_t shift, bool &is_last)
{
    std::size_t at = 0;
    while (!is_last && bytes.size() - at >= page_header_size) {
        const auto rest = bytes.subspan(at);
        constexpr std::string_view mark = "OggS";
        if (!std::ranges::equal(rest.first(4), bytes_of(mark))) {
            // Players look for the next page as well when a file is damaged.
            const auto next = std::ranges::search(rest.subspan(1), bytes_of(mark));
            at = next.empty() ? bytes.size() - (mark.size() - 1) : at + (next.begin() - rest.begin());
            continue;
        }
        const std::size_t segments = rest[26];
        std::size_t size = page_header_size + segments;
        for (std::size_t i = 0; i < segments && size <= rest.size(); ++i)
            size += i + page_header_size < rest.size() ? rest[page_header_size + i] : 0;
        if (size > rest.size())
            break;
        ByteReader numbers(rest.subspan(14, 8));
        if (numbers.little(4) == serial) {
            renumber_page(rest.first(size), static_cast<std::uint32_t>(numbers.little(4)) + shift);
            is_last = (rest[5] & last_page) != 0;
        }
        at += size;
    }
    return at;
}

// Does so with the whole pages of a span, or with none, and tells how many bytes they take.
Result<std::uint64_t> renumber_span(const CallerStream &stream, std::uint64_t at, std::uint64_t length,
                                    std::uint32_t serial, std::uint32_t shift, bool &is_last)
{
    auto old = read_span(stream, at, length);
    if (!old)
        return old.failure();
    Bytes bytes = *old;
    const std::size_t done = renumber_pages(bytes, serial, shift, is_last);
    const auto write = [&](const Bytes &pages) -> Status {
        const auto sought = caller_stream_seek(stream, SeekFrom::Start, at);
        return sought ? caller_stream_write_all(stream, std::span(pages).first(done)) : sought.failure();
    };
    if (const auto written = write(bytes); !written) {
        (void)write(*old);
        return written.failure();
    }
    if (stream.undo)
        stream.undo->push_back([plain = stream.without_undo(), at, done, serial, shift]() -> Status {
            bool ends = false;
            const auto restored = renumber_span(plain, at, done, serial, 0 - shift, ends);
            return restored ? Status(Done{}) : restored.failure();
        });
    return done;
}

Status renumber_stream(const CallerStream &stream, std::uint64_t at, std::uint32_t serial, std::uint32_t shift)
{
    const auto total = caller_stream_length(stream);
    if (!total)
        return total.failure();
    for (bool is_last = false; !is_last && at < *total;) {
        const auto done =
            renumber_span(stream, at, std::min<std::uint64_t>(1u << 20, *total - at), serial, shift, is_last);
        if (!done)
            return done.failure();
        if (*done == 0)
            break;
        at += *done;
    }
    return Done{};
}

} // namespace

Status write_ogg(const CallerStream &stream, const OggFile &file, bool pictures_changed)
{
    VorbisComments block = file.tag;
    for (std::size_t i = 0; pictures_changed && i < block.pictures.size(); ++i)
        block.comments.push_back(vorbis_picture_comment(block.pictures[i]));
    std::vector<Bytes> packets = file.packets;
    packets.insert(
        packets.begin(),
        std::move(
            ByteWriter().bytes(file.comment_prefix).bytes(write_vorbis_comments(block)).bytes(file.comment_trailer))
            .finish());

    ByteWriter pages;
    std::uint32_t count = 0;
    const std::vector<Segment> segments = split_packets(packets);
    for (std::span<const Segment> rest = segments; !rest.empty(); ++count) {
        const std::size_t size = std::min<std::size_t>(255, rest.size());
        pages.bytes(write_page(rest.first(size), file.serial, file.first_page + count));
        rest = rest.subspan(size);
    }
    const Bytes bytes = std::move(pages).finish();
    auto replaced = replace_span(stream, file.start, file.end - file.start, bytes);
    if (!replaced || count == file.page_count)
        return replaced;
    return renumber_stream(stream, file.start + bytes.size(), file.serial, count - file.page_count);
}

} // namespace kest::velt
