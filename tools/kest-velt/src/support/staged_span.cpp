#include "support/staged_span.h"

#include <algorithm>

namespace kest::velt {

namespace {

constexpr std::uint64_t step = 1u << 20;
constexpr std::uint64_t largest_replacement = 16u << 20;
constexpr std::uint64_t largest_replaced = 64u << 20; // more than that is no tag, whatever its header says

Status read_at(const CallerStream &stream, std::uint64_t start, std::span<std::uint8_t> buffer)
{
    const auto sought = caller_stream_seek(stream, SeekFrom::Start, start);
    return sought ? caller_stream_read_exact(stream, buffer) : sought.failure();
}

Status write_at(const CallerStream &stream, std::uint64_t start, std::span<const std::uint8_t> bytes)
{
    const auto sought = caller_stream_seek(stream, SeekFrom::Start, start);
    return sought ? caller_stream_write_all(stream, bytes) : sought.failure();
}

// Says how many bytes have moved, and leaves the block on which it failed where it was. Starts at the end that the
// bytes move towards, so that none is overwritten before it has moved.
Status move_blocks(const CallerStream &stream, std::uint64_t from, std::uint64_t to, std::uint64_t length,
                   std::uint64_t &moved)
{
    Bytes buffer(std::min(step, length));
    for (moved = 0; moved < length; moved += buffer.size()) {
        buffer.resize(std::min(step, length - moved));
        const std::uint64_t block = to < from ? moved : length - moved - buffer.size();
        if (auto read = read_at(stream, from + block, buffer); !read)
            return read;
        if (auto written = write_at(stream, to + block, buffer); !written) {
            (void)write_at(stream, from + block, buffer);
            return written;
        }
    }
    return Done{};
}

// Moves all bytes or none.
Status move_bytes(const CallerStream &stream, std::uint64_t from, std::uint64_t to, std::uint64_t length)
{
    std::uint64_t moved = 0, moved_back = 0;
    auto status = move_blocks(stream, from, to, length, moved);
    if (status)
        return status;
    const std::uint64_t first = to < from ? 0 : length - moved;
    (void)move_blocks(stream, to + first, from + first, moved, moved_back);
    return status;
}

// Moves everything behind the span so that its new content fits into its place.
Status resize_span(const CallerStream &stream, std::uint64_t start, std::uint64_t old_length, std::uint64_t new_length)
{
    if (old_length == new_length)
        return Done{};
    const auto total = caller_stream_length(stream);
    if (!total)
        return total.failure();
    const std::uint64_t old_tail = start + old_length, new_tail = start + new_length;
    const std::uint64_t tail = *total - old_tail;
    const bool grows = new_length > old_length;

    if (grows)
        if (auto grown = caller_stream_set_length(stream, new_tail + tail); !grown)
            return grown;
    auto moved = move_bytes(stream, old_tail, new_tail, tail);
    if (!moved && grows)
        (void)caller_stream_set_length(stream, *total);
    if (!moved || grows)
        return moved;
    auto cut = caller_stream_set_length(stream, new_tail + tail);
    if (!cut)
        (void)move_bytes(stream, new_tail, old_tail, tail);
    return cut;
}

Status check_replacement(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                         std::uint64_t new_length, std::uint64_t largest)
{
    const auto total = caller_stream_length(stream);
    if (!total)
        return total.failure();
    if (*total > largest_stream)
        return Failure{"Audio stream exceeds 4 GiB"};
    if (start > *total || length > *total - start)
        return Failure{"Replaced span lies outside the stream"};
    if (length > largest_replaced)
        return Failure{"Replaced span exceeds 64 MiB; original file was preserved"};
    if (new_length > largest)
        return Failure{"Replacement exceeds 16 MiB"};
    if (*total - length + new_length > largest_stream)
        return Failure{"Edited audio stream exceeds 4 GiB"};
    return Done{};
}

// Leaves the old content when it fails, unless the file takes no more writes at all.
Status write_span(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                  std::span<const std::uint8_t> replacement)
{
    Bytes old(length);
    if (auto read = read_at(stream, start, old); !read)
        return read;
    auto written = resize_span(stream, start, length, replacement.size());
    if (written) {
        written = write_at(stream, start, replacement);
        if (!written)
            (void)resize_span(stream, start, replacement.size(), length);
    }
    if (!written)
        (void)write_at(stream, start, old);
    else if (stream.undo)
        stream.undo->push_back([plain = stream.without_undo(), start, size = replacement.size(), old = std::move(old)] {
            return write_span(plain, start, size, old);
        });
    return written;
}

} // namespace

Status replace_span(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                    std::span<const std::uint8_t> replacement)
{
    if (auto allowed = check_replacement(stream, start, length, replacement.size(), largest_stream); !allowed)
        return allowed;
    return write_span(stream, start, length, replacement);
}

Status staged_span_write(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                         std::span<const std::uint8_t> replacement)
{
    if (auto allowed = check_replacement(stream, start, length, replacement.size(), largest_replacement); !allowed)
        return allowed;
    if (auto written = write_span(stream, start, length, replacement); !written)
        return written;
    if (auto flushed = caller_stream_flush(stream); !flushed)
        return flushed;

    Bytes stored(replacement.size());
    if (auto read = read_at(stream, start, stored); !read)
        return read;
    if (!std::ranges::equal(stored, replacement))
        return Failure{"Exact staged span readback failed"};
    return Done{};
}

} // namespace kest::velt
