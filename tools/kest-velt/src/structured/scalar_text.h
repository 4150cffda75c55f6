#pragma once
// How numbers and escapes look in JSON and in GCF text. Independent of the locale.

#include <optional>
#include <string>
#include <string_view>

namespace kest::velt {

/// The nearest double of a number as JSON writes it; nothing when it is too large for one.
std::optional<double> parse_double(std::string_view text);

/// The shortest decimals that read back as the same number: always with a fraction or an exponent in JSON, as short as
/// can be in GCF.
std::string json_number(double value);
std::string gcf_number(double value);

/// What stands for a quotation mark, a backslash or a control character inside quotes.
std::string escaped(unsigned char character);
/// The character that stands behind the backslash in a short escape, if `name` is one.
std::optional<char> unescaped(char name);

} // namespace kest::velt
