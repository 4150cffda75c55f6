#pragma once
// A GCF text line by line, and what stands in a line: scalars, keys and cells.

#include "structured/gcf_counts.h"
#include "velt/json_value.h"

#include <optional>

namespace kest::velt {

/// What the reader of a GCF text stands on. It remembers the first error, and from then on no line is left, so that
/// every loop over lines ends.
class GcfLines
{
protected:
    GcfLines(std::string_view text, std::uint64_t limit, Texts texts) : m_texts(texts), m_rest(text), m_limit(limit) {}

    /// Takes the first line, which names the profile.
    void read_header();
    /// Goes to the next line that carries a value.
    void advance();
    bool at(int depth) const { return m_has_line && m_indent == 2 * static_cast<std::size_t>(depth); }
    bool at_item(int depth) const { return at(depth) && m_line.starts_with('@'); }
    bool at_group(int depth) const { return at(depth) && m_line.starts_with("### "); }
    bool at_cells(int depth) const { return at(depth) && !m_line.starts_with("## ") && !at_group(depth); }

    JsonValue fail(std::string message)
    {
        if (m_error.empty())
            m_error = std::move(message);
        m_has_line = false;
        return {};
    }
    bool failed() const { return !m_error.empty(); }

    // The limits: the length of the value as compact JSON, and its nesting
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

    JsonValue read_scalar(std::string_view token);
    /// The plain or quoted key that the text begins with; nothing when it begins with neither.
    std::optional<JsonValue> take_key(std::string_view &text);
    /// Fills `m_cells`; separators inside quotes do not count.
    void split(std::string_view text, char separator);

    std::string_view m_line; ///< without its indentation
    std::size_t m_indent = 0;
    bool m_has_line = false;
    std::vector<std::string_view> m_cells;
    DeferredCounts m_deferred;
    Texts m_texts;
    std::string m_error;

private:
    std::string_view take_line();

    std::string_view m_rest;
    std::uint64_t m_limit, m_length = 0;
};

} // namespace kest::velt
