#pragma once
// What the writer and the reader of GCF must agree on.

#include "velt/json_value.h"

namespace kest::velt {

/// Which number an unquoted token is, if any.
enum class NumberToken { None, Integer, Float };
NumberToken number_token(std::string_view text);

/// Length of the plain key at the start of the text: a letter or underscore, then also digits.
std::size_t plain_key_length(std::string_view text);

/// Takes the quoted text that `text` begins with.
Result<JsonValue> take_quoted(std::string_view &text, Texts texts);

/// Where the token at the start of the text ends: at a separator outside quotes.
std::size_t token_end(std::string_view text, std::string_view separators);

/// The value of a whole token.
Result<JsonValue> parse_gcf_scalar(std::string_view token, Texts texts);

/// Writes a scalar so that it reads back as the same.
void append_gcf_scalar(std::string &out, const JsonValue &value);

inline JsonValue text_value(std::string_view text, Texts texts)
{
    return texts == Texts::Borrowed ? JsonValue::borrowed(text) : JsonValue(text);
}

std::string out_of_range_message(std::string_view integer);

} // namespace kest::velt
