#include "structured/gcf.h"
#include "structured/gcf_columns.h"
#include "structured/gcf_counts.h"
#include "structured/gcf_tokens.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {

namespace {

/// A cell whose value follows below its row.
struct Attachment
{
    GcfColumn *column;
    std::size_t member; // its place among the members that are being collected
    bool filled = false;
};

/// What stands between the brackets of an array or a table.
struct Count
{
    std::optional<std::size_t> declared; // nothing for "?"
    bool keyed = false;

    bool wants_more_than(std::size_t present) const { return !declared || present < *declared; }
};

/// What a container may do because of where it stands.
struct Place
{
    bool is_section = false; // on a "## " line, where counts may be deferred and rows grouped
    /// Keeps the columns of the first table in a column of tables for those that come without.
    std::shared_ptr<GcfColumns> *shared = nullptr;
};

class Reader
{
public:
    Reader(std::string_view text, std::uint64_t limit, Texts texts) : m_rest(text), m_limit(limit), m_texts(texts) {}

    Result<JsonValue> document();

private:
    // Lines
    std::string_view take_line();
    void advance();
    bool at(int depth) const { return m_has_line && m_indent == 2 * static_cast<std::size_t>(depth); }
    bool at_item(int depth) const { return at(depth) && m_line.starts_with('@'); }
    bool at_group(int depth) const { return at(depth) && m_line.starts_with("### "); }
    bool at_cells(int depth) const { return at(depth) && !m_line.starts_with("## ") && !at_group(depth); }

    // Errors and limits: after the first one no line is left, so every loop ends.
    JsonValue fail(std::string message)
    {
        if (m_error.empty())
            m_error = std::move(message);
        m_has_line = false;
        return {};
    }
    bool failed() const { return !m_error.empty(); }
    void charge(std::uint64_t length)
    {
        m_length += length;
        if (m_length > m_limit)
            fail("Decoded input exceeds byte limit");
    }
    void charge_container(std::size_t size) { charge(size == 0 ? 2 : size + 1); }
    void enter(int level)
    {
        if (level > maximum_nesting)
            fail("nested_too_deeply: more than " + std::to_string(maximum_nesting) + " levels");
    }
    void check_count(Count count, std::size_t present)
    {
        if (count.declared && *count.declared != present)
            fail("count_mismatch: declared " + std::to_string(*count.declared) + ", got " + std::to_string(present));
    }

    void read_header();
    JsonValue read_scalar(std::string_view token);
    std::optional<JsonValue> take_key(std::string_view &text);
    void split(std::string_view text, char separator);

    // Containers: `depth` is that of their lines, `level` counts the containers around them and themselves.
    JsonValue read_members(int depth, int level);
    void read_member(int depth, int level);
    JsonValue read_section(std::string_view name, std::string_view form, int depth, int level);
    JsonValue read_container(std::string_view form, int depth, int level, Place place = {});
    Count take_count(std::string_view &form, Place place);
    JsonValue read_list(std::string_view text, Count count);
    JsonValue read_items(Count count, int depth, int level);
    std::size_t take_index(std::size_t expected);

    // Tables
    JsonValue read_table(GcfColumns &columns, Count count, int depth, int level);
    bool at_surplus_row(const GcfColumns &columns, int depth);
    void read_group(GcfColumns &columns, int depth);
    void read_row(GcfColumns &columns, std::size_t row, bool keyed, int depth, int level);
    JsonValue read_row_key(const GcfColumn &column, std::string_view cell);
    void add_member(const GcfColumn &column, JsonValue value);
    void fail_width(const GcfColumns &columns);
    void read_schema(std::string_view cell, GcfColumn &column);
    void read_attachments(const GcfColumns &columns, std::vector<Attachment> &attachments, int depth, int level);
    Attachment *find_attachment(std::string_view &form, const GcfColumns &columns,
                                std::vector<Attachment> &attachments);
    JsonValue read_named_attachment(std::string_view form, GcfColumn &column, int depth, int level);
    JsonValue read_inline_attachment(const GcfColumn &column, int level);

