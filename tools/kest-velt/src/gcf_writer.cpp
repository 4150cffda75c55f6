#include "gcf.h"
#include "gcf_tokens.h"

#include "scalar_text.h"
#include "unicode.h"

#include <algorithm>
#include <map>

namespace kest::velt {

namespace {

bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}

bool is_scalar(const JsonValue &value)
{
    return !value.is_array() && !value.is_object();
}

bool all_scalars(std::span<const JsonMember> members)
{
    return std::ranges::all_of(members, is_scalar, &JsonMember::value);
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

/// Objects that are written as a table of their members.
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

/// Controls and white space beyond ASCII, which a reader might trim or split at.
bool is_odd_space(char32_t c)
{
    return c <= 0xA0 || c == 0xFEFF || is_white_space(c);
}

/// "[...] :" would look like the count of an array.
bool closes_like_a_count(std::string_view after_bracket)
{
    const std::size_t next = after_bracket.find_first_not_of(' ');
    return next != after_bracket.npos && after_bracket[next] == ':';
}

bool needs_quotes(std::string_view text)
{
    if (text.empty() || text == "-" || text == "^" || text == "~" || text == "true" || text == "false")
        return true;
    if (std::string_view(" #.@").find(text.front()) != text.npos || text.back() == ' ')
        return true;
    if (text.size() >= 3 && text.starts_with("^{") && text.ends_with('}'))
        return true;
    const char second = text.size() > 1 ? text[1] : '\0', third = text.size() > 2 ? text[2] : '\0';
    if ((text[0] == '+' || text[0] == '-') && (is_digit(second) || (second == '.' && is_digit(third))))
        return true;
    if ((text[0] == '0' && is_digit(second)) || number_token(text) != NumberToken::None)
        return true;
    bool bracket_open = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if (static_cast<unsigned char>(c) < 0x20 || c == '"' || c == ',' || c == '\\' || c == '|')
            return true;
        if (static_cast<unsigned char>(c) >= 0xC2) {
            std::string_view rest = text.substr(i);
            if (is_odd_space(take_character(rest)))
                return true;
        }
        if (c == ']' && std::exchange(bracket_open, false) && closes_like_a_count(text.substr(i + 1)))
            return true;
        bracket_open = bracket_open || c == '[';
    }
    return false;
}

/// The names of a table's columns in the order in which the rows bring them.
class ColumnNames
{
public:
    /// The column of a member; `guess` is the column after that of the row's member before.
    std::size_t add(std::string_view name, std::size_t guess)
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
    void add_all(const JsonValue &row)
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
    const std::vector<std::string_view> &names() const { return m_names; }

private:
    std::vector<std::string_view> m_names;
    std::map<std::string_view, std::size_t> m_index; // ordered, so that no choice of names makes it slow
    std::size_t m_indexed = 0;
};

/// The rows of an array, or the members of an object as rows that begin with their key.
class Table
{
public:
    explicit Table(const JsonValue &value) : m_value(value), m_keyed(value.is_object())
    {
        for (std::size_t i = 0; i < value.size(); ++i) {
            m_names.add_all(row(i));
            m_members += row(i).size();
        }
        if (!m_keyed)
            return;
        m_key_column = "key";
        while (std::ranges::find(m_names.names(), m_key_column) != m_names.names().end())
            m_key_column.insert(0, "_");
    }

    std::size_t rows() const { return m_value.size(); }
    std::size_t columns() const { return m_names.names().size() + m_keyed; }
    /// What the rows take at the very least: two bytes for each cell that no constant column can save.
    std::uint64_t smallest_length() const { return 2 * (std::uint64_t(rows()) * m_names.names().size() - m_members); }

    std::string_view column_name(std::size_t column) const
    {
        if (m_keyed && column == 0)
            return m_key_column;
        return m_names.names()[column - m_keyed];
    }

    /// The row's value in each column, null where it has no such member.
    void read_row(std::size_t index, std::vector<const JsonValue *> &cells)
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

using Cells = std::vector<const JsonValue *>;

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

/// What all cells of a column have in common, so that it need not be written with each.
struct Column
{
    bool constant = false;
    bool inline_schema = false; // objects of the same few scalars
    bool shared_list = false;   // tables with the same columns, which are `names`
    const JsonValue *first = nullptr;
    std::vector<std::string_view> names;

