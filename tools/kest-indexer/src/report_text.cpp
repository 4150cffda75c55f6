#include "report_text.h"

#include <format>

namespace kest::indexer {

std::string escape_json_string(std::string_view text)
{
    std::string escaped;
    for (const char c : text) {
        if (c == '\\' || c == '"')
            escaped += {'\\', c};
        else if (c == '\t')
            escaped += "\\t";
        else if (c == '\n')
            escaped += "\\n";
        else if (c == '\r')
            escaped += "\\r";
        else if (static_cast<unsigned char>(c) < 0x20)
            escaped += std::format("\\u{:04X}", static_cast<unsigned>(c));
        else
            escaped += c;
    }
    return escaped;
}

std::string json_string(std::string_view text)
{
    return '"' + escape_json_string(text) + '"';
}

std::string milliseconds(double duration)
{
    return std::format("{:.6f}", duration);
}

} // namespace kest::indexer
