#include "index/index_rows.h"

#include "index/key_map_format.h"
#include "index/numbers.h"
#include "velt/provider.h"
#include "velt/unicode.h"

namespace kest::index {
namespace {

constexpr std::pair<char, char> escapes[] = {{'\\', '\\'}, {'\t', 't'}, {'\n', 'n'}, {'\r', 'r'}};

std::vector<std::string_view> split_fields(std::string_view row)
{
    std::vector<std::string_view> fields;
    for (std::size_t tab; (tab = row.find('\t')) != row.npos; row.remove_prefix(tab + 1))
        fields.push_back(row.substr(0, tab));
    fields.push_back(row);
    return fields;
}

/// Removes the first row, which may lack its line end, from the text.
std::string_view take_row(std::string_view &text)
{
    const std::size_t end = text.find('\n');
    std::string_view row = text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    if (end != text.npos && row.ends_with('\r'))
        row.remove_suffix(1);
    return row;
}

Failure bad_number()
{
    return {"invalid number in a row of the index", std::make_error_code(std::errc::invalid_argument)};
}

} // namespace

std::string escape_tsv_field(std::string_view text)
{
    std::string field;
    field.reserve(text.size());
    for (const char c : text) {
        const auto escape = std::ranges::find(escapes, c, &std::pair<char, char>::first);
        if (escape == std::end(escapes))
            field += c;
        else
            field.append({'\\', escape->second});
    }
    return field;
}

std::string unescape_tsv_field(std::string_view field)
{
    std::string text;
    text.reserve(field.size());
    for (std::size_t i = 0; i < field.size(); ++i) {
        const auto escape = field[i] == '\\' && i + 1 < field.size()
                                ? std::ranges::find(escapes, field[i + 1], &std::pair<char, char>::second)
                                : std::end(escapes);
        text += escape == std::end(escapes) ? field[i] : escape->first;
        i += escape != std::end(escapes);
    }
    return text;
}

Result<std::optional<IndexTrack>> parse_track(std::string_view row)
{
    const auto fields = split_fields(row);
    if (fields.size() != 5 && fields.size() != 6)
        return std::optional<IndexTrack>();
    const auto ordinal = parse_number<std::uint32_t>(fields[0]);
    if (!ordinal)
        return bad_number();
    IndexTrack track{unescape_tsv_field(fields[1]),
                     unescape_tsv_field(fields[2]),
                     unescape_tsv_field(fields[3]),
                     unescape_tsv_field(fields[4]),
                     {},
                     *ordinal};
    const auto provider = fields.size() == 6
                              ? velt::normalize_provider_code(unescape_tsv_field(fields[5]))
                              : velt::provider_from_stem(std::filesystem::path(track.media_rel).stem().native()).code;
    track.provider = provider.value_or("");
    return std::optional(std::move(track));
}

Result<std::vector<std::uint32_t>> parse_positions(std::string_view row)
{
    std::vector<std::uint32_t> positions;
    for (std::size_t tab = row.find('\t'); tab != row.npos;) {
        row.remove_prefix(tab + 1);
        tab = row.find('\t');
        const auto position = parse_number<std::uint32_t>(row.substr(0, tab));
        if (!position)
            return bad_number();
        positions.push_back(*position);
    }
    return positions;
}

IndexRows::IndexRows(FileContent file, std::span<const std::uint64_t> offsets, std::size_t count)
    : m_file(std::move(file))
    , m_offsets(offsets)
    , m_rows_per_offset(rows_per_offset)
    , m_count(count)
{}

std::string_view IndexRows::operator[](std::size_t row) const
{
    std::string_view text = m_file.text();
    text.remove_prefix(std::min<std::uint64_t>(text.size(), m_offsets[row / m_rows_per_offset]));
    for (std::size_t before = row % m_rows_per_offset; before > 0; --before)
        take_row(text);
    return take_row(text);
}

/// All rows of the file.
Result<IndexRows> IndexRows::read(const std::filesystem::path &path)
{
    auto file = FileContent::read(path);
    if (!file)
        return file.failure();
    if (!velt::is_valid_utf8(file->text()))
        return not_utf8();
    IndexRows rows;
    rows.m_file = std::move(*file);
    const std::string_view text = rows.m_file.text();
    for (std::string_view rest = text; !rest.empty(); take_row(rest))
        rows.m_own_offsets.push_back(text.size() - rest.size());
    rows.m_offsets = rows.m_own_offsets;
    rows.m_count = rows.m_own_offsets.size();
    return rows;
}

Result<IndexRows> IndexRows::read_tracks(const std::filesystem::path &path)
{
    auto rows = read(path);
    if (!rows)
        return rows;
    std::vector<std::uint64_t> tracks;
    for (std::size_t row = 1; row < rows->size(); ++row) { // the first holds the names of the columns
        const auto track = parse_track((*rows)[row]);
        if (!track)
            return track.failure();
        if (*track)
            tracks.push_back(rows->m_own_offsets[row]);
    }
    rows->m_own_offsets = std::move(tracks);
    rows->m_offsets = rows->m_own_offsets;
    rows->m_count = rows->m_own_offsets.size();
    return rows;
}

Result<IndexRows> IndexRows::read_postings(const std::filesystem::path &path)
{
    auto rows = read(path);
    if (rows)
        for (std::size_t row = 0; row < rows->size(); ++row)
            if (const auto positions = parse_positions((*rows)[row]); !positions)
                return positions.failure();
    return rows;
}

} // namespace kest::index
