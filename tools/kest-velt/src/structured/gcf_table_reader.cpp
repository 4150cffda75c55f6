#include "structured/gcf_reader.h"
#include "structured/gcf_tokens.h"

#include <algorithm>

namespace kest::velt {

JsonValue GcfReader::read_table(GcfColumns &columns, Count count, int depth, int level)
{
    const JsonBuilder::Mark mark = m_open.mark();
    if (columns.group && count.wants_more_than(0) && at_cells(depth))
        return fail("invalid_group_header: a row before the first group");
    std::size_t row = 0;
    for (;; ++row) {
        if (at_group(depth))
            read_group(columns, depth);
        else if (!count.wants_more_than(row) && (level == 1 || !at_surplus_row(columns, depth)))
            break; // the root says so in its own words
        if (!at_cells(depth))
            break;
        enter(level + 1);
        read_row(columns, row, count.keyed, depth, level + 1);
    }
    check_count(count, row);
    charge_container(row);
    if (failed())
        return {};
    if (!count.keyed)
        return m_open.take_array(mark);
    if (const JsonMember *repeated = m_open.repeated_member(mark))
        return fail("keyed_map: duplicate member key " + std::string(repeated->key()));
    return m_open.take_object(mark);
}

/// Whether a line behind the declared rows is one more row: the next member may stand at the same depth.
bool GcfReader::at_surplus_row(const GcfColumns &columns, int depth)
{
    if (!at_cells(depth) || m_line.find_first_of("=[") != m_line.npos)
        return at_item(depth);
    split(m_line, '|');
    return at_item(depth) || m_cells.size() == columns.cells;
}

/// "### Ann" gives the grouped column its value for the rows below.
void GcfReader::read_group(GcfColumns &columns, int depth)
{
    const std::string_view line = m_line, token = line.substr(4);
    Result<JsonValue> value = parse_gcf_scalar(token, m_texts);
    if (!columns.group)
        fail("invalid_group_header: the table is not grouped: " + std::string(line));
    else if (!value || token.empty())
        fail("invalid_group_header: not a scalar: " + std::string(line));
    else
        columns.group->set_constant(std::move(*value));
    advance();
    if (!at_cells(depth))
        fail("invalid_group_header: a group without rows: " + std::string(line));
}

/// Leaves one item, or one member when keyed, with the builder.
void GcfReader::read_row(GcfColumns &columns, std::size_t row, bool keyed, int depth, int level)
{
    const JsonBuilder::Mark mark = m_open.mark();
    split(m_line.substr(m_line.starts_with('@') ? take_index(row) : 0), '|');
    if (m_cells.size() != columns.cells)
        return fail_width(columns);
    auto cell = m_cells.begin();
    JsonValue key;
    std::vector<Attachment> attachments;
    for (GcfColumn &column : columns.all) {
        if (failed())
            return;
        if (keyed && &column == columns.key) {
            key = read_row_key(column, *cell++);
        } else if (column.is_constant) {
            charge(column.constant_length);
            add_member(column, column.constant.alias());
        } else if (*cell == "^" || (cell->starts_with("^{") && cell->ends_with('}'))) {
            attachments.push_back({&column, m_open.members.size()});
            read_schema(*cell++, column);
            add_member(column, {});
        } else if (const std::string_view token = *cell++; token != "~") {
            add_member(column, read_scalar(token));
        }
    }
    advance();
    read_attachments(columns, attachments, depth, level + 1);
    charge_container(m_open.members.size() - mark.members);
    JsonValue object = m_open.take_object(mark);
    if (keyed)
        m_open.members.push_back({std::move(key), std::move(object)});
    else
        m_open.items.push_back(std::move(object));
}

JsonValue GcfReader::read_row_key(const GcfColumn &column, std::string_view cell)
{
    JsonValue key = cell == "~" || cell == "^" ? JsonValue() : read_scalar(cell);
    charge(1);
    return key.is_string() ? std::move(key)
                           : fail("keyed_map: row missing key column " + std::string(column.name.string()));
}

void GcfReader::add_member(const GcfColumn &column, JsonValue value)
{
    charge(column.name_length);
    m_open.members.push_back({column.name.alias(), std::move(value)});
}

void GcfReader::fail_width(const GcfColumns &columns)
{
    const auto fits = [this](const GcfColumn &column) { return column.schema.size() == m_cells.size(); };
    if (std::ranges::any_of(columns.all, fits))
        fail("orphan_inline_attachment: " + std::string(m_line));
    fail("row_width_mismatch: expected " + std::to_string(columns.cells) + " fields, got " +
         std::to_string(m_cells.size()));
}

/// "^{a,b}" names the members of the objects that are attached to this column.
void GcfReader::read_schema(std::string_view cell, GcfColumn &column)
{
    if (cell == "^")
        return;
    std::string_view names = cell.substr(2, cell.size() - 3);
    column.schema.clear();
    do {
        names.remove_prefix(!column.schema.empty());
        std::optional<JsonValue> name = take_key(names);
        column.schema.push_back(name ? std::move(*name) : fail("invalid field name: " + std::string(cell)));
    } while (names.starts_with(','));
    if (!names.empty())
        fail("invalid field declaration: " + std::string(cell));
}

void GcfReader::read_attachments(const GcfColumns &columns, std::vector<Attachment> &attachments, int depth, int level)
{
    std::size_t left = attachments.size();
    auto next = attachments.begin();
    while (at_cells(depth) && (m_line.starts_with('.') || (left > 0 && !m_line.starts_with('@')))) {
        next = std::find_if(next, attachments.end(), [](const Attachment &a) { return !a.filled; });
        std::string_view form = m_line;
        const bool named = form.starts_with('.');
        Attachment *attachment = named ? find_attachment(form, columns, attachments) : &*next;
        if (!attachment)
            return;
        JsonValue value = named ? read_named_attachment(form, *attachment->column, depth + 2, level)
                                : read_inline_attachment(*attachment->column, level);
        if (failed())
            return;
        m_open.members[attachment->member].value = std::move(value);
        attachment->filled = true;
        --left;
    }
    const auto missing = std::ranges::find(attachments, false, &Attachment::filled);
    if (missing != attachments.end())
        fail("missing_attachment: " + std::string(missing->column->name.string()));
}

/// Takes ".KEY " off the form and finds the cell that waits for it.
GcfReader::Attachment *GcfReader::find_attachment(std::string_view &form, const GcfColumns &columns,
                                                  std::vector<Attachment> &attachments)
{
    form.remove_prefix(1);
    const std::optional<JsonValue> key = take_key(form);
    if (!key || !form.starts_with(' ')) {
        fail("invalid attachment form: " + std::string(m_line));
        return nullptr;
    }
    form.remove_prefix(1);
    const GcfColumn *column = columns.find(key->string());
    const auto found = std::ranges::lower_bound(attachments, column, {}, &Attachment::column);
    if (!column || found == attachments.end() || found->column != column)
        fail("orphan_attachment: " + std::string(key->string()));
    else if (found->filled)
        fail("duplicate_attachment: " + std::string(key->string()));
    return failed() ? nullptr : &*found;
}

JsonValue GcfReader::read_named_attachment(std::string_view form, GcfColumn &column, int depth, int level)
{
    if (form.starts_with('['))
        return read_container(form, depth, level, {.shared = &column.list_columns});
    if (form != "{}")
        return fail("invalid attachment form: " + std::string(m_line));
    advance();
    return read_members(depth, level);
}

JsonValue GcfReader::read_inline_attachment(const GcfColumn &column, int level)
{
    const std::string name(column.name.string());
    if (column.schema.empty())
        return fail("missing inline schema for field: " + name);
    enter(level);
    split(m_line, '|');
    if (m_cells.size() != column.schema.size())
        return fail("inline_width_mismatch: " + name + " expected " + std::to_string(column.schema.size()) + ", got " +
                    std::to_string(m_cells.size()));
    const JsonBuilder::Mark mark = m_open.mark();
    for (std::size_t i = 0; i < m_cells.size(); ++i) {
        if (m_cells[i] == "~")
            continue;
        charge(json_length(column.schema[i]) + 1);
        m_open.members.push_back({column.schema[i].alias(), read_scalar(m_cells[i])});
    }
    if (const JsonMember *repeated = m_open.repeated_member(mark))
        fail("duplicate_key: " + std::string(repeated->key()));
    charge_container(m_open.members.size() - mark.members);
    advance();
    return failed() ? JsonValue() : m_open.take_object(mark);
}

} // namespace kest::velt
