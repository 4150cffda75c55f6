#include "structured/gcf_columns.h"
#include "structured/gcf_tokens.h"

#include <algorithm>

namespace kest::velt {

namespace {

std::string_view name_of(const GcfColumn *column)
{
    return column->name.string();
}

/// Makes `find` work and returns a column whose name is there twice.
const GcfColumn *index_names(GcfColumns &columns)
{
    for (GcfColumn &column : columns.all)
        columns.by_name.push_back(&column);
    std::ranges::sort(columns.by_name, {}, name_of);
    const auto repeated = std::ranges::adjacent_find(columns.by_name, {}, name_of);
    return repeated == columns.by_name.end() ? nullptr : *repeated;
}

Result<JsonValue> take_name(std::string_view &text, Texts texts)
{
    if (text.starts_with('"')) {
        Result<JsonValue> name = take_quoted(text, texts);
        if (!name && name.error() == "unterminated_quote")
            return Failure{"unterminated_quote: field name"};
        if (name && !text.empty() && std::string_view(",=}").find(text[0]) == std::string_view::npos)
            return Failure{"malformed_header_field: unexpected characters after quoted field name"};
        return name;
    }
    const std::string_view name = text.substr(0, text.find_first_of(",=}"));
    text.remove_prefix(name.size());
    if (name.empty())
        return Failure{text.starts_with('=') ? "malformed_header_field: empty field name"
                                             : "malformed_header_field: empty field entry"};
    if (plain_key_length(name) != name.size())
        return Failure{"invalid field name: " + std::string(name)};
    return text_value(name, texts);
}

Result<JsonValue> take_constant(std::string_view &text, Texts texts)
{
    const std::string_view constant = text.substr(0, token_end(text, ",}"));
    text.remove_prefix(constant.size());
    if (constant.empty())
        return Failure{"invalid_const_value: empty constant value (the empty string is always quoted)"};
    if (constant == "^")
        return Failure{"invalid_const_value: attachment marker is not a scalar"};
    if (constant == "~")
        return Failure{"invalid_const_value: absent marker ~ is not valid in a field declaration"};
    return parse_gcf_scalar(constant, texts);
}

Result<GcfColumn> take_column(std::string_view &text, Texts texts)
{
    const bool mark_alone = text.starts_with("@,") || text.starts_with("@}");
    text.remove_prefix(text.starts_with('@'));
    Result<JsonValue> name = mark_alone ? JsonValue("@") : take_name(text, texts);
    if (!name)
        return name.failure();
    GcfColumn column;
    column.name = std::move(*name);
    column.name_length = json_length(column.name) + 1;
    if (!text.starts_with('='))
        return column;
    text.remove_prefix(1);
    Result<JsonValue> constant = take_constant(text, texts);
    if (!constant)
        return constant.failure();
    column.set_constant(std::move(*constant));
    return column;
}

/// Takes the declarations and their closing brace.
Status take_columns(std::string_view &text, GcfColumns &columns, Texts texts)
{
    const std::string_view all = text;
    std::optional<std::size_t> marked;
    for (bool more = true; more; text.remove_prefix(more)) {
        const bool is_key = text.starts_with('@');
        Result<GcfColumn> column = take_column(text, texts);
        if (!column)
            return column.failure();
        if (is_key && (marked || column->is_constant))
            return Failure{"invalid field declaration: " + std::string(all)};
        if (is_key)
            marked = columns.all.size();
        columns.cells += !column->is_constant;
        columns.all.push_back(std::move(*column));
        more = text.starts_with(',');
    }
    if (!text.starts_with('}'))
        return Failure{"invalid field declaration: " + std::string(all)};
    text.remove_prefix(1);
    columns.key = marked ? &columns.all[*marked] : nullptr;
    return Done{};
}

Status choose_key(GcfColumns &columns)
{
    if (columns.all.size() < 2)
        return Failure{"keyed_map: header must declare at least two fields"};
    if (!columns.key)
        columns.key = &columns.all.front();
    if (columns.key->is_constant)
        return Failure{"keyed_map: row missing key column " + std::string(name_of(columns.key))};
    return Done{};
}

Status choose_group(GcfColumns &columns, std::string_view text, Texts texts)
{
    const std::string written(text);
    const Result<JsonValue> name = take_name(text, texts);
    GcfColumn *column = name && text.empty() ? columns.find(name->string()) : nullptr;
    if (!column)
        return Failure{"invalid_group_header: unknown column " + written};
    if (column->is_constant || column == columns.key || columns.cells == 1)
        return Failure{"invalid_group_header: cannot group by " + written};
    column->set_constant({});
    --columns.cells;
    columns.group = column;
    return Done{};
}

} // namespace

void GcfColumn::set_constant(JsonValue value)
{
    is_constant = true;
    constant = std::move(value);
    constant_length = json_length(constant);
}

GcfColumn *GcfColumns::find(std::string_view name) const
{
    const auto found = std::ranges::lower_bound(by_name, name, {}, name_of);
    return found != by_name.end() && name_of(*found) == name ? *found : nullptr;
}

Result<std::shared_ptr<GcfColumns>> parse_columns(std::string_view text, TableKind kind, Texts texts)
{
    constexpr std::string_view group_word = " group=";
    auto columns = std::make_shared<GcfColumns>();
    if (const Status taken = take_columns(text, *columns, texts); !taken)
        return taken.failure();
    const bool grouped = kind.may_be_grouped && text.starts_with(group_word);
    if (!text.empty() && !grouped)
        return Failure{"malformed_header_field: unexpected content after field declaration: " + std::string(text)};
    if (const GcfColumn *repeated = index_names(*columns))
        return Failure{"duplicate_field_name: " + std::string(repeated->name.string())};
    Status chosen = kind.keyed ? choose_key(*columns) : Done{};
    if (chosen && grouped)
        chosen = choose_group(*columns, text.substr(group_word.size()), texts);
    if (!chosen)
        return chosen.failure();
    return columns;
}

} // namespace kest::velt