    std::string_view m_rest, m_line;
    std::size_t m_indent = 0;
    bool m_has_line = false;
    std::uint64_t m_limit, m_length = 0;
    Texts m_texts;
    JsonBuilder m_open;
    std::vector<std::string_view> m_cells;
    DeferredCounts m_deferred;
    std::string m_error;
};

std::string_view Reader::take_line()
{
    const std::size_t end = std::min(m_rest.find('\n'), m_rest.size());
    std::string_view line = m_rest.substr(0, end);
    m_rest.remove_prefix(std::min(end + 1, m_rest.size()));
    while (line.ends_with('\r'))
        line.remove_suffix(1);
    return line;
}

void Reader::advance()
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

void Reader::read_header()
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

Result<JsonValue> Reader::document()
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

// ---- Scalars and keys

JsonValue Reader::read_scalar(std::string_view token)
{
    Result<JsonValue> value = parse_gcf_scalar(token, m_texts);
    if (!value)
        return fail(value.error());
    charge(json_length(*value));
    return std::move(*value);
}

/// The plain or quoted key that the text begins with; nothing when it begins with neither.
std::optional<JsonValue> Reader::take_key(std::string_view &text)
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

/// Fills `m_cells`; separators inside quotes do not count.
void Reader::split(std::string_view text, char separator)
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

// ---- Objects and arrays

JsonValue Reader::read_members(int depth, int level)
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

void Reader::read_member(int depth, int level)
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
        value = read_container(rest, depth, level + 1);
    }
    m_open.members.push_back({std::move(*key), std::move(value)});
}

JsonValue Reader::read_section(std::string_view name, std::string_view form, int depth, int level)
{
    const auto deferred = form.starts_with("[?") ? std::optional(m_deferred.open(name)) : std::nullopt;
    JsonValue value = read_container(form, depth, level, {.is_section = true});
    if (deferred)
        m_deferred.close(*deferred, value.size());
    return value;
}

/// Reads "[N]...", which stands at the end of the current line, and the lines that belong to it.
JsonValue Reader::read_container(std::string_view form, int depth, int level, Place place)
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

Count Reader::take_count(std::string_view &form, Place place)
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

JsonValue Reader::read_list(std::string_view text, Count count)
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

JsonValue Reader::read_items(Count count, int depth, int level)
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
            item = read_container(form, depth + 1, level + 1);
        } else {
            fail("invalid_line: unexpected content in an array: " + std::string(m_line));
        }
        m_open.items.push_back(std::move(item));
    }
    check_count(count, index);
    charge_container(index);
    return failed() ? JsonValue() : m_open.take_array(mark);
}

/// Checks "@i " at the start of the line and returns its length.
std::size_t Reader::take_index(std::size_t expected)
{
    const std::string_view index = m_line.substr(1, m_line.find(' ') - 1);
    if (index != std::to_string(expected))
        fail("invalid_item_id: expected @" + std::to_string(expected) + ", got @" + std::string(index));
    return std::min(index.size() + 2, m_line.size());
}

// ---- Tables

JsonValue Reader::read_table(GcfColumns &columns, Count count, int depth, int level)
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
bool Reader::at_surplus_row(const GcfColumns &columns, int depth)
{
    if (!at_cells(depth) || m_line.find_first_of("=[") != m_line.npos)
        return at_item(depth);
    split(m_line, '|');
    return at_item(depth) || m_cells.size() == columns.cells;
}

/// "### Ann" gives the grouped column its value for the rows below.
void Reader::read_group(GcfColumns &columns, int depth)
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
void Reader::read_row(GcfColumns &columns, std::size_t row, bool keyed, int depth, int level)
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

JsonValue Reader::read_row_key(const GcfColumn &column, std::string_view cell)
{
    JsonValue key = cell == "~" || cell == "^" ? JsonValue() : read_scalar(cell);
    charge(1);
    return key.is_string() ? std::move(key)
                           : fail("keyed_map: row missing key column " + std::string(column.name.string()));
}

void Reader::add_member(const GcfColumn &column, JsonValue value)
{
    charge(column.name_length);
    m_open.members.push_back({column.name.alias(), std::move(value)});
}

void Reader::fail_width(const GcfColumns &columns)
{
    const auto fits = [this](const GcfColumn &column) { return column.schema.size() == m_cells.size(); };
    if (std::ranges::any_of(columns.all, fits))
        fail("orphan_inline_attachment: " + std::string(m_line));
    fail("row_width_mismatch: expected " + std::to_string(columns.cells) + " fields, got " +
         std::to_string(m_cells.size()));
}

/// "^{a,b}" names the members of the objects that are attached to this column.
void Reader::read_schema(std::string_view cell, GcfColumn &column)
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

void Reader::read_attachments(const GcfColumns &columns, std::vector<Attachment> &attachments, int depth, int level)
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
Attachment *Reader::find_attachment(std::string_view &form, const GcfColumns &columns,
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

JsonValue Reader::read_named_attachment(std::string_view form, GcfColumn &column, int depth, int level)
{
    if (form.starts_with('['))
        return read_container(form, depth, level, {.shared = &column.list_columns});
    if (form != "{}")
        return fail("invalid attachment form: " + std::string(m_line));
    advance();
    return read_members(depth, level);
}

JsonValue Reader::read_inline_attachment(const GcfColumn &column, int level)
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

} // namespace

Result<JsonValue> decode_gcf(std::string_view text, std::uint64_t limit, Texts texts)
{
    return Reader(text, limit, texts).document();
}

} // namespace kest::velt
