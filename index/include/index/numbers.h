#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>

namespace kest::index {

/// Decimal digits, perhaps behind a plus sign; nothing when there is anything else or too much for the type.
template <std::unsigned_integral Number>
std::optional<Number> parse_number(std::string_view text)
{
    if (text.starts_with('+'))
        text.remove_prefix(1);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return number;
}

} // namespace kest::index
