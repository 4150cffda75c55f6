#pragma once
// What the writer and the reader of GCF must agree on.

#include <string>
#include <string_view>

namespace kest::velt {

/// Which number an unquoted token is, if any.
enum class NumberToken { None, Integer, Float };
NumberToken number_token(std::string_view text);

/// Length of the plain key at the start of the text: a letter or underscore, then also digits.
std::size_t plain_key_length(std::string_view text);

std::string out_of_range_message(std::string_view integer);

} // namespace kest::velt
