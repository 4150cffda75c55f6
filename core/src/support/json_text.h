#pragma once
#include <concepts>
#include <string>
#include <string_view>

/// Compact JSON, written piece by piece into one text. Bytes from 0x80 up pass as they are.
namespace kest::core {

std::string escapeJson(std::string_view text);

/// The text with its quotes.
void appendJson(std::string &json, std::string_view text);
/// At most six significant digits, with a point whatever the locale says.
void appendJson(std::string &json, double number);
void appendJson(std::string &json, bool value);

template <std::integral Number>
    requires(!std::same_as<Number, bool>)
void appendJson(std::string &json, Number number)
{
    json += std::to_string(number);
}

// Without this a literal would become a bool.
inline void appendJson(std::string &json, const char *text)
{
    appendJson(json, std::string_view(text));
}
inline void appendJson(std::string &json, const std::string &text)
{
    appendJson(json, std::string_view(text));
}

/// `"key":value`, with a comma before it unless it opens its object.
template <typename Value>
void appendMember(std::string &json, std::string_view key, const Value &value)
{
    if (!json.ends_with('{'))
        json += ',';
    appendJson(json, key);
    json += ':';
    appendJson(json, value);
}

} // namespace kest::core
