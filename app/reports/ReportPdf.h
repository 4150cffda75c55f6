#pragma once
#include <QFont>
#include <QStringList>

#include <atomic>

namespace kest::qtquick {

struct ReportPdfFonts
{
    QFont title;
    QFont subtitle;
    QFont body;
    QFont footer;
};
/// From the application's font, so GUI thread only.
ReportPdfFonts reportPdfFonts(double bodyPointSize = 8.6);

/// Pages of one-line entries under a title, read column by column.
struct PdfReport
{
    QString title;
    QString subtitle;
    QStringList lines;
    bool twoColumns = false;
    bool landscape = false;
    ReportPdfFonts fonts = reportPdfFonts();
    int lineHeight = 13;
    QString documentTitle; ///< For the viewer's title bar; the title when empty.
};

/// Any thread may call. A cancelled report leaves the old file.
[[nodiscard]] bool writePdfReport(const QString &path, const PdfReport &report,
                                  const std::atomic_bool &cancelled = false);

/// Today, as subtitles name it.
QString reportDateText();
/// "Artist - Title", or the title alone.
QString songLabel(const QString &artist, const QString &title);

} // namespace kest::qtquick
