#pragma once
// The columns that the header of a GCF table declares, as its reader needs them.

#include "velt/json_value.h"

#include <memory>

namespace kest::velt {

struct GcfColumns;

struct GcfColumn
{
    JsonValue name;
    std::uint64_t name_length = 0; // as JSON
    bool is_constant = false;      // for the whole table, or for each of its groups
    JsonValue constant;
    std::uint64_t constant_length = 0;
    std::vector<JsonValue> schema;            // names of the objects attached without names
    std::shared_ptr<GcfColumns> list_columns; // columns of the tables attached without a header

    void set_constant(JsonValue value);
};

struct GcfColumns
{
    std::vector<GcfColumn> all;
    std::size_t cells = 0; // columns that are not constant
    std::vector<GcfColumn *> by_name;
    GcfColumn *key = nullptr;   // marked with "@"; in a keyed table otherwise the first one
    GcfColumn *group = nullptr; // gets its value from the line above each group of rows

    /// Null when there is none.
    GcfColumn *find(std::string_view name) const;
};

struct TableKind
{
    bool keyed = false;
    bool may_be_grouped = false;
};

/// Reads "@a,b=1,"c d"} group="c d"", what follows the opening brace.
Result<std::shared_ptr<GcfColumns>> parse_columns(std::string_view text, TableKind kind, Texts texts);

} // namespace kest::velt
