#pragma once
// Arrays of objects, and objects of objects, as the tables that GCF writes for them.

#include "velt/json_value.h"

#include <map>

namespace kest::velt {

bool is_scalar(const JsonValue &value);
/// An array of scalars.
bool is_list(const JsonValue &array);
/// An array that is written as a table.
bool is_tabular(const JsonValue &array);
/// An object that is written as a table of its members.
bool is_keyed(const JsonValue &object);

/// The names of a table's columns in the order in which the rows bring them.
class ColumnNames
{
public:
    /// The column of a member; `guess` is the column after that of the row's member before.
    std::size_t add(std::string_view name, std::size_t guess);
    void add_all(const JsonValue &row);
    const std::vector<std::string_view> &names() const { return m_names; }

private:
    std::vector<std::string_view> m_names;
    std::map<std::string_view, std::size_t> m_index; // ordered, so that no choice of names makes it slow
    std::size_t m_indexed = 0;
};

/// One row: its value in each column, null where it has no such member.
using Cells = std::vector<const JsonValue *>;

/// The rows of an array, or the members of an object as rows that begin with their key.
class Table
{
public:
    explicit Table(const JsonValue &value);

    std::size_t rows() const { return m_value.size(); }
    std::size_t columns() const { return m_names.names().size() + m_keyed; }
    std::string_view column_name(std::size_t column) const;
    /// What the rows take at the very least: two bytes for each cell that no constant column can save.
    std::uint64_t smallest_length() const { return 2 * (std::uint64_t(rows()) * m_names.names().size() - m_members); }
    void read_row(std::size_t index, Cells &cells);

private:
    const JsonValue &row(std::size_t index) const
    {
        return m_keyed ? m_value.members()[index].value : m_value.items()[index];
    }

    const JsonValue &m_value;
    bool m_keyed;
    ColumnNames m_names;
    std::uint64_t m_members = 0;
    std::string m_key_column;
};

/// What all cells of a column have in common, so that it need not be written with each.
struct ColumnPattern
{
    bool constant = false;
    bool inline_schema = false; // objects of the same few scalars
    bool shared_list = false;   // tables with the same columns, which are `names`
    const JsonValue *first = nullptr;
    std::vector<std::string_view> names;

    ColumnPattern() = default;
    ColumnPattern(const JsonValue *cell, bool may_be_constant);
    bool exists() const { return constant || inline_schema || shared_list; }
    void compare(const JsonValue *cell);
};

std::vector<ColumnPattern> find_patterns(Table &table, bool may_have_constants);

} // namespace kest::velt