    Column(const JsonValue *cell, bool may_be_constant) : first(cell)
    {
        if (!cell)
            return;
        constant = may_be_constant && is_scalar(*cell);
        inline_schema = cell->is_object() && cell->size() > 2 && all_scalars(cell->members());
        shared_list = is_table_of_scalars(*cell);
        if (shared_list)
            names = list_columns(*cell);
    }
    bool special() const { return constant || inline_schema || shared_list; }
    void compare(const JsonValue *cell);
};

void append_scalar(std::string &out, const JsonValue &value)
{
    switch (value.kind()) {
    case JsonValue::Kind::Null:
        out += '-';
        break;
    case JsonValue::Kind::Float:
        out += gcf_number(value.number());
        break;
    case JsonValue::Kind::String:
        if (needs_quotes(value.string()))
            append_quoted(out, value.string());
        else
            out += value.string();
        break;
    default:
        out += write_json(value);
    }
}

bool same_token(const JsonValue &a, const JsonValue &b)
{
    if (a.is_string() || b.is_string())
        return a.is_string() && b.is_string() && a.string() == b.string();
    std::string text_a, text_b;
    append_scalar(text_a, a);
    append_scalar(text_b, b);
    return text_a == text_b;
}

void Column::compare(const JsonValue *cell)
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

class Writer
{
public:
    explicit Writer(std::uint64_t limit) : m_limit(limit) {}

    std::string write(const JsonValue &root)
    {
        m_out = "GCF profile=generic\n";
        if (is_scalar(root)) {
            m_out += '=';
            append_scalar(m_out, root);
            m_out += '\n';
        } else if (root.is_object() && !is_keyed(root)) {
            write_members(root, 0);
        } else {
            m_out += "## ";
            root.is_array() ? write_array(root, 0, true) : write_table(root, 0, false);
        }
        return full() ? std::string() : std::move(m_out);
    }

private:
    bool full() const { return m_full || m_out.size() > m_limit; }
    void indent(int depth) { m_out.append(2 * depth, ' '); }
    void write_key(std::string_view key);
    void write_members(const JsonValue &object, int depth);
    // These go on with a line that has its prefix already; `depth` is that of the lines below it.
    void write_nested(const JsonValue &value, int depth);
    void write_array(const JsonValue &array, int depth, bool may_have_constants);
    void write_list(const JsonValue &array);
    void write_table(const JsonValue &value, int depth, bool may_have_constants);

    std::vector<Column> describe_columns(Table &table, bool may_have_constants);
    void write_columns(const Table &table, const std::vector<Column> &columns);
    void write_row(const Cells &cells, const std::vector<Column> &columns, bool first);
    void write_attachments(const Table &table, const Cells &cells, const std::vector<Column> &columns, bool first,
                           int depth);
    void write_shared_rows(const JsonValue &array, int depth);

