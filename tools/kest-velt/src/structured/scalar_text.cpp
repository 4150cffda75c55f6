#include "structured/scalar_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <limits>

namespace kest::velt {

namespace {

/// Places of the first digit that counts before the decimal point (negative: zeros behind it), the exponent included.
std::int64_t magnitude(std::string_view number)
{
    const std::size_t e = std::min(number.find_first_of("eE"), number.size());
    const std::string_view mantissa = number.substr(0, e);
    const std::size_t point = std::min(mantissa.find('.'), e);
    const std::size_t first = mantissa.find_first_of("123456789");
    if (first == mantissa.npos)
        return 0;
    const std::int64_t places = first < point ? std::int64_t(point - first) : -std::int64_t(first - point - 1);
    std::string_view digits = number.substr(std::min(e + 1, number.size()));
    const bool negative = digits.starts_with('-');
    if (negative || digits.starts_with('+'))
        digits.remove_prefix(1);
    std::int64_t exponent = 0;
    if (std::from_chars(digits.data(), digits.data() + digits.size(), exponent).ec == std::errc::result_out_of_range)
        exponent = std::numeric_limits<std::int64_t>::max() / 2;
    return places + (negative ? -exponent : exponent);
}

/// The shortest digits of a finite number other than 0 and the place of the decimal point among them.
struct Decimal
{
    std::string sign, digits;
    int point;

    explicit Decimal(double value)
    {
        char buffer[32];
        const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
        std::string_view text(buffer, end - buffer);
        if (text.starts_with('-')) {
            sign = "-";
            text.remove_prefix(1);
        }
        const std::size_t e = text.find('e');
        digits = text.substr(0, e);
        std::erase(digits, '.');
        text.remove_prefix(e + (text[e + 1] == '+' ? 2 : 1));
        int exponent = 0;
        std::from_chars(text.data(), text.data() + text.size(), exponent);
        point = exponent + 1;
    }

    bool whole() const { return point >= static_cast<int>(digits.size()); }

    std::string fixed() const
    {
        if (whole())
            return sign + digits + std::string(point - digits.size(), '0');
        if (point > 0)
            return sign + digits.substr(0, point) + "." + digits.substr(point);
        return sign + "0." + std::string(-point, '0') + digits;
    }

    std::string scientific(const char *plus) const
    {
        const std::string fraction = digits.size() > 1 ? "." + digits.substr(1) : "";
        return sign + digits[0] + fraction + "e" + (point > 0 ? plus : "") + std::to_string(point - 1);
    }
};

} // namespace

std::optional<double> parse_double(std::string_view text)
{
    double value = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    if (result.ec == std::errc())
        return value;
    // Out of range covers both ends; too small for a double is simply 0.
    if (result.ec != std::errc::result_out_of_range || magnitude(text) > 0)
        return std::nullopt;
    return text.starts_with('-') ? -0.0 : 0.0;
}

std::string json_number(double value)
{
    if (!std::isfinite(value))
        return "null";
    if (value == 0)
        return std::signbit(value) ? "-0.0" : "0.0";
    const Decimal decimal(value);
    if (decimal.point <= -5 || decimal.point > 16)
        return decimal.scientific("");
    return decimal.fixed() + (decimal.whole() ? ".0" : "");
}

std::string gcf_number(double value)
{
    constexpr double smallest_fixed = 0.000001, first_inexact_integer = 9007199254740992.0;
    if (value == 0)
        return "0";
    const Decimal decimal(value);
    const double size = std::abs(value);
    return size >= smallest_fixed && size < first_inexact_integer ? decimal.fixed() : decimal.scientific("+");
}

std::string escaped(unsigned char character)
{
    constexpr std::string_view characters = "\"\\\b\f\n\r\t", names = "\"\\bfnrt";
    if (const std::size_t found = characters.find(static_cast<char>(character)); found != characters.npos)
        return {'\\', names[found]};
    constexpr char digits[] = "0123456789abcdef";
    return {'\\', 'u', '0', '0', digits[character >> 4], digits[character & 15]};
}

std::optional<char> unescaped(char name)
{
    constexpr std::string_view names = "\"\\/bfnrt", characters = "\"\\/\b\f\n\r\t";
    const std::size_t found = names.find(name);
    return found == names.npos ? std::nullopt : std::optional(characters[found]);
}

} // namespace kest::velt
