#include "support/number_format.h"

#include <charconv>
#include <cmath>
#include <iterator>
#include <limits>

namespace kest::core {
namespace {

std::string fixed(double value, int decimals)
{
    char digits[400]; // the largest double has 309 digits before its point
    const auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, decimals).ptr;
    return {digits, end};
}

} // namespace

std::string formatBytes(std::uint64_t count)
{
    if (count < 1024)
        return std::to_string(count) + " B";
    constexpr const char *units[] = {"KiB", "MiB", "GiB", "TiB"};
    double value = static_cast<double>(count) / 1024;
    std::size_t unit = 0;
    for (; value >= 1024 && unit + 1 < std::size(units); ++unit)
        value /= 1024;
    const bool isWhole = std::abs(value - std::round(value)) < 0.05;
    return fixed(value, isWhole ? 0 : 1) + ' ' + units[unit];
}

std::uint64_t wholeRate(double rate)
{
    if (!(rate > 0) || !std::isfinite(rate))
        return 0;
    constexpr double limit = 18446744073709551616.0;
    return rate >= limit ? std::numeric_limits<std::uint64_t>::max() : static_cast<std::uint64_t>(std::round(rate));
}

std::string formatBytesPerSecond(double rate)
{
    return formatBytes(wholeRate(rate)) + "/s";
}

std::string formatMilliseconds(double milliseconds)
{
    if (!std::isfinite(milliseconds))
        milliseconds = 0;
    return milliseconds >= 1000 ? fixed(milliseconds / 1000, 2) + " s" : fixed(milliseconds, 0) + " ms";
}

} // namespace kest::core
