#pragma once
// The library's side of the caller's stream. Every byte of a media file goes through one callback.
#include "kest_velt.h"
#include "velt/result.h"

#include <functional>
#include <optional>
#include <span>
#include <string_view>

namespace kest::velt {

/// How to take back what an edit has written so far, step by step.
using UndoSteps = std::vector<std::function<Status()>>;

/// Lives as long as one call of the media entry. The position is the caller's; nothing is buffered here.
struct CallerStream
{
    kest_velt_stream_fn callback;
    void *user;
    bool writable;
    UndoSteps *undo = nullptr; ///< every write adds its step here

    CallerStream without_undo() const { return {callback, user, writable}; }
};

enum class SeekFrom : std::uint64_t { Start = 0, End = 1, Current = 2 };

inline constexpr std::string_view stream_failed = "Caller stream operation failed or was cancelled";

/// One read: may be short; 0 is the end of the stream.
Result<std::uint64_t> caller_stream_read(const CallerStream &stream, std::span<std::uint8_t> buffer);
Status caller_stream_read_exact(const CallerStream &stream, std::span<std::uint8_t> buffer);
/// Appends everything up to the end and gives the count.
Result<std::uint64_t> caller_stream_read_to_end(const CallerStream &stream, Bytes &buffer);
/// Nothing at the end of the stream.
Result<std::optional<std::uint8_t>> caller_stream_read_byte(const CallerStream &stream);
Status caller_stream_write_all(const CallerStream &stream, std::span<const std::uint8_t> bytes);

/// Gives the new absolute position. Displacements from the end or the current position are signed: cast them.
Result<std::uint64_t> caller_stream_seek(const CallerStream &stream, SeekFrom origin, std::uint64_t offset);
Result<std::uint64_t> caller_stream_position(const CallerStream &stream);
Status caller_stream_rewind(const CallerStream &stream);

Result<std::uint64_t> caller_stream_length(const CallerStream &stream);
/// The length measured by seeking; the position stays.
Result<std::uint64_t> caller_stream_len(const CallerStream &stream);
Status caller_stream_set_length(const CallerStream &stream, std::uint64_t length);
Status caller_stream_flush(const CallerStream &stream);

/// The bytes of a span. A length that a file merely claims costs no memory: it is checked against the stream, and
/// against the largest span any container may hold, before anything is allocated.
Result<Bytes> read_span(const CallerStream &stream, std::uint64_t offset, std::uint64_t length);
inline constexpr auto caf_read_span = read_span, dff_read_span = read_span;

} // namespace kest::velt
