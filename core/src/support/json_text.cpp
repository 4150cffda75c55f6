#include "support/json_text.h"

#include <charconv>

namespace kest::core {
namespace {

void appendEscaped(std::string &json, std::string_view text)
{
    constexpr std::string_view named = "\b\t\n\f\r\"\\";
    constexpr std::string_view names = "btnfr\"\\";
    constexpr std::string_view digits = "0123456789abcdef";
    for (const char byte : text) {
        if (const std::size_t found = named.find(byte); found != std::string_view::npos) {
            json += '\\';
            json += names[found];
        } else if (static_cast<unsigned char>(byte) < 0x20) {
            json += "\\u00";
            json += digits[byte >> 4];
            json += digits[byte & 15];
        } else {
            json += byte;
        }
    }
}

} // namespace

std::string escapeJson(std::string_view text)
{
    std::string escaped;
    appendEscaped(escaped, text);
    return escaped;
}

void appendJson(std::string &json, std::string_view text)
{
    json += '"';
    appendEscaped(json, text);
    json += '"';
}

void appendJson(std::string &json, double number)
{
    char digits[32];
    const auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::general, 6).ptr;
    json.append(digits, end);
}

void appendJson(std::string &json, bool value)
{
    json += value ? "true" : "false";
}

} // namespace kest::core
