#pragma once
// The rows of tracks.tsv and postings.tsv. A row is taken apart when somebody asks for it.

#include "index/file_content.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace kest::index {

/// A song as tracks.tsv has it.
struct IndexTrack
{
    std::string media_rel; ///< absolute, or below the media root
    std::string cdg_rel;   ///< empty without a CD+G file
    std::string artist, title, provider;
    std::uint32_t ordinal = 0;
};

std::string escape_tsv_field(std::string_view text);
std::string unescape_tsv_field(std::string_view field);

/// Nothing for a row with too few or too many fields, which counts for nothing.
Result<std::optional<IndexTrack>> parse_track(std::string_view row);
/// The places of the songs that carry a key in the list of songs.
Result<std::vector<std::uint32_t>> parse_positions(std::string_view row);

class IndexRows
{
public:
    IndexRows() = default;
    IndexRows(IndexRows &&) = default;
    IndexRows &operator=(IndexRows &&) = default;
    /// Of a file that its writer vouches for, with the offsets of every `rows_per_offset`th row.
    IndexRows(FileContent file, std::span<const std::uint64_t> offsets, std::size_t count);
    /// Of files that anybody may have written: every row is checked.
    static Result<IndexRows> read_tracks(const std::filesystem::path &path);
    static Result<IndexRows> read_postings(const std::filesystem::path &path);

    std::size_t size() const { return m_count; }
    std::string_view text() const { return m_file.text(); }
    std::string_view operator[](std::size_t row) const;

private:
    static Result<IndexRows> read(const std::filesystem::path &path);

    FileContent m_file;
    std::vector<std::uint64_t> m_own_offsets;
    std::span<const std::uint64_t> m_offsets;
    std::size_t m_rows_per_offset = 1;
    std::size_t m_count = 0;
};

} // namespace kest::index
