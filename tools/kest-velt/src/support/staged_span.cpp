#include "support/staged_span.h"

#include <algorithm>

namespace kest::velt {

namespace {

constexpr std::uint64_t step = 1u << 20;
constexpr std::uint64_t largest_replacement = 16u << 20;

Status move_block(const CallerStream &stream, std::uint64_t from, std::uint64_t to, std::span<std::uint8_t> buffer)
{
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, from); !sought)
        return sought.failure();
    if (auto read = caller_stream_read_exact(stream, buffer); !read)
        return read;
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, to); !sought)
        return sought.failure();
    return caller_stream_write_all(stream, buffer);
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
    Bytes buffer(std::min(step, tail));

    if (new_length < old_length) {
        for (std::uint64_t moved = 0; moved < tail; moved += buffer.size()) {
            buffer.resize(std::min(step, tail - moved));
            if (auto status = move_block(stream, old_tail + moved, new_tail + moved, buffer); !status)
                return status;
        }
        return caller_stream_set_length(stream, new_tail + tail);
    }
    if (auto grown = caller_stream_set_length(stream, new_tail + tail); !grown)
        return grown;
    for (std::uint64_t left = tail; left > 0; left -= buffer.size()) {
        buffer.resize(std::min(step, left));
        const std::uint64_t block = left - buffer.size();
        if (auto status = move_block(stream, old_tail + block, new_tail + block, buffer); !status)
            return status;
    }
    return Done{};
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
    if (new_length > largest)
        return Failure{"Replacement exceeds 16 MiB"};
    if (*total - length + new_length > largest_stream)
        return Failure{"Edited audio stream exceeds 4 GiB"};
    return Done{};
}

Status write_span(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                  std::span<const std::uint8_t> replacement)
{
    if (auto resized = resize_span(stream, start, length, replacement.size()); !resized)
        return resized;
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start); !sought)
        return sought.failure();
    return caller_stream_write_all(stream, replacement);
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

    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, start); !sought)
        return sought.failure();
    Bytes stored(replacement.size());
    if (auto read = caller_stream_read_exact(stream, stored); !read)
        return read;
    if (!std::ranges::equal(stored, replacement))
        return Failure{"Exact staged span readback failed"};
    return Done{};
}

} // namespace kest::velt