    std::string m_out;
    std::uint64_t m_limit;
    bool m_full = false;
};

void Writer::write_key(std::string_view key)
{
    if (!key.empty() && plain_key_length(key) == key.size())
        m_out += key;
    else
        append_quoted(m_out, key);
}

void Writer::write_members(const JsonValue &object, int depth)
{
    for (const JsonMember &member : object.members()) {
        if (full())
            return;
        const JsonValue &value = member.value;
        const bool short_form = is_scalar(value) || (value.is_array() && !value.empty() && is_list(value));
        indent(depth);
        if (!short_form)
            m_out += "## ";
        write_key(member.key());
        if (is_scalar(value)) {
            m_out += '=';
            append_scalar(m_out, value);
            m_out += '\n';
        } else if (short_form) {
            write_list(value);
        } else if (value.is_array()) {
            m_out += ' ';
            write_array(value, depth, true);
        } else if (is_keyed(value)) {
            m_out += ' ';
            write_table(value, depth, false);
        } else {
            m_out += '\n';
            write_members(value, depth + 1);
        }
    }
}

void Writer::write_nested(const JsonValue &value, int depth)
{
    if (value.is_array()) {
        write_array(value, depth, false);
    } else if (is_keyed(value)) {
        write_table(value, depth, false);
    } else {
        m_out += "{}\n";
        write_members(value, depth);
    }
}

void Writer::write_array(const JsonValue &array, int depth, bool may_have_constants)
{
    if (array.empty()) {
        m_out += "[0]\n";
        return;
    }
    if (is_list(array))
        return write_list(array);
    if (is_tabular(array))
        return write_table(array, depth, may_have_constants);
    m_out += '[' + std::to_string(array.size()) + "]\n";
    std::size_t index = 0;
    for (const JsonValue &item : array.items()) {
        if (full())
            return;
        indent(depth);
        m_out += '@' + std::to_string(index++) + ' ';
        if (is_scalar(item)) {
            m_out += '=';
            append_scalar(m_out, item);
            m_out += '\n';
        } else {
            write_nested(item, depth + 1);
        }
    }
}

void Writer::write_list(const JsonValue &array)
{
    m_out += '[' + std::to_string(array.size()) + "]: ";
    for (const JsonValue &item : array.items()) {
        append_scalar(m_out, item);
        m_out += ',';
    }
    m_out.back() = '\n';
}

// ---- Tables

void Writer::write_table(const JsonValue &value, int depth, bool may_have_constants)
{
    Table table(value);
    // Rows without a common member need a cell for each other row's members: stop before looking at them all.
    m_full = m_full || m_out.size() + table.smallest_length() > m_limit;
    if (m_full)
        return;
    const std::vector<Column> columns = describe_columns(table, may_have_constants && value.size() >= 2);
    m_out += '[' + std::to_string(value.size()) + (value.is_object() ? ":]{" : "]{");
    write_columns(table, columns);
    Cells cells;
    for (std::size_t row = 0; row < value.size() && !full(); ++row) {
        table.read_row(row, cells);
        indent(depth);
        if (std::ranges::any_of(cells, [](const JsonValue *cell) { return cell && !is_scalar(*cell); }))
            m_out += '@' + std::to_string(row) + ' ';
        write_row(cells, columns, row == 0);
        write_attachments(table, cells, columns, row == 0, depth);
    }
}

std::vector<Column> Writer::describe_columns(Table &table, bool may_have_constants)
{
    Cells cells;
    table.read_row(0, cells);
    std::vector<Column> columns;
    columns.reserve(cells.size());
    std::vector<std::size_t> special;
    for (const JsonValue *cell : cells) {
        if (columns.emplace_back(cell, may_have_constants).special())
            special.push_back(columns.size() - 1);
    }
    for (std::size_t row = 1; row < table.rows() && !special.empty(); ++row) {
        table.read_row(row, cells);
        for (const std::size_t column : special)
            columns[column].compare(cells[column]);
        std::erase_if(special, [&](std::size_t column) { return !columns[column].special(); });
    }
    if (std::ranges::all_of(columns, &Column::constant))
        columns.back().constant = false; // a row needs a cell
    return columns;
}

void Writer::write_columns(const Table &table, const std::vector<Column> &columns)
{
    for (std::size_t i = 0; i < columns.size(); ++i) {
        if (i > 0)
            m_out += ',';
        write_key(table.column_name(i));
        if (!columns[i].constant)
            continue;
        m_out += '=';
        const std::string_view text = columns[i].first->string();
        if (text.find('}') != text.npos)
            append_quoted(m_out, text);
        else
            append_scalar(m_out, *columns[i].first);
    }
    m_out += "}\n";
}

void Writer::write_row(const Cells &cells, const std::vector<Column> &columns, bool first)
{
    for (std::size_t i = 0; i < cells.size(); ++i) {
        if (columns[i].constant)
            continue;
        if (!cells[i]) {
            m_out += '~';
        } else if (is_scalar(*cells[i])) {
            append_scalar(m_out, *cells[i]);
        } else {
            m_out += '^';
            if (first && columns[i].inline_schema) {
                char separator = '{';
                for (const JsonMember &member : cells[i]->members()) {
                    m_out += std::exchange(separator, ',');
                    write_key(member.key());
                }
                m_out += '}';
            }
        }
        m_out += '|';
    }
    m_out.back() = '\n';
}

void Writer::write_attachments(const Table &table, const Cells &cells, const std::vector<Column> &columns, bool first,
                               int depth)
{
    for (std::size_t i = 0; i < cells.size() && !full(); ++i) {
        if (!cells[i] || is_scalar(*cells[i]))
            continue;
        indent(depth);
        if (columns[i].inline_schema) {
            for (const JsonMember &member : cells[i]->members()) {
                append_scalar(m_out, member.value);
                m_out += '|';
            }
            m_out.back() = '\n';
            continue;
        }
        m_out += '.';
        write_key(table.column_name(i));
        m_out += ' ';
        if (columns[i].shared_list && !first)
            write_shared_rows(*cells[i], depth + 2);
        else
            write_nested(*cells[i], depth + 2);
    }
}

void Writer::write_shared_rows(const JsonValue &array, int depth)
{
    m_out += '[' + std::to_string(array.size()) + "]\n";
    Table table(array);
    m_full = m_full || m_out.size() + table.smallest_length() > m_limit;
    const std::vector<Column> plain(table.columns(), Column(nullptr, false));
    Cells cells;
    for (std::size_t row = 0; row < table.rows() && !full(); ++row) {
        table.read_row(row, cells);
        indent(depth);
        write_row(cells, plain, false);
    }
}

/// The first integer in the document's order that GCF cannot hold.
const JsonValue *find_too_large(const JsonValue &value)
{
    if (value.kind() == JsonValue::Kind::Unsigned && !value.to_i64())
        return &value;
    for (const JsonValue &item : value.items())
        if (const JsonValue *found = find_too_large(item))
            return found;
    for (const JsonMember &member : value.members())
        if (const JsonValue *found = find_too_large(member.value))
            return found;
    return nullptr;
}

} // namespace

Result<std::string> encode_gcf(const JsonValue &value, std::uint64_t limit)
{
    if (const JsonValue *number = find_too_large(value))
        return Failure{out_of_range_message(write_json(*number))};
    return Writer(limit).write(value);
}

} // namespace kest::velt
