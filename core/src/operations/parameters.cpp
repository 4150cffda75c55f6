#include "operations/parameters.h"

#include "support/text.h"

#include <charconv>
#include <cmath>
#include <optional>
#include <stdexcept>

namespace kest::core {
namespace {

constexpr std::size_t maxParameterBytes = 32768;

template <typename Number>
std::optional<Number> wholeNumber(const std::string &text)
{
    Number number = 0;
    const char *end = text.data() + text.size();
    const auto [stopped, failure] = std::from_chars(text.data(), end, number);
    return failure == std::errc() && stopped == end ? std::optional(number) : std::nullopt;
}

/// As strtod reads it, whatever the locale.
std::optional<double> decimalNumber(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+'))
        text.remove_prefix(1);
    const bool hexadecimal = text.starts_with("0x") || text.starts_with("0X");
    if (hexadecimal)
        text.remove_prefix(2);
    double number = 0;
    const char *end = text.data() + text.size();
    const auto [stopped, failure] =
        std::from_chars(text.data(), end, number, hexadecimal ? std::chars_format::hex : std::chars_format::general);
    const bool read = failure == std::errc() && stopped == end && std::isfinite(number) && !text.starts_with('-');
    return read ? std::optional(negative ? -number : number) : std::nullopt;
}

template <typename Value>
Value require(const std::optional<Value> &value, const char *complaint, const std::string &key)
{
    if (!value)
        throw std::invalid_argument(complaint + key);
    return *value;
}

} // namespace

std::string Parameters::text(const std::string &key) const
{
    const auto found = m_values.find(key);
    if (found == m_values.end())
        throw std::invalid_argument("Missing parameter: " + key);
    if (found->second.size() > maxParameterBytes)
        throw std::invalid_argument("Parameter is too large: " + key);
    return found->second;
}

std::int32_t Parameters::integer(const std::string &key) const
{
    return require(wholeNumber<std::int32_t>(text(key)), "Invalid integer parameter: ", key);
}

std::int32_t Parameters::integerOr(const std::string &key, std::int32_t fallback) const
{
    return m_values.contains(key) ? integer(key) : fallback;
}

std::uint64_t Parameters::unsignedOr(const std::string &key, std::uint64_t fallback) const
{
    if (!m_values.contains(key))
        return fallback;
    return require(wholeNumber<std::uint64_t>(text(key)), "Invalid unsigned integer parameter: ", key);
}

double Parameters::number(const std::string &key) const
{
    return require(decimalNumber(text(key)), "Invalid number parameter: ", key);
}

bool Parameters::booleanOr(const std::string &key, bool fallback) const
{
    if (!m_values.contains(key))
        return fallback;
    const std::string value = text(key);
    if (value == "1" || value == "true" || value == "yes")
        return true;
    if (value == "0" || value == "false" || value == "no")
        return false;
    throw std::invalid_argument("Invalid boolean parameter: " + key);
}

std::string Parameters::path(const std::string &key) const
{
    if (!m_values.contains(key))
        return {};
    std::string value = text(key);
    if (!isValidUtf8(value))
        throw std::invalid_argument("Invalid UTF-8 path parameter: " + key);
    return value;
}

} // namespace kest::core
