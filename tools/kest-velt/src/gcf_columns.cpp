#include "gcf_columns.h"
#include "gcf_tokens.h"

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
    Result<JsonValue> name = take_name(text, texts);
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
    column.is_constant = true;
    column.constant = std::move(*constant);
    column.constant_length = json_length(column.constant);
    return column;
}

} // namespace

GcfColumn *GcfColumns::find(std::string_view name) const
{
    const auto found = std::ranges::lower_bound(by_name, name, {}, name_of);
    return found != by_name.end() && name_of(*found) == name ? *found : nullptr;
}

Result<std::shared_ptr<GcfColumns>> parse_columns(std::string_view text, Texts texts)
{
    auto columns = std::make_shared<GcfColumns>();
    const std::string_view all = text;
    for (bool more = true; more; text.remove_prefix(more)) {
        Result<GcfColumn> column = take_column(text, texts);
        if (!column)
            return column.failure();
        columns->cells += !column->is_constant;
        columns->all.push_back(std::move(*column));
        more = text.starts_with(',');
    }
    if (!text.starts_with('}'))
        return Failure{"invalid field declaration: " + std::string(all)};
    if (text.size() > 1)
        return Failure{"malformed_header_field: unexpected content after field declaration: " +
                       std::string(text.substr(1))};
    if (const GcfColumn *repeated = index_names(*columns))
        return Failure{"duplicate_field_name: " + std::string(repeated->name.string())};
    return columns;
}

} // namespace kest::velt
