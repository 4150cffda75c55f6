#pragma once
// Replacing a span of the caller's file in place.
#include "support/caller_stream.h"

namespace kest::velt {

inline constexpr std::uint64_t largest_stream = std::uint64_t{4} << 30;

/// Replaces the span, or leaves the file as it was. Only an interruption leaves a damaged one.
Status replace_span(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                    std::span<const std::uint8_t> replacement);

/// Replaces a span of tag size, flushes, and compares what then stands in the file.
Status staged_span_write(const CallerStream &stream, std::uint64_t start, std::uint64_t length,
                         std::span<const std::uint8_t> replacement);

} // namespace kest::velt
