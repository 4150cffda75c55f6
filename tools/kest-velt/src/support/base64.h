#pragma once
#include "velt/result.h"

#include <optional>
#include <span>
#include <string_view>

namespace kest::velt {

/// Standard alphabet with padding. Decoding takes only what encoding would write.
std::string base64_encode(std::span<const std::uint8_t> bytes);
std::optional<Bytes> base64_decode(std::string_view text);

} // namespace kest::velt
