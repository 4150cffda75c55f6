#include "structured/gcf_reader.h"
#include "structured/gcf.h"

#include <algorithm>

namespace kest::velt {

Result<JsonValue> GcfReader::document()
{
    JsonValue value;
    read_header();
    advance();
    if (at(0) && m_line.starts_with('=')) {
        value = read_scalar(m_line.substr(1));
        advance();
        if (m_has_line)
            fail("trailing_characters: extra lines after root scalar");
    } else if (at(0) && m_line.starts_with("## [")) {
        value = read_section("root", m_line.substr(3), 0, 1);
        if (m_has_line)
            fail("count_mismatch: declared count is fewer than the rows present");
    } else {
        value = read_members(0, 1);
    }
    if (failed())
        return Failure{m_error};
    if (const Status counted = m_deferred.check(); !counted)
        return counted.failure();
    return value;
}

JsonValue GcfReader::read_members(int depth, int level)
{
    enter(level);
    const JsonBuilder::Mark mark = m_open.mark();
    const std::size_t indent = 2 * static_cast<std::size_t>(depth);
    while (m_has_line && m_indent >= indent) {
        if (m_indent > indent)
            return fail("invalid_indent: indentation increases by more than one level");
        read_member(depth, level);
    }
    if (failed())
        return {};
    if (const JsonMember *repeated = m_open.repeated_member(mark))
        return fail("duplicate_key: " + std::string(repeated->key()));
    charge_container(m_open.members.size() - mark.members);
    return m_open.take_object(mark);
}

void GcfReader::read_member(int depth, int level)
{
    const std::string_view line = m_line;
    const bool section = line.starts_with("## ");
    std::string_view rest = line.substr(section ? 3 : 0);
    std::optional<JsonValue> key = take_key(rest);
    const bool has_form =
        section ? rest.empty() || rest.starts_with(" [") : rest.starts_with('=') || rest.starts_with('[');
    if (!key || !has_form) {
        const std::size_t end = line.find_first_of("=[");
        if (section || end == line.npos || line.find_first_of(".@#") == 0)
            fail("invalid_line: unexpected content in object body: " + std::string(line));
        fail("invalid key: " + std::string(line.substr(0, end)));
        return;
    }
    charge(json_length(*key) + 1);
    JsonValue value;
    if (rest.starts_with('=')) {
        value = read_scalar(rest.substr(1));
        advance();
    } else if (rest.empty()) {
        advance();
        value = read_members(depth + 1, level + 1);
    } else if (section) {
        value = read_section(key->string(), rest.substr(1), depth, level + 1);
    } else {
        value = read_container(rest, depth, level + 1, {});
    }
    m_open.members.push_back({std::move(*key), std::move(value)});
}

JsonValue GcfReader::read_section(std::string_view name, std::string_view form, int depth, int level)
{
    const auto deferred = form.starts_with("[?") ? std::optional(m_deferred.open(name)) : std::nullopt;
    JsonValue value = read_container(form, depth, level, {.is_section = true});
    if (deferred)
        m_deferred.close(*deferred, value.size());
    return value;
}

/// Reads "[N]...", which stands at the end of the current line, and the lines that belong to it.
JsonValue GcfReader::read_container(std::string_view form, int depth, int level, Place place)
{
    enter(level);
    const Count count = take_count(form, place);
    if (failed())
        return {};
    if (form.starts_with('{')) {
        const auto columns = parse_columns(form.substr(1), {count.keyed, place.is_section}, m_texts);
        if (!columns)
            return fail(columns.error());
        if (place.shared && !*place.shared)
            *place.shared = *columns;
        advance();
        return read_table(**columns, count, depth, level);
    }
    if (count.keyed)
        return fail("keyed_map: missing field declaration");
    if (form.starts_with(": "))
        return read_list(form.substr(2), count);
    if (!form.empty())
        return fail("invalid_line: unexpected content after a count: " + std::string(form));
    advance();
    if (place.shared && *place.shared && count.wants_more_than(0) && !at_item(depth))
        return read_table(**place.shared, count, depth, level);
    return read_items(count, depth, level);
}

GcfReader::Count GcfReader::take_count(std::string_view &form, Place place)
{
    const std::size_t close = form.find(']');
    if (close == form.npos) {
        fail("invalid_count: missing ]");
        return {};
    }
    std::string_view digits = form.substr(1, close - 1);
    form.remove_prefix(close + 1);
    const bool keyed = digits.ends_with(':');
    digits.remove_suffix(keyed);
    if (digits == "?" && place.is_section)
        return {std::nullopt, keyed};
    const Result<std::size_t> declared = parse_count(digits);
    if (!declared)
        fail(declared.error());
    else if (keyed && *declared == 0)
        fail("keyed_map: zero count [0:] is invalid (an empty object uses Section 7.7)");
    return {declared ? *declared : 0, keyed};
}

JsonValue GcfReader::read_list(std::string_view text, Count count)
{
    const JsonBuilder::Mark mark = m_open.mark();
    split(text, ',');
    check_count(count, m_cells.size());
    for (auto cell = m_cells.begin(); cell != m_cells.end() && !failed(); ++cell)
        m_open.items.push_back(read_scalar(*cell));
    charge_container(m_cells.size());
    advance();
    return failed() ? JsonValue() : m_open.take_array(mark);
}

JsonValue GcfReader::read_items(Count count, int depth, int level)
{
    const JsonBuilder::Mark mark = m_open.mark();
    std::size_t index = 0;
    for (; at_item(depth); ++index) {
        if (!count.wants_more_than(index) && level == 1)
            break; // the root says so in its own words
        const std::string_view form = m_line.substr(take_index(index));
        JsonValue item;
        if (form.starts_with('=')) {
            item = read_scalar(form.substr(1));
            advance();
        } else if (form == "{}") {
            advance();
            item = read_members(depth + 1, level + 1);
        } else if (form.starts_with('[')) {
            item = read_container(form, depth + 1, level + 1, {});
        } else {
            fail("invalid_line: unexpected content in an array: " + std::string(m_line));
        }
        m_open.items.push_back(std::move(item));
    }
    check_count(count, index);
    charge_container(index);
    return failed() ? JsonValue() : m_open.take_array(mark);
}

std::size_t GcfReader::take_index(std::size_t expected)
{
    const std::string_view index = m_line.substr(1, m_line.find(' ') - 1);
    if (index != std::to_string(expected))
        fail("invalid_item_id: expected @" + std::to_string(expected) + ", got @" + std::string(index));
    return std::min(index.size() + 2, m_line.size());
}

void GcfReader::check_count(Count count, std::size_t present)
{
    if (count.declared && *count.declared != present)
        fail("count_mismatch: declared " + std::to_string(*count.declared) + ", got " + std::to_string(present));
}

Result<JsonValue> decode_gcf(std::string_view text, std::uint64_t limit, Texts texts)
{
    return GcfReader(text, limit, texts).document();
}

} // namespace kest::velt
