// The rows of the History window as table, text and print.
#include "reports/HistoryPanel.h"
#include "reports/ReportFiles.h"
#include "reports/ReportPdf.h"
#include "reports/SessionHistoryTimeline.h"

#include <QLocale>

namespace kest::qtquick {

namespace {

QStringList historyCsvLines(const QList<HistoryEntry> &entries)
{
    QStringList lines{u"played_at,singer,artist,title,path"_s};
    for (const HistoryEntry &entry : entries) {
        lines.append(csvLine({recordedSeconds(entry.playedAt).toString(Qt::ISODate), entry.singer.name,
                              entry.song.artist, entry.song.title, entry.song.path}));
    }
    return lines;
}

QStringList historyExportLines(const QList<HistoryEntry> &entries)
{
    QStringList lines;
    for (const HistoryEntry &entry : entries) {
        const QDateTime time = recordedSeconds(entry.playedAt);
        const QString singer = entry.singer.name.trimmed();
        lines.append(
            u"%1 | %2 | %3"_s.arg(time.isValid() ? QLocale().toString(time, QLocale::ShortFormat) : u"Unknown time"_s,
                                  singer.isEmpty() ? u"Unknown singer"_s : singer,
                                  songLabel(entry.song.artist.trimmed(), entry.song.title.trimmed())));
    }
    return lines;
}

} // namespace

void HistoryPanel::exportHistoryText(const QString &path)
{
    if (const auto entries = entriesToExport()) {
        exportLines(
            path,
            {u"txt"_s, u"Exporting history to text"_s, u"History text exported"_s, u"History text export failed"_s},
            historyExportLines(*entries));
    }
}

void HistoryPanel::exportHistoryCsv(const QString &path)
{
    if (const auto entries = entriesToExport()) {
        exportLines(
            path, {u"csv"_s, u"Exporting history to CSV"_s, u"History CSV exported"_s, u"History CSV export failed"_s},
            historyCsvLines(*entries));
    }
}

void HistoryPanel::exportHistoryPdf(const QString &path, bool twoColumns, bool landscape)
{
    if (const auto entries = entriesToExport()) {
        exportPdf(path,
                  {u"pdf"_s, u"Exporting history to PDF"_s, u"History PDF exported"_s, u"History PDF export failed"_s},
                  {.title = u"History"_s,
                   .subtitle = u"%1 performances - generated %2"_s.arg(entries->size()).arg(reportDateText()),
                   .lines = historyExportLines(*entries),
                   .twoColumns = twoColumns,
                   .landscape = landscape});
    }
}

std::optional<QList<HistoryEntry>> HistoryPanel::entriesToExport()
{
    if (performanceCount() == 0) {
        tell(u"No history to export"_s);
        return std::nullopt;
    }
    QList<HistoryEntry> entries;
    for (int row = 0; row < m_publishedHistoryOrder.size(); ++row) {
        if (std::optional<HistoryEntry> entry = entryOfRow(row))
            entries.append(std::move(*entry));
    }
    return entries;
}

} // namespace kest::qtquick
