#include "structured/gcf.h"
#include "structured/gcf_table.h"
#include "structured/gcf_tokens.h"

#include <algorithm>

namespace kest::velt {

namespace {

class Writer
{
public:
    explicit Writer(std::uint64_t limit) : m_limit(limit) {}

    std::string write(const JsonValue &root)
    {
        m_out = "GCF profile=generic\n";
        if (is_scalar(root)) {
            m_out += '=';
            append_gcf_scalar(m_out, root);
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

    void write_columns(const Table &table, const std::vector<ColumnPattern> &columns);
    void write_row(const Cells &cells, const std::vector<ColumnPattern> &columns, bool first);
    void write_attachments(const Table &table, const Cells &cells, const std::vector<ColumnPattern> &columns,
                           bool first, int depth);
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
            append_gcf_scalar(m_out, value);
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
            append_gcf_scalar(m_out, item);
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
        append_gcf_scalar(m_out, item);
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
    const std::vector<ColumnPattern> columns = find_patterns(table, may_have_constants && value.size() >= 2);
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

void Writer::write_columns(const Table &table, const std::vector<ColumnPattern> &columns)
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
            append_gcf_scalar(m_out, *columns[i].first);
    }
    m_out += "}\n";
}

void Writer::write_row(const Cells &cells, const std::vector<ColumnPattern> &columns, bool first)
{
    for (std::size_t i = 0; i < cells.size(); ++i) {
        if (columns[i].constant)
            continue;
        if (!cells[i]) {
            m_out += '~';
        } else if (is_scalar(*cells[i])) {
            append_gcf_scalar(m_out, *cells[i]);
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

void Writer::write_attachments(const Table &table, const Cells &cells, const std::vector<ColumnPattern> &columns,
                               bool first, int depth)
{
    for (std::size_t i = 0; i < cells.size() && !full(); ++i) {
        if (!cells[i] || is_scalar(*cells[i]))
            continue;
        indent(depth);
        if (columns[i].inline_schema) {
            for (const JsonMember &member : cells[i]->members()) {
                append_gcf_scalar(m_out, member.value);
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
    const std::vector<ColumnPattern> plain(table.columns(), ColumnPattern());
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
