#include "support/csv.h"

#include "support/text.h"

namespace kest::core {

std::string quoteCsvField(std::string text)
{
    text = cleanText(std::move(text));
    const std::size_t first = text.find_first_not_of(' ');
    if (first != std::string::npos && std::string_view("=+-@").find(text[first]) != std::string_view::npos)
        text.insert(0, 1, '\'');
    if (text.find_first_of("\",") == std::string::npos)
        return text;
    std::string cell = "\"";
    for (const char byte : text) {
        if (byte == '"')
            cell += '"';
        cell += byte;
    }
    return cell + '"';
}

} // namespace kest::core
