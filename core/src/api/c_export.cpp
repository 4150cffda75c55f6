#include "api/core_handle.h"
#include "support/csv.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <array>
#include <limits>
#include <span>

using namespace kest::core;

namespace {

enum Column {
    path,
    artist,
    title,
    cleanPath,
    cleanCdgPath,
    csvPath,
    csvFileName,
    csvArtist,
    csvTitle,
    csvFormat,
    csvCdgPath,
    columnCount
};

/// The texts of one song, ended by zero bytes. Most cells read like a text that stands here already, and a file name is
/// the end of its path: they share the bytes, which keeps the table of a large library small.
class LibraryExportRow
{
public:
    explicit LibraryExportRow(const Song &song)
    {
        put(path, song.path);
        put(artist, song.artist);
        put(title, song.title);
        put(cleanPath, cleanText(song.path));
        put(cleanCdgPath, cleanText(song.cdgPath));
        put(csvPath, quoteCsvField(song.path));
        put(csvFileName, quoteCsvField(std::string(fileNameOf(song.path))));
        put(csvArtist, quoteCsvField(song.artist));
        put(csvTitle, quoteCsvField(song.title));
        put(csvFormat, quoteCsvField(song.format));
        put(csvCdgPath, quoteCsvField(song.cdgPath));
        m_texts.shrink_to_fit();
    }

    const char *text(Column column) const { return m_texts.data() + m_starts[column]; }

private:
    void put(Column column, const std::string &text)
    {
        std::size_t start = m_texts.find(text.c_str(), 0, text.size() + 1);
        if (start == std::string::npos) {
            start = m_texts.size();
            m_texts.append(text.c_str(), text.size() + 1);
        }
        m_starts[column] = static_cast<std::uint32_t>(start);
    }

    std::string m_texts;
    std::array<std::uint32_t, columnCount> m_starts;
};

} // namespace

struct kest_library_export
{
    std::vector<LibraryExportRow> rows;
};

namespace {

const char *textAt(const kest_library_export *table, int row, Column column)
{
    if (!table || row < 0 || static_cast<std::size_t>(row) >= table->rows.size())
        return "";
    return table->rows[row].text(column);
}

/// Holds the core's lock only to copy a few songs at a time, so that the show goes on. False when the library changed.
bool fillInPortions(kest_library_export &table, kest_core &core)
{
    constexpr std::size_t portionSize = 1000;
    table.rows.clear();
    std::unique_lock hold(core.lock);
    const std::uint64_t generation = core.libraryGeneration;
    const std::size_t total = core.state.songList().size();
    table.rows.reserve(total);
    while (core.libraryGeneration == generation && table.rows.size() < total) {
        const auto left = std::span(core.state.songList()).subspan(table.rows.size());
        const std::vector<Song> portion(left.begin(),
                                        left.begin() + std::ptrdiff_t(std::min(portionSize, left.size())));
        hold.unlock();
        for (const Song &song : portion)
            table.rows.emplace_back(song);
        hold.lock();
    }
    return table.rows.size() == total;
}

} // namespace

kest_library_export *kest_library_export_create(kest_core *core)
{
    if (!core)
        return nullptr;
    return guarded(static_cast<kest_library_export *>(nullptr), [=] {
        auto table = std::make_unique<kest_library_export>();
        for (int attempt = 0; attempt < 3; ++attempt) {
            if (fillInPortions(*table, *core))
                return table.release();
        }
        const std::lock_guard hold(core->lock); // a library that keeps changing has to wait
        fillInPortions(*table, *core);
        return table.release();
    });
}

void kest_library_export_destroy(kest_library_export *table)
{
    delete table;
}

int kest_library_export_count(const kest_library_export *table)
{
    constexpr std::size_t most = std::numeric_limits<int>::max();
    return table ? static_cast<int>(std::min(table->rows.size(), most)) : 0;
}

const char *kest_library_export_text_0(const kest_library_export *table, int row)
{
    return textAt(table, row, path);
}

const char *kest_library_export_text_2(const kest_library_export *table, int row)
{
    return textAt(table, row, artist);
}

const char *kest_library_export_text_3(const kest_library_export *table, int row)
{
    return textAt(table, row, title);
}

const char *kest_library_export_text_6(const kest_library_export *table, int row)
{
    return textAt(table, row, cleanPath);
}

const char *kest_library_export_text_7(const kest_library_export *table, int row)
{
    return textAt(table, row, cleanCdgPath);
}

const char *kest_library_export_csv_path(const kest_library_export *table, int row)
{
    return textAt(table, row, csvPath);
}

const char *kest_library_export_csv_filename(const kest_library_export *table, int row)
{
    return textAt(table, row, csvFileName);
}

const char *kest_library_export_csv_artist(const kest_library_export *table, int row)
{
    return textAt(table, row, csvArtist);
}

const char *kest_library_export_csv_title(const kest_library_export *table, int row)
{
    return textAt(table, row, csvTitle);
}

const char *kest_library_export_csv_format(const kest_library_export *table, int row)
{
    return textAt(table, row, csvFormat);
}

const char *kest_library_export_csv_cdg_path(const kest_library_export *table, int row)
{
    return textAt(table, row, csvCdgPath);
}

const char *kest_csv_quote_field(const char *text)
{
    thread_local std::string buffer;
    try {
        const std::optional<std::string> read = readText(text);
        buffer = read ? quoteCsvField(*read) : "";
        return buffer.c_str();
    } catch (...) {
        return "";
    }
}
