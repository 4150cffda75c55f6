#include "xiph/flac_file.h"
#include "support/staged_span.h"

namespace kest::velt {

namespace {

enum BlockType : std::uint8_t { StreamInformation = 0, Padding = 1, Comments = 4, Picture = 6 };

// A file of empty blocks must not keep us busy for hours.
constexpr std::size_t most_blocks = 65'536;

Result<FlacBlock> read_block_header(const CallerStream &stream, std::uint64_t start, std::uint64_t end, bool &is_last)
{
    std::array<std::uint8_t, 4> header;
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start); !sought)
        return sought.failure();
    if (const auto read = caller_stream_read_exact(stream, header); !read)
        return read.failure();
    is_last = (header[0] & 0x80) != 0;
    const auto size = static_cast<std::uint32_t>(header[1] << 16 | header[2] << 8 | header[3]);
    if (size > end - start - header.size())
        return Failure{"FLAC metadata block exceeds the file"};
    return FlacBlock{static_cast<std::uint8_t>(header[0] & 0x7F), start, size};
}

Status read_tag_block(const CallerStream &stream, FlacBlock &block, std::optional<VorbisComments> &tag,
                      std::vector<VorbisPicture> &pictures)
{
    const bool is_comments = block.type == Comments && !tag;
    if (!is_comments && block.type != Picture)
        return Done{};
    Bytes bytes(block.size);
    if (auto read = caller_stream_read_exact(stream, bytes); !read)
        return read;
    ByteReader reader(bytes);
    if (is_comments) {
        auto comments = parse_vorbis_comments(reader);
        if (!comments)
            return comments.failure();
        tag = std::move(*comments);
    } else if (auto picture = parse_vorbis_picture(bytes)) {
        block.is_picture = true;
        pictures.push_back(std::move(*picture));
    }
    return Done{};
}

} // namespace

Result<FlacFile> read_flac(const CallerStream &stream, std::uint64_t start, FlacRead extent)
{
    const auto end = caller_stream_length(stream);
    if (!end)
        return end.failure();
    FlacFile file;
    std::vector<VorbisPicture> pictures;
    std::size_t skipped = 0, skipped_size = 0;
    file.audio_start = start + 4;
    for (bool is_last = false; !is_last;) {
        auto block = read_block_header(stream, file.audio_start, *end, is_last);
        if (!block)
            return block.failure();
        if (block->type == Picture && extent == FlacRead::Comments) {
            ++skipped;
            skipped_size += block->size;
        } else if (const auto read = read_tag_block(stream, *block, file.tag, pictures); !read) {
            return read.failure();
        }
        if (extent != FlacRead::ForEditing)
            if (const auto bounds = picture_bounds(pictures); !bounds)
                return bounds.failure();
        file.audio_start += 4 + block->size;
        file.blocks.push_back(*block);
        if (file.blocks.size() > most_blocks)
            return Failure{"Too many FLAC metadata blocks"};
    }
    // Whether so many pictures are too many only reading them can tell.
    if (skipped > 64 || skipped_size > 16u << 20)
        return read_flac(stream, start, FlacRead::Pictures);
    if (!file.tag && (skipped > 0 || !pictures.empty()))
        file.tag.emplace();
    if (file.tag)
        std::ranges::move(pictures, std::back_inserter(file.tag->pictures));
    return file;
}

namespace {

constexpr std::uint32_t usual_padding = 4096, most_padding = 65'536;
constexpr std::size_t largest_block = 0xFF'FFFF;

class BlockWriter
{
public:
    Status add(std::uint8_t type, std::span<const std::uint8_t> content)
    {
        if (content.size() > largest_block)
            return Failure{"Vorbis metadata exceeds 16 MiB"};
        m_last = m_writer.size();
        m_writer.big(type, 1).big(content.size(), 3).bytes(content);
        return Done{};
    }
    Status add_tag(const VorbisComments &tag, bool with_pictures)
    {
        auto added = add(Comments, write_vorbis_comments(tag));
        for (std::size_t i = 0; added && with_pictures && i < tag.pictures.size(); ++i)
            added = add(Picture, write_vorbis_picture(tag.pictures[i]));
        return added;
    }
    std::size_t size() const { return m_writer.size(); }
    Bytes finish() &&
    {
        Bytes blocks = std::move(m_writer).finish();
        blocks[m_last] |= 0x80;
        return blocks;
    }

private:
    ByteWriter m_writer;
    std::size_t m_last = 0;
};

} // namespace

Status write_flac(const CallerStream &stream, const FlacFile &file, const VorbisComments &tag, bool pictures_changed)
{
    if (file.blocks.front().type != StreamInformation)
        return Failure{"FLAC file without stream information; original file was preserved"};
    // That block is written again too: it may carry the mark of the last one.
    const std::uint64_t start = file.blocks.front().start, old_size = file.audio_start - start;
    const bool has_comments = std::ranges::find(file.blocks, Comments, &FlacBlock::type) != file.blocks.end();

    BlockWriter writer;
    bool tag_written = false;
    const auto write_tag = [&] {
        tag_written = true;
        return writer.add_tag(tag, pictures_changed);
    };
    Status added = Done{};
    for (const FlacBlock &block : file.blocks) {
        if (!added)
            return added;
        if (block.type == Padding || (pictures_changed && block.is_picture))
            continue;
        if (block.type == Comments && !tag_written) {
            added = write_tag();
            continue;
        }
        Bytes content(block.size);
        if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, block.start + 4); !sought)
            return sought.failure();
        if (auto read = caller_stream_read_exact(stream, content); !read)
            return read;
        added = writer.add(block.type, content);
        if (added && !has_comments && !tag_written)
            added = write_tag();
    }
    if (!added)
        return added;
    // With the old length the audio stays where it is.
    const std::int64_t left = static_cast<std::int64_t>(old_size) - static_cast<std::int64_t>(writer.size()) - 4;
    if (left != -4)
        added = writer.add(Padding, Bytes(left >= 0 && left <= most_padding ? left : usual_padding));
    return added ? replace_span(stream, start, old_size, std::move(writer).finish()) : added;
}

} // namespace kest::velt
