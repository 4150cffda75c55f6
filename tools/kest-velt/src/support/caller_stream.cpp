#include "support/caller_stream.h"

#include <algorithm>
#include <array>

namespace kest::velt {

namespace {

// An ID3v2 tag of the largest size with its header and its footer.
constexpr std::uint64_t largest_span = (16u << 20) + 20;

Result<std::uint64_t> checked(std::int64_t result)
{
    if (result < 0)
        return Failure{std::string(stream_failed)};
    return static_cast<std::uint64_t>(result);
}

Status done(const Result<std::uint64_t> &result)
{
    if (!result)
        return result.failure();
    return Done{};
}

bool is_too_large(std::uint64_t offset)
{
    return offset >> 63 != 0;
}

} // namespace

Result<std::uint64_t> caller_stream_read(const CallerStream &stream, std::span<std::uint8_t> buffer)
{
    const auto count = checked(stream.callback(stream.user, KEST_VELT_STREAM_READ, 0, buffer.data(), buffer.size()));
    if (count && *count > buffer.size())
        return Failure{"Invalid read count"};
    return count;
}

Status caller_stream_read_exact(const CallerStream &stream, std::span<std::uint8_t> buffer)
{
    while (!buffer.empty()) {
        const auto count = caller_stream_read(stream, buffer);
        if (!count)
            return count.failure();
        if (*count == 0)
            return Failure{"failed to fill whole buffer"};
        buffer = buffer.subspan(*count);
    }
    return Done{};
}

Result<std::uint64_t> caller_stream_read_to_end(const CallerStream &stream, Bytes &buffer)
{
    const std::size_t old_size = buffer.size(), old_capacity = buffer.capacity();
    std::size_t ceiling = 8192;

    // A stream that turns out to be at its end should not make the buffer grow.
    const auto probe = [&]() -> Result<std::uint64_t> {
        std::array<std::uint8_t, 32> scratch;
        const auto count = caller_stream_read(stream, scratch);
        if (count)
            buffer.insert(buffer.end(), scratch.begin(), scratch.begin() + *count);
        return count;
    };
    bool probing = old_capacity - old_size < 32;
    for (;;) {
        if (probing || (buffer.size() == buffer.capacity() && buffer.capacity() == old_capacity)) {
            probing = false;
            const auto count = probe();
            if (!count)
                return count;
            if (*count == 0)
                break;
            continue;
        }
        if (buffer.size() == buffer.capacity())
            buffer.reserve(std::max(buffer.capacity() * 2, buffer.size() + 32));
        const std::size_t filled = buffer.size(), room = std::min(buffer.capacity() - filled, ceiling);
        buffer.resize(filled + room);
        const auto count = caller_stream_read(stream, std::span(buffer).subspan(filled));
        buffer.resize(filled + (count ? *count : 0));
        if (!count)
            return count;
        if (*count == 0)
            break;
        if (*count == ceiling)
            ceiling *= 2;
    }
    return std::uint64_t{buffer.size() - old_size};
}

Result<std::optional<std::uint8_t>> caller_stream_read_byte(const CallerStream &stream)
{
    std::uint8_t byte = 0;
    const auto count = caller_stream_read(stream, {&byte, 1});
    if (!count)
        return count.failure();
    return *count == 0 ? std::nullopt : std::optional(byte);
}

Status caller_stream_write_all(const CallerStream &stream, std::span<const std::uint8_t> bytes)
{
    while (!bytes.empty()) {
        if (!stream.writable)
            return Failure{"Read-only stream"};
        // The callback only reads from the buffer of a write.
        auto *source = const_cast<std::uint8_t *>(bytes.data());
        const auto count = checked(stream.callback(stream.user, KEST_VELT_STREAM_WRITE, 0, source, bytes.size()));
        if (!count)
            return count.failure();
        if (*count > bytes.size())
            return Failure{"Invalid write count"};
        if (*count == 0)
            return Failure{"failed to write whole buffer"};
        bytes = bytes.subspan(*count);
    }
    return Done{};
}

Result<std::uint64_t> caller_stream_seek(const CallerStream &stream, SeekFrom origin, std::uint64_t offset)
{
    if (origin == SeekFrom::Start && is_too_large(offset))
        return Failure{"number too large to fit in target type"};
    return checked(stream.callback(stream.user, KEST_VELT_STREAM_SEEK, static_cast<std::int64_t>(offset), nullptr,
                                   static_cast<std::uint64_t>(origin)));
}

Result<std::uint64_t> caller_stream_position(const CallerStream &stream)
{
    return caller_stream_seek(stream, SeekFrom::Current, 0);
}

Status caller_stream_rewind(const CallerStream &stream)
{
    return done(caller_stream_seek(stream, SeekFrom::Start, 0));
}

Result<std::uint64_t> caller_stream_length(const CallerStream &stream)
{
    return checked(stream.callback(stream.user, KEST_VELT_STREAM_LENGTH, 0, nullptr, 0));
}

Result<std::uint64_t> caller_stream_len(const CallerStream &stream)
{
    const auto saved = caller_stream_position(stream);
    if (!saved)
        return saved;
    const auto length = caller_stream_seek(stream, SeekFrom::End, 0);
    if (!length || *length == *saved)
        return length;
    const auto back = caller_stream_seek(stream, SeekFrom::Start, *saved);
    return back ? length : back;
}

Status caller_stream_set_length(const CallerStream &stream, std::uint64_t length)
{
    if (!stream.writable)
        return Failure{"Read-only stream"};
    if (is_too_large(length))
        return Failure{"number too large to fit in target type"};
    return done(checked(
        stream.callback(stream.user, KEST_VELT_STREAM_SET_LENGTH, static_cast<std::int64_t>(length), nullptr, 0)));
}

Status caller_stream_flush(const CallerStream &stream)
{
    return done(checked(stream.callback(stream.user, KEST_VELT_STREAM_FLUSH, 0, nullptr, 0)));
}

Result<Bytes> read_span(const CallerStream &stream, std::uint64_t offset, std::uint64_t length)
{
    const auto total = caller_stream_length(stream);
    if (!total)
        return total.failure();
    if (!is_too_large(offset) && (offset > *total || length > *total - offset))
        return Failure{"failed to fill whole buffer"};
    if (length > largest_span)
        return Failure{"Metadata span exceeds 16 MiB"};
    if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, offset); !sought)
        return sought.failure();
    Bytes bytes(length);
    if (const auto read = caller_stream_read_exact(stream, bytes); !read)
        return read.failure();
    return bytes;
}

} // namespace kest::velt
