#include "structured/gcf_table.h"
#include "structured/gcf_tokens.h"

#include <algorithm>
#include <set>

namespace kest::velt {

bool is_scalar(const JsonValue &value)
{
    return !value.is_array() && !value.is_object();
}

bool is_list(const JsonValue &array)
{
    return std::ranges::all_of(array.items(), is_scalar);
}

bool is_tabular(const JsonValue &array)
{
    return std::ranges::all_of(array.items(), &JsonValue::is_object) &&
           std::ranges::any_of(array.items(), [](const JsonValue &item) { return !item.empty(); });
}

bool is_keyed(const JsonValue &object)
{
    const auto members = object.members();
    const auto has_plain_name = [](const JsonMember &row) {
        return std::ranges::any_of(row.value.members(), [](const JsonMember &member) {
            return member.key().find('>') == std::string_view::npos;
        });
    };
    return members.size() >= 2 && std::ranges::all_of(members, &JsonValue::is_object, &JsonMember::value) &&
           std::ranges::any_of(members, has_plain_name);
}

namespace {

bool all_scalars(std::span<const JsonMember> members)
{
    return std::ranges::all_of(members, is_scalar, &JsonMember::value);
}

std::vector<std::string_view> list_columns(const JsonValue &array)
{
    ColumnNames names;
    for (const JsonValue &item : array.items())
        names.add_all(item);
    return names.names();
}

bool is_table_of_scalars(const JsonValue &value)
{
    return value.is_array() && is_tabular(value) &&
           std::ranges::all_of(value.items(), [](const JsonValue &item) { return all_scalars(item.members()); });
}

bool same_token(const JsonValue &a, const JsonValue &b)
{
    if (a.is_string() || b.is_string())
        return a.is_string() && b.is_string() && a.string() == b.string();
    std::string text_a, text_b;
    append_gcf_scalar(text_a, a);
    append_gcf_scalar(text_b, b);
    return text_a == text_b;
}

} // namespace

std::size_t ColumnNames::add(std::string_view name, std::size_t guess)
{
    constexpr std::size_t glance = 4; // rows that leave out a few members need no look-up
    for (std::size_t i = guess; i < std::min(m_names.size(), guess + glance); ++i)
        if (m_names[i] == name)
            return i;
    while (m_indexed < m_names.size()) {
        m_index.emplace(m_names[m_indexed], m_indexed);
        ++m_indexed;
    }
    const auto found = m_index.find(name);
    if (found != m_index.end())
        return found->second;
    m_names.push_back(name);
    return m_names.size() - 1;
}

void ColumnNames::add_all(const JsonValue &row)
{
    if (m_names.empty()) {
        for (const JsonMember &member : row.members())
            m_names.push_back(member.key());
        return;
    }
    std::size_t next = 0;
    for (const JsonMember &member : row.members())
        next = add(member.key(), next) + 1;
}

Table::Table(const JsonValue &value) : m_value(value), m_keyed(value.is_object())
{
    for (std::size_t i = 0; i < value.size(); ++i) {
        m_names.add_all(row(i));
        m_members += row(i).size();
    }
    if (!m_keyed)
        return;
    std::set<std::string_view> taken;
    for (const std::string_view name : m_names.names())
        if (name.ends_with("key"))
            taken.insert(name);
    m_key_column = "key";
    while (taken.contains(m_key_column))
        m_key_column.insert(0, "_");
}

std::string_view Table::column_name(std::size_t column) const
{
    if (m_keyed && column == 0)
        return m_key_column;
    return m_names.names()[column - m_keyed];
}

void Table::read_row(std::size_t index, Cells &cells)
{
    cells.assign(columns(), nullptr);
    if (m_keyed)
        cells[0] = &m_value.members()[index].name;
    std::size_t next = 0;
    for (const JsonMember &member : row(index).members()) {
        const std::size_t column = m_names.add(member.key(), next);
        cells[column + m_keyed] = &member.value;
        next = column + 1;
    }
}

ColumnPattern::ColumnPattern(const JsonValue *cell, bool may_be_constant) : first(cell)
{
    if (!cell)
        return;
    constant = may_be_constant && is_scalar(*cell);
    inline_schema = cell->is_object() && cell->size() > 2 && all_scalars(cell->members());
    shared_list = is_table_of_scalars(*cell);
    if (shared_list)
        names = list_columns(*cell);
}

void ColumnPattern::compare(const JsonValue *cell)
{
    if (constant)
        constant = cell && is_scalar(*cell) && same_token(*first, *cell);
    else if (!cell || cell->is_null())
        return;
    else if (inline_schema)
        inline_schema = cell->is_object() && all_scalars(cell->members()) &&
                        std::ranges::equal(cell->members(), first->members(), {}, &JsonMember::key, &JsonMember::key);
    else if (shared_list)
        shared_list = is_table_of_scalars(*cell) && list_columns(*cell) == names;
}

std::vector<ColumnPattern> find_patterns(Table &table, bool may_have_constants)
{
    Cells cells;
    table.read_row(0, cells);
    std::vector<ColumnPattern> patterns;
    patterns.reserve(cells.size());
    std::vector<std::size_t> candidates;
    for (const JsonValue *cell : cells) {
        if (patterns.emplace_back(cell, may_have_constants).exists())
            candidates.push_back(patterns.size() - 1);
    }
    for (std::size_t row = 1; row < table.rows() && !candidates.empty(); ++row) {
        table.read_row(row, cells);
        for (const std::size_t column : candidates)
            patterns[column].compare(cells[column]);
        std::erase_if(candidates, [&](std::size_t column) { return !patterns[column].exists(); });
    }
    if (std::ranges::all_of(patterns, &ColumnPattern::constant))
        patterns.back().constant = false; // a row needs a cell
    return patterns;
}

} // namespace kest::velt
