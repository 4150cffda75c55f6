#pragma once
// The columns that the header of a GCF table declares, as its reader needs them.

#include "json_value.h"

#include <memory>

namespace kest::velt {

struct GcfColumns;

struct GcfColumn
{
    JsonValue name;
    std::uint64_t name_length = 0; // as JSON
    bool is_constant = false;
    JsonValue constant;
    std::uint64_t constant_length = 0;
    std::vector<JsonValue> schema;            // names of the objects attached without names
    std::shared_ptr<GcfColumns> list_columns; // columns of the tables attached without a header
};

struct GcfColumns
{
    std::vector<GcfColumn> all;
    std::size_t cells = 0; // columns that are not constant
    std::vector<GcfColumn *> by_name;

    /// Null when there is none.
    GcfColumn *find(std::string_view name) const;
};

/// Reads "a,b=1,"c d"}", what follows the opening brace.
Result<std::shared_ptr<GcfColumns>> parse_columns(std::string_view text, Texts texts);

} // namespace kest::velt
