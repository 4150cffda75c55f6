#include "reports/LibraryExports.h"

#include "reports/ReportFiles.h"
#include "reports/ReportPdf.h"

#include <QFileInfo>

#include <algorithm>
#include <vector>

namespace kest::qtquick {

namespace {

using Table = std::unique_ptr<kest_library_export, decltype(&kest_library_export_destroy)>;
using RowText = QByteArray (*)(const kest_library_export *table, int row);

Table tableOf(const SharedCore &core)
{
    return {kest_library_export_create(core.get()), kest_library_export_destroy};
}

QByteArray csvRow(const kest_library_export *table, int row)
{
    QByteArray line;
    for (const auto cell :
         {kest_library_export_csv_path, kest_library_export_csv_filename, kest_library_export_csv_artist,
          kest_library_export_csv_title, kest_library_export_csv_format})
        line.append(cell(table, row)).append(',');
    return line.append(kest_library_export_csv_cdg_path(table, row)).append('\n');
}

QByteArray fileLines(const kest_library_export *table, int row)
{
    const QByteArray lyrics = kest_library_export_text_7(table, row);
    return QByteArray(kest_library_export_text_6(table, row)) + '\n' + (lyrics.isEmpty() ? lyrics : lyrics + '\n');
}

std::optional<int> writeLibraryRows(const SharedCore &core, const QString &path, const QByteArray &head, RowText textOf,
                                    const std::atomic_bool &cancelled)
{
    const Table table = tableOf(core);
    const int count = kest_library_export_count(table.get());
    const auto fill = [&](QIODevice &file) {
        file.setTextModeEnabled(true);
        bool written = file.write(head) >= 0;
        for (int row = 0; written && row < count; ++row)
            written = !cancelled && file.write(textOf(table.get(), row)) > 0;
        return written;
    };
    return table && writeReportFile(path, fill) ? std::optional(count) : std::nullopt;
}

struct SongListEntry
{
    QString artist;
    QString title;
    const char *path; ///< The table's; it only settles ties and names the nameless.

    bool operator<(const SongListEntry &other) const
    {
        if (const int order = artist.compare(other.artist))
            return order < 0;
        if (const int order = title.compare(other.title))
            return order < 0;
        return QUtf8StringView(path).compare(coreText(other.path)) < 0;
    }
    QString label() const
    {
        const QString named = songLabel(artist, title);
        return named.isEmpty() ? QFileInfo(coreText(path)).completeBaseName() : named;
    }
};

std::optional<QStringList> songListLines(const SharedCore &core)
{
    const Table table = tableOf(core);
    if (!table)
        return std::nullopt;
    std::vector<SongListEntry> entries(std::size_t(kest_library_export_count(table.get())));
    for (int row = 0; SongListEntry & entry : entries) {
        entry = {coreText(kest_library_export_text_2(table.get(), row)).trimmed(),
                 coreText(kest_library_export_text_3(table.get(), row)).trimmed(),
                 kest_library_export_text_0(table.get(), row)};
        ++row;
    }
    std::sort(entries.begin(), entries.end());
    QStringList lines;
    lines.reserve(qsizetype(entries.size()));
    for (const SongListEntry &entry : entries)
        lines.append(entry.label());
    return lines;
}

} // namespace

void LibraryExports::exportLibraryText(const QString &path)
{
    exportReport(path,
                 {u"txt"_s, u"Exporting library to text"_s, u"Exported %1 songs to text"_s, u"Text export failed"_s},
                 [core = m_features.core](const QString &file, const std::atomic_bool &cancelled) {
                     return writeLibraryRows(core, file, {}, fileLines, cancelled);
                 });
}

void LibraryExports::exportLibraryCsv(const QString &path)
{
    exportReport(path, {u"csv"_s, u"Exporting library to CSV"_s, u"Exported %1 songs to CSV"_s, u"CSV export failed"_s},
                 [core = m_features.core](const QString &file, const std::atomic_bool &cancelled) {
                     return writeLibraryRows(core, file, "Path,Filename,Artist,Title,Format,CDG Path\n", csvRow,
                                             cancelled);
                 });
}

void LibraryExports::exportLibraryPdf(const QString &path, bool twoColumns, bool landscape)
{
    const PdfReport page{.title = u"Song List"_s,
                         .twoColumns = twoColumns,
                         .landscape = landscape,
                         .fonts = reportPdfFonts(8.8),
                         .lineHeight = 12,
                         .documentTitle = u"Kest Song List"_s};
    exportReport(path, {u"pdf"_s, u"Exporting library to PDF"_s, u"Exported %1 songs to PDF"_s, u"PDF export failed"_s},
                 [core = m_features.core, page](const QString &file, const std::atomic_bool &cancelled) {
                     const std::optional<QStringList> lines = songListLines(core);
                     PdfReport report = page;
                     report.lines = lines.value_or(QStringList());
                     report.subtitle = u"%1 songs - generated %2"_s.arg(report.lines.size()).arg(reportDateText());
                     return rowsIf(lines && writePdfReport(file, report, cancelled), report.lines.size());
                 });
}

QString LibraryExports::fileReplacedByExport(const QString &path, const QString &defaultSuffix) const
{
    const QFileInfo target(exportTargetPath(path, defaultSuffix));
    return target.isFile() ? target.fileName() : QString();
}

} // namespace kest::qtquick
