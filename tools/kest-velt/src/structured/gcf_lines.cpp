#include "structured/gcf_lines.h"
#include "structured/gcf_tokens.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {

std::string_view GcfLines::take_line()
{
    const std::size_t end = std::min(m_rest.find('\n'), m_rest.size());
    std::string_view line = m_rest.substr(0, end);
    m_rest.remove_prefix(std::min(end + 1, m_rest.size()));
    while (line.ends_with('\r'))
        line.remove_suffix(1);
    return line;
}

void GcfLines::advance()
{
    m_has_line = false;
    while (!m_has_line && !m_rest.empty() && !failed()) {
        const std::string_view line = take_line();
        m_indent = line.find_first_not_of(" \t");
        if (m_indent == line.npos)
            continue;
        if (line.substr(0, m_indent).find('\t') != line.npos) {
            fail("tab_indentation: tabs in leading whitespace");
            return;
        }
        m_line = line.substr(m_indent);
        if (m_line.starts_with("##! "))
            m_deferred.add_summary(m_line.substr(4));
        else
            m_has_line = !m_line.starts_with("# ");
    }
}

void GcfLines::read_header()
{
    if (m_rest.empty()) {
        fail("missing_header: empty input");
        return;
    }
    std::string_view line = take_line();
    if (!line.starts_with("GCF ")) {
        fail("missing_header: first line does not begin with GCF");
        return;
    }
    std::vector<std::string_view> names;
    std::optional<std::string_view> profile;
    for (line.remove_prefix(4); !(line = trimmed(line)).empty();) {
        const std::string_view field = line.substr(0, line.find_first_of(" \t"));
        line.remove_prefix(field.size());
        const std::size_t equals = field.find('=');
        if (equals == 0 || equals == field.npos) {
            fail("malformed_header_field: " + std::string(field));
            return;
        }
        names.push_back(field.substr(0, equals));
        if (names.back() == "profile")
            profile = field.substr(equals + 1);
    }
    std::ranges::sort(names);
    if (const auto repeated = std::ranges::adjacent_find(names); repeated != names.end())
        fail("duplicate_header_field: " + std::string(*repeated));
    else if (!profile)
        fail("missing_profile");
    else if (*profile != "generic")
        fail("unknown_profile: " + std::string(*profile));
}

JsonValue GcfLines::read_scalar(std::string_view token)
{
    Result<JsonValue> value = parse_gcf_scalar(token, m_texts);
    if (!value)
        return fail(value.error());
    charge(json_length(*value));
    return std::move(*value);
}

std::optional<JsonValue> GcfLines::take_key(std::string_view &text)
{
    if (text.starts_with('"')) {
        const std::string_view all = text;
        Result<JsonValue> key = take_quoted(text, m_texts);
        return key ? std::move(*key) : fail("malformed quoted key: " + std::string(all));
    }
    const std::string_view key = text.substr(0, plain_key_length(text));
    text.remove_prefix(key.size());
    return key.empty() ? std::nullopt : std::optional(text_value(key, m_texts));
}

void GcfLines::split(std::string_view text, char separator)
{
    m_cells.clear();
    for (;;) {
        const std::size_t end = token_end(text, {&separator, 1});
        m_cells.push_back(text.substr(0, end));
        if (end == text.size())
            return;
        text.remove_prefix(end + 1);
    }
}

} // namespace kest::velt
