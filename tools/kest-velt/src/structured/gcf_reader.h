#pragma once
// The values of a GCF text, container by container.

#include "structured/gcf_columns.h"
#include "structured/gcf_lines.h"

namespace kest::velt {

class GcfReader : GcfLines
{
public:
    GcfReader(std::string_view text, std::uint64_t limit, Texts texts) : GcfLines(text, limit, texts) {}

    Result<JsonValue> document();

private:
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

    // Containers: `depth` is that of their lines, `level` counts the containers around them and themselves.
    JsonValue read_members(int depth, int level);
    void read_member(int depth, int level);
    JsonValue read_section(std::string_view name, std::string_view form, int depth, int level);
    JsonValue read_container(std::string_view form, int depth, int level, Place place);
    Count take_count(std::string_view &form, Place place);
    JsonValue read_list(std::string_view text, Count count);
    JsonValue read_items(Count count, int depth, int level);
    /// Checks "@i " at the start of the line and returns its length.
    std::size_t take_index(std::size_t expected);
    void check_count(Count count, std::size_t present);

    // Tables, in gcf_table_reader.cpp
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

    JsonBuilder m_open; ///< what the containers around the current line have collected
};

} // namespace kest::velt
