#include "velt/structured.h"

#include "structured/gcf.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {

namespace {

/// Whether the first line announces a whole document, not a change of one or a part of a session.
bool is_complete_gcf(std::string_view text)
{
    std::string_view line = text.substr(0, text.find('\n'));
    std::vector<std::string_view> tokens;
    while (!(line = trimmed_start(line)).empty()) {
        std::string_view rest = line;
        while (!rest.empty() && trimmed_start(rest).size() == rest.size())
            take_character(rest);
        tokens.push_back(line.substr(0, line.size() - rest.size()));
        line = rest;
    }
    const auto is_partial = [](std::string_view token) {
        return token.starts_with("delta=") || token.starts_with("unchanged=") || token.starts_with("session=") ||
               token.starts_with("base_root=") || token.starts_with("new_root=");
    };
    return tokens[0] == "GCF" && std::ranges::count(tokens, "profile=generic") > 0 &&
           std::ranges::none_of(tokens, is_partial);
}

bool reads_back_equal(std::string_view gcf, const JsonValue &value)
{
    const Result<JsonValue> decoded = decode_gcf(gcf, largest_document, Texts::Borrowed);
    return decoded && *decoded == value;
}

} // namespace

Result<JsonValue> decode_structured(std::string_view bytes, std::uint64_t limit, Texts texts)
{
    if (bytes.size() > limit)
        return Failure{"Structured input exceeds byte limit"};
    if (const auto flaw = find_utf8_flaw(bytes)) {
        const std::string index = " from index " + std::to_string(flaw->index);
        return Failure{flaw->length == 0
                           ? "incomplete utf-8 byte sequence" + index
                           : "invalid utf-8 sequence of " + std::to_string(flaw->length) + " bytes" + index};
    }
    const std::string_view text = trimmed_start(bytes);
    if (!text.starts_with("GCF"))
        return parse_json(bytes, texts);
    if (!is_complete_gcf(text))
        return Failure{"Expected a complete generic GCF snapshot"};
    return decode_gcf(text, limit, texts);
}

Result<std::string> encode_structured(const JsonValue &value, Format format)
{
    if (format > Format::Shorter)
        return Failure{"Unknown structured format"};
    const std::uint64_t length = json_length(value);
    if (length > largest_document)
        return Failure{"Structured output exceeds byte limit"};
    if (format != Format::Json) {
        // No longer text would be of use, and a few records can stand for a very long one.
        const std::uint64_t limit = format == Format::Gcf ? largest_document : length - 1;
        Result<std::string> gcf = encode_gcf(value, limit);
        if (gcf && !gcf->empty() && reads_back_equal(*gcf, value))
            return gcf;
        if (format == Format::Gcf)
            return gcf ? Failure{"GCF output cannot round-trip exactly"} : gcf.failure();
    }
    return write_json(value, length);
}

} // namespace kest::velt
